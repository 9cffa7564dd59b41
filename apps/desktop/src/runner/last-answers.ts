/** What AI steps wrote before they are made again, so that they keep what nobody asked them to change. */
import { join } from 'node:path'
import { textStepSchema, textStepWrites } from '@vellora/examples/storybook/storybook-text.ts'
import type { Fix } from '@vellora/records/checks/fixes/check-fixes.ts'
import { stepsMadeAgain } from '@vellora/records/checks/fixes/steps-made-again.ts'
import { withTypedCaptions } from '@vellora/records/checks/words/typed-captions.ts'
import { ownValue } from '@vellora/records/core/own-value.ts'
import { type Fields, fieldsOf, isRecord } from '@vellora/records/core/parsed.ts'
import type { StepJournal } from '@vellora/records/making/journal/step-journal.ts'
import { answerPartOf, stepSchemaOf } from '@vellora/records/making/manual/manual-fields.ts'
import { askedPart } from '@vellora/records/making/redo/last-answer.ts'
import type { PlatformTexts } from '@vellora/records/posts/captions/platform-texts.ts'
import { checkAgainstSchema, type StepSchema } from '@vellora/records/recipes/answer-schema.ts'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import { isUploadAction } from '@vellora/records/steps/upload-step.ts'
import { jsonFile, tryReadJson } from '../files/json-file.ts'
import { remove } from '../files/move-and-remove.ts'
import type { RunState } from './run-state.ts'
import { inPostFolder } from './run-step.ts'

/** Beside the outputs that a round of fixes keeps aside. */
const ANSWERS_FOLDER = 'rounds/answers'

/** Keeps the answers that a fix or a Redo has made again, with what a person typed on the Post since. */
export async function keepAnswersBefore(run: RunState, fix: Fix): Promise<void> {
  const { folder, steps, options } = run
  await keepLastAnswers(folder, stepsMadeAgain(fix, steps), run.journal())
  if (fix.byPerson && options.typedCaptions) await typeIntoLastAnswer(folder, steps, options.typedCaptions)
}

/** Keeps the answers of the finished AI steps among these, each in place of an older one. */
export async function keepLastAnswers(
  postFolder: string,
  madeAgain: readonly Step[],
  { steps }: Pick<StepJournal, 'steps'>,
): Promise<void> {
  for (const step of madeAgain) {
    if (ownValue(steps, step.id)?.state !== 'done') continue
    await keepLastAnswer(postFolder, step, await tryReadJson(inPostFolder(postFolder, step.writes)))
  }
}

/** Keeps what an AI step answered; nothing for another step, or for what is no answer. */
export async function keepLastAnswer(postFolder: string, step: Step, written: unknown): Promise<void> {
  if (step.kind === 'ai' && isRecord(written)) await jsonFile(lastAnswerFile(postFolder, step)).write(written)
}

/** Puts the captions that a person typed on the Post into the answer that its words came from. */
async function typeIntoLastAnswer(
  postFolder: string,
  steps: readonly Step[],
  typed: PlatformTexts,
): Promise<void> {
  const upload = steps.find(({ settings }) => isUploadAction(settings.action))
  const writer = steps.find(({ writes }) => writes === fieldsOf(upload?.settings.inputs).words)
  const answer = writer && (await tryReadJson(lastAnswerFile(postFolder, writer)))
  if (!writer || !isRecord(answer)) return
  const schema = answerSchemaOf(writer)
  const misfits = (written: Fields) => checkAgainstSchema(askedPart(written, schema), schema).length
  // Typed words that its answer could not hold, because there are too many, leave the step its own.
  const withTyped = Object.entries(typed).reduce<Fields>((written, [key, text]) => {
    const next = withTypedCaptions(written, { [key]: text })
    return misfits(next) > misfits(written) ? written : next
  }, answer)
  await keepLastAnswer(postFolder, writer, withTyped)
}

/** The last answer of a step that is made again, without what the step itself adds to it. */
export async function lastAnswerOf(postFolder: string, step: Step): Promise<Fields | undefined> {
  const written = step.kind === 'ai' ? await tryReadJson(lastAnswerFile(postFolder, step)) : undefined
  return isRecord(written) ? fieldsOf(askedPart(answerOf(step, written), answerSchemaOf(step))) : undefined
}

export function forgetLastAnswers(postFolder: string): Promise<void> {
  return remove(inPostFolder(postFolder, ANSWERS_FOLDER))
}

/** The AI's own part of what a step wrote. */
export function answerOf(step: Step, written: Fields): Fields {
  return answerPartOf(written, answerSchemaOf(step), textStepWrites(step.settings).besides)
}

/** The schema that an AI's answer, or an edit of it, must fit. */
export function answerSchemaOf(step: Step): StepSchema {
  return textStepSchema(step.settings) ?? stepSchemaOf(step) ?? {}
}

export function lastAnswerFile(postFolder: string, { id }: Step): string {
  return join(inPostFolder(postFolder, ANSWERS_FOLDER), `${id}.json`)
}
