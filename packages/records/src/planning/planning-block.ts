import { type ReadResult, unreadable } from '../core/parsed.ts'
import { replyBlock } from '../core/reply-block.ts'
import { t } from '../core/words.ts'

export const PLAN_OPEN = '<vellora-plan>'
export const PLAN_CLOSE = '</vellora-plan>'

/** The agent's answer when the Member wants the video they like in their Posts after all. */
export const USE_VIDEO_BLOCK = `${PLAN_OPEN}{"useVideo":true}${PLAN_CLOSE}`

const CARDS_START = /^\s*\{\s*"proposals"/

/** What the Member sees of a reply: the words before its plan. */
export function planningVisibleText(reply: string): string {
  return (replyBlock(reply, PLAN_OPEN, PLAN_CLOSE)?.before ?? reply).trim()
}

/** Whether a reply, which may still be being written, has come to its plan. */
export function planningBlockOpened(reply: string): boolean {
  return reply.includes(PLAN_OPEN)
}

/** Whether the agent has begun to write proposal cards. */
export function planningCardsOpened(reply: string): boolean {
  return CARDS_START.test(replyBlock(reply, PLAN_OPEN, PLAN_CLOSE)?.inside ?? '')
}

/** What stands in a reply's plan block, or why that can't be used; `undefined` without a block. */
export function blockOf(reply: string): ReadResult<string> | undefined {
  const block = replyBlock(reply, PLAN_OPEN, PLAN_CLOSE)
  if (!block) return undefined
  if (block.after === undefined) return unreadable(t('it stopped before the plan was finished'))
  return block.after.includes(PLAN_OPEN)
    ? unreadable(t('it held more than one plan'))
    : { ok: true, value: block.inside }
}

/** The sentence that stands in place of an answer whose plan can't be used. */
export function unusable(reason: string): string {
  return t('The agent answered with a plan Vellora could not use: {reason}.', { reason })
}
