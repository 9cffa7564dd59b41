import { t } from '@vellora/records/core/words.ts'
import type { ManualSession } from '@vellora/records/making/manual/manual-making-state.ts'
import { createContext, type ReactNode, useContext, useEffect, useRef, useState } from 'react'
import { Toast } from '../../kit/layers/Toast.tsx'
import { useDismissTimer } from '../../kit/layers/use-dismiss-timer.ts'
import { Presence } from '../../kit/motion/Presence.tsx'
import { useFrame } from '../../shared/frame/frame-context.ts'
import { MainToast } from '../../shared/frame/MainToast.tsx'
import { removedWords } from './manual-words.ts'
import { type ManualMakingControl, useManualMaking } from './use-manual-making.ts'

export type ManualMakingOpener = {
  readonly open: ManualMakingControl['open']
  /** Whether the screen lies over the whole frame. */
  readonly covers: boolean
  /** The Post that is open, or was open last. */
  readonly latest: ManualSession | undefined
  /** Takes back the toast that says that the Post stays the person's. */
  readonly hideSaved: () => void
}

const OpenerContext = createContext<ManualMakingOpener | undefined>(undefined)

export function useManualMakingOpener(): ManualMakingOpener {
  const opener = useContext(OpenerContext)
  if (!opener) throw new Error('Only a screen of the signed-in frame can open Manual making.')
  return opener
}

/** Lets every screen open Manual making, and shows it over them. */
export function ManualMakingProvider({ children }: { readonly children: ReactNode }) {
  const { pages } = useFrame()
  const pageOf = (pageId: string) =>
    pages.phase === 'ready' ? pages.value.find(({ id }) => id === pageId) : undefined
  const control = useManualMaking(pageOf)
  const { state } = control
  const isRemoved = state.phase === 'open' && pages.phase === 'ready' && !pageOf(state.session.pageId)
  const covers = state.phase !== 'closed'
  const [layer, setLayer] = useState<typeof import('./ManualMakingLayer.tsx')>()
  const [latest, setLatest] = useState<ManualSession>()
  const [left, setLeft] = useState<LeftPost>()
  /** Counts the openings and closings, so that no late answer speaks of an earlier one. */
  const turn = useRef(0)
  const openedFrom = useRef<Element | null>(null)
  const hideSaved = () => setLeft(undefined)
  if (state.phase === 'open' && state.session !== latest) setLatest(state.session)

  useEffect(() => {
    if (covers) void import('./ManualMakingLayer.tsx').then(setLayer)
    else if (openedFrom.current instanceof HTMLElement) openedFrom.current.focus({ preventScroll: true })
  }, [covers])

  function open(pageId: string, postId: string, pickUp: boolean) {
    openedFrom.current = document.activeElement
    turn.current += 1
    hideSaved()
    return control.open(pageId, postId, pickUp)
  }

  async function close() {
    turn.current += 1
    const mine = turn.current
    const answer = await control.close()
    if (mine !== turn.current || state.phase !== 'open' || state.session.finished) return
    const problem = isRemoved ? removedWords(state.session.pageName) : !answer.ok && answer.message
    setLeft({ pipelineName: state.session.pipelineName, ...(problem && { problem }) })
  }

  return (
    <OpenerContext value={{ open, covers, latest, hideSaved }}>
      <div style={{ display: 'contents' }} inert={covers}>
        {children}
      </div>
      <Presence>
        {covers && layer && (
          <layer.ManualMakingLayer
            control={control}
            page={state.phase === 'open' ? pageOf(state.session.pageId) : undefined}
            removed={isRemoved}
            onClose={close}
          />
        )}
      </Presence>
      <ManualLeftToast left={left} onDismiss={hideSaved} />
    </OpenerContext>
  )
}

/** With a `problem`, nobody can say that the Post stays the person's. */
type LeftPost = { readonly pipelineName: string; readonly problem?: string }

type LeftToastProps = { readonly left: LeftPost | undefined; readonly onDismiss: () => void }

export function ManualLeftToast({ left, onDismiss }: LeftToastProps) {
  const timer = useDismissTimer(left, onDismiss)
  return (
    <MainToast>
      {left?.problem !== undefined && (
        <Toast {...timer} tone="info" title={left.pipelineName} text={left.problem} onDismiss={onDismiss} />
      )}
      {left && left.problem === undefined && (
        <Toast
          {...timer}
          tone="success"
          title={t('Saved')}
          text={t(
            '"{pipelineName}" stays yours. Continue making it from its side sheet whenever you are ready.',
            { pipelineName: left.pipelineName },
          )}
          onDismiss={onDismiss}
        />
      )}
    </MainToast>
  )
}
