import { isCount, isNotNegative, isRecord, isShare, isWholePositive, jsonText } from '../../core/parsed.ts'
import { t } from '../../core/words.ts'
import { otherSettings } from '../../recipes/step-settings.ts'

/** How far a video's captions may differ from what is said in it. */
export type CaptionTolerance = {
  /** The misheard words that are always forgiven, and their share of all words. */
  readonly differentWords: number
  readonly differentShare: number
  /** How long before or after its caption a word may be said. */
  readonly slackSeconds: number
  /** So many words missing in a row are not forgiven. */
  readonly missingRun: number
}

export const CAPTION_TOLERANCE: CaptionTolerance = {
  differentWords: 2,
  differentShare: 0.1,
  slackSeconds: 0.5,
  missingRun: 3,
}

type Setting = {
  readonly name: string
  readonly field: keyof CaptionTolerance
  readonly what: string
  fits(value: unknown): value is number
}

const SETTINGS: readonly Setting[] = [
  {
    name: 'different_words',
    field: 'differentWords',
    what: 'a whole number of words, 0 or more',
    fits: isCount,
  },
  {
    name: 'different_share',
    field: 'differentShare',
    what: 'a share of the words from 0 to 1',
    fits: isShare,
  },
  {
    name: 'slack_seconds',
    field: 'slackSeconds',
    what: 'a number of seconds, 0 or more',
    fits: isNotNegative,
  },
  {
    name: 'missing_run',
    field: 'missingRun',
    what: 'a whole number of words, 1 or more',
    fits: isWholePositive,
  },
]

/** Reads a Checks step's own tolerance. What is wrong joins the step's problems, and the usual stands in its place. */
export function readCaptionTolerance(setting: unknown, problems: string[]): CaptionTolerance {
  if (setting === undefined) return CAPTION_TOLERANCE
  if (!isRecord(setting)) {
    problems.push(
      'has caption_tolerance that is not an object such as { "different_words": 2, "missing_run": 3 }.',
    )
    return CAPTION_TOLERANCE
  }
  const tolerance = { ...CAPTION_TOLERANCE }
  for (const { name, field, what, fits } of SETTINGS) {
    const value = setting[name]
    if (fits(value)) tolerance[field] = value
    else if (value !== undefined) {
      problems.push(
        t('has caption_tolerance.{name} {given}, which must be {what}.', {
          name,
          given: jsonText(value),
          what,
        }),
      )
    }
  }
  const known = SETTINGS.map(({ name }) => name)
  for (const name of otherSettings(setting, known)) {
    problems.push(
      t('has caption_tolerance.{name}, which Check 3 does not take (only {known}).', {
        name,
        known: known.join(', '),
      }),
    )
  }
  return tolerance
}
