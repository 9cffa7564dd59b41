/*
 * Puts the facts of the sound into plain sentences: one note on the track that was taken, and one
 * on what lies under the finished film. The functions only build text from what they are given.
 * Both notes say so when there is no licence file.
 */
import type { ReadResult } from '@vellora/records/core/parsed.ts'
import type { TrackBeatGrid } from '@vellora/records/launch-film/sound/track-beat-grid.ts'
import type { SnappedScene } from '@vellora/records/launch-film/sound/track-fit.ts'
import type { TrackLicence } from './track-licence.ts'

type SoundFacts = {
  readonly title: string
  readonly trackBpm: number
  readonly filmBpm: number
  /**
   * Above zero the track was sped up, below zero slowed; at exactly zero the note leaves the shift
   * out.
   */
  readonly shiftPercent: number
  readonly fadeSeconds: number
  readonly tapCount: number
  readonly scenes: ReadResult<readonly SnappedScene[]>
  readonly fps: number
  readonly hasLicence: boolean
}

/** The step's note on the track that it took. */
export function trackNote(
  name: string,
  grid: TrackBeatGrid,
  filmBpm: number,
  licence?: TrackLicence,
): string {
  const stated = grid.source === 'stored' ? ', the tempo its file states' : ''
  const kept = licence
    ? `Its licence is kept with the Post (${licence.asset.name}).`
    : "The Music Folder has no licence file beside it, so no licence is kept with this Post: add the track's licence text to the Folder."
  return `The music is the track ${name} of the Pipeline's Music Folder (${grid.bpm} BPM${stated}), fitted to the film's ${filmBpm} BPM. ${kept}`
}

/** What is under the finished film. */
export function soundNote(facts: SoundFacts): string {
  const { title, trackBpm, filmBpm, shiftPercent, fadeSeconds, tapCount } = facts
  const shift =
    shiftPercent === 0
      ? ''
      : `, ${shiftPercent > 0 ? 'sped up' : 'slowed'} ${Math.abs(shiftPercent)} % to the film's ${filmBpm}`
  return [
    `Music: ${title}, ${trackBpm} BPM${shift}, from its first bar, faded out over the last ${fadeSeconds.toFixed(1)} s.`,
    tapCount > 0
      ? `${tapCount} key taps on the typed letters, made by Vellora (no recording, so no licence).`
      : 'No typed lines, so no key taps.',
    scenesSentence(facts),
    ...(facts.hasLicence ? [] : ['No licence file was beside the track in the Music Folder.']),
  ].join(' ')
}

function scenesSentence({ scenes, fps }: SoundFacts): string {
  // Scenes that could not be read are told in the note and do not stop the sound.
  if (!scenes.ok) return `Scenes: ${scenes.problems.join(' ')}`
  const count = scenes.value.length
  if (count === 0) return 'Scenes: the plan names none.'
  // A start within one frame of its bar counts as on it: at 30 fps that is about 0.033 s. A
  // negative `moved` means that the scene starts late, so -0.3 reads "0.30 s after its bar".
  const off = scenes.value
    .filter(({ moved }) => Math.abs(moved) > 1 / fps)
    .map(
      ({ id, moved }) => `${id} is ${Math.abs(moved).toFixed(2)} s ${moved < 0 ? 'after' : 'before'} its bar`,
    )
  return off.length === 0
    ? `All ${count} scene starts are on a bar line.`
    : `${count - off.length} of ${count} scene starts are on a bar line; ${off.join(', ')}.`
}
