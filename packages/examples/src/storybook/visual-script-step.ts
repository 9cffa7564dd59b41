/*
 * Builds the prompt that asks an AI to plan the shots behind a narration, and the function that
 * turns its answer into the finished file. Settings are checked first, then the script, and the
 * word timings give each sentence its start. The prompt and the finishing step share one list of
 * kept sentences, so a line number in the answer leads back to the right text. The guards check
 * the upper-case settings before they are renamed for the rules.
 */
import {
  areStrings,
  fieldsOf,
  isCount,
  isFilledTextList,
  isNotNegative,
  isRecord,
  isText,
  isWholePositive,
} from '@vellora/records/core/parsed.ts'
import { formatLikePython } from '../prompt-filling.ts'
import type { LifeRules } from './living-details.ts'
import type { PaintedCast, PlateRules } from './plate-prompts.ts'
import { isPause, readWords, sentenceStarts } from './sentence-starts.ts'
import { filledSchema, type PreparedTextStep, type Settings, usableSetting } from './text-step-settings.ts'
import { type VisualRules, visualScriptFile } from './visual-script.ts'

/** Prepares the step that plans the film behind the voice, from the script and the word timings. */
export function prepareVisualScript(
  prompt: string,
  settings: Settings,
  script: unknown,
  timings: unknown,
): PreparedTextStep {
  const rules = readVisualRules(settings)
  const { sentences } = fieldsOf(script)
  if (!isSentences(sentences)) throw new Error('reads a script without its sentences.')
  const voice = readWords(timings)
  const starts = sentenceStarts(sentences, voice)
  const keep = [...sentences.keys()].filter(place => !isPause(sentences[place] ?? ''))
  const lines = keep.map((place, index) =>
    formatLikePython('{line}. [{start:.1f}s] {sentence}', {
      line: index + 1,
      start: starts[place],
      sentence: sentences[place],
    }),
  )
  return {
    prompt: formatLikePython(prompt, {
      lines: lines.join('\n'),
      duration: voice.seconds,
      note: '',
      poses: rules.poses.join('|'),
      accents: rules.accents.join('|'),
      life: rules.life.join('|'),
    }),
    ...filledSchema(settings),
    // Must get the same `keep` that numbered the prompt, or the answer's lines would point to
    // other sentences. The starts go in unrounded, though the prompt shows tenths of a second.
    finish: answer => visualScriptFile(answer, { sentences, keep, starts, duration: voice.seconds }, rules),
  }
}

function readVisualRules(settings: Settings): VisualRules {
  const setting = usableSetting(settings)
  const looks = setting('looks', isRecord, "Hollowfern's poses, accents and living details")
  const plates = setting('plates', isRecord, 'the plate prompt and style')
  // The second name goes into the error text, so a bad POSES is reported as `looks.POSES`.
  const look = usableSetting(looks, 'looks')
  const names = (key: string) => look(key, isFilledTextList, 'a list of names')
  // `moreLife` is left out only when its setting is undefined; any other value must pass the guard
  // or the step stops.
  return {
    life: names('LIFE'),
    poses: names('POSES'),
    accents: names('ACCENTS'),
    stillNext: look('STILL_NEXT', isWords, 'the pose each still pose changes to'),
    tail: look('TAIL', isNotNegative, 'the seconds the last shot holds'),
    minShot: look('MIN_SHOT', isNotNegative, 'the least seconds of a shot'),
    fps: setting('fps', isWholePositive, 'the frames a second'),
    plates: readPlates(plates),
    ...(settings.more_life !== undefined && {
      moreLife: lifeRulesOf(
        setting(
          'more_life',
          isLifeSettings,
          'how many living details a shot has and which its place calls for',
        ),
      ),
    }),
  }
}

/**
 * Without a cast, `shotOf` leaves `painted_in` off every shot.
 */
function readPlates(plates: Settings): PlateRules {
  const plate = usableSetting(plates, 'plates')
  return {
    prompt: plate('prompt', isText, 'the plate prompt'),
    style: plate('style', isText, 'the plate style'),
    ...(plates.cast !== undefined && {
      cast: castOf(plate('cast', isCastSettings, 'the words the painter is told each figure in')),
    }),
  }
}

type CastSettings = {
  readonly CHARACTER: string
  readonly OTHERS: string
  readonly POSE: PaintedCast['poses']
  readonly ACCENT: PaintedCast['accents']
  readonly COLOURS: PaintedCast['colours']
}

type LifeSettings = {
  readonly LIFE_MIN: number
  readonly LIFE_MAX: number
  readonly LIFE_HINTS: LifeRules['hints']
  readonly INDOOR: readonly string[]
}

function castOf({ CHARACTER, OTHERS, POSE, ACCENT, COLOURS }: CastSettings): PaintedCast {
  return { hero: CHARACTER, others: OTHERS, poses: POSE, accents: ACCENT, colours: COLOURS }
}

function lifeRulesOf({ LIFE_MIN, LIFE_MAX, LIFE_HINTS, INDOOR }: LifeSettings): LifeRules {
  return { least: LIFE_MIN, most: LIFE_MAX, hints: LIFE_HINTS, indoor: INDOOR }
}

function isCastSettings(value: unknown): value is CastSettings {
  const { CHARACTER, OTHERS, POSE, ACCENT, COLOURS } = fieldsOf(value)
  return isText(CHARACTER) && isText(OTHERS) && isWords(POSE) && isWords(ACCENT) && areColours(COLOURS)
}

/**
 * Each hint is a pair of a text and a list of texts. `Array.from` turns holes into undefined,
 * which `every` would otherwise skip, so a list with holes fails.
 */
function isLifeSettings(value: unknown): value is LifeSettings {
  const { LIFE_MIN, LIFE_MAX, LIFE_HINTS, INDOOR } = fieldsOf(value)
  return (
    isCount(LIFE_MIN) &&
    isCount(LIFE_MAX) &&
    areStrings(INDOOR) &&
    Array.isArray(LIFE_HINTS) &&
    Array.from(LIFE_HINTS).every(
      hint => Array.isArray(hint) && hint.length === 2 && typeof hint[0] === 'string' && areStrings(hint[1]),
    )
  )
}

function areColours(value: unknown): value is PaintedCast['colours'] {
  return (
    isRecord(value) &&
    Object.values(value).every(
      levels => Array.isArray(levels) && levels.length === 3 && levels.every(Number.isInteger),
    )
  )
}

function isWords(value: unknown): value is Readonly<Record<string, string>> {
  return isRecord(value) && areStrings(Object.values(value))
}

/**
 * An empty list counts as no sentences and stops the step before the timings are read.
 */
function isSentences(value: unknown): value is readonly string[] {
  return areStrings(value) && value.length > 0
}
