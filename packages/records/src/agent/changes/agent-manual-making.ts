/*
 * Decides which card the agent may show for a Post that is made by hand: to open it, go on with a
 * step, pay for one, or finish. A request is first read for its form; then the Post's sheet is
 * checked, then the session open on this Computer, and last the step that stands next, and the
 * first check that fails gives the refusal. A prepared change has two halves: the card the Member
 * sees, and the call that its press stands for. The same session is also put into words for the
 * agent, so that it can choose its next request.
 */
import { QUOTED_NOTE, quoted } from '../../core/agent-quoted.ts'
import { textStart } from '../../core/cut-text.ts'
import { ownValue } from '../../core/own-value.ts'
import { trimmedText, unreadable } from '../../core/parsed.ts'
import { isRecordId } from '../../core/record-id.ts'
import { englishText } from '../../core/sentence.ts'
import { spokenIn } from '../../core/words.ts'
import type { CostTool } from '../../costs/cost-tools.ts'
import { blankLine, blankRequired } from '../../making/manual/manual-fields.ts'
import type { ManualStepView } from '../../making/manual/manual-making.ts'
import { manualMakingRefusalText } from '../../making/manual/manual-making-post.ts'
import { orderAgainNote } from '../../making/paid/paid-order-check.ts'
import { cleanRedoNote } from '../../making/redo/redo-note.ts'
import type { PostSheet } from '../../post-sheet/post-sheet.ts'
import { postNamedOnSheet } from '../../posts/post-own-name.ts'
import { isPostState } from '../../posts/post-states.ts'
import {
  type CardClock,
  type ChangeInputs,
  type ChangeRefusal,
  cannotBeDone,
  NOT_MAKER,
  notShown,
  type PreparedCard,
  type ReadAsked,
} from './agent-change-frame.ts'
import {
  isManualMakingChange,
  type ManualMakingChange,
  type ManualShown,
  manualAgentAnswer,
  manualCostForAgent,
  manualRecordLine,
  NOTE_MAX,
  readManualShown,
  STEP_MAX,
} from './agent-manual-shown.ts'
import { type OpenManualPost, type PaidStepState, resultOf, stepNamed } from './agent-open-manual-post.ts'
import { isOffered, postSheetOffer } from './agent-post-offer.ts'
import type { CardKind } from './card-kind.ts'
import { readNoPutBack } from './change-put-back.ts'
import { goesOutShown } from './goes-out-shown.ts'

export type ManualMakingAsked = {
  readonly action: ManualMakingChange
  readonly post: string
  /** What the Member wants changed in the step that waits for their OK. */
  readonly note?: string
}

/** What a card's press asks of the keeper of the Post that is made by hand. */
export type ManualStep =
  | { readonly call: 'open' | 'try_again' }
  | { readonly call: 'looks_good' | 'run_checks'; readonly step: string }
  | { readonly call: 'change'; readonly step: string; readonly note: string }
  | { readonly call: 'make_paid'; readonly step: string; readonly amount: number }
  | { readonly call: 'finish'; readonly saw: string }

export type PreparedManualChange = PreparedCard<ManualShown, { readonly step: ManualStep }>

type PostToMake = {
  readonly sheet: PostSheet
  readonly opened: OpenManualPost
  readonly pageTimeZone: string
  readonly facts: Pick<ManualShown, 'pageId' | 'post'>
}

/** How a refusal names the changes. */
const DOING: Readonly<Record<ManualMakingChange, string>> = {
  manual_making_start: 'open this Post for making by hand',
  manual_making: 'go on with this Post',
  manual_making_paid: "make this Post's paid step",
  manual_making_finish: 'finish and schedule this Post',
}

const UNPICKED =
  'Nobody has picked that Post up yet. Its Maker picks it up on Home (Pick up and start making), then it can be made by hand.'
const NOT_OPEN =
  'That Post is not open for making by hand on this Computer: open it first with manual_making_start.'

const ASK_AT_ONCE =
  "Ask for its card at once, after at most one short line: the Member's press on it is their OK, so never ask them in words first."

export const MANUAL_CARDS: CardKind<ManualShown, ManualMakingAsked> = {
  readAsked: readManualMakingAsked,
  readShown: readManualShown,
  answer: manualAgentAnswer,
  line: (card, { phase, pageName }) => manualRecordLine(card, phase, pageName),
  readPutBack: readNoPutBack,
}

export function readManualMakingAsked(name: string, given: ChangeInputs): ReadAsked<ManualMakingAsked> {
  if (!isManualMakingChange(name)) return undefined
  const post = trimmedText(given.post)
  if (!isRecordId(post)) {
    return unreadable(
      `The change ${name} takes post (the Post's id, as the message or read_calendar says it).`,
    )
  }
  // A note sent with another change is dropped without a refusal, and one of blanks counts as
  // none, so later code can take `undefined` to mean that there is no note.
  const note = name === 'manual_making' ? trimmedText(given.note) : ''
  // Refused rather than cut, since a shortened note could ask for something else than the Member
  // wrote.
  if (note.length > NOTE_MAX) return unreadable('The note is too long.')
  return { ok: true, value: { action: name, post, ...(note !== '' && { note }) } }
}

/** `opened` is the Post that is open on this Computer, which may be another one. */
export function prepareManualChange(
  asked: ManualMakingAsked,
  sheet: PostSheet,
  opened: OpenManualPost | undefined,
  page: CardClock & { readonly pageId: string },
): PreparedManualChange {
  const { pageId, timeZone, pageTimeZone, now } = page
  const { action } = asked
  // A deleted Post and one of another Page get the same answer, so the agent is not told which of
  // the two it is.
  if (sheet.id !== asked.post || sheet.pageId !== pageId || sheet.deleted) {
    return notShown('That Post is not on this Page.')
  }
  if (!sheet.manual) return cannot(action, manualMakingRefusalText('not_manual'))
  if (sheet.manual.maker === 'other') return NOT_MAKER
  if (sheet.manual.maker === 'none') return cannot(action, UNPICKED)
  const facts = { pageId, post: postNamedOnSheet(sheet) }
  // Starting is handled before `opened` is looked at, since it is what opens the Post; the sheet
  // alone decides.
  if (action === 'manual_making_start') {
    const foot = postSheetOffer(sheet, now, timeZone)
    // The sheet itself must offer to go on with making. If it does not, its own note is the reason
    // given, quoted; without a note the general sentence takes its place.
    return isOffered(foot, 'continue_making')
      ? { ok: true, card: { ...facts, action, press: 'start' }, step: { call: 'open' } }
      : cannot(action, foot.note === null ? manualMakingRefusalText('not_making') : quoted(foot.note))
  }
  // With nothing open, `opened?.postId` is `undefined` and differs from the asked id, so this line
  // covers both no session and another Post's. From here on `opened` is known to be there.
  if (opened?.postId !== asked.post || opened.pageId !== pageId) return cannot(action, NOT_OPEN)
  // Holds for the three changes that are left: none of them gets a card while a step is being made
  // or once the Post is finished.
  const busy = whyBusy(opened)
  if (busy !== undefined) return cannot(action, busy)
  const post: PostToMake = { sheet, opened, pageTimeZone, facts }
  if (action === 'manual_making') return prepareStep(post, asked.note)
  return action === 'manual_making_paid' ? preparePaid(post) : prepareFinish(post)
}

/** What the agent reads of the Post that is made by hand on this Computer. */
export function manualMakingReadAnswer(opened: OpenManualPost | undefined): string {
  if (!opened) {
    return "No Post is being made by hand on this Computer right now. A Post that is the Member's own to make (Creating, on a Manual Pipeline) is opened with the change manual_making_start."
  }
  const { pipelineName, postId, goesOutAt, view, paid, problem } = opened
  const steps = view.steps.map((step, index) => {
    const error = step.state === 'failed' ? ` - ${quoted(englishText(step.error))}` : ''
    return `${index + 1}. ${quoted(step.name)} (${step.run}): ${step.state}${error}`
  })
  return [
    QUOTED_NOTE,
    '',
    `The Post of the Pipeline ${quoted(pipelineName)} (id ${postId}) goes out at ${goesOutAt}. Steps, in order:`,
    ...steps,
    '',
    standingLine(opened),
    ...madeLines(opened),
    ...(paid ? ['', paidLine(paid)] : []),
    ...(problem === null ? [] : ['', `The last thing asked could not be done: ${quoted(problem)}`]),
  ].join('\n')
}

/**
 * What the same request means depends on `next`: an OK or a change when a step waits to be judged,
 * otherwise a run of the checks or another try.
 */
function prepareStep({ opened, facts }: PostToMake, note: string | undefined): PreparedManualChange {
  const refuse = (sentence: string) => cannot('manual_making', sentence)
  const { next, steps } = opened.view
  if (next.kind === 'finish') {
    return refuse("Every step is OK'd: finishing the Post is the change manual_making_finish.")
  }
  const step = steps.find(({ id }) => id === next.step)
  // Also refuses when `next` names a step that is not in the list, so the code below can rely on
  // `step`.
  if (!step || next.kind === 'making') {
    return refuse(
      'There is nothing to go on with yet: the next step is made by itself. Read read_manual_making.',
    )
  }
  const card = { ...facts, action: 'manual_making', step: cardName(step.name) } as const
  if (next.kind === 'judge') {
    // A note turns the OK into a change. Required fields are not looked at then, because the step
    // is to be made again and not accepted as it is.
    if (note !== undefined) return prepareStepChange(card, step, note)
    // A step without a result has no fields, hence no blanks, and may be OK'd. A required field
    // `Hook` that holds a single space counts as blank, and the refusal asks for the hook first.
    const blanks = blankRequired(ownValue(opened.cards, step.id)?.fields ?? [])
    return blanks.length > 0
      ? refuse(quoted(blankLine(blanks)))
      : { ok: true, card: { ...card, press: 'ok' }, step: { call: 'looks_good', step: step.id } }
  }
  if (note !== undefined) {
    return refuse(
      "A note goes with a step that waits for the Member's OK; this one is not at that. Read read_manual_making.",
    )
  }
  // A paid step that failed gets here too: another try may cost again, so it has to go through the
  // card that shows the price.
  if (step.run === 'paid') {
    return refuse(
      `${quoted(step.name)} spends credits, so it is made by its own button, which shows what it costs first: the change manual_making_paid.`,
    )
  }
  // Failed checks are run anew with `run_checks`; `try_again` is what a free step gets.
  return step.run === 'checks'
    ? { ok: true, card: { ...card, press: 'checks' }, step: { call: 'run_checks', step: step.id } }
    : { ok: true, card: { ...card, press: 'again' }, step: { call: 'try_again' } }
}

function prepareStepChange(
  card: { readonly action: 'manual_making'; readonly step: string } & PostToMake['facts'],
  { id, name, takesNotes }: ManualStepView,
  typed: string,
): PreparedManualChange {
  if (!takesNotes) {
    return cannot(
      'manual_making',
      `${quoted(name)} is made the same way each time, so a note changes nothing. Change the Recipe's step instead.`,
    )
  }
  // The note was trimmed on reading but is cleaned here, and the cleaned value goes both on the
  // card and into the step, so the Member OKs the very words that are sent.
  const note = cleanRedoNote(typed)
  if (!note.ok) {
    const why = note.rule === 'empty' ? 'Write what should change.' : 'That note is too long.'
    return cannot('manual_making', why)
  }
  return {
    ok: true,
    card: { ...card, press: 'change', note: note.value },
    step: { call: 'change', step: id, note: note.value },
  }
}

function preparePaid({ opened, facts }: PostToMake): PreparedManualChange {
  const refuse = (sentence: string) => cannot('manual_making_paid', sentence)
  const { paid } = opened
  // Goes by `paid` and not by `next`: without a paid state there is no price to show, hence no
  // card.
  if (!paid) return refuse('No paid step is waiting for its button. Read read_manual_making.')
  if (paid.kind === 'reading') {
    return refuse(`Vellora is reading your ${paid.toolName} balance: ask again in a moment.`)
  }
  if (paid.kind === 'unread') return refuse(quoted(paid.message))
  const { offer, why } = paid
  // These sentences name the step.
  if (offer.kind === 'unpriced') return refuse(quoted(offer.message))
  if (offer.kind === 'blocked') return refuse(quoted(`${offer.lead} ${offer.rest}`))
  // `amount` goes into the card's cost and into the step alike, so the press carries the figure
  // that the Member saw.
  const { step, tool, amount, amountKind, balanceAmount, job, overCap } = offer
  // Empty parts are filtered out before joining, so a card with nothing to add has no `more` at
  // all. After a lost order it may be that one warning; if there is something about the cap, its
  // sentences come last.
  const more = [why, payingTwice(opened, tool), overCap?.lead, overCap?.rest].filter(Boolean).join(' ')
  return {
    ok: true,
    card: {
      ...facts,
      action: 'manual_making_paid',
      press: 'paid',
      step: cardName(stepNamed(opened, step)),
      cost: { tool, amount, amountKind, balance: balanceAmount, job, ...(more !== '' && { more }) },
    },
    step: { call: 'make_paid', step, amount },
  }
}

/** The warning with which the step's last try ended, when nobody knows whether the tool charged for it. */
function payingTwice({ view: { next } }: OpenManualPost, tool: CostTool): string | undefined {
  // The match is made on text, so both sides are put into English first; a warning in another
  // language would not be found in the English error.
  const warning = spokenIn('en', () => orderAgainNote(tool))
  return next.kind === 'failed' && englishText(next.error).includes(warning) ? warning : undefined
}

function prepareFinish({ sheet, opened, pageTimeZone, facts }: PostToMake): PreparedManualChange {
  const refuse = (sentence: string) => cannot('manual_making_finish', sentence)
  const { view, finish, goesOutAt } = opened
  // Both are needed: `next` says that the steps are done, and `finish` has what the card shows.
  if (view.next.kind !== 'finish' || !finish) {
    return refuse("Finish and schedule comes when every step is OK'd.")
  }
  if (finish.reading) return refuse("Vellora is reading the Post's Channels: ask again in a moment.")
  // When both are set, `unread` is the one told. Failed checks are no hindrance; they are listed
  // on the card instead.
  const hindrance = finish.unread ?? finish.blocked
  if (hindrance !== null) return refuse(quoted(hindrance))
  // `goesOutAt` stands after the spread, so the session's time wins over a field of that name from
  // `goesOutShown`. `saw` hands on the stamp of the state that this card was made from.
  return {
    ok: true,
    card: {
      ...facts,
      action: 'manual_making_finish',
      press: 'finish',
      ...goesOutShown(sheet, pageTimeZone, goesOutAt),
      goesOutAt,
      failedChecks: finish.failedChecks,
    },
    step: { call: 'finish', saw: finish.stamp },
  }
}

function whyBusy(opened: OpenManualPost): string | undefined {
  if (opened.finished) return 'This Post is finished already.'
  if (!opened.working && !opened.taking) return undefined
  // When `taking` is set without `working` there is no step to name, so the sentence says `A
  // step`.
  const step = opened.working ? `The step ${quoted(stepNamed(opened, opened.working.step))}` : 'A step'
  return `${step} is being made now. Read read_manual_making when it has ended.`
}

/** A step's name as a card keeps it: one that is too long would not be read back. */
function cardName(name: string): string {
  return textStart(name, STEP_MAX)
}

function cannot(action: ManualMakingChange, sentence: string): ChangeRefusal {
  return cannotBeDone(DOING[action], sentence)
}

/**
 * The order decides what is told: a finished Post first, then a running step, and `next` last,
 * since nothing can be asked for it while one of the others holds.
 */
function standingLine(opened: OpenManualPost): string {
  const { finished, working, view } = opened
  const { next } = view
  if (finished) {
    // A state the code knows is written plainly; an unknown one from the online service is quoted
    // like other outside text.
    const state = isPostState(finished.state) ? finished.state : quoted(finished.state)
    return `The Post is finished: the online service made it ${state}. Nothing more can be made of it here.`
  }
  if (working) {
    const step = quoted(stepNamed(opened, working.step))
    return `Being made now: ${step} (${working.what}). Nothing can be asked until it ends.`
  }
  if (next.kind === 'finish') {
    return `Every step is OK'd: manual_making_finish finishes and schedules the Post (Vellora's card shows where it goes first). ${ASK_AT_ONCE}`
  }
  // Stands after the branch for `finish`, which has no step; the four kinds that are left all name
  // one.
  const step = quoted(stepNamed(opened, next.step))
  switch (next.kind) {
    case 'judge':
      return `Waiting for the Member's OK: ${step}. manual_making says OK to it; with note it has the step made again for the note. ${ASK_AT_ONCE}`
    case 'failed':
      return `${step} did not finish: ${quoted(englishText(next.error))}. manual_making tries it again (a paid step is made again with manual_making_paid).`
    case 'waiting':
      return next.run === 'paid'
        ? `${step} spends credits, so it waits for the Member's button: manual_making_paid shows its cost on Vellora's card first. ${ASK_AT_ONCE}`
        : `${step} waits to run: manual_making runs it.`
    case 'making':
      return `${step} is next and is made by itself.`
  }
}

function madeLines(opened: OpenManualPost): readonly string[] {
  const { next } = opened.view
  // A result is shown when it waits for the Member's OK, and not while a step is being made, when
  // it may be about to change.
  if (next.kind !== 'judge' || opened.working) return []
  const result = ownValue(opened.cards, next.step)
  if (!result) return []
  return ['', `What ${quoted(stepNamed(opened, next.step))} made:`, quoted(resultOf(result))]
}

function paidLine(paid: PaidStepState): string {
  if (paid.kind === 'reading') {
    return `Vellora is reading the ${paid.toolName} balance: ask again in a moment.`
  }
  if (paid.kind === 'unread') {
    return `Vellora could not read the ${paid.toolName} balance: ${quoted(paid.message)}`
  }
  // This gives the price alone: `why` and the warnings that `preparePaid` gathers in `more` are
  // left to the card.
  const { offer } = paid
  switch (offer.kind) {
    case 'ready':
      return `Its price: ${manualCostForAgent(offer)}, from the Post's own files. The Member sees it on the card before anything is spent.`
    case 'blocked':
      return `The paid step cannot be made yet: ${quoted(`${offer.lead} ${offer.rest}`)}`
    case 'unpriced':
      return `The paid step has no price Vellora can show: ${quoted(offer.message)}`
  }
}
