import { mkdir } from 'node:fs/promises'
import { join } from 'node:path'
import { parseKineticMusic } from '@vellora/records/compositions/kinetic/kinetic-steps.ts'
import { fieldsOf, isString } from '@vellora/records/core/parsed.ts'
import { type BeatGrid, findBeatGrid, pulseBeats } from '@vellora/records/timings/beat-grid.ts'
import { remove } from '../../files/move-and-remove.ts'
import { type FfmpegPrograms, lazyFfmpeg } from '../../programs/find-ffmpeg.ts'
import { readJsonFile } from '../../runner/read-json-file.ts'
import { inPostFolder } from '../../runner/run-step.ts'
import type { StepExecutor } from '../../runner/run-types.ts'
import { settingsOf, writeJson } from '../../runner/step-io.ts'
import { HEARING_RATE, heardSamples } from './heard-samples.ts'
import { type FolderMusic, tryMusicFromFolder } from './music-from-folder.ts'
import { makeOwnBeat } from './own-beat.ts'
import type { MusicTracks } from './pick-music-track.ts'

const LANE = 'kinetic'
const DEFAULT_MOOD = 'driving'

export type KineticMusicDeps = { readonly ffmpeg?: FfmpegPrograms; readonly musicTracks?: MusicTracks }

/** Writes a kinetic Reel's music and its beat grid: a Music Folder track with a clear beat, else Vellora's own. */
export function kineticMusicStep({
  ffmpeg = lazyFfmpeg(),
  musicTracks,
}: KineticMusicDeps = {}): StepExecutor {
  return async (step, context) => {
    const { postFolder, output, signal } = context
    const { sheet, seconds, bpm } = settingsOf(step, parseKineticMusic)
    const { mood } = fieldsOf(await readJsonFile(inPostFolder(postFolder, sheet), 'the beat sheet'))
    const music = join(output, 'music.wav')
    const gridFile = join(output, 'beats.json')
    await mkdir(output, { recursive: true })

    const tried = await trackBeat(join(output, 'hearing.f32'), {
      ...context,
      stepId: step.id,
      why: "this Recipe takes its music from the Page's Library",
      musicTracks: await musicTracks?.(signal),
      brief: { mood: isString(mood) ? mood : DEFAULT_MOOD, lane: LANE },
      ffmpeg,
      seconds,
      output: music,
    })
    if ('grid' in tried) return writeJson(gridFile, { ...tried.grid, source: 'track' })

    await context.recordNote(`${tried.whyNot} The Reel has Vellora's own beat at ${bpm} BPM.`)
    await makeOwnBeat(ffmpeg, { bpm, seconds, output: music }, signal)
    await writeJson(gridFile, { bpm, beats: pulseBeats(bpm, seconds), source: 'pulse' })
  }
}

async function trackBeat(
  scratchFile: string,
  music: FolderMusic,
): Promise<{ readonly grid: BeatGrid } | { readonly whyNot: string }> {
  const { ffmpeg, output: file, seconds, signal } = music
  if (!music.musicTracks) {
    return {
      whyNot:
        'No Music Folder is linked to this Pipeline. Link a Music Folder with a few tracks (mp3 or wav files) with a clear beat to have one used.',
    }
  }
  const problem = await tryMusicFromFolder(music)
  if (problem !== undefined) return { whyNot: `The Music Folder's track could not be used (${problem}).` }

  const samples = await heardSamples({ ffmpeg: ffmpeg.ffmpeg, file, scratchFile, signal })
  const grid = findBeatGrid(samples, HEARING_RATE, seconds)
  if (grid) return { grid }
  await remove(file)
  await music.recordAssets([])
  return { whyNot: 'The track picked from the Music Folder has no beat clear enough to land words on.' }
}
