import { ownValue } from '../core/own-value.ts'
import { t } from '../core/words.ts'
import { type BeatShot, lyricShots } from '../timings/shots/beat-shots.ts'
import { beatCutSlowShare, type FootagePart, type PartRuleCall } from './blueprint.ts'
import { fileOf, marksInStretch, measuredSound } from './measure-times.ts'
import { type MeasuredShot, type SourceFile, sourceKey } from './measured-blueprint.ts'
import { type Measuring, partPlace } from './measuring.ts'

type FootageFile = { readonly path: string; readonly frames: number }

/** Cuts a Part's footage on the beat of the sound that its rule names. */
export function cutOnBeat(
  part: FootagePart,
  rule: PartRuleCall,
  measuring: Measuring,
): readonly MeasuredShot[] | undefined {
  const { measures, rate, addProblem } = measuring
  const place = partPlace(part.id)
  const song = measuredSound(typeof rule.to === 'string' ? rule.to : '', 'grid', 'to', place, measuring)
  const frames = measuring.length()
  if (!song || frames === undefined) return undefined

  const files = footageFiles(part, place, measuring)
  if (!files) {
    addProblem(place, t('cut on the beat needs the length of its footage, which has not been measured yet.'))
    return undefined
  }
  const footageFrames = Math.max(...files.map(file => file.frames))
  const slowShare = beatCutSlowShare(rule)
  const shots = lyricShots({
    beats: marksInStretch(song.needed.beats, song.sound),
    fps: rate,
    frames,
    footageFrames,
    ...ownValue(measures.footage, part.id),
    ...(slowShare !== undefined && { slowShare }),
  })
  if (shots.length === 0) {
    addProblem(place, t("its footage is too short, or the song's beat too sparse, to cut on the beat."))
    return undefined
  }
  return shots.map((shot, index) => {
    const { from, framing, rate: playRate, burn } = shot
    const to = shots[index + 1]?.from ?? frames
    return {
      from,
      to,
      ...shownFile(shot, index, Math.ceil((to - from) * (playRate ?? 1)), files, footageFrames),
      framing,
      ...(playRate !== undefined && { rate: playRate }),
      ...(burn && { burn }),
      data: {},
    }
  })
}

/** All files of the footage, or the one that it names; `undefined` when the length of one is not known. */
function footageFiles(
  { from }: FootagePart,
  place: string,
  measuring: Measuring,
): readonly FootageFile[] | undefined {
  const { files: inOrder, next } = measuring.measures
  const key = from && !('n' in from) ? sourceKey(from) : undefined
  const all = key === undefined ? undefined : (ownValue(next, key) ?? ownValue(inOrder, key))
  const used = all ?? [fileOf(from, place, measuring)]
  const files = used.flatMap(file => footageFile(file, measuring) ?? [])
  return files.length > 0 && files.length === used.length ? files : undefined
}

function footageFile(file: SourceFile | undefined, { rate }: Measuring): FootageFile | undefined {
  return file?.seconds === undefined
    ? undefined
    : { path: file.path, frames: Math.floor(file.seconds * rate) }
}

/** Several files take turns, those that are long enough for the shot. */
function shownFile(
  { footageFrom }: BeatShot,
  index: number,
  needed: number,
  files: readonly FootageFile[],
  footageFrames: number,
): { readonly file?: string; readonly sourceFrame: number } {
  if (files.length === 1) return { file: files[0]?.path, sourceFrame: footageFrom }
  const pool = files.filter(({ frames }) => frames >= needed)
  const file = pool[index % pool.length] ?? files.find(({ frames }) => frames === footageFrames)
  if (!file) return { sourceFrame: footageFrom }
  const sameShare = Math.floor((footageFrom * file.frames) / Math.max(1, footageFrames))
  return { file: file.path, sourceFrame: Math.min(sameShare, Math.max(0, file.frames - needed)) }
}
