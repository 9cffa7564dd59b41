import type { ReadResult } from '@vellora/records/core/parsed.ts'
import { type Sentence, sentences } from '@vellora/records/core/sentence.ts'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import { PermanentStepFailure } from '../../../base/permanent-step-failure.ts'
import { atStep } from '../../../runner/step-io.ts'

/** The value that was read. Problems fail a fresh Recipe's step for good, each in a sentence that names the step. */
export function freshValue<Value>(step: Step, read: ReadResult<Value>): Value {
  if (read.ok) return read.value
  throw new PermanentStepFailure(stepSentences(step, read.problems))
}

export function stepSentences(
  { id }: Step,
  problems: readonly string[],
  ...lead: readonly Sentence[]
): Sentence {
  return sentences(...problems.map(problem => sentences(atStep(id), ...lead, problem)))
}
