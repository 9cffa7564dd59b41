/*
 * Runs the sound mixes and the loudness passes on short generated clips, then measures the files
 * they write. One helper makes the picture, voice and music in a fresh media folder and returns a
 * job that fits each of the three mixes. Levels, lengths, packets and samples are read back from
 * the encoded files, so the tests cover the FFmpeg filters and not just the arguments.
 */
import { readFile } from 'node:fs/promises'
import { expect, test } from 'vitest'
import { argv } from '../../programs/argv.ts'
import { leaveOutEditList } from '../../programs/edit-list.ts'
import { loudnessFilters } from '../../programs/loudness.ts'
import { runToEnd } from '../../programs/run-to-end.ts'
import {
  ffmpeg,
  type MediaFolder,
  mediaFolder,
  moving,
  RUN,
  signal,
  tone,
} from '../../runner/fixtures/test-media.ts'
import { volumeOver } from '../checks/measure-video.ts'
import { HEARING_RATE, heardSamples } from '../music/heard-samples.ts'
import { pulseSource } from '../music/made-sounds.ts'
import { hitLoudness, MIX_ENCODING } from './hit-loudness.ts'
import { mixMusicOnly, mixSound, mixVoiceOnly } from './sound-mix.ts'

/**
 * Much longer than the 1.5 s voice, so a mix has to fill the time after the voice for its sound to
 * last as long as the picture.
 */
const SECONDS = 5

async function jobIn(post: MediaFolder) {
  return {
    ffmpeg,
    picture: await post.make('picture.mp4', moving(SECONDS)),
    voice: await post.make('voice.wav', tone(1.5, 'volume=-6dB')),
    music: await post.make('music.wav', pulseSource(120, 6)),
    seconds: SECONDS,
    loudness: -14,
    maxTruePeak: -1,
    work: post.path('.'),
    output: post.path('out.mp4'),
    signal,
  }
}

test.each([
  ['a voice over music', mixSound],
  ['music alone', mixMusicOnly],
  ['a voice alone', mixVoiceOnly],
])('%s comes out at its loudness, and as long as its picture', async (_, mix) => {
  const post = await mediaFolder()
  const { lufs, peak } = await mix(await jobIn(post))
  // The target is -14, so a reading from -14.5 to -13.5 passes.
  expect(Math.abs(lufs + 14)).toBeLessThanOrEqual(0.5)
  expect(peak).toBeLessThanOrEqual(-1)
  // "elst" is the type name of an MP4 edit list, written as plain letters in the file, so a search
  // of the bytes finds one.
  expect((await readFile(post.path('out.mp4'))).includes('elst')).toBe(false)
  const { video, audio } = await post.probe('out.mp4')
  expect(video?.seconds).toBeCloseTo(SECONDS, 1)
  // With 0 digits, closeTo allows less than half a second of difference; the picture above, with 1
  // digit, is held to 0.05 s.
  expect(audio).toMatchObject({ channels: 1, seconds: expect.closeTo(SECONDS, 0) })
})

test('the sound has no gap, however long it is', async () => {
  const post = await mediaFolder()
  const sound = await post.make('sound.mp4', `${tone(4.43)},${loudnessFilters(-14, -1, 11)}`)
  // An AAC packet holds 1024 samples. A gap would stretch the packet before it, and the longest
  // would then be above 1024.
  expect(await longestPacket(sound)).toBe(1024)
})

test('a mix keeps the peaks that were measured when its edit list is left out', async () => {
  const post = await mediaFolder()
  const { picture, music, output } = await jobIn(post)
  // Encoded directly instead of through a mix, so that the edit list can be left out as a step of
  // its own between two readings of the same sound.
  const args = argv`-v error -i ${picture} -i ${music} -map 0:v -map 1:a -c:v copy ${MIX_ENCODING} ${output}`
  await runToEnd('Encoding', ffmpeg.ffmpeg, args, RUN)
  const secondSecond = async () => {
    const job = { ...ffmpeg, file: output, scratchFile: post.path('raw'), signal }
    // The slice runs from 1 s to 2 s, away from the start of the file. The comparison is exact, so
    // a shift by a single sample would fail it.
    return (await heardSamples(job)).slice(HEARING_RATE, 2 * HEARING_RATE)
  }
  const measured = await secondSecond()
  await leaveOutEditList(ffmpeg.ffmpeg, output, RUN)
  expect(await secondSecond()).toEqual(measured)
})

test('the music stays well under the voice, and a burn is drawn in the same pass', async () => {
  const post = await mediaFolder()
  const job = await jobIn(post)
  // The burn paints the whole picture white. Scaled to one pixel it then reads 255, which it would
  // not if the filter had been left out.
  await mixSound({ ...job, burn: { filter: 'drawbox=color=white:t=fill' } })
  // The first window, 0.2 to 1.4 s, lies inside the 1.5 s voice. The second starts a second after
  // it ends, which gives the ducking time to let go.
  const spoken = (await volumeOver(ffmpeg, job.output, 0.2, 1.4, signal)) ?? 0
  const after = (await volumeOver(ffmpeg, job.output, 2.5, 3.7, signal)) ?? 0
  expect(spoken - after).toBeGreaterThan(8)
  // Shows that music is still there, since silence would pass the check for the gap as well.
  expect(after).toBeGreaterThan(-50)
  expect([...(await post.grey('out.mp4', 'scale=1:1'))]).toEqual([255])
})

test('music that is quiet all through does not come up once the voice is silent', async () => {
  const post = await mediaFolder()
  const job = await jobIn(post)
  // Both runs write the same output file, so each level is measured before the next mix replaces
  // it.
  const afterVoice = async (evenMusic: boolean) => {
    await mixSound({ ...job, evenMusic })
    return (await volumeOver(ffmpeg, job.output, 2.5, 3.7, signal)) ?? 0
  }
  // Ducked music comes back up after the voice and even music does not, so the first level must be
  // more than 3 dB above the second.
  expect((await afterVoice(false)) - (await afterVoice(true))).toBeGreaterThan(3)
})

test.each([
  [
    'a quiet beat takes several passes, as the limiter holds gain back',
    `${pulseSource(120, 5)},volume=-20dB`,
    2,
  ],
  ['silence is left as it is', 'anullsrc=duration=5', 0],
])('%s', async (_, sound, leastPasses) => {
  const post = await mediaFolder()
  const output = await post.make('out.mp4', moving(SECONDS), sound)
  const passes: string[] = []
  const job = { ffmpeg, output, seconds: SECONDS, loudness: -12, maxTruePeak: -1 }
  const { lufs } = await hitLoudness({ ...job, passed: label => passes.push(label) }, RUN)
  // Silence has no loudness that could come near -12, so the test ends once it is clear that no
  // pass was made.
  if (leastPasses === 0) return expect(passes).toEqual([])
  expect(passes.length).toBeGreaterThanOrEqual(leastPasses)
  expect(Math.abs(lufs + 12)).toBeLessThanOrEqual(0.5)
})

/** In samples. One that a gap follows lasts until the next. */
async function longestPacket(file: string): Promise<number> {
  const args = argv`-v error -select_streams a -show_entries packet=duration -of csv=p=0 ${file}`
  const { stdout } = await runToEnd('Reading the packets', ffmpeg.ffprobe, args, RUN)
  // ffprobe prints one duration for each packet. With no packets the maximum is -Infinity, so a
  // file without sound cannot pass for one without gaps.
  return Math.max(...Array.from(stdout.toString().matchAll(/\d+/g), Number))
}
