/** What steps that are made again may take up: what their AI answered, and what they bought. */
import type { Fix } from '@vellora/records/checks/fixes/check-fixes.ts'
import type { StepJournal } from '@vellora/records/making/journal/step-journal.ts'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import { forgetLastAnswers, keepAnswersBefore, keepLastAnswers } from './last-answers.ts'
import { forgetBought, keepBought, keepBoughtBefore } from './paid/bought-before.ts'
import type { RunState } from './run-state.ts'

/** Keeps what a fix or a Redo has made again; `anew` are more steps that it is about, which buy anew. */
export async function keepBefore(run: RunState, fix: Fix, anew?: readonly string[]): Promise<void> {
  await keepAnswersBefore(run, fix)
  await keepBoughtBefore(run, fix, anew)
}

export async function keepOfSteps(
  postFolder: string,
  madeAgain: readonly Step[],
  journal: StepJournal,
): Promise<void> {
  await keepLastAnswers(postFolder, madeAgain, journal)
  await keepBought(postFolder, madeAgain, journal)
}

export async function forgetKept(postFolder: string): Promise<void> {
  await forgetLastAnswers(postFolder)
  await forgetBought(postFolder)
}
