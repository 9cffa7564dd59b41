import { cp } from 'node:fs/promises'
import { sentence } from '@vellora/records/core/sentence.ts'
import { PermanentStepFailure } from '../../base/permanent-step-failure.ts'
import { writeWhole } from '../../files/write-atomically.ts'
import type { StepExecutor } from '../../runner/run-types.ts'

export const writeTextStep: StepExecutor = async ({ id, settings: { text } }, { output }) => {
  if (typeof text !== 'string')
    throw new PermanentStepFailure(sentence('Step "{id}" needs a text in its settings.', { id }))
  await writeWhole(output, text)
}

export const copyStep: StepExecutor = async ({ id }, { inputs, output }) => {
  const [input] = inputs
  if (input === undefined || inputs.length > 1) {
    throw new PermanentStepFailure(
      sentence('Step "{id}" copies exactly one file, and reads {count}.', { id, count: inputs.length }),
    )
  }
  await cp(input, output, { recursive: true })
}
