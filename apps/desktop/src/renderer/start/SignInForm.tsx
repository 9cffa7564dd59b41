import { t } from '@vellora/records/core/words.ts'
import { type FormEvent, useState } from 'react'
import { Button } from '../kit/controls/Button.tsx'
import { Field } from '../kit/controls/Field.tsx'
import { FirstRunIcon } from '../kit/display/Icon.tsx'
import { takeLostFocus } from '../kit/focus/take-lost-focus.ts'
import { FormNotice } from './FirstRunFrame.tsx'
import { signInFailureWords, signInFieldError, tidyTypedUsername } from './sign-in-words.ts'
import { tidyInput } from './tidy-input.ts'
import { useSessionCall } from './use-session-call.ts'

type SignInFormProps = { lastUsername?: string; onSignUp: () => void }

export function SignInForm({ lastUsername = '', onSignUp }: SignInFormProps) {
  const [login, setLogin] = useState(() => tidyTypedUsername(lastUsername))
  const [password, setPassword] = useState('')
  const { run, isBusy, failure, changed } = useSessionCall()

  const submit = (event: FormEvent) => {
    event.preventDefault()
    void run(window.vellora.session.signIn({ login, password }))
  }

  return (
    <form className="start-form" noValidate onSubmit={submit}>
      <Field
        name="login"
        label={t('Username or email')}
        icon={<FirstRunIcon name="at" />}
        placeholder={t('@username or email')}
        value={login}
        onChange={event => {
          setLogin(tidyInput(event))
          changed('login')
        }}
        error={signInFieldError(failure, 'login')}
        autoComplete="username"
        autoFocus={lastUsername === ''}
      />
      <Field
        name="password"
        type="password"
        label={t('Password')}
        icon={<FirstRunIcon name="lock" />}
        value={password}
        onChange={event => {
          setPassword(event.currentTarget.value)
          changed('password')
        }}
        error={signInFieldError(failure, 'password')}
        autoComplete="current-password"
        autoFocus={lastUsername !== ''}
      />
      <ForgotPassword />
      {failure && <FormNotice {...signInFailureWords(failure)} />}
      <Button type="submit" variant="primary" size="lg" disabled={isBusy}>
        {isBusy ? t('Signing in…') : t('Sign in')}
      </Button>
      <p className="start-switch">
        {t('New to Vellora?')}{' '}
        <button type="button" className="start-link" onClick={onSignUp}>
          {t('Create an account')}
        </button>
      </p>
    </form>
  )
}

/** Passwords are renewed in the browser; without an address to open, the link stays as it is. */
function ForgotPassword() {
  const [hasOpened, setOpened] = useState(false)
  if (hasOpened) {
    return (
      <p ref={takeLostFocus} className="start-fine" role="status" tabIndex={-1}>
        {t(
          'A page opened in your browser. Ask for the link there, choose a new password, then sign in here.',
        )}
      </p>
    )
  }
  const open = () => window.vellora.session.forgotPassword().then(setOpened, () => {})
  return (
    <button type="button" className="start-link start-forgot" onClick={open}>
      {t('Forgot your password?')}
    </button>
  )
}
