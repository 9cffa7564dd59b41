/*
 * Builds the answer schemas for three stages of a launch film: the brief, the plan with its sound,
 * and the finished page. Each function makes a new schema when called and shares no mutable state.
 * Most limits come from the shared launch film constants, so changing a number there moves the
 * bound here as well. Only the brief is wrapped by `withAgentCaptions`.
 */
import { TITLE_UNDER_CHARACTERS } from '@vellora/records/checks/pipeline-rules.ts'
import { LAUNCH_FILM_BRIEF } from '@vellora/records/launch-film/brief.ts'
import { launchFilmDataSchema } from '@vellora/records/launch-film/film-data.ts'
import { LAUNCH_FILM } from '@vellora/records/launch-film/launch-film.ts'
import { LAUNCH_FILM_SOUND } from '@vellora/records/launch-film/sound/sound-numbers.ts'
import { launchFilmSoundSchema } from '@vellora/records/launch-film/sound/sound-plan.ts'
import { closedObject, listField, textField } from '@vellora/records/recipes/answer-fields.ts'
import type { StepSchema } from '@vellora/records/recipes/answer-schema.ts'
import { withAgentCaptions } from '../asked-captions.ts'

/** The bars of the shortest film at the slowest tempo, and of the longest at the fastest. */
const BARS = { min: 26, max: 53 }
export const BRIEF_CAPTION_MOST = 280

/**
 * The brief's counts and text lengths follow `LAUNCH_FILM_BRIEF`. The title's longest length is
 * one less than `TITLE_UNDER_CHARACTERS`, because that constant is the first length that is too
 * long.
 */
export function launchFilmBriefSchema(): StepSchema {
  const { features, swapWords, maxLineChars, maxProductChars } = LAUNCH_FILM_BRIEF
  const feature = closedObject({ heading: textField(1, 40), shows: textField(1, 240) })
  return withAgentCaptions(
    closedObject(
      {
        product: textField(1, maxProductChars),
        features: listField(feature, features.min, features.max),
        problem: textField(1, maxLineChars),
        swapping: closedObject({
          line: textField(1, 40),
          words: listField(textField(1, 24), swapWords.min, swapWords.max),
        }),
        slogan: textField(1, maxLineChars),
        brand: closedObject({ accent: textField(1, 9), font: textField(1, 60) }, ['accent', 'font']),
        url: textField(0, 80),
        title: textField(1, TITLE_UNDER_CHARACTERS - 1),
        caption: textField(1, BRIEF_CAPTION_MOST),
        hashtags: listField(textField(1, 50), 0, 8),
      },
      ['brand', 'url'],
    ),
  )
}

/**
 * `required` comes after the spread, so this list replaces the one that the shared sound schema
 * may carry. `results` has the same upper count as the brief's features and needs at least one
 * entry. `lands` may be zero or a fraction.
 */
export function launchFilmPlanSchema(): StepSchema {
  const { tempo } = LAUNCH_FILM_SOUND
  const result = closedObject({ scene: textField(1, 60), lands: { type: 'number', minimum: 0 } })
  return closedObject({
    bpm: { type: 'number', minimum: tempo.min, maximum: tempo.max },
    bars: { type: 'integer', minimum: BARS.min, maximum: BARS.max },
    story: textField(1, 60_000),
    shots: textField(1, 20_000),
    sound: { ...launchFilmSoundSchema(), required: ['open', 'scenes', 'typed'] },
    results: listField(result, 1, LAUNCH_FILM_BRIEF.features.max),
  })
}

/**
 * `seconds` accepts fractions within the film's shortest and longest length, whereas the plan
 * counts whole bars.
 */
export function launchFilmPageSchema(): StepSchema {
  const { minSeconds, maxSeconds } = LAUNCH_FILM
  return closedObject(
    {
      html: textField(1, 2_000_000),
      film: launchFilmDataSchema(),
      seconds: { type: 'number', minimum: minSeconds, maximum: maxSeconds },
      notes: textField(1, 600),
    },
    ['notes'],
  )
}
