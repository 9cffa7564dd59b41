import { t } from '@vellora/records/core/words.ts'
import { translated } from '@vellora/records/making/failure-words.ts'
import { useEffect, useRef } from 'react'
import { Button } from '../../kit/controls/Button.tsx'
import { Spinner } from '../../kit/display/Progress.tsx'
import { useEscape } from '../../kit/focus/presses.ts'
import { trapTab } from '../../kit/focus/trap-tab.ts'
import { Layer } from '../../kit/layers/Layer.tsx'
import { ManualMakingScreen, type ManualScreenProps } from './ManualMakingScreen.tsx'
import './ManualMaking.css'
import './StepCard.css'
import './StepCardBody.css'
import './ManualMedia.css'

export function ManualMakingLayer(props: Omit<ManualScreenProps, 'session'>) {
  const { state } = props.control
  return (
    <Layer kind="layer">
      <div className="mk-layer">
        {state.phase === 'open' ? (
          <ManualMakingScreen key={state.session.postId} {...props} session={state.session} />
        ) : (
          <ManualMakingShell
            refusal={state.phase === 'refused' ? state.message : undefined}
            onClose={props.onClose}
          />
        )}
      </div>
    </Layer>
  )
}

type ShellProps = { readonly refusal: string | undefined; readonly onClose: () => void }

/** The screen while its Post opens, or when it was refused. */
export function ManualMakingShell({ refusal, onClose }: ShellProps) {
  const leave = useRef<HTMLButtonElement>(null)
  useEscape(onClose)
  useEffect(() => leave.current?.focus(), [])
  return (
    <div className="mk" role="dialog" aria-modal="true" aria-label={t('Manual making')} onKeyDown={trapTab}>
      <div className="mk-top">
        <Button ref={leave} variant="ghost" size="sm" icon="arrowLeft" onClick={onClose}>
          {refusal === undefined ? t('Cancel') : t('Back')}
        </Button>
        <h1 className="vl-title-3">{t('Manual making')}</h1>
      </div>
      {refusal === undefined ? (
        <p className="mk-blank vl-muted" role="status">
          <Spinner />
          {t('Opening the Post…')}
        </p>
      ) : (
        <div className="mk-blank">
          <h2 className="vl-title-2">{t('This Post cannot be made by hand here')}</h2>
          <p className="vl-muted" role="alert">
            {translated(refusal)}
          </p>
          <Button onClick={onClose}>{t('Back')}</Button>
        </div>
      )}
    </div>
  )
}
