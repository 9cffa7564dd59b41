import { t } from '@vellora/records/core/words.ts'
import { Component, type ErrorInfo, type ReactNode, useState } from 'react'
import { Button } from '../kit/controls/Button.tsx'
import { useUnsavedGuard } from '../shared/frame/unsaved-edits.ts'
import { useSignOut } from '../shared/frame/use-sign-out.ts'
import { WindowStrip } from '../shared/frame/WindowStrip.tsx'
import './screens.css'

/** The online service could not say whether this Computer is signed in. The main process goes on asking it. */
export function UnreachableScreen() {
  const guard = useUnsavedGuard()
  const { signOut, isRunning, hasFailed } = useSignOut(() => guard.ask('app'))
  const [isRetrying, setRetrying] = useState(false)
  const isBusy = isRunning || isRetrying

  const retry = () => {
    setRetrying(true)
    const ended = () => setRetrying(false)
    window.vellora.session.retry().then(ended, ended)
  }

  return (
    <main className="screen">
      <div className="panel">
        <h1>{t("Vellora can't be reached")}</h1>
        <p>{t("You're still signed in on this computer. Vellora looks again every minute.")}</p>
        {hasFailed && (
          <p className="problem" role="alert">
            {t('Vellora could not sign you out. Try again.')}
          </p>
        )}
        <div className="panel-buttons">
          <Button variant="secondary" disabled={isBusy} onClick={retry}>
            {t('Try again')}
          </Button>
          <Button variant="ghost" disabled={isBusy} onClick={signOut}>
            {t('Sign out')}
          </Button>
        </div>
      </div>
    </main>
  )
}

/** Keeps a fault in one screen from leaving the window empty. React reports such errors to class components only. */
export class DrawFailureBoundary extends Component<{ children: ReactNode }, { hasFailed: boolean }> {
  override state = { hasFailed: false }

  static getDerivedStateFromError() {
    return { hasFailed: true }
  }

  override componentDidCatch(error: unknown, { componentStack }: ErrorInfo) {
    console.error('Vellora could not draw the window:', error, componentStack)
  }

  override render() {
    return this.state.hasFailed ? <DrawFailureScreen /> : this.props.children
  }
}

function DrawFailureScreen() {
  return (
    <>
      <WindowStrip />
      <main className="screen">
        <div className="panel">
          <h1>{t('Vellora hit a problem')}</h1>
          <p>{t('Something in this window could not be drawn. Opening it again usually mends it.')}</p>
          <div className="panel-buttons">
            <Button variant="secondary" onClick={() => window.location.reload()}>
              {t('Open again')}
            </Button>
          </div>
        </div>
      </main>
    </>
  )
}
