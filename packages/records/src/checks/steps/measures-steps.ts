/*
 * Reads the settings of the two steps that measure a sound and a picture, and the Beat grid that
 * cuts are compared with. Both step parsers build a value only from valid settings and pass it on
 * with a list of problems, in which a passed test leaves false. They also hold the number of files
 * a step reads to what its settings ask for.
 */
import {
  checkedValue,
  fieldsOf,
  isNotNegative,
  isNumber,
  isOneOf,
  isRecord,
  type ReadResult,
  unreadable,
} from '../../core/parsed.ts'
import { t } from '../../core/words.ts'
import type { WrittenStep } from '../../recipes/step-settings.ts'
import type { SoundKind } from '../code-measures.ts'
import type { CutGrid, CutRules } from '../step-measures.ts'
import { MOTION_MAX_STILL } from '../video-facts.ts'

export const SOUND_MEASURES_ACTION = 'sound_measures'
export const PICTURE_MEASURES_ACTION = 'picture_measures'

export type PictureMeasuresSettings = {
  /** The longest that the picture may stand still, in seconds. */
  readonly rules: { readonly maxStill: number }
  /**
   * Present only when cuts are to be held to the beat, in which case the step must read a Beat
   * grid as well as the video.
   */
  readonly cuts?: CutRules
}

export function parseSoundMeasuresStep(step: WrittenStep): ReadResult<{ readonly sound: SoundKind }> {
  const { sound } = fieldsOf(step.settings)
  const count = step.reads?.length ?? 0
  const isSound = isOneOf(['voice', 'music'], sound)
  return checkedValue(isSound ? { sound } : undefined, [
    !isSound && t('needs settings.sound, "voice" or "music": the sound it measures.'),
    count !== 1 && t('reads the one sound it measures, and reads {count}.', { count }),
  ])
}

export function parsePictureMeasuresStep(step: WrittenStep): ReadResult<PictureMeasuresSettings> {
  // The defaults fill in only settings that are absent. A null gets past them and is refused
  // below.
  const { maxStill = MOTION_MAX_STILL, cuts, start = 0 } = fieldsOf(step.settings)
  const count = step.reads?.length ?? 0
  const isOn = cuts === undefined || isOneOf(['beat', 'bar'], cuts)
  // The number of reads plays no part in this value; it is tested only in the list of problems.
  // The cuts key is left out altogether when no cuts were asked for, and start is then checked but
  // not kept.
  const value =
    isNotNegative(maxStill) && isNotNegative(start) && isOn
      ? { rules: { maxStill }, ...(cuts && { cuts: { on: cuts, start } }) }
      : undefined
  // The expected reads depend on cuts: one file without them, two with them, the video first and
  // the grid second.
  return checkedValue(value, [
    !isNotNegative(maxStill) && t('has settings.maxStill that is not a number of seconds.'),
    !isOn && t('has settings.cuts that is not "beat" or "bar".'),
    !isNotNegative(start) && t('has settings.start that is not a number of seconds.'),
    cuts === undefined
      ? count !== 1 && t('reads the one video it measures, and reads {count}.', { count })
      : count !== 2 && t('reads the video it measures and then its Beat grid, and reads {count}.', { count }),
  ])
}

/** Reads a Beat grid file, as far as cuts are held to it. */
export function readCutGrid(value: unknown): ReadResult<CutGrid> {
  if (!isRecord(value)) return unreadable(t('The Beat grid is not an object with beats.'))
  const { beats, downbeats } = value
  if (!areNumbers(beats)) return unreadable(t('The Beat grid has no beats, a list of seconds.'))
  // Downbeats may be missing, and the key is then left out. If they are present but malformed, the
  // whole grid is refused.
  if (downbeats === undefined) return { ok: true, value: { beats } }
  if (!areNumbers(downbeats)) return unreadable(t("The Beat grid's downbeats are not a list of seconds."))
  return { ok: true, value: { beats, downbeats } }
}

/**
 * Array.from turns the holes of a sparse array into undefined, which every would otherwise skip,
 * so a list with gaps fails. An empty list passes.
 */
function areNumbers(value: unknown): value is readonly number[] {
  return Array.isArray(value) && Array.from(value).every(isNumber)
}
