import { DAY_MS } from '@vellora/records/core/calendar-days.ts'
import { isRecordId } from '@vellora/records/core/record-id.ts'
import { t, tn } from '@vellora/records/core/words.ts'
import { type BellInvitation, waitingInvitations } from '@vellora/records/notifications/notification-bell.ts'
import { type FirstRun, KEPT_STEPS, SKIPPABLE_STEPS } from '@vellora/records/people/first-run.ts'
import type { MyPage } from '@vellora/records/people/my-pages.ts'
import type { MemberAccess } from '@vellora/records/people/page.ts'
import { accessWords } from './access-words.ts'

/** What the wizard knows beside its record. */
export type FirstRunFacts = { readonly aiConnected: boolean; readonly channelsConnected: number }

export type FirstRunEvent =
  | { readonly kind: 'continue' | 'skip' | 'back' }
  | { readonly kind: 'go_to'; readonly step: Step }
  | { readonly kind: 'page_made' | 'page_joined' | 'pipeline_made'; readonly id: string }

export const RAIL_STEPS = ['signup', 'ai', 'page', 'channels', 'pipeline'] as const
export type RailStep = (typeof RAIL_STEPS)[number]

/** A step on the rail beside the start screens and the wizard. */
export type RailEntry = {
  readonly step: RailStep
  readonly name: string
  readonly state: 'now' | 'done' | 'todo' | 'skip' | 'off'
}

/** An Invitation that the person may accept in place of making a Page. */
export type JoinRow = Pick<BellInvitation, 'id' | 'page'> &
  Readonly<Record<'title' | 'invitedBy' | 'article' | 'access' | 'youWill' | 'expires', string>>

type Step = FirstRun['step']
type KnownPage = Pick<MyPage, 'id' | 'access'>

const ROUTES: Readonly<Record<FirstRun['route'], readonly Step[]>> = {
  own: KEPT_STEPS,
  joined: ['ai', 'page', 'done'],
}

const NOTHING_CONNECTED: FirstRunFacts = { aiConnected: false, channelsConnected: 0 }
const FRESH_RUN: FirstRun = { step: 'ai', route: 'own', skipped: [] }

const RAIL_NAMES: Readonly<Record<RailStep, string>> = {
  signup: 'Your account',
  ai: 'AI Account',
  page: 'Your Page',
  channels: 'Channels',
  pipeline: 'First Pipeline',
}

const YOU_WILL: Readonly<Record<MemberAccess, string>> = {
  viewer: "You'll see the Page's Posts, Calendar and Stats.",
  editor: "You'll make and approve its Posts and change its Pipelines.",
  manager: "You'll run the Page: its Posts, Channels, Members and settings.",
}

/** Without a record, somebody who manages a Page has been through the wizard on another Computer. */
export function needsFirstRun(kept: FirstRun | undefined, pages: readonly KnownPage[]): boolean {
  return kept ? kept.step !== 'done' : pages.every(({ access }) => access !== 'manager')
}

/** Brings a record in line with the person's Pages: drops a Page that is gone, and adopts one they are on. */
export function firstRunFor(kept: FirstRun | undefined, pages: readonly KnownPage[]): FirstRun {
  const run = kept ?? FRESH_RUN
  if (run.step === 'done' || pages.some(({ id }) => id === run.pageId)) return run
  const [first] = pages
  if (!first && run.pageId === undefined && (run.step === 'ai' || run.step === 'page')) return run
  return {
    step: run.step === 'ai' ? 'ai' : 'page',
    route: !first || first.access === 'manager' ? 'own' : 'joined',
    skipped: run.skipped.filter(step => step === 'ai'),
    ...(first && { pageId: first.id }),
  }
}

/** Returns the same record when the event changes nothing. */
export function nextFirstRunStep(run: FirstRun, event: FirstRunEvent, facts: FirstRunFacts): FirstRun {
  const { step, skipped } = run
  if (step === 'done' || ('id' in event && !isRecordId(event.id))) return run
  switch (event.kind) {
    case 'continue':
      return isFulfilled(step, run, facts) ? { ...run, step: stepAfter(run) } : run
    case 'skip': {
      if (step === 'page') return run
      const withStep = SKIPPABLE_STEPS.filter(each => each === step || skipped.includes(each))
      return { ...run, step: stepAfter(run), skipped: isFulfilled(step, run, facts) ? skipped : withStep }
    }
    case 'back': {
      const before = KEPT_STEPS[KEPT_STEPS.indexOf(step) - 1]
      return before ? { ...run, step: before } : run
    }
    case 'go_to':
      return comesBefore(event.step, step) ? { ...run, step: event.step } : run
    case 'page_made':
      return { step: 'channels', route: 'own', skipped, pageId: event.id }
    case 'page_joined':
      return {
        step: 'done',
        route: 'joined',
        skipped: skipped.filter(each => each === 'ai'),
        pageId: event.id,
      }
    case 'pipeline_made':
      return step === 'pipeline' ? { ...run, pipelineId: event.id } : run
  }
}

/** The rail's five steps; without a record the person has not signed up yet. */
export function firstRunRail(run?: FirstRun, facts: FirstRunFacts = NOTHING_CONNECTED): RailEntry[] {
  return RAIL_STEPS.map(step => ({ step, name: t(RAIL_NAMES[step]), state: railState(step, run, facts) }))
}

/** The Invitations that can still be accepted, the oldest first. */
export function joinInvitationRows(
  invitations: readonly BellInvitation[],
  now: number,
  pages: readonly { readonly id: string }[] = [],
): readonly JoinRow[] {
  return waitingInvitations(invitations, pages)
    .filter(({ expiresAt }) => Date.parse(expiresAt) > now)
    .toSorted((first, second) => Date.parse(first.sentAt) - Date.parse(second.sentAt))
    .map(({ id, page, access, invitedBy, expiresAt }) => ({
      id,
      page,
      title: t('Join {name}', { name: page.name }),
      invitedBy: invitedBy ? `@${invitedBy.username}` : t('Someone'),
      article: access === 'editor' ? 'an' : 'a',
      access: accessWords(access),
      youWill: t(YOU_WILL[access]),
      expires: expiryWords(Date.parse(expiresAt) - now),
    }))
}

function railState(step: RailStep, run: FirstRun | undefined, facts: FirstRunFacts): RailEntry['state'] {
  if (!run) return step === 'signup' ? 'now' : 'todo'
  if (step === 'signup') return 'done'
  if (!ROUTES[run.route].includes(step)) return 'off'
  if (run.step === step) return 'now'
  if (run.skipped.some(skipped => skipped === step) && !isFulfilled(step, run, facts)) return 'skip'
  return comesBefore(step, run.step) ? 'done' : 'todo'
}

function isFulfilled(step: Exclude<Step, 'done'>, run: FirstRun, facts: FirstRunFacts): boolean {
  return {
    ai: facts.aiConnected,
    page: run.pageId !== undefined,
    channels: facts.channelsConnected > 0,
    pipeline: run.pipelineId !== undefined,
  }[step]
}

function stepAfter({ step, route }: FirstRun): Step {
  return ROUTES[route].find(later => comesBefore(step, later)) ?? 'done'
}

function comesBefore(first: Step, second: Step): boolean {
  return KEPT_STEPS.indexOf(first) < KEPT_STEPS.indexOf(second)
}

function expiryWords(leftMs: number): string {
  if (leftMs < DAY_MS) return t('It runs out in less than a day.')
  return tn(Math.round(leftMs / DAY_MS), 'It runs out in {count} day.', 'It runs out in {count} days.')
}
