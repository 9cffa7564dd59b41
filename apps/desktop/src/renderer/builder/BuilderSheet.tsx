import type { MemberAccess } from '@vellora/records/people/page.ts'
import {
  createContext,
  type ReactNode,
  type RefObject,
  useContext,
  useEffect,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from 'react'
import { useGuideLayer } from '../guides/GuideProvider.tsx'
import { barHosts } from '../kit/layers/bar-hosts.ts'
import { Layer } from '../kit/layers/Layer.tsx'
import { afterAnimations } from '../kit/motion/motion-timing.ts'
import { useLeaving } from '../kit/motion/Presence.tsx'
import { useSkeleton } from '../kit/motion/use-skeleton.ts'
import './BuilderSheet.css'

type SheetOffer = {
  /** Called once the builder's first content is there. */
  readonly ready: () => void
  readonly barHost: HTMLElement | null
}

const SheetContext = createContext<SheetOffer>({ ready: () => {}, barHost: null })

export function useBuilderSheet(): SheetOffer {
  return useContext(SheetContext)
}

type BuilderSheetProps = {
  readonly pipelineId: string
  /** The Pipeline's, which screen readers say as the sheet takes the focus. */
  readonly name: string | undefined
  readonly covers: RefObject<HTMLElement | null>
  /** The Pipeline's card in the list; it gets the focus back. */
  readonly cardOf: (pipelineId: string) => HTMLElement | null
  /** False when it takes the place of an open builder. */
  readonly arrives: boolean
  readonly access: MemberAccess
  readonly children: ReactNode
}

/** The layer that covers the Pipelines list. It waits a moment for its content, so that it arrives whole. */
export function BuilderSheet({
  pipelineId,
  name,
  covers,
  cardOf,
  arrives,
  access,
  children,
}: BuilderSheetProps) {
  const screen = useRef<HTMLElement>(null)
  const [isReady, setReady] = useState(false)
  const [scrolled, setScrolled] = useState<string>()
  const [barHost, setBarHost] = useState<HTMLElement | null>(null)
  const leaving = useLeaving()
  const isLate = useSkeleton(!isReady).shown
  const isWaiting = arrives && !isReady && !isLate
  const offer = useMemo(() => ({ ready: () => setReady(true), barHost }), [barHost])
  useGuideLayer('builder', access)

  useLayoutEffect(() => {
    if (!barHost || leaving) return
    barHosts.register(barHost)
    return () => barHosts.unregister(barHost)
  }, [barHost, leaving])

  // The browser styles anew all that becomes inert, which would delay the sheet.
  useEffect(() => {
    if (isWaiting || leaving || !screen.current) return
    const setInert = (isInert: boolean) => covers.current?.toggleAttribute('inert', isInert)
    const callOff = afterAnimations([screen.current], () => setInert(true), { subtree: false })
    return () => {
      callOff()
      setInert(false)
    }
  }, [covers, isWaiting, leaving])

  useEffect(() => {
    const focused = document.activeElement
    if (leaving) cardOf(pipelineId)?.querySelector('button')?.focus({ preventScroll: true })
    else if (!isWaiting && (!focused || focused === document.body || focused.closest('.pipelines-list'))) {
      screen.current?.focus({ preventScroll: true })
    }
  }, [isWaiting, leaving, pipelineId, cardOf])

  return (
    <Layer kind="sheet">
      <section
        ref={screen}
        className="builder-sheet"
        aria-label={name}
        tabIndex={-1}
        inert={leaving}
        data-holding={isWaiting ? '' : undefined}
        data-arrives={arrives ? '' : undefined}
        data-scrolled={scrolled === pipelineId ? '' : undefined}
      >
        <div
          key={pipelineId}
          className="builder-scroll"
          onScroll={event => setScrolled(event.currentTarget.scrollTop > 0 ? pipelineId : undefined)}
        >
          <SheetContext value={offer}>
            <div className="builder">{children}</div>
          </SheetContext>
          <div ref={setBarHost} className="builder-dock" />
        </div>
      </section>
    </Layer>
  )
}
