import { oneLine } from '../../core/line-fitting.ts'
import { isOneOf, isRecord, jsonText, type ReadResult, unreadable } from '../../core/parsed.ts'
import { t } from '../../core/words.ts'
import { ADDON_STEPS, type AddonStep } from '../addon-entry.ts'

export const STEP_NEED_WORDS_MOST = 80

const HEBREW_IN_WORDS = /hebrew|[\u0590-\u05FF]/i

/** What a step must do, by which its tool is picked. */
export type StepNeed = {
  readonly step: AddonStep
  readonly words: string
  /** Whether the Post is in Hebrew. */
  readonly hebrew: boolean
}

export function readStepNeed(value: unknown): ReadResult<StepNeed> {
  if (!isRecord(value)) return unreadable(t("A step's need is not an object."))
  const { step, hebrew } = value
  const words = typeof value.words === 'string' ? oneLine(value.words) : ''
  const isStep = isOneOf(ADDON_STEPS, step)
  const isWords = words !== '' && words.length <= STEP_NEED_WORDS_MOST
  const isHebrew = hebrew === undefined || typeof hebrew === 'boolean'
  if (isStep && isWords && isHebrew) {
    return { ok: true, value: { step, words, hebrew: hebrew ?? HEBREW_IN_WORDS.test(words) } }
  }
  const problems: string[] = []
  if (!isStep) {
    problems.push(
      t("A step's need names the step {value}, which is not one of {value2}.", {
        value: jsonText(step),
        value2: ADDON_STEPS.join(', '),
      }),
    )
  }
  if (!isWords) {
    problems.push(
      t("A step's need has no words of 1 to {STEP_NEED_WORDS_MOST} characters.", { STEP_NEED_WORDS_MOST }),
    )
  }
  if (!isHebrew) problems.push(t("A step's need says Hebrew with something that is not yes or no."))
  return { ok: false, problems }
}
