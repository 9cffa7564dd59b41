import { checkedValue, fieldsOf, isNotBlank, isText, jsonText, type ReadResult } from '../core/parsed.ts'
import { parseStepSchema, type StepSchema } from './answer-schema.ts'

/** What an AI step asks, and the form of the answer it takes. */
export type AiStep = {
  /** As written, with the white space around it. */
  readonly prompt: string
  readonly schema: StepSchema
  readonly model?: string
  readonly effort?: string
  /** Whether the answer is a HyperFrames page. */
  readonly hyperframesPage?: true
  /** Whether that page is a launch film's. */
  readonly launchFilm?: true
}

const NAME = /^[A-Za-z0-9][A-Za-z0-9._:[\]-]*$/
const NAME_FORM = 'one word of letters, digits and . _ : - [ ], starting with a letter or digit'

/** Reads what an AI step carries. The settings hold more, which the kinds of AI step read for themselves. */
export function parseAiStep(step: {
  readonly prompt?: unknown
  readonly model?: unknown
  readonly effort?: unknown
  readonly settings?: unknown
}): ReadResult<AiStep> {
  const { prompt, model, effort } = step
  const { schema: written, hyperframesPage, launchFilm } = fieldsOf(step.settings)
  const schema = written === undefined ? undefined : parseStepSchema(written)
  const value: AiStep | undefined =
    schema?.ok && isNotBlank(prompt)
      ? {
          prompt,
          schema: schema.value,
          ...(isText(model) && { model }),
          ...(isText(effort) && { effort }),
          ...(hyperframesPage === true && { hyperframesPage }),
          ...(launchFilm === true && { launchFilm }),
        }
      : undefined
  return checkedValue(value, [
    !isNotBlank(prompt) && 'needs a prompt: the text the AI is asked to act on.',
    !isSwitch(hyperframesPage) && 'has hyperframesPage in its settings that is not true or false.',
    !isSwitch(launchFilm) && 'has launchFilm in its settings that is not true or false.',
    launchFilm === true &&
      hyperframesPage !== true &&
      'has launchFilm in its settings without hyperframesPage: a launch film step writes a HyperFrames page.',
    !schema && 'needs the schema of its answer, in its settings as schema.',
    ...(schema?.ok === false ? schema.problems : []),
    !isNameOrNone(model) && `has model ${jsonText(model)}, which is not a model name (${NAME_FORM}).`,
    !isNameOrNone(effort) && `has effort ${jsonText(effort)}, which is not an effort name (${NAME_FORM}).`,
  ])
}

function isSwitch(value: unknown): boolean {
  return value === undefined || typeof value === 'boolean'
}

function isNameOrNone(value: unknown): boolean {
  return value === undefined || (typeof value === 'string' && NAME.test(value))
}
