import { t } from '@vellora/records/core/words.ts'
import { SITE_ADDRESS } from '@vellora/records/help/site.ts'
import { createContext, type ReactNode, use, useState } from 'react'
import { Icon } from '../kit/display/Icon.tsx'
import { takeLostFocus } from '../kit/focus/take-lost-focus.ts'
import { RAIL_STEPS, type RailEntry, type RailStep } from '../logic/first-run.ts'
import { FilledText } from '../shared/FilledText.tsx'
import { useSignOut } from '../shared/frame/use-sign-out.ts'
import { WindowStrip } from '../shared/frame/WindowStrip.tsx'
import { OutsideLink } from '../shared/OutsideLink.tsx'
import { ProductMark } from '../shared/tools/ProductMark.tsx'
import type { NoticeWords } from './sign-in-words.ts'
import './start.css'

type FirstRunFrameProps = {
  rail: readonly RailEntry[]
  narrow?: boolean
  username?: string
  foot?: string
  children: ReactNode
}

/** Whoever joined by an Invitation has fewer steps. */
const StepCount = createContext<number>(RAIL_STEPS.length)

/** The start screens' two columns: the steps on a dark rail, and the step at hand. */
export function FirstRunFrame({ rail, narrow = false, username, foot, children }: FirstRunFrameProps) {
  const current = rail.find(entry => entry.state === 'now')?.step
  const [first] = useState(current)
  const [hasMoved, setMoved] = useState(false)
  if (!hasMoved && current !== first) setMoved(true)

  return (
    <div className="start">
      <WindowStrip />
      {/* In a low window the keyboard stops here, to scroll it. */}
      <aside className="start-rail" aria-label={t('Steps')}>
        <p className="start-brand">
          <ProductMark size={30} />
          Vellora
        </p>
        <ol className="start-steps">
          {rail.map((entry, index) => (
            <RailItem key={entry.step} entry={entry} place={index + 1} />
          ))}
        </ol>
        <span className="start-circle" aria-hidden="true" />
        <p className="start-foot">{foot ?? t('Anything you skip waits on Home as a checklist.')}</p>
        {username !== undefined && <FirstRunAccount username={username} />}
      </aside>
      <main className="start-main">
        <div
          key={current}
          className={narrow ? 'start-body is-narrow' : 'start-body'}
          data-moved={hasMoved ? '' : undefined}
        >
          <StepCount value={rail.filter(({ state }) => state !== 'off').length}>{children}</StepCount>
        </div>
      </main>
    </div>
  )
}

function RailItem({ entry, place }: { entry: RailEntry; place: number }) {
  return (
    <li className={`is-${entry.state}`} aria-current={entry.state === 'now' ? 'step' : undefined}>
      <span className="start-dot">{entry.state === 'done' ? <Icon name="check" size={13} /> : place}</span>
      <span className="start-step">
        {entry.name}
        {entry.state === 'skip' && <small>{t('Skipped')}</small>}
      </span>
    </li>
  )
}

/** Who the wizard is for, and the way out of it. */
export function FirstRunAccount({ username }: { username: string }) {
  const { signOut, isRunning, hasFailed } = useSignOut()
  return (
    <div className="start-account">
      <p>
        {t('Signed in as')}{' '}
        <b>
          <bdi>@{username}</bdi>
        </b>
      </p>
      <button type="button" className="start-link" aria-disabled={isRunning} onClick={signOut}>
        {t('Sign out')}
      </button>
      {hasFailed && <p role="alert">{t('Vellora could not sign you out. Try again.')}</p>}
    </div>
  )
}

/** A step's title under its place among the steps; without a step, the title alone. */
export function StepHeading({
  step,
  title,
  lede,
}: {
  step: RailStep | undefined
  title: string
  lede: string
}) {
  const count = use(StepCount)
  const place = step && RAIL_STEPS.indexOf(step) + 1
  return (
    <header className="start-heading">
      {place && <p className="start-kicker">{t('Step {place} of {count}', { place, count })}</p>}
      {/* A step without a field takes the focus that went with the step before it. */}
      <h1 ref={takeLostFocus} tabIndex={-1}>
        {title}
      </h1>
      <p className="start-lede">{lede}</p>
    </header>
  )
}

/** What went wrong with a form, above the button that sends it. */
export function FormNotice({ title, text }: NoticeWords) {
  return (
    <div ref={showProblem} className="start-notice" role="alert">
      <Icon name="alert" size={18} />
      <div>
        <strong>{title}</strong>
        <p>{text}</p>
      </div>
    </div>
  )
}

/** The first field to blame takes the focus. Without one the notice itself may be out of sight in a low window. */
function showProblem(notice: HTMLElement | null) {
  const wrong = notice?.closest('form')?.querySelector<HTMLElement>('[aria-invalid="true"]')
  if (wrong) wrong.focus()
  else notice?.scrollIntoView({ block: 'nearest' })
}

export function TermsLine() {
  return (
    <p className="start-terms">
      <FilledText
        text={t("By creating an account you agree to Vellora's {terms} and {privacy}.")}
        places={{
          terms: <OutsideLink href={`${SITE_ADDRESS}/terms`}>{t('Terms of Service')}</OutsideLink>,
          privacy: <OutsideLink href={`${SITE_ADDRESS}/privacy`}>{t('Privacy Policy')}</OutsideLink>,
        }}
      />
    </p>
  )
}
