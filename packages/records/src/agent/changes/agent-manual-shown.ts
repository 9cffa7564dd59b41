import { QUOTED_NOTE, quoted } from '../../core/agent-quoted.ts'
import { fieldsOf, firstRead, isTime } from '../../core/parsed.ts'
import {
  by,
  ifGiven,
  oneOf,
  onlyIf,
  orNull,
  type Read,
  readerOf,
  stringUpTo,
  textUpTo,
  wholeListOf,
} from '../../core/shape.ts'
import { isCostTool } from '../../costs/cost-tools.ts'
import type { CostKind } from '../../costs/cost-words.ts'
import { isAmount } from '../../making/paid/cost-wait.ts'
import { postForAgent } from '../../posts/post-own-name.ts'
import {
  type ChangeEnd,
  cardReaderOf,
  failedAnswer,
  leftAnswer,
  NAME_MAX,
  PRESSED,
  type RecordedPhase,
  readShownPost,
  stoppedAnswer,
} from './agent-change-frame.ts'
import { manualNextOf, nextCallLines, type OpenManualPost } from './agent-open-manual-post.ts'
import { costForAgent } from './agent-post-shown.ts'
import { GOES_OUT_FIELDS, type GoesOutShown, readGoesOut } from './goes-out-shown.ts'

export const MANUAL_MAKING_CHANGES = [
  'manual_making_start',
  'manual_making',
  'manual_making_paid',
  'manual_making_finish',
] as const
export type ManualMakingChange = (typeof MANUAL_MAKING_CHANGES)[number]
export const isManualMakingChange = oneOf(MANUAL_MAKING_CHANGES)

/** @kept All that a card's press may do; each card takes its own. */
export const MANUAL_PRESSES = ['start', 'ok', 'change', 'again', 'checks', 'paid', 'finish'] as const

/** The most characters of a step's name on a card, and of the note to it. */
export const STEP_MAX = 200
export const NOTE_MAX = 5000

const JOB_MAX = 1000
const FAILED_CHECKS_MAX = 20
const FINISH_FIELDS = [...GOES_OUT_FIELDS, 'goesOutAt', 'failedChecks']
const AMOUNT_KINDS = ['exact', 'about', 'up_to'] as const satisfies readonly CostKind[]
const KIND_WORDS: Readonly<Record<CostKind, string>> = { exact: '', about: 'about ', up_to: 'up to ' }

const readCost = readerOf({
  tool: isCostTool,
  amount: isAmount,
  amountKind: oneOf(AMOUNT_KINDS),
  /** Null when the tool does not tell it. */
  balance: orNull(isAmount),
  /** What the step makes. */
  job: stringUpTo(JOB_MAX),
  /** Why it needs more than was OK'd. */
  more: ifGiven(stringUpTo(JOB_MAX)),
})
/** What a paid step's button costs. */
export type ManualCost = Read<typeof readCost>

const OF_POST = { post: by(readShownPost) }
const OF_STEP = { ...OF_POST, step: textUpTo(STEP_MAX) }

const readStart = cardReaderOf(['manual_making_start'], { ...OF_POST, press: oneOf(['start']) })
const readStep = cardReaderOf(['manual_making'], { ...OF_STEP, press: oneOf(['ok', 'again', 'checks']) })
const readStepChange = cardReaderOf(['manual_making'], {
  ...OF_STEP,
  press: oneOf(['change']),
  note: textUpTo(NOTE_MAX),
})
const readPaidStep = cardReaderOf(['manual_making_paid'], {
  ...OF_STEP,
  press: oneOf(['paid']),
  cost: by(readCost),
})
const readFinish = cardReaderOf(['manual_making_finish'], {
  ...OF_POST,
  press: oneOf(['finish']),
  goesOutAt: isTime,
  failedChecks: wholeListOf(onlyIf(stringUpTo(NAME_MAX)), FAILED_CHECKS_MAX),
})

export type ManualShown =
  | Read<typeof readStart | typeof readStep | typeof readStepChange | typeof readPaidStep>
  | (Read<typeof readFinish> & GoesOutShown)

export function readManualShown(value: unknown): ManualShown | undefined {
  if (!hasOnlyItsOwn(fieldsOf(value))) return undefined
  const finish = readFinish(value)
  if (!finish) return firstRead<ManualShown>([readStart, readStep, readStepChange, readPaidStep], value)
  const goesOut = readGoesOut(value)
  return goesOut && { ...finish, ...goesOut }
}

/** `opened` is the Post that is open after the card ended. */
export function manualAgentAnswer(
  card: ManualShown,
  { outcome, problem }: Omit<ChangeEnd, 'done'>,
  opened?: OpenManualPost,
): string {
  const isPaid = card.press === 'paid'
  switch (outcome) {
    case 'done': {
      const after = card.press === 'finish' ? [] : [whatIsNext(card, opened)]
      return [`${PRESSED} ${doneForAgent(card)}`, ...after, QUOTED_NOTE].join('\n')
    }
    case 'left':
      return leftAnswer('nothing was made or spent')
    case 'stopped':
      return stoppedAnswer('nothing was made or spent')
    case 'cancelled': {
      const paid = isPaid
        ? ' What the step had paid for already stays paid, and is collected, not paid for again, when it is made.'
        : ''
      return `The Member pressed Cancel while ${stepOf(card)} was being made: Vellora stopped it.${paid} Do not ask again unless they do. ${QUOTED_NOTE}`
    }
    case 'failed': {
      const paid = isPaid
        ? ' A paid step that did not finish keeps what it paid for: pressing its button again collects it.'
        : ''
      return failedAnswer(
        'Vellora could not do it',
        problem,
        `The card says so: tell the Member that in one line.${paid}`,
      )
    }
  }
}

/** The card's line in the record of changes, without the time. */
export function manualRecordLine(card: ManualShown, phase: RecordedPhase, pageName: string): string {
  const post = `${postForAgent(card.post)} on the Page ${quoted(pageName)}`
  const step = `${stepOf(card)} of ${post}`
  if (phase !== 'done') return `tried to make ${step}, and it could not be done.`
  switch (card.press) {
    case 'start':
      return `opened ${post} for making by hand and made its free steps. Nothing was spent; the steps made stay on the Post.`
    case 'ok':
      return `said OK to ${step}. Change something on its card in Manual making has it made again.`
    case 'change':
      return `had ${step} made again with a note. Change something in Manual making has it made again.`
    case 'again':
      return `made ${step} again.`
    case 'checks':
      return `ran ${step}.`
    case 'paid':
      return `made ${step}, a paid step the card showed costs ${manualCostForAgent(card.cost)}. It cannot be undone: what is spent is spent.`
    case 'finish':
      return `finished and scheduled ${post}. It cannot be undone from here: pulling it from the schedule does that.`
  }
}

export function manualCostForAgent({
  tool,
  amount,
  amountKind,
}: Pick<ManualCost, 'tool' | 'amount' | 'amountKind'>): string {
  return KIND_WORDS[amountKind] + costForAgent([{ tool, amount }])
}

/** A card that carries what belongs to another press was not written by Vellora. */
function hasOnlyItsOwn(given: Readonly<Record<string, unknown>>): boolean {
  const { press } = given
  const isBare = press === 'start' || press === 'finish'
  return (
    (!isBare || given.step === undefined) &&
    (press === 'change' || given.note === undefined) &&
    (press === 'paid' || given.cost === undefined) &&
    (press === 'finish' || FINISH_FIELDS.every(field => given[field] === undefined))
  )
}

function stepOf(card: ManualShown): string {
  return 'step' in card ? `the step ${quoted(card.step)}` : 'the step'
}

function whatIsNext({ post }: ManualShown, opened: OpenManualPost | undefined): string {
  const next = opened?.postId === post.id ? manualNextOf(opened) : undefined
  return opened && next
    ? nextCallLines(opened, next).join('\n')
    : 'Read where it stands with read_manual_making before you say what is next.'
}

function doneForAgent(card: ManualShown): string {
  const post = postForAgent(card.post)
  const step = stepOf(card)
  switch (card.press) {
    case 'start':
      return `Vellora opened ${post} for making by hand and makes its free steps as far as they go, as soon as this computer is free. The card says so.`
    case 'ok':
      return `Vellora said OK to ${step} of ${post} for the Member, and made the free step after it. The card says so.`
    case 'change':
      return `Vellora had ${step} of ${post} made again with the Member's note. The card says so.`
    case 'again':
      return `Vellora made ${step} of ${post} again. The card says so.`
    case 'checks':
      return `Vellora ran ${step} of ${post}: they looked at the finished video and made nothing again. The card says so.`
    case 'paid':
      return `Vellora made ${step} of ${post} on the Member's press, after the card showed it costs ${manualCostForAgent(card.cost)}. The card says so, and that it cannot be undone.`
    case 'finish': {
      const on = card.platforms.length === 0 ? '' : `, on ${card.platforms.join(', ')}`
      return `Vellora finished ${post} and scheduled it for ${card.goesOutAt}${on}. The card says so: one short line at most.`
    }
  }
}
