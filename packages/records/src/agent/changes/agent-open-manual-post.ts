import type { CheckOutcome, ChecksReport } from '../../checks/checks.ts'
import { quoted } from '../../core/agent-quoted.ts'
import { textStart } from '../../core/cut-text.ts'
import { ownValue } from '../../core/own-value.ts'
import type { ManualField } from '../../making/manual/manual-fields.ts'
import type { ManualMakingView } from '../../making/manual/manual-making.ts'
import type { ManualPaidOffer } from '../../making/manual/manual-paid.ts'

const RESULT_MAX = 1500

/** The Post that is open to be made by hand, as far as the agent reads it. */
export type OpenManualPost = {
  readonly postId: string
  readonly pageId: string
  readonly pipelineName: string
  readonly goesOutAt: string
  readonly view: Pick<ManualMakingView, 'steps' | 'next'>
  /** The results of the steps made so far, by their ids. */
  readonly cards: Readonly<Record<string, StepResult>>
  readonly working: { readonly step: string; readonly what: 'making' | 'changing' } | null
  /** A finished video that is being imported. */
  readonly taking: object | null
  readonly paid: PaidStepState | null
  readonly finish: FinishState | null
  readonly finished: { readonly state: string } | null
  /** Why the last press failed. */
  readonly problem: string | null
}

export type StepResult = {
  readonly fields: readonly ManualField[]
  readonly file: string | null
  readonly checks?: Pick<ChecksReport, 'checks'>
}

/** The button of the paid step that is next; its tool's balance may still be loading, or have failed to. */
export type PaidStepState =
  | { readonly kind: 'offer'; readonly offer: ManualPaidOffer; readonly why: string | null }
  | { readonly kind: 'reading'; readonly toolName: string }
  | { readonly kind: 'unread'; readonly toolName: string; readonly message: string }

/** Whether the Post can be finished. `reading`: its Channels are loading; `unread`: why they could not be read. */
export type FinishState = {
  readonly reading: boolean
  readonly unread: string | null
  readonly blocked: string | null
  readonly failedChecks: readonly string[]
  /** Of when and where the Post goes out. */
  readonly stamp: string
}

/** The card that the open Post needs next, and what it waits for from the Member. */
export type ManualNextCard =
  | {
      readonly change: 'manual_making'
      readonly waits: 'ok'
      readonly step: string
      readonly made?: string
    }
  | { readonly change: 'manual_making'; readonly waits: 'checks'; readonly step: string }
  | { readonly change: 'manual_making_paid'; readonly waits: 'paid'; readonly step: string }
  | { readonly change: 'manual_making_finish'; readonly waits: 'finish' }

export function manualNextOf(opened: OpenManualPost): ManualNextCard | undefined {
  const { view, working, taking, finished } = opened
  const { next } = view
  if (finished || working || taking) return undefined
  if (next.kind === 'finish') return { change: 'manual_making_finish', waits: 'finish' }
  const step = stepNamed(opened, next.step)
  if (next.kind === 'judge') {
    const result = ownValue(opened.cards, next.step)
    return { change: 'manual_making', waits: 'ok', step, ...(result && { made: resultOf(result) }) }
  }
  if (next.kind !== 'waiting') return undefined
  return next.run === 'paid'
    ? { change: 'manual_making_paid', waits: 'paid', step }
    : { change: 'manual_making', waits: 'checks', step }
}

/** Tells the agent to ask for the next card at once: the Member's press on it is their OK. */
export function nextCallLines({ pageId, postId }: OpenManualPost, next: ManualNextCard): readonly string[] {
  const call = JSON.stringify({ action: next.change, page: pageId, post: postId })
  const press = next.waits === 'paid' ? 'own press, which is their OK to the cost it shows' : 'own press'
  return [
    waitingLine(next),
    "Vellora's next card for it is ready. Write one short line to the Member (what was made, if it helps them decide; never what the card says), then, in this same answer, call:",
    `Next call: ask_to_do ${call}`,
    `Vellora draws that card and it waits for the Member's ${press}. Do not ask the Member in words whether to, and do not tell them to ask you for it.`,
  ]
}

/** A step's result in words. */
export function resultOf({ fields, file, checks }: StepResult): string {
  const lines = [
    ...fields.flatMap(fieldLines),
    ...(file === null ? [] : [`File: ${file}`]),
    ...(checks?.checks ?? []).map(checkLine),
  ]
  const text = lines.join('\n')
  return text.length > RESULT_MAX ? `${textStart(text, RESULT_MAX)} (cut here: there was more)` : text
}

/** A step's name, or its id when the Post has no such step. */
export function stepNamed({ view }: Pick<OpenManualPost, 'view'>, stepId: string): string {
  return view.steps.find(({ id }) => id === stepId)?.name ?? stepId
}

function waitingLine(next: ManualNextCard): string {
  if (next.waits === 'finish') return "Every step is OK'd: only Finish and schedule is left."
  const step = `The step ${quoted(next.step)}`
  switch (next.waits) {
    case 'ok':
      return `${step} waits for the Member's OK.${next.made ? ` What it made: ${quoted(next.made)}` : ''}`
    case 'paid':
      return `${step} spends credits, so it waits for the Member's own button, which shows its cost.`
    case 'checks':
      return `${step} waits to be run.`
  }
}

function checkLine({ name, passed, problems }: CheckOutcome): string {
  const found = problems.map(({ problem, where }) => (where ? `${problem} (${where})` : problem))
  return passed ? `${name}: passed` : `${name}: did not pass. ${found.join(' ')}`
}

function fieldLines(field: ManualField): readonly string[] {
  const { label } = field
  switch (field.kind) {
    case 'captions':
      return Object.entries(field.value).map(
        ([platform, written]) => `${label} (${platform}): ${written?.caption ?? ''}`,
      )
    case 'lines':
      return [`${label}: ${field.value.join(' / ')}`]
    default:
      return [`${label}: ${field.value}`]
  }
}
