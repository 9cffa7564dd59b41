/*
 * Lets a person choose which events reach them by email, pop-up or phone. The tab reads the
 * choices and hands them to the view, which works on a local copy so that a switch moves at once.
 * A press saves one event for one way, puts the switch back if the save fails, and then reads
 * again. The WAYS table drives the sections, so they share one component and one save path.
 */
import { t } from '@vellora/records/core/words.ts'
import {
  EMAIL_ROWS,
  emailCanBeMuted,
  type NotificationChoices,
} from '@vellora/records/notifications/notification-choices.ts'
import { canBeMuted, POP_UP_ROWS } from '@vellora/records/notifications/notification-pop-up.ts'
import { PHONE_PUSH_ROWS } from '@vellora/records/notifications/phone-push.ts'
import { useState } from 'react'
import { Switch } from '../kit/controls/Switch.tsx'
import { RowList } from '../kit/display/Card.tsx'
import { Icon } from '../kit/display/Icon.tsx'
import { SectionHead } from '../kit/display/PageHeader.tsx'
import { Row } from '../kit/display/Row.tsx'
import { FailedBox, LoadingLine } from '../kit/display/StateBoxes.tsx'
import { answered } from '../kit/state/reader.ts'
import { useLocalCopy } from '../kit/state/use-local-copy.ts'
import { useRead } from '../kit/state/use-read.ts'
import { Problem } from './SettingsProblem.tsx'
import { usePending } from './use-pending.ts'

type Way = keyof NotificationChoices

/**
 * Each way must be a key of NotificationChoices, as it picks both the choices to show and the
 * field to save. The isFree test tells which events in the rows may be switched off. The order
 * here is the order on screen.
 */
const WAYS = [
  { way: 'email', name: 'Email', title: 'Email me about', rows: EMAIL_ROWS, isFree: emailCanBeMuted },
  {
    way: 'popUp',
    name: 'Pop-up',
    title: 'Pop up on this computer for',
    rows: POP_UP_ROWS,
    isFree: canBeMuted,
  },
  {
    way: 'phonePush',
    name: 'Phone',
    title: 'Push to your phone for',
    rows: PHONE_PUSH_ROWS,
    isFree: canBeMuted,
  },
] as const

export function NotificationsTab({ userId }: { readonly userId: string }) {
  // Reads again when focus returns, so choices changed elsewhere can show up here.
  const read = useRead(() => window.vellora.settings.notificationChoices(), userId, { refreshOnFocus: true })
  if (read.phase === 'loading') return <LoadingLine>{t('Reading your Notification settings…')}</LoadingLine>
  if (read.phase === 'ready') return <NotificationChoicesView read={read.value} reload={read.reload} />
  return (
    <FailedBox
      title={t('Your Notification settings did not open')}
      message={read.message}
      onRetry={read.retryable ? read.reload : undefined}
    />
  )
}

type NotificationChoicesProps = { readonly read: NotificationChoices; readonly reload: () => void }

export function NotificationChoicesView({ read, reload }: NotificationChoicesProps) {
  const [choices, setChoices] = useLocalCopy(read)
  // Keys join way and event, as in 'email:' followed by the event, so saving an event for email
  // doesn't mark the same event as busy under the pop-ups.
  const { pending, run } = usePending<string>()
  const [problem, setProblem] = useState<string>()

  async function choose(way: Way, event: string, on: boolean) {
    // Builds on the latest choices and replaces a single event of a single way, so switches
    // pressed close together don't undo each other.
    const show = (shown: boolean) => setChoices(now => ({ ...now, [way]: { ...now[way], [event]: shown } }))
    setProblem(undefined)
    // Moves the switch before the save is answered, so the press is seen at once.
    show(on)
    const answer = await answered(() => window.vellora.settings.chooseNotification(event, { [way]: on }))
    // A failed save puts back the opposite of what was pressed: turning a switch on shows true,
    // then false again. A good save sets the value once more, in case the copy changed during the
    // wait.
    show(answer.ok ? on : !on)
    if (!answer.ok) setProblem(answer.message)
    // A read that began before the press would put the old choice back.
    reload()
  }

  return (
    <>
      <p className="vl-muted">
        {t('Every notification always lands in the bell. These are the only choices you have.')}
      </p>
      {WAYS.map(({ way, ...section }) => (
        <ChoiceSection
          key={way}
          {...section}
          choices={choices[way]}
          isSaving={event => pending.has(`${way}:${event}`)}
          onChoose={(event, on) => void run([`${way}:${event}`], () => choose(way, event, on))}
        />
      ))}
      <div className="settings-kept-in-view">
        <Problem message={problem} />
      </div>
    </>
  )
}

/**
 * The section isn't told its way: the parent has already bound it into choices, isSaving and
 * onChoose, which leaves only the event to pass.
 */
type ChoiceSectionProps = Omit<(typeof WAYS)[number], 'way'> & {
  readonly choices: NotificationChoices[Way]
  readonly isSaving: (event: string) => boolean
  readonly onChoose: (event: string, on: boolean) => void
}

/**
 * An event that isFree turns down gets a lock and 'Always' in place of a switch. An event with no
 * entry in choices shows as off, since only true counts as on.
 */
export function ChoiceSection({
  name,
  title,
  rows,
  isFree,
  choices,
  isSaving,
  onChoose,
}: ChoiceSectionProps) {
  return (
    <section aria-label={t(title)}>
      <SectionHead title={t(title)} size="card" />
      <RowList>
        {rows.map(row => (
          <Row key={row.event} title={t(row.title)} note={t(row.who)}>
            {isFree(row.event) ? (
              <Switch
                on={choices[row.event] === true}
                label={`${t(name)}: ${t(row.title)}`}
                busy={isSaving(row.event)}
                onChange={on => onChoose(row.event, on)}
              />
            ) : (
              <span className="settings-always vl-small vl-muted">
                <Icon name="lock" size={14} />
                {t('Always')}
              </span>
            )}
          </Row>
        ))}
      </RowList>
    </section>
  )
}
