import { fieldsOf, isOneOf, isRecord, type ReadResult, type RuleResult, unreadable } from '../core/parsed.ts'
import { t } from '../core/words.ts'
import { type EventChoice, type NotificationRow, POP_UP_EVENTS, popUpChoice } from './notification-pop-up.ts'
import { PHONE_PUSH_EVENTS, phonePushChoice } from './phone-push.ts'

/** The kinds that go out by e-mail. */
export const EMAIL_ROWS = [
  { event: 'post_needs_approval', title: 'Post waiting for approval', who: 'Editors and Managers' },
  {
    event: 'post_unclaimed_reminder',
    title: 'Unclaimed reminder, 24 h before its Slot',
    who: 'Editors and Managers · one email per Page per day',
  },
  { event: 'post_failed', title: 'Post failed', who: 'The Maker and Managers' },
  {
    event: 'tiktok_draft_to_finish',
    title: 'TikTok draft to finish',
    who: 'The Maker · the caption to copy on your phone',
  },
  { event: 'channel_login_expired', title: 'Channel login expired', who: 'Managers' },
  { event: 'autopilot_stopped', title: 'Autopilot switched itself off', who: 'The Maker and Managers' },
  {
    event: 'autopilot_computer_off',
    title: 'Turn your Computer on',
    who: 'The Maker · the next Autopilot Post is not made 12 h before its Slot',
  },
  { event: 'invitation_received', title: 'Invitation received', who: 'The invited person' },
  { event: 'weekly_summary', title: 'Weekly summary, Sunday 09:00', who: 'Every Member' },
  {
    event: 'autopilot_report',
    title: 'Autopilot report, daily then weekly',
    who: 'The Maker and Managers',
  },
] as const satisfies readonly NotificationRow[]

export const EMAIL_EVENTS = EMAIL_ROWS.map(row => row.event)
export const EMAIL_UNMUTABLE_EVENTS = ['channel_login_expired', 'autopilot_stopped'] as const

type Choices = Readonly<Record<string, boolean>>

/** A person's choices: for each way out, which kinds are on. */
export type NotificationChoices = {
  readonly email: Choices
  readonly popUp: Choices
  readonly phonePush: Choices
}

/** A change of one kind's choices; what it leaves out stays. */
export type NotificationChoice = {
  readonly event: string
  readonly email?: boolean
  readonly popUp?: boolean
  readonly phonePush?: boolean
}

const REFUSAL_TEXTS = {
  bad_request: 'Choose on or off.',
  no_email: 'That kind of Notification is not sent by email.',
  no_pop_up: 'That kind of Notification does not pop up on this computer.',
  no_phone_push: 'That kind of Notification is not pushed to your phone.',
  cannot_be_muted:
    'A Channel login that expired and Autopilot switching itself off always tell you, and so does a Post that failed on this computer and your phone, so they stay on.',
}
export type NotificationChoiceRefusal = keyof typeof REFUSAL_TEXTS

export function emailCanBeMuted(event: string): boolean {
  return !isOneOf(EMAIL_UNMUTABLE_EVENTS, event)
}

export function notificationChoice(
  event: string,
  asked: unknown,
): RuleResult<NotificationChoice, NotificationChoiceRefusal> {
  const { email, popUp, phonePush } = fieldsOf(asked)
  const isNothing = email === undefined && popUp === undefined && phonePush === undefined
  if (isNothing || !isSwitch(email) || !isSwitch(popUp) || !isSwitch(phonePush)) {
    return { ok: false, rule: 'bad_request' }
  }
  const halves = [
    email === undefined ? undefined : emailChoice(event, email),
    popUp === undefined ? undefined : popUpChoice(event, popUp),
    phonePush === undefined ? undefined : phonePushChoice(event, phonePush),
  ]
  for (const half of halves) if (half?.ok === false) return half
  return {
    ok: true,
    value: {
      event,
      ...(email !== undefined && { email }),
      ...(popUp !== undefined && { popUp }),
      ...(phonePush !== undefined && { phonePush }),
    },
  }
}

export function notificationChoiceRefusalText(refusal: NotificationChoiceRefusal): string {
  return t(REFUSAL_TEXTS[refusal])
}

export function readNotificationChoices(body: unknown): ReadResult<NotificationChoices> {
  const { email, popUp, phonePush } = fieldsOf(body)
  if (!isRecord(email) || !isRecord(popUp) || !isRecord(phonePush)) {
    return unreadable(
      t("The online service's answer does not list the choices for email, pop-ups and phone pushes."),
    )
  }
  const emails = readChoices(EMAIL_EVENTS, email, event =>
    t('The email choice for {event} is missing.', { event }),
  )
  const popUps = readChoices(POP_UP_EVENTS, popUp, event =>
    t('The pop-up choice for {event} is missing.', { event }),
  )
  const pushes = readChoices(PHONE_PUSH_EVENTS, phonePush, event =>
    t('The phone push choice for {event} is missing.', { event }),
  )
  const problems = [emails, popUps, pushes].flatMap(read => read.problems)
  return problems.length > 0
    ? { ok: false, problems }
    : { ok: true, value: { email: emails.choices, popUp: popUps.choices, phonePush: pushes.choices } }
}

function emailChoice(event: string, on: boolean): RuleResult<EventChoice, 'no_email' | 'cannot_be_muted'> {
  if (!isOneOf(EMAIL_EVENTS, event)) return { ok: false, rule: 'no_email' }
  return on || emailCanBeMuted(event)
    ? { ok: true, value: { event, on } }
    : { ok: false, rule: 'cannot_be_muted' }
}

function isSwitch(value: unknown): value is boolean | undefined {
  return value === undefined || typeof value === 'boolean'
}

function readChoices(
  events: readonly string[],
  given: Readonly<Record<string, unknown>>,
  sentenceOf: (event: string) => string,
) {
  const choices: Record<string, boolean> = {}
  const problems: string[] = []
  for (const event of events) {
    const choice = given[event]
    if (typeof choice === 'boolean') choices[event] = choice
    else problems.push(sentenceOf(event))
  }
  return { choices, problems }
}
