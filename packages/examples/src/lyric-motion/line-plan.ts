import { fieldsOf, isRecord } from '@vellora/records/core/parsed.ts'
import { milliseconds } from '@vellora/records/core/rounding.ts'
import { t } from '@vellora/records/core/words.ts'
import {
  CLIP_LEAD_SECONDS,
  CLIP_TAIL_SECONDS,
  clipRange,
  parseClipRules,
} from '@vellora/records/footage/lyric/lyric-parts.ts'
import {
  type LinePlan,
  LYRIC_MOTIONS,
  LYRIC_ZONES,
  readLinePlan,
} from '@vellora/records/footage/lyric/lyric-plan.ts'
import { parseAlignedLyrics } from '@vellora/records/footage/lyric/lyric-timings.ts'
import type { StepSchema } from '@vellora/records/recipes/answer-schema.ts'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import { usableValue } from '../usable-value.ts'
import { fillPlaces } from './fill-places.ts'
import { ACCENT_NAMES } from './line-fields.ts'
import { choiceNotes, lyricRows } from './line-plan-notes.ts'
import { LINE_PLAN_SCHEMA } from './line-plan-prompt.ts'
import { songChoices, type UsedPart } from './song-choices.ts'

/** What earlier Posts leave for the next one that is made of a song. */
export type LyricMemory = {
  /** The parts that they took. */
  readonly used: readonly UsedPart[]
  /** What a Member asked for. */
  readonly idea?: string
}

export const NO_LYRIC_MEMORY: LyricMemory = { used: [] }

/** Not even the whole song makes a clip. */
export class LyricsTooShort extends Error {
  override name = 'LyricsTooShort'
  /** The message where the Pipeline has other songs. */
  readonly withOtherSongs = t(
    "The song's lyrics are too short to make a clip from. Delete this Post and make a new one, and Vellora makes it from another of the Pipeline's songs. To use this song again, put its whole lyrics in its lyrics file in the Library.",
  )

  constructor() {
    super(
      t(
        "The song's lyrics are too short to make a clip from. Put the whole song's lyrics in its lyrics file in the Library, then delete this Post and make a new one.",
      ),
    )
  }
}

/**
 * Prepares the step that picks a part of a song and sets its lines. Errors but `LyricsTooShort` go on from the step's
 * name.
 */
export function prepareLinePlan({
  prompt,
  settings,
  lyrics,
  memory = NO_LYRIC_MEMORY,
  footageSeconds: footageEnd,
}: {
  readonly prompt: string
  readonly settings: Step['settings']
  /** What the file of the timed lyrics holds. */
  readonly lyrics: unknown
  readonly memory?: LyricMemory
  /** Where in the song the performance footage ends. */
  readonly footageSeconds?: number
}): {
  readonly prompt: string
  readonly schema: StepSchema
  readonly finish: (answer: unknown) => LinePlan
} {
  const timings = usableValue(parseAlignedLyrics(lyrics), 'cannot use the lyric timings: ')
  const rules = usableValue(parseClipRules(settings.clip))
  const whole = clipRange(timings, { from: 1, to: timings.lines.length })
  if (milliseconds(whole.end - whole.start) < rules.minSeconds) throw new LyricsTooShort()
  const choices = songChoices(timings, rules, memory.used, footageEnd)
  const { parts: offered, used, footageSeconds } = choices
  return {
    prompt: fillPlaces(prompt, {
      lines: lyricRows(timings.lines),
      notes: choiceNotes(choices, memory.idea),
      min: `${rules.minSeconds}`,
      max: `${rules.maxSeconds}`,
      lead: `${CLIP_LEAD_SECONDS}`,
      tail: `${CLIP_TAIL_SECONDS}`,
      motions: LYRIC_MOTIONS.join(', '),
      zones: LYRIC_ZONES.join(', '),
      accents: ACCENT_NAMES.join(', '),
    }),
    schema: narrowed(isRecord(settings.schema) ? settings.schema : LINE_PLAN_SCHEMA, choices.lastLine),
    finish: answer =>
      usableValue(
        readLinePlan(answer, timings, rules, { used, footageSeconds, offered }),
        'got a line plan that cannot be drawn: ',
      ),
  }
}

/** The schema for this song's lines; one from an older Recipe may have no hashtags. */
function narrowed(schema: StepSchema, lastLine: number): StepSchema {
  const properties = fieldsOf(schema.properties)
  const line = (own: unknown) => ({
    ...(isRecord(own) ? own : { type: 'integer' }),
    minimum: 1,
    maximum: lastLine,
  })
  return {
    ...schema,
    properties: {
      hashtags: { type: 'array', items: { type: 'string', minLength: 1 } },
      ...properties,
      from: line(properties.from),
      to: line(properties.to),
    },
  }
}
