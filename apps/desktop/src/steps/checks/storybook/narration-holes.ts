import type { MeasuredHole } from '@vellora/records/checks/captions/caption-checks.ts'
import { valueRead } from '@vellora/records/core/parsed.ts'
import {
  type AlignmentOptions,
  alignWordsToNarration,
  type NarrationHole,
  narrationHoles,
} from '@vellora/records/timings/narration-alignment.ts'
import type { HeardWord } from '@vellora/records/timings/word-timings.ts'
import type { FfmpegPrograms } from '../../../programs/find-ffmpeg.ts'
import { volumeOver } from '../measure-video.ts'

export type Narration = { readonly text: string; readonly seconds: number }

type Listening = {
  readonly ffmpeg: FfmpegPrograms
  readonly video: string
  /** `undefined` for a video that cannot be heard. */
  readonly loudness: number | undefined
  /** A hole of fewer words is not worth measuring. */
  readonly missingRun: number
  readonly signal: AbortSignal
}

/** A stretch this close to the video's loudness has speech in it, though the transcriber missed it. */
const SPEECH_WITHIN_DB = 10

/** The runs of the narration that any of the word lists lacks, each once. */
export function holesIn(
  lists: readonly (readonly HeardWord[])[],
  { text, seconds }: Narration,
): readonly NarrationHole[] {
  const holes = lists.flatMap(words => narrationHoles(words, text, seconds))
  return holes.filter(hole => holes.find(other => isSameHole(hole, other)) === hole)
}

/** Marks the holes that could be measured as quiet or not. */
export async function listenToHoles(
  holes: readonly NarrationHole[],
  { ffmpeg, video, loudness, missingRun, signal }: Listening,
): Promise<readonly MeasuredHole[]> {
  if (loudness === undefined) return holes
  const measured: MeasuredHole[] = []
  for (const hole of holes) {
    const volume =
      hole.words.length >= missingRun
        ? await volumeOver(ffmpeg, video, hole.from, hole.to, signal)
        : undefined
    measured.push(volume === undefined ? hole : { ...hole, quiet: volume < loudness - SPEECH_WITHIN_DB })
  }
  return measured
}

/** Fills in the missing words, except where the video is quiet. Words that cannot be lined up stay as they are. */
export function linedUp(
  words: readonly HeardWord[],
  { text, seconds }: Narration,
  holes: readonly MeasuredHole[],
  spelling: NonNullable<AlignmentOptions['spelling']>,
): readonly HeardWord[] {
  const fill = (hole: NarrationHole) => !holes.some(known => known.quiet && isSameHole(hole, known))
  return valueRead(alignWordsToNarration(words, text, seconds, { spelling, fill })) ?? words
}

function isSameHole(one: NarrationHole, other: NarrationHole): boolean {
  return one.from === other.from && one.to === other.to
}
