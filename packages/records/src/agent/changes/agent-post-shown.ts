import { platformName } from '../../channels/channel.ts'
import { WAITING_FIX_WHYS } from '../../checks/fixes/after-checks.ts'
import type { FixCostLine } from '../../checks/fixes/fix-costs.ts'
import { quoted } from '../../core/agent-quoted.ts'
import {
  fieldsOf,
  firstRead,
  isBoolean,
  isCount,
  isText,
  isTime,
  isTimeOrNull,
  isWholePositive,
} from '../../core/parsed.ts'
import {
  by,
  oneOf,
  optional,
  orElse,
  orNull,
  type Read,
  type RecordOf,
  readerOf,
  stringUpTo,
  textUpTo,
  wholeListOf,
} from '../../core/shape.ts'
import { COST_TOOL_NAMES, COST_TOOL_UNITS, COST_TOOLS, isCostTool } from '../../costs/cost-tools.ts'
import { costNumber } from '../../costs/cost-words.ts'
import { type CostWait, isAmount, readCostWait } from '../../making/paid/cost-wait.ts'
import { type RemakeFacts, readRemakeFacts } from '../../making/remake-place.ts'
import type { ApprovedPost } from '../../post-sheet/changes/approval-rules.ts'
import type { PostVersion } from '../../post-sheet/post-version.ts'
import { FACEBOOK_CAPTION_LIMIT } from '../../posts/captions/caption-rules.ts'
import { type CaptionKey, isCaptionKey } from '../../posts/captions/platform-texts.ts'
import { publishedCaption } from '../../posts/captions/published-captions.ts'
import { isPipelineFormat } from '../../posts/pipeline-format.ts'
import { postForAgent } from '../../posts/post-own-name.ts'
import {
  type ChangeEnd,
  cardReaderOf,
  notMadeAnswer,
  pressedAnswer,
  type RecordedPhase,
  readShownPost,
  undoableLine,
} from './agent-change-frame.ts'
import { type ChangePutBack, readNoPutBack, readPutBack } from './change-put-back.ts'
import { type GoesOutShown, readGoesOut } from './goes-out-shown.ts'

/** What the agent may ask for of the buttons at the foot of a Post's sheet. */
export const POST_SHEET_CHANGES = [
  'approve_post',
  'post_now',
  'redo_post',
  'edit_caption',
  'fix_post',
  'ok_cost',
] as const
export type PostSheetChange = (typeof POST_SHEET_CHANGES)[number]
export const isPostSheetChange = oneOf(POST_SHEET_CHANGES)

/** The most characters of a caption that the agent may give: Facebook takes the longest. */
export const CAPTION_GIVEN_MAX = FACEBOOK_CAPTION_LIMIT
/** The most characters of why an earlier fix stopped. */
export const FIX_REASON_MAX = 1000

const NOTE_MAX = 5000

/** What the cards of all six say of the Post, besides where it goes out. */
const FACTS = {
  post: by(readShownPost),
  version: isWholePositive,
  slotAt: isTime,
  publishAt: isTimeOrNull,
  /** A Check did not pass. */
  anyway: optional(oneOf([true])),
  /** Autopilot held it back for a person. */
  heldBack: optional(oneOf([true])),
  clip: optional(oneOf([true])),
  /** When a Clip goes out if it is approved now: its Pipeline's next free Slot. */
  clipAt: optional(isTime),
  /** The approval came after its time, and so sent it out. */
  postedNow: optional(oneOf([true])),
  format: optional(isPipelineFormat),
  /** Another one by the time of the press: the Post is not as it was shown. */
  stamp: optional(isText),
}
export type PostFactsShown = GoesOutShown & RecordOf<typeof FACTS>

const readCaptionChange = readerOf({
  key: isCaptionKey,
  /** The text that went out until now, and the new one. */
  before: isCaption,
  after: isCaption,
  /** What the Member wrote there before; null for the text that the Post was made with. */
  restore: orNull(isCaption),
})
export type CaptionChange = Read<typeof readCaptionChange>

const readFixShown = readerOf({
  why: oneOf(WAITING_FIX_WHYS),
  voice: isBoolean,
  reason: orNull(stringUpTo(FIX_REASON_MAX)),
  cost: wholeListOf(readerOf({ tool: isCostTool, amount: isAmount }), COST_TOOLS.length),
})

export type CostWaitShown = CostWait & { readonly creditCap: number | null }

/** How cards of earlier chats were meant. */
const KEPT_WITHOUT_PLACE: RemakeFacts = { at: 'here', maker: 'you' }
const REMAKE = orElse(by(readRemakeFacts), KEPT_WITHOUT_PLACE)

const readApproval = cardReaderOf(['approve_post'], FACTS)
const readPostNow = cardReaderOf(['post_now'], { ...FACTS, approving: optional(oneOf([true])) })
const readRedo = cardReaderOf(['redo_post'], { ...FACTS, note: textUpTo(NOTE_MAX), remake: REMAKE })
const readCaption = cardReaderOf(['edit_caption'], { ...FACTS, caption: by(readCaptionChange) })
const readFix = cardReaderOf(['fix_post'], { ...FACTS, fix: by(readFixShown), remake: REMAKE })
/** The Post's first Version may not be made yet. */
const readCostOk = cardReaderOf(['ok_cost'], { ...FACTS, version: isCount, wait: by(readCostWaitShown) })

const SHEET_READERS = [readApproval, readPostNow, readRedo, readCaption, readFix, readCostOk] as const

export type PostNowShown = Read<typeof readPostNow> & GoesOutShown
export type RedoShown = Read<typeof readRedo> & GoesOutShown
export type CaptionShown = Read<typeof readCaption> & GoesOutShown
export type PostSheetShown =
  | PostNowShown
  | RedoShown
  | CaptionShown
  | (Read<typeof readApproval | typeof readFix | typeof readCostOk> & GoesOutShown)

/** Puts back what a Version's caption was; null drops what a person wrote there. */
export type CaptionUndo = {
  readonly postId: string
  readonly version: number
  readonly key: CaptionKey
  readonly restore: string | null
}

export function readPostSheetShown(value: unknown): PostSheetShown | undefined {
  const card = firstRead<Read<(typeof SHEET_READERS)[number]>>(SHEET_READERS, value)
  const goesOut = card && readGoesOut(value)
  return goesOut && { ...card, ...goesOut }
}

export function readCaptionPutBack(
  value: unknown,
  card: PostSheetShown,
  stepsDone: number,
): ChangePutBack<CaptionUndo> | null | undefined {
  if (card.action !== 'edit_caption') return readNoPutBack(value)
  const { post, version, caption } = card
  return readPutBack(value, card, Math.min(stepsDone, 1), step => {
    const { postId, version: stepVersion, key, restore } = fieldsOf(step)
    const isCards = postId === post.id && stepVersion === version && key === caption.key
    return isCards && isCaptionOrNull(restore)
      ? { postId: post.id, version, key: caption.key, restore }
      : undefined
  })
}

/** An approval's card, once the online service has said when the Post goes out. */
export function approvedCard<Card extends PostFactsShown>(
  card: Card,
  { postedNow, scheduledFor }: Pick<ApprovedPost, 'postedNow' | 'scheduledFor'>,
): Card {
  return {
    ...card,
    ...(postedNow && { postedNow }),
    ...(card.clip && scheduledFor !== null && { clipAt: scheduledFor }),
  }
}

/** Whether the text that a card set still goes out, so that Undo may put back the one before. */
export function captionStillAsLeft(
  { version, caption }: CaptionShown,
  versions: readonly Pick<PostVersion, 'number' | 'captions' | 'editedCaptions'>[],
): boolean {
  const now = versions.find(({ number }) => number === version)
  return now !== undefined && publishedCaption(now, caption.key).trim() === caption.after.trim()
}

export function postSheetAgentAnswer(card: PostSheetShown, end: Omit<ChangeEnd, 'done'>): string {
  return end.outcome === 'done' ? pressedAnswer(doneForAgent(card)) : notMadeAnswer(end)
}

/** The card's line in the record of changes, without the time. `undoneAt` is a clock time. */
export function postSheetRecordLine(
  card: PostSheetShown,
  phase: RecordedPhase,
  pageName: string,
  undoneAt?: string,
): string {
  const post = `${postForAgent(card.post)} on the Page ${quoted(pageName)}`
  switch (card.action) {
    case 'approve_post':
      return `approved Version ${card.version} of ${post}. It cannot be undone: pulling it back from the schedule does that.`
    case 'post_now':
      return `${card.approving ? 'approved and ' : ''}posted ${post} now. It cannot be undone.`
    case 'redo_post':
      return `sent ${post} back with a note for a new Version. It cannot be undone.`
    case 'edit_caption':
      return captionLine(card, post, phase, undoneAt)
    case 'fix_post':
      return `sent ${post} back for its fix (Version ${card.version}). It cannot be undone: what the fix spends is spent.`
    case 'ok_cost':
      return `said OK to ${extraForAgent(card.wait)} more for ${post}. It cannot be undone: what is spent is spent.`
  }
}

/** Costs as the agent reads them: "12.5 Higgsfield credits and 2 HeyGen dollars". */
export function costForAgent(costs: readonly FixCostLine[]): string {
  return costs
    .map(({ tool, amount }) => {
      const figure = costNumber(amount)
      const unit = figure === '1' ? COST_TOOL_UNITS[tool].replace(/s$/, '') : COST_TOOL_UNITS[tool]
      return `${figure} ${COST_TOOL_NAMES[tool]} ${unit}`
    })
    .join(' and ')
}

function readCostWaitShown(value: unknown): CostWaitShown | undefined {
  const { creditCap } = fieldsOf(value)
  const wait = readCostWait(value)
  return wait.ok && (creditCap === null || isAmount(creditCap)) ? { ...wait.value, creditCap } : undefined
}

function isCaption(value: unknown): value is string {
  return typeof value === 'string' && value.length <= CAPTION_GIVEN_MAX
}

function isCaptionOrNull(value: unknown): value is string | null {
  return value === null || isCaption(value)
}

function doneForAgent(card: PostSheetShown): string {
  const post = postForAgent(card.post)
  switch (card.action) {
    case 'approve_post':
      return `Vellora approved Version ${card.version} of ${post}. The card says when it goes out: say it in one short line at most.`
    case 'post_now':
      return `Vellora ${card.approving ? 'approved and ' : ''}is posting ${post} now, on ${card.platforms.map(platformName).join(', ')}. The card says so: one short line at most.`
    case 'redo_post':
      return `Vellora sent ${post} back with the note: a new Version is being made. The card says so: one short line at most.`
    case 'edit_caption':
      return `Vellora saved the new ${card.caption.key} text of ${post}, on Version ${card.version}. The card has Undo, which puts the text before back: say it in one short line at most.`
    case 'fix_post': {
      const { cost } = card.fix
      const costs = cost.length === 0 ? '' : `, which is expected to cost ${costForAgent(cost)}`
      return `Vellora sent ${post} back for its fix${costs}, and a new Version comes back for approval. The card says so: one short line at most.`
    }
    case 'ok_cost':
      return `Vellora gave the Member's OK to ${extraForAgent(card.wait)} more for ${post}: it carries on being made on this computer. The card says so: one short line at most.`
  }
}

function captionLine(
  { caption, version }: CaptionShown,
  post: string,
  phase: RecordedPhase,
  undoneAt?: string,
): string {
  const text = `the ${caption.key} text of ${post}`
  const what = `changed ${text} (Version ${version})`
  switch (phase) {
    case 'done':
      return undoableLine(what, phase)
    case 'failed':
      return `tried to change ${text}, and it could not be saved.`
    case 'undone': {
      const at = undoneAt === undefined ? '' : ` at ${undoneAt}`
      return `${what}. The Member put the text before back with Undo${at}, so nothing of it stands.`
    }
    case 'undo_failed':
      return `${what}. Undo could not put the text before back, so it still stands.`
  }
}

function extraForAgent({ tool, extra }: CostWaitShown): string {
  return costForAgent([{ tool, amount: extra }])
}
