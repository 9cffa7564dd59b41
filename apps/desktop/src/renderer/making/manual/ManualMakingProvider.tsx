import { t } from '@vellora/records/core/words.ts'
import type { ManualSession } from '@vellora/records/making/manual/manual-making-state.ts'
import { createContext, type ReactNode, useContext, useEffect, useRef, useState } from 'react'
import { Toast } from '../../kit/layers/Toast.tsx'
import { useDismissTimer } from '../../kit/layers/use-dismiss-timer.ts'
import { Presence } from '../../kit/motion/Presence.tsx'
import { useFrame } from '../../shared/frame/frame-context.ts'
import { MainToast } from '../../shared/frame/MainToast.tsx'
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
  const covers = state.phase !== 'closed'
  const [layer, setLayer] = useState<typeof import('./ManualMakingLayer.tsx')>()
  const [latest, setLatest] = useState<ManualSession>()
  const [saved, setSaved] = useState<string>()
  const openedFrom = useRef<Element | null>(null)
  const hideSaved = () => setSaved(undefined)
  if (state.phase === 'open' && state.session !== latest) setLatest(state.session)

  useEffect(() => {
    if (covers) void import('./ManualMakingLayer.tsx').then(setLayer)
    else if (openedFrom.current instanceof HTMLElement) openedFrom.current.focus({ preventScroll: true })
  }, [covers])

  function open(pageId: string, postId: string, pickUp: boolean) {
    openedFrom.current = document.activeElement
    hideSaved()
    return control.open(pageId, postId, pickUp)
  }

  async function close() {
    await control.close()
    if (state.phase === 'open' && !state.session.finished) setSaved(state.session.pipelineName)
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
            onClose={close}
          />
        )}
      </Presence>
      <ManualSavedToast pipelineName={saved} onDismiss={hideSaved} />
    </OpenerContext>
  )
}

type SavedToastProps = { readonly pipelineName: string | undefined; readonly onDismiss: () => void }

export function ManualSavedToast({ pipelineName, onDismiss }: SavedToastProps) {
  const timer = useDismissTimer(pipelineName, onDismiss)
  return (
    <MainToast>
      {pipelineName !== undefined && (
        <Toast
          {...timer}
          tone="success"
          title={t('Saved')}
          text={t(
            '"{pipelineName}" stays yours. Continue making it from its side sheet whenever you are ready.',
            {
              pipelineName,
            },
          )}
          onDismiss={onDismiss}
        />
      )}
    </MainToast>
  )
}
