import { t } from '@vellora/records/core/words.ts'
import { PASSWORD_MIN } from '@vellora/records/people/user.ts'
import { type ChangeEvent, type FormEvent, useEffect, useState } from 'react'
import { Button } from '../kit/controls/Button.tsx'
import { Field } from '../kit/controls/Field.tsx'
import { FirstRunIcon } from '../kit/display/Icon.tsx'
import { FilledText } from '../shared/FilledText.tsx'
import { FormNotice, TermsLine } from './FirstRunFrame.tsx'
import { confirmFailureWords, signUpFailureWords, signUpFieldError } from './sign-in-words.ts'
import { tidyInput } from './tidy-input.ts'
import { useSessionCall } from './use-session-call.ts'

const NOTHING_TYPED = { username: '', email: '', password: '', invitation: '' }

export function SignUpForm({ onSignIn }: { onSignIn: () => void }) {
  const [typed, setTyped] = useState(NOTHING_TYPED)
  const [asksInvitation, setAsksInvitation] = useState(false)
  const isOpen = useSignUpOpen()
  const { run, isBusy, failure, forget, changed } = useSessionCall()

  if (failure?.kind === 'confirm_email') {
    return <ConfirmEmailStep {...typed} email={failure.email} onMistyped={forget} />
  }

  const field = (name: keyof typeof typed) => ({
    name,
    value: typed[name],
    error: signUpFieldError(failure, name),
    onChange: (event: ChangeEvent<HTMLInputElement>) => {
      const value = name === 'username' ? tidyInput(event) : event.currentTarget.value
      setTyped(before => ({ ...before, [name]: value }))
      changed(name)
    },
  })
  const submit = (event: FormEvent) => {
    event.preventDefault()
    void run(window.vellora.session.signUp(typed))
  }

  return (
    <form className="start-form" noValidate onSubmit={submit}>
      <Field
        {...field('username')}
        label={t('Username')}
        icon={<FirstRunIcon name="at" />}
        placeholder={t('yourname')}
        hint={t('Teammates invite you by this, as @yourname.')}
        autoComplete="username"
        autoFocus
      />
      <Field
        {...field('email')}
        type="email"
        label={t('Email')}
        icon={<FirstRunIcon name="mail" />}
        placeholder="you@example.com"
        hint={t('For sign-in, Invitations and the emails you choose to get.')}
        autoComplete="email"
      />
      <Field
        {...field('password')}
        type="password"
        label={t('Password')}
        icon={<FirstRunIcon name="lock" />}
        placeholder={t('At least {least} characters', { least: PASSWORD_MIN })}
        autoComplete="new-password"
      />
      {!isOpen || asksInvitation || typed.invitation !== '' ? (
        <Field
          {...field('invitation')}
          autoFocus={asksInvitation}
          label={t('Invitation')}
          icon={<FirstRunIcon name="mailOpen" />}
          placeholder={t('Paste the link from its email')}
          hint={
            isOpen
              ? t('Paste the link in its email, or its code, to join that Page.')
              : t('Sign up is by Invitation: paste the link in its email, or its code.')
          }
          autoComplete="off"
        />
      ) : (
        <button type="button" className="start-link" onClick={() => setAsksInvitation(true)}>
          {t('Have an Invitation?')}
        </button>
      )}
      {failure && <FormNotice {...signUpFailureWords(failure)} />}
      <TermsLine />
      <Button type="submit" variant="primary" size="lg" disabled={isBusy}>
        {isBusy ? t('Creating account…') : t('Create account')}
      </Button>
      <p className="start-switch">
        {t('Already have an account?')}{' '}
        <button type="button" className="start-link" onClick={onSignIn}>
          {t('Sign in')}
        </button>
      </p>
    </form>
  )
}

type ConfirmEmailStepProps = { email: string; username: string; password: string; onMistyped: () => void }

/** Stands in the form's place until the new person has opened the link in their email. */
export function ConfirmEmailStep({ email, username, password, onMistyped }: ConfirmEmailStepProps) {
  const { run, isBusy, failure } = useSessionCall()
  return (
    <div className="start-confirm">
      <div ref={takeFocus} className="start-sent" role="status" tabIndex={-1}>
        <FirstRunIcon name="mailOpen" size={28} />
        <h2>{t('Check your email')}</h2>
        <p>
          <FilledText
            text={t('We sent a link to {email}. Open it to confirm your address, then sign in here.')}
            places={{ email: <bdi>{email}</bdi> }}
          />
        </p>
      </div>
      {failure && <FormNotice {...confirmFailureWords(failure)} />}
      <Button
        variant="primary"
        size="lg"
        disabled={isBusy}
        onClick={() => run(window.vellora.session.signIn({ login: username, password }))}
      >
        {isBusy ? t('Signing in…') : t('Sign in')}
      </Button>
      <p className="start-fine">{t('Nothing there? Look in spam. Pressing Sign in sends a new link.')}</p>
      <button type="button" className="start-link" onClick={onMistyped}>
        {t('Wrong address? Change it')}
      </button>
    </div>
  )
}

/** The button that had the focus went with the form. */
function takeFocus(element: HTMLElement | null) {
  element?.focus()
}

/** Whether people may sign up without an Invitation: no, until the online service says yes. */
function useSignUpOpen(): boolean {
  const [isOpen, setOpen] = useState(false)
  useEffect(() => {
    window.vellora.session.signUpOpen().then(setOpen, () => setOpen(false))
  }, [])
  return isOpen
}
