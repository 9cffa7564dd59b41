import {
  fieldsOf,
  isNumber,
  isOneOf,
  isRecord,
  isText,
  isTime,
  isWholeBetween,
  type ReadResult,
  unreadable,
} from '../core/parsed.ts'
import { isRecordId } from '../core/record-id.ts'
import { t } from '../core/words.ts'
import type { CostTool } from '../costs/cost-tools.ts'
import type { NamedUser } from '../people/named-user.ts'
import type { Autonomy } from '../posts/post-states.ts'
import { type AutopilotOk, readAutopilotOk } from './autopilot-cost.ts'

/** Autopilot opens when this many of a Pipeline's last Posts needed nothing from a person. */
export const UNLOCK_NEEDED_NOTHING = 3
export const UNLOCK_LAST_POSTS = 5

/** So many Posts in a row in trouble, and Autopilot switches itself off. */
export const SAFETY_STOP_AFTER = 2

export const SWITCH_ON_REFUSALS = ['closed', 'locked', 'no_computer', 'already_on'] as const
export type SwitchOnRefusal = (typeof SWITCH_ON_REFUSALS)[number]

export const STOP_REASONS = [
  'checks',
  'publish',
  'expired',
  'mixed',
  'maker_left',
  'maker_not_editor',
] as const
export type AutopilotStopReason = (typeof STOP_REASONS)[number]

/** How many of a Pipeline's last Posts needed nothing from a person, up to as many as are needed. */
export type AutopilotLock = { readonly good: number }

/** Who has Autopilot on, and what they said OK to. */
export type AutopilotOn = {
  readonly maker: NamedUser
  readonly since: string
  readonly ok: AutopilotOk
}

/** A Pipeline whose Posts this Computer is to pick up. */
export type PickUpsRow = {
  readonly pageId: string
  readonly pipelineId: string
  readonly ok: AutopilotOk
  readonly postIds: readonly string[]
  /** There when the evening pick-up asks, not Autopilot. */
  readonly by?: 'evening'
}

export type AutopilotPickUps = {
  readonly pipelines: readonly PickUpsRow[]
  /** How many rows could not be read. */
  readonly skipped: number
  readonly readAgainAt?: string
}

/** A Pipeline of which nothing is picked up until its Maker says OK to a higher cost. */
export type CostRiseRequest = Omit<PickUpsRow, 'postIds'> & {
  /** The tools whose cost rose. */
  readonly tools: readonly CostTool[]
  readonly now: AutopilotOk
  readonly text: string
}

export type AutopilotStop = {
  readonly reason: AutopilotStopReason
  readonly at: string
  readonly maker: NamedUser | null
  /** The Posts in trouble for which it stopped, each with what happened to it. */
  readonly posts: readonly {
    readonly id: string
    readonly name: string
    readonly slotAt: string
    readonly what: string
  }[]
}

/** What is known about a refusal: the Pipeline's count, or who has Autopilot on. */
export type RefusalFacts = { readonly good?: number; readonly maker?: string }

export function readAutopilotLock(value: unknown): AutopilotLock | null {
  const { good } = fieldsOf(value)
  return isWholeBetween(good, 0, UNLOCK_NEEDED_NOTHING) ? { good } : null
}

export function autopilotUnlocked({ good }: AutopilotLock): boolean {
  return good >= UNLOCK_NEEDED_NOTHING
}

/** Whether a Member may switch Autopilot on; its Maker may do so again, to say OK to a new cost. */
export function checkSwitchOn({
  lock,
  isComputer,
  autonomy,
  maker,
  asker,
}: {
  readonly lock: AutopilotLock | null
  readonly isComputer: boolean
  readonly autonomy: Autonomy
  /** The username of the Member who has it on. */
  readonly maker: string | null
  readonly asker: string
}):
  | { readonly ok: true; readonly again: boolean }
  | { readonly ok: false; readonly refusal: SwitchOnRefusal } {
  if (!lock) return { ok: false, refusal: 'closed' }
  if (!isComputer) return { ok: false, refusal: 'no_computer' }
  if (autonomy === 'autopilot' && maker !== null) {
    return maker === asker ? { ok: true, again: true } : { ok: false, refusal: 'already_on' }
  }
  return autopilotUnlocked(lock) ? { ok: true, again: false } : { ok: false, refusal: 'locked' }
}

export function readSwitchOnRefused(
  body: unknown,
): ({ readonly refusal: SwitchOnRefusal } & RefusalFacts) | null {
  const { error, good, maker } = fieldsOf(body)
  if (!isOneOf(SWITCH_ON_REFUSALS, error)) return null
  return {
    refusal: error,
    ...(isNumber(good) && { good }),
    ...(typeof maker === 'string' && { maker }),
  }
}

export function switchOnRefusalText(refusal: SwitchOnRefusal, { good, maker }: RefusalFacts = {}): string {
  switch (refusal) {
    case 'closed':
      return t('Autopilot is not open yet.')
    case 'locked':
      return t('Autopilot opens when {needed} of the last {last} Posts needed nothing from you.{value}', {
        needed: UNLOCK_NEEDED_NOTHING,
        last: UNLOCK_LAST_POSTS,
        value: good === undefined ? '' : t(' This Pipeline has {good}.', { good }),
      })
    case 'no_computer':
      return t(
        'Autopilot is switched on from the Vellora app on a computer, because that computer makes its Posts.',
      )
    case 'already_on':
      return t(
        "{value} makes this Pipeline's Posts on Autopilot already. Switch it off first to make them yourself.",
        { value: maker ? `@${maker}` : t('Another Member') },
      )
  }
}

export function readAutopilotOn(value: unknown): AutopilotOn | null {
  const { maker: storedMaker, since, ok: storedOk } = fieldsOf(value)
  const maker = readMaker(storedMaker)
  const ok = readAutopilotOk(storedOk)
  return maker && ok && isTime(since) ? { maker, since, ok } : null
}

/** Reads what this Computer is to pick up. A row that does not read is counted and left out. */
export function readAutopilotPickUps(body: unknown): ReadResult<AutopilotPickUps> {
  const { pipelines, evening, readAgainAt } = fieldsOf(body)
  if (!Array.isArray(pipelines)) {
    return unreadable(t("The online service's answer is not a list of Autopilot Pipelines."))
  }
  const rows = [
    ...Array.from(pipelines, row => readPickUpsRow(row)),
    ...(Array.isArray(evening) ? Array.from(evening, row => readPickUpsRow(row, 'evening')) : []),
  ]
  const read = rows.filter(row => row !== null)
  return {
    ok: true,
    value: {
      pipelines: read,
      skipped: rows.length - read.length,
      ...(isTime(readAgainAt) && { readAgainAt }),
    },
  }
}

export function isStopReason(value: unknown): value is AutopilotStopReason {
  return isOneOf(STOP_REASONS, value)
}

export function readAutopilotStop(value: unknown): AutopilotStop | null {
  const { reason, at, maker, posts } = fieldsOf(value)
  if (!isStopReason(reason) || !isTime(at) || !Array.isArray(posts)) return null
  const readPosts = Array.from(posts, readStopPost).filter(post => post !== null)
  return readPosts.length === posts.length ? { reason, at, maker: readMaker(maker), posts: readPosts } : null
}

/** Its ids name folders and parts of addresses, so they have to be ids. */
function readPickUpsRow(value: unknown, by?: 'evening'): PickUpsRow | null {
  if (!isRecord(value)) return null
  const { pageId, pipelineId, postIds } = value
  const ok = readAutopilotOk(value.ok)
  if (!ok || !isRecordId(pageId) || !isRecordId(pipelineId) || !Array.isArray(postIds)) return null
  const ids = Array.from(postIds).filter(isRecordId)
  if (ids.length < postIds.length) return null
  return { pageId, pipelineId, ok, postIds: ids, ...(by && { by }) }
}

function readMaker(value: unknown): NamedUser | null {
  const { id, username } = fieldsOf(value)
  return isText(id) && isText(username) ? { id, username } : null
}

function readStopPost(value: unknown): AutopilotStop['posts'][number] | null {
  const { id, name, slotAt, what } = fieldsOf(value)
  return isText(id) && isText(name) && isText(what) && isTime(slotAt) ? { id, name, slotAt, what } : null
}
