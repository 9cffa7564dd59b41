import { oneLine } from '../../core/line-fitting.ts'
import { isBoolean, isTextUpTo, jsonText, type ReadResult, typedText } from '../../core/parsed.ts'
import { by, needs, oneOf, optional, type Read, resultReaderOf } from '../../core/shape.ts'
import { t } from '../../core/words.ts'
import { ADDON_STEPS } from '../addon-entry.ts'

export const STEP_NEED_WORDS_MOST = 80

const HEBREW_IN_WORDS = /hebrew|[\u0590-\u05FF]/i

const readWritten = resultReaderOf(
  {
    step: needs(oneOf(ADDON_STEPS), step =>
      t("A step's need names the step {given}, which is not one of {known}.", {
        given: jsonText(step),
        known: ADDON_STEPS.join(', '),
      }),
    ),
    words: needs(by(readWords), () =>
      t("A step's need has no words of 1 to {most} characters.", { most: STEP_NEED_WORDS_MOST }),
    ),
    /** Whether the Post is in Hebrew. */
    hebrew: optional(
      needs(isBoolean, () => t("A step's need says Hebrew with something that is not yes or no.")),
    ),
  },
  () => t("A step's need is not an object."),
)

/** What a step must do, by which its tool is picked. */
export type StepNeed = Required<Read<typeof readWritten>>

export function readStepNeed(value: unknown): ReadResult<StepNeed> {
  const need = readWritten(value)
  if (!need.ok) return need
  const { words, hebrew = HEBREW_IN_WORDS.test(words) } = need.value
  return { ok: true, value: { ...need.value, hebrew } }
}

function readWords(value: unknown): string | undefined {
  const words = oneLine(typedText(value))
  return isTextUpTo(words, STEP_NEED_WORDS_MOST) ? words : undefined
}
