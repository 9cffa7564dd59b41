/*
 * Prepares, reads back and words the two cards that set a Pipeline to work: making it live and
 * switching its Autopilot on. Each prepare function finds the Pipeline in the Page's list, runs
 * the matching rule check, and returns either a card or a refusal with a sentence for the Member.
 * Texts are shortened while a card is built, because the readers turn down a card with a longer
 * one. For Autopilot the card carries a receipt of what one Post costs, which can be compared with
 * the current cost to see whether the OK still fits.
 */
import { platformName } from '../../channels/channel.ts'
import { QUOTED_NOTE, quoted } from '../../core/agent-quoted.ts'
import { shortened } from '../../core/cut-text.ts'
import { firstRead, isNotNegative, isTime, trimmedText, unreadable } from '../../core/parsed.ts'
import { isRecordId } from '../../core/record-id.ts'
import { sameJson } from '../../core/same-json.ts'
import {
  by,
  ifGiven,
  oneOf,
  onlyIf,
  optional,
  orNull,
  type Read,
  readerOf,
  textUpTo,
  wholeListOf,
} from '../../core/shape.ts'
import type { CostOkReceipt } from '../../costs/cost-ok.ts'
import { isCostTool } from '../../costs/cost-tools.ts'
import { checkSwitchOn, switchOnRefusalText } from '../../making/autopilot.ts'
import type { AutopilotOk } from '../../making/autopilot-cost.ts'
import { SLOTS_KEPT_FILLED } from '../../pipelines/cadence/slot-fill.ts'
import { nextMoments } from '../../pipelines/cadence/slots.ts'
import { isPastEndDate } from '../../pipelines/end-date.ts'
import type { PipelineSettings } from '../../pipelines/pipeline-settings.ts'
import type { PipelineEntry, PipelinesList } from '../../pipelines/pipelines-list.ts'
import { checkGoLive, goLiveProblemText, type TrialPost } from '../../pipelines/trial-post.ts'
import { isAutonomy } from '../../posts/post-states.ts'
import {
  type ChangeEnd,
  type ChangeInputs,
  type ChangeRefusal,
  cardReaderOf,
  notMadeAnswer,
  notShown,
  okPressedAnswer,
  type PreparedCard,
  type ReadAsked,
} from './agent-change-frame.ts'
import { costForAgent } from './agent-post-shown.ts'
import type { CardKind } from './card-kind.ts'
import { readNoPutBack } from './change-put-back.ts'

export const PIPELINE_LIVE_CHANGES = ['go_live', 'switch_autopilot_on'] as const
export type PipelineLiveChange = (typeof PIPELINE_LIVE_CHANGES)[number]
/**
 * Narrows a plain name to one of the two changes, so readPipelineLiveAsked can leave other names
 * alone.
 */
export const isPipelineLiveChange = oneOf(PIPELINE_LIVE_CHANGES)

export const AUTOPILOT_COST_CHANGED =
  'What a Post of this Pipeline costs has changed since this card was drawn, so Autopilot was not switched on. Ask again to see the new cost.'

/**
 * The limits for reading a card back. Texts that may run long are cut to fit while it is made;
 * lists are not cut, so one with more than 20 items makes the card unreadable.
 */
const TEXT_MAX = 300
const LIST_MAX = 20
/** Amounts closer than this are the same. */
const SAME_COST = 0.000001

const NOT_ON_PAGE = notShown(
  "That is not one of this Page's Pipelines: read_pipelines gives them and their ids.",
)

/**
 * amount is the text the Member sees, while need is the number that costs are compared by.
 */
const readShownTotal = readerOf({ tool: isCostTool, toolName: isShort, amount: isShort, need: isNotNegative })
const readShownLine = readerOf({
  tool: isCostTool,
  toolName: isShort,
  step: isShort,
  job: isShort,
  amount: isShort,
  balance: isShort,
  fixes: optional(oneOf([true])),
})
/**
 * Both the builder, shownReceipt, and this reader must agree on the fields: one added to the card
 * but not here would be missing from ReceiptShown.
 */
const readReceipt = readerOf({
  lines: shortListOf(readShownLine),
  totals: shortListOf(readShownTotal),
  /** A sentence for each Credit cap that a Post needs more than. */
  overCaps: ifGiven(shortListOf(onlyIf(isShort))),
  free: orNull(by(readerOf({ title: isShort, steps: isShort }))),
})
/** What one Post costs, as the Member says OK to it. */
export type ReceiptShown = Read<typeof readReceipt>

const readPipeline = readerOf({ id: isRecordId, name: textUpTo(TEXT_MAX) })

/**
 * This reader and readAutopilotShown accept different actions, so a stored card fits at most one
 * of them, and its action tells the two types apart.
 */
const readGoLiveShown = cardReaderOf(['go_live'], {
  pipeline: by(readPipeline),
  autonomy: isAutonomy,
  /** A line for each Channel. */
  goesTo: shortListOf(onlyIf(isShort)),
  /** When its next Posts go out. */
  slots: shortListOf(onlyIf(isTime)),
  timeZone: isShort,
  clips: optional(oneOf([true])),
})
export type GoLiveShown = Read<typeof readGoLiveShown>

const readAutopilotShown = cardReaderOf(['switch_autopilot_on'], {
  pipeline: by(readPipeline),
  receipt: by(readReceipt),
  /** Autopilot is on, and its Maker says OK to a new cost. */
  again: optional(oneOf([true])),
})
export type AutopilotShown = Read<typeof readAutopilotShown>

export type PipelineLiveShown = GoLiveShown | AutopilotShown

export type PipelineLiveAsked = { readonly action: PipelineLiveChange; readonly pipeline: string }

/**
 * The part of a fresh receipt needed to prepare a card. shortfalls and canOk decide whether there
 * is a card, and are not kept on it.
 */
type ReceiptNow = Pick<CostOkReceipt, 'lines' | 'free' | 'totals' | 'overCaps' | 'shortfalls' | 'canOk'>

/**
 * Both changes share one set of functions, which branch on the card's action where they differ.
 * readNoPutBack stands in the put-back place because neither change is undone from its card.
 */
export const PIPELINE_LIVE_CARDS: CardKind<PipelineLiveShown, PipelineLiveAsked> = {
  readAsked: readPipelineLiveAsked,
  readShown: readPipelineLiveShown,
  answer: pipelineLiveAgentAnswer,
  line: (card, { pageName }) => pipelineLiveRecordLine(card, pageName),
  readPutBack: readNoPutBack,
}

/**
 * Checks only the form of the id. Whether the Pipeline belongs to this Page is settled when the
 * card is prepared, against the list.
 */
export function readPipelineLiveAsked(name: string, given: ChangeInputs): ReadAsked<PipelineLiveAsked> {
  if (!isPipelineLiveChange(name)) return undefined
  const pipeline = trimmedText(given.pipeline)
  return isRecordId(pipeline)
    ? { ok: true, value: { action: name, pipeline } }
    : unreadable(
        `The change ${name} takes pipeline: the Pipeline's id, from the pipelines tool's read_pipelines.`,
      )
}

/** `trial` is the Pipeline's test Post; one made from Clips has none. */
export function prepareGoLive(
  { pipeline: id }: Pick<PipelineLiveAsked, 'pipeline'>,
  list: PipelinesList,
  trial: Pick<TrialPost, 'state'> | null,
  now: number,
): PreparedCard<GoLiveShown> {
  const { pageId, pageTimeZone } = list
  const entry = entryOf(list, id)
  if (!entry) return NOT_ON_PAGE
  const { name, state, channels, cadence, endsOn, autonomy, format, madeFrom } = entry
  // Every fact the rule needs is gathered here, with the end date judged in the Page's time zone
  // rather than the computer's. A missing test Post is passed as null, and clips tells the rule
  // that none is to be expected.
  const check = checkGoLive({
    state,
    channels,
    cadenceRows: cadence.length,
    endDateGone: isPastEndDate(endsOn, now, pageTimeZone),
    trialPost: trial?.state ?? null,
    clips: madeFrom === 'clips',
  })
  if (!check.ok) return cannot(`make ${quoted(name)} live: ${goLiveProblemText(check.rule, format)}`)
  // The plan for the coming Slots, searched from one millisecond after now. At most
  // SLOTS_KEPT_FILLED moments go on the card, and an end date can leave fewer: a Pipeline on its
  // last day may show just one.
  const plan = { pageTimeZone, channelIds: channels.map(channel => channel.id), cadence, endsOn }
  return {
    ok: true,
    card: {
      action: 'go_live',
      pageId,
      pipeline: { id, name },
      autonomy,
      goesTo: channels.map(channel => short(`${platformName(channel.platform)} · ${channel.name}`)),
      slots: nextMoments(plan, now + 1, SLOTS_KEPT_FILLED).map(({ at }) => at),
      timeZone: pageTimeZone,
      ...(madeFrom === 'clips' && { clips: true }),
    },
  }
}

/** `receipt` is what one Post costs on Autopilot, `asker` the username of who is signed in here. */
export function prepareSwitchOn(
  { pipeline: id }: Pick<PipelineLiveAsked, 'pipeline'>,
  list: PipelinesList,
  settings: Pick<PipelineSettings, 'autonomy' | 'autopilot' | 'autopilotOn'>,
  receipt: ReceiptNow,
  asker: string,
): PreparedCard<AutopilotShown> {
  // The order of the checks below decides which sentence the Member gets: first the Pipeline, then
  // the switch-on rules, then an Autopilot that is already on, and the balance last.
  const entry = entryOf(list, id)
  if (!entry) return NOT_ON_PAGE
  const { name } = entry
  const { autonomy, autopilot: lock = null, autopilotOn } = settings
  const maker = autopilotOn?.maker.username
  // A passing check can still say again, which means that the asker is already the Maker. Another
  // Member's Autopilot is refused here, with that Maker's name in the sentence.
  const check = checkSwitchOn({ lock, isComputer: true, autonomy, maker: maker ?? null, asker })
  if (!check.ok) {
    const sentence = switchOnRefusalText(check.refusal, { good: lock?.good, maker })
    return cannot(`switch Autopilot on for ${quoted(name)}: ${sentence}`)
  }
  // This comes before the cost is compared, because a new OK given here would not bring the making
  // of Posts to this computer.
  if (check.again && autopilotOn?.elsewhere) {
    return refused(
      `Autopilot is on for ${quoted(name)} already, on your other Computer. "Make the Posts here" on its Autonomy and credits tab moves it to this one. ${QUOTED_NOTE}`,
    )
  }
  // A Maker is asked again only for a reason: a Post needs more than a Credit cap, or costs more
  // than was agreed. With 3 agreed and 3 needed there is no card; with nothing agreed for that
  // tool there is.
  if (check.again && receipt.overCaps.length === 0 && !costWentUp(autopilotOn?.ok, receipt)) {
    return refused(
      `Autopilot is on for ${quoted(name)} already, with your OK to what a Post costs now. ${QUOTED_NOTE}`,
    )
  }
  // Reached only when there is something to agree to, so a Maker whose OK still holds is not told
  // about a low balance.
  if (!receipt.canOk) return refused(receipt.shortfalls.map(({ lead, rest }) => `${lead} ${rest}`).join(' '))
  return {
    ok: true,
    card: {
      action: 'switch_autopilot_on',
      pageId: list.pageId,
      pipeline: { id, name },
      receipt: shownReceipt(receipt),
      ...(check.again && { again: true }),
    },
  }
}

/** Whether a Post still costs what the card shows. */
export function sameAutopilotOk(
  { receipt }: Pick<AutopilotShown, 'receipt'>,
  now: Pick<CostOkReceipt, 'totals' | 'overCaps'>,
): boolean {
  // The cap sentences are compared in their shortened form, as the card holds them; a raw long
  // sentence would never match. Equal lengths plus a match for each current tool catch a tool
  // added or dropped. Unlike costWentUp, a lower cost also counts as changed: a card for 3 does
  // not stand for 2.
  return (
    sameJson(overCapsShown(now), receipt.overCaps ?? []) &&
    now.totals.length === receipt.totals.length &&
    now.totals.every(({ tool, need }) =>
      receipt.totals.some(shown => shown.tool === tool && Math.abs(shown.need - need) < SAME_COST),
    )
  )
}

export function readPipelineLiveShown(value: unknown): PipelineLiveShown | undefined {
  // The readers are tried in turn on the same value, and undefined comes back when neither takes
  // it.
  return firstRead<PipelineLiveShown>([readGoLiveShown, readAutopilotShown], value)
}

export function pipelineLiveAgentAnswer(card: PipelineLiveShown, end: Omit<ChangeEnd, 'done'>): string {
  // The go-live card has its own wording for being declined; passing undefined leaves the
  // Autopilot card with the usual one.
  if (end.outcome !== 'done') return notMadeAnswer(end, card.action === 'go_live' ? 'Not yet' : undefined)
  return okPressedAnswer(
    `Vellora ${liveDone(card)}. The card says so: say it in one short line at most, and do not offer to undo it (Undo cannot take it back).`,
  )
}

/** The card's line in the record of changes, without the time. Neither change is put back from its card. */
export function pipelineLiveRecordLine(card: PipelineLiveShown, pageName: string): string {
  // Since Undo is not offered, the line names the way to stop what was started.
  const back =
    card.action === 'go_live' ? 'Pause stops it' : 'picking Approve first or Manual switches Autopilot off'
  return `${liveDone(card, pageName)}. It cannot be undone from here: ${back}.`
}

function entryOf({ pipelines }: PipelinesList, pipelineId: string): PipelineEntry | undefined {
  return pipelines.find(({ id }) => id === pipelineId)
}

function cannot(what: string): ChangeRefusal {
  // Callers pass the rest of the sentence, beginning with a verb and bringing its own full stop.
  // The note on quoted names is added here because these sentences contain them.
  return refused(`Vellora cannot ${what} ${QUOTED_NOTE}`)
}

/** Refuses a card for a reason that the Member is shown too. */
function refused(why: string): ChangeRefusal {
  return {
    ok: false,
    agent: `${why} Nothing was shown or changed. Tell the Member that sentence, in their language.`,
  }
}

/** Whether a Post costs more than its Maker said OK to. */
function costWentUp(ok: AutopilotOk | undefined, { totals }: Pick<CostOkReceipt, 'totals'>): boolean {
  // Only a rise beyond rounding counts. Without an earlier OK the cost has risen by definition,
  // and a tool missing from it counts from 0: with 80 agreed at one tool, a need of 3 at another
  // is a rise. Tools that are no longer needed are ignored.
  return !ok || totals.some(({ tool, need }) => need - (ok[tool] ?? 0) > SAME_COST)
}

function overCapsShown({ overCaps }: Pick<CostOkReceipt, 'overCaps'>): readonly string[] {
  // Used both to fill the card and to compare with it later, so the two texts are cut in the same
  // way.
  return overCaps.map(({ lead, rest }) => short(`${lead} ${rest}`))
}

function shownReceipt({ lines, free, totals, overCaps }: ReceiptNow): ReceiptShown {
  // Copies the fields one by one, so that nothing else of the fresh receipt lands on the card.
  // overCaps is left out when empty, and sameAutopilotOk therefore reads a missing list as an
  // empty one.
  return {
    ...(overCaps.length > 0 && { overCaps: overCapsShown({ overCaps }) }),
    lines: lines.map(({ tool, toolName, step, job, amount, balance, fixes }) => ({
      tool,
      toolName,
      step: short(step),
      job: short(job),
      amount,
      balance,
      ...(fixes && { fixes }),
    })),
    free: free && { title: free.title, steps: short(free.steps) },
    totals: totals.map(({ tool, toolName, amount, need }) => ({ tool, toolName, amount, need })),
  }
}

/** A list that is short enough and of which every item reads. */
function shortListOf<Item>(read: (item: unknown) => Item | undefined) {
  // One item that does not read spoils the whole list, so a receipt is never shown with a cost
  // line silently gone.
  return wholeListOf(read, LIST_MAX)
}

/** A text as a card can hold it; one with a longer text would not be read again. */
function short(text: string): string {
  // Cutting at 297 leaves three characters of room below the 300 that isShort allows.
  return shortened(text, TEXT_MAX - 3)
}

function isShort(value: unknown): value is string {
  return typeof value === 'string' && value.length <= TEXT_MAX
}

/**
 * Words what was done, for the agent and for the record alike. Only the record passes a Page name;
 * without one the text leaves the Page out.
 */
function liveDone(card: PipelineLiveShown, pageName?: string): string {
  const on = pageName === undefined ? '' : ` on the Page ${quoted(pageName)}`
  const pipeline = `the Pipeline ${quoted(card.pipeline.name)}`
  if (card.action === 'go_live') {
    // Clips already exist and go out as they are approved, so the promise differs from that of a
    // Pipeline whose Posts have yet to be made.
    const next = card.clips
      ? 'each Clip that is approved takes its next Slot'
      : 'its next Posts are made once they are picked up'
    return `made ${pipeline} live${on}: ${next}`
  }
  // The amounts come from the card rather than from a new receipt, so the text states the cost
  // that the Member saw when pressing.
  const totals = totalsForAgent(card.receipt)
  return card.again
    ? `gave the Member's OK to Autopilot's new cost for ${pipeline}${on}, up to ${totals} a Post`
    : `switched Autopilot on for ${pipeline}${on}, with the Member's OK to up to ${totals} a Post: this computer makes every Post and they go out with nobody approving`
}

function totalsForAgent({ totals }: ReceiptShown): string {
  // An empty text, as when no tool is paid, falls back to words, so that the sentence still reads
  // "up to nothing paid a Post" instead of having a gap.
  return costForAgent(totals.map(({ tool, need }) => ({ tool, amount: need }))) || 'nothing paid'
}
