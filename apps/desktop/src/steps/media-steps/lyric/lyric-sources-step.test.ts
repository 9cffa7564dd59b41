import { stat, truncate } from 'node:fs/promises'
import { expect, test } from 'vitest'
import { possibleName } from '../../../../testing/system-gaps.ts'
import { PermanentStepFailure } from '../../../base/permanent-step-failure.ts'
import { argv } from '../../../programs/argv.ts'
import { runToEnd } from '../../../programs/run-to-end.ts'
import { ffmpeg, mediaFolder, moving, RUN, tone } from '../../../runner/fixtures/test-media.ts'
import { testStep } from '../../../runner/fixtures/test-recipe.ts'
import { makeFittedFootage } from './fitted-footage.ts'
import { lastsUntilEnd } from './lyric-footage.ts'
import { lyricSourcesStep } from './lyric-sources-step.ts'
import { oneTake, picturesStretches } from './picture-stretches.ts'
import { playableSeconds } from './playable-seconds.ts'
import { shortTermEachSecond } from './song-loudness.ts'

const ODD_NAME = possibleName('it\'s: "שלום".mp4')

const SETTINGS = { action: 'bring_lyric_sources', width: 108, height: 192, fps: 30, maxFootageSeconds: 2 }

async function bring(
  sources: { song?: string; footage: readonly string[]; lyrics?: string },
  words?: string,
) {
  const post = await mediaFolder()
  await Promise.all([
    post.make('song.mp3', tone(2.4)),
    post.make(ODD_NAME, moving(5, '202x114')),
    post.make('b.mp4', moving(1)),
  ])
  await Promise.all([post.write('cut.mp4', 'no video'), post.write('words.txt', '\uFEFFWake up\n')])
  const named = (name: string) => ({ name, file: post.path(name) })
  const { song = 'song.mp3', footage, lyrics } = sources
  const given = {
    song: named(song),
    footage: footage.map(named),
    lyrics: lyrics ? named(lyrics) : undefined,
    synced: true,
  }
  const step = {
    ...testStep('sources', 'built_in'),
    settings: { ...SETTINGS, ...(words && { words }) },
    reads: [],
    writes: 'sources',
  }
  await post.run(lyricSourcesStep({ ffmpeg, sources: async () => given }), step)
  return post
}

test('a performance is fitted to the frame and cut a second after its song', async () => {
  const post = await bring({ footage: [ODD_NAME], lyrics: 'words.txt' })
  expect((await post.probe('sources/footage.mp4')).video).toMatchObject({
    width: 108,
    height: 192,
    seconds: 4,
  })
  expect(await post.json('sources/sources.json')).toMatchObject({
    synced: true,
    footageSeconds: 4,
    lyrics: 'words.txt',
  })
})

test('a video that is too short for a performance starts again, to be cut on the beat', async () => {
  const post = await bring({ footage: ['b.mp4'], lyrics: 'words.txt' })
  const record = await post.json('sources/sources.json')
  expect([record.synced, record.stretches.length]).toEqual([false, 2])
  expect((await post.probe('sources/footage.mp4')).video?.seconds).toBe(2)
})

test('a sound that no Post can use is not taken for its song, and is named where no other is left', async () => {
  const post = await mediaFolder()
  await Promise.all([
    post.make('jingle.mp3', tone(3)),
    post.make('rain.flac', 'anullsrc=r=8000:cl=mono:d=14410'),
    post.make('song.mp3', tone(5.5)),
    post.make('b.mp4', moving(1)),
  ])
  const named = (name: string) => ({ name, file: post.path(name) })
  const run = (songs: readonly string[]) =>
    post.run(
      lyricSourcesStep({
        ffmpeg,
        async sources(_, { passedOver }) {
          const song = songs.find(name => !passedOver.includes(name))
          if (song === undefined) throw new PermanentStepFailure('No song.')
          return { song: named(song), songId: song, footage: [named('b.mp4')], synced: false }
        },
      }),
      {
        ...testStep('sources', 'built_in'),
        settings: { ...SETTINGS, words: 'own' },
        reads: [],
        writes: 'sources',
      },
    )
  const note = expect.stringMatching(/rain\.flac is longer than 4 hours.*jingle\.mp3/)
  expect(await run(['rain.flac', 'jingle.mp3', 'song.mp3'])).toMatchObject({ note })
  expect(await post.json('sources/sources.json')).toMatchObject({ song: 'song.mp3' })
  await expect(run(['jingle.mp3'])).rejects.toThrow(
    'The sound jingle.mp3 is only 3 s long, which is too short for the song of a Post. No song.',
  )
})

test.each([
  [20, 0, 20.3, true],
  [15, 0, 20, false],
  [30, 35, 20, false],
  [30, 10, 20.3, true],
])(
  'footage of %i s plays through the part from %i s that lasts %d s: %s',
  (footage, start, seconds, playsThrough) => {
    expect(lastsUntilEnd({ seconds: footage }, { start, seconds })).toBe(playsThrough)
  },
)

test('for an own line all the videos that can be read follow one another, with a sheet and the loudness', async () => {
  const post = await bring({ footage: ['cut.mp4', 'b.mp4', ODD_NAME] }, 'own')
  const record = await post.json('sources/sources.json')
  expect([record.synced, record.stretches.length, record.loudness.length]).toEqual([false, 2, 3])
  expect((await post.probe('sources/footage.mp4')).video?.seconds).toBe(6)
  expect((await post.probe('sources/sheet.jpg')).video).toBeDefined()
})

test('stretches of unlike videos follow one another, without those in which a held picture has no frame', async () => {
  const post = await mediaFolder()
  const hdr = 'setparams=colorspace=bt2020nc:color_primaries=bt2020:color_trc=arib-std-b67'
  await post.make('held.mp4', 'color=white:size=192x108:rate=1/20:duration=80')
  await post.make('dark.mp4', `color=black:size=108x192:rate=25:duration=2,${hdr}`)
  const of = (name: string, from: number) => ({ name, file: post.path(name), from, seconds: 1 })
  await makeFittedFootage(ffmpeg, {
    stretches: [of('held.mp4', 75), of('dark.mp4', 1), of('held.mp4', 0), of('dark.mp4', 0.5)],
    size: { width: 108, height: 192, fps: 30 },
    output: post.path('footage.mp4'),
    folder: post.path(''),
    signal: RUN.signal,
    report: () => {},
  })
  const seconds = (await post.probe('footage.mp4')).video?.seconds ?? 0
  const levels = await Promise.all(
    [0.5, 1.5, seconds - 0.5].map(second => post.grey('footage.mp4', 'scale=1:1', second)),
  )
  expect(levels.map(([level = 0]) => level > 128)).toEqual([false, true, false])
})

test('a performance whose picture begins later than its sound stays in time with its song', async () => {
  const post = await mediaFolder()
  const lit = "color=black:size=108x192:rate=30:duration=1,drawbox=color=white:t=fill:enable='gte(t,0.2)'"
  const inputs = argv`-itsoffset 0.5 -i ${await post.make('lit.mp4', lit)} -i ${await post.make('song.wav', tone(1.5))}`
  await runToEnd('Writing', ffmpeg.ffmpeg, argv`-v error ${inputs} -c:v copy ${post.path('late.mp4')}`, RUN)
  await makeFittedFootage(ffmpeg, {
    stretches: [{ name: 'late.mp4', file: post.path('late.mp4'), from: 0, seconds: 1 }],
    size: { width: 108, height: 192, fps: 30 },
    output: post.path('footage.mp4'),
    folder: post.path(''),
    signal: RUN.signal,
    report: () => {},
  })
  const levels = await Promise.all([0.5, 0.8].map(second => post.grey('footage.mp4', 'scale=1:1', second)))
  expect(levels.map(([level = 0]) => level > 128)).toEqual([false, true])
})

test.each([
  [{ footage: ['b.mp4'] }, 'must link the lyrics'],
  [{ footage: ['cut.mp4'], lyrics: 'words.txt' }, 'The footage (cut.mp4) has no picture in it.'],
  [{ footage: ['b.mp4'], lyrics: 'words.txt', song: 'b.mp4' }, 'The song (b.mp4) has no sound in it.'],
])('%j is refused for good', async (sources, why) => {
  await expect(bring(sources)).rejects.toSatisfy(
    error => error instanceof PermanentStepFailure && error.message.includes(why),
  )
})

test('a video that was cut off lasts as long as its frames, not as long as it says', async () => {
  const file = (await mediaFolder()).path('../phone.mp4')
  await runToEnd(
    'Making a video',
    ffmpeg.ffmpeg,
    argv`-f lavfi -i ${moving(6)} -g 15 -movflags +faststart ${file}`,
    RUN,
  )
  const seconds = () => playableSeconds(ffmpeg.ffprobe, file, RUN)
  expect(await seconds()).toBe(6)
  await truncate(file, Math.floor((await stat(file)).size / 2))
  expect(await seconds()).toSatisfy(left => left > 2 && left < 3.2)
})

test('long videos give stretches by their length', () => {
  const videos = [300, 400, 500].map(seconds => ({ name: `${seconds}`, file: '', seconds }))
  const stretches = picturesStretches('post', videos, 600)
  expect(videos.map(({ name }) => stretches.filter(stretch => stretch.name === name).length)).toEqual([
    18, 25, 31,
  ])
  expect(stretches.every(({ name, from, seconds }) => from + seconds <= Number(name))).toBe(true)
})

test('seconds that the loudness log skips or cannot tell are silent', () => {
  const log = ['t: 0.1 M:-20 S: -12.5 I: -9', 't: 0.2 S:-11', 't: 2.0 S: -inf I: -9', 't: 3.1 S:-120.7'].join(
    '\n',
  )
  expect(shortTermEachSecond(log)).toEqual([-12.5, -70, -70, -70])
})

test.each([
  ['one that lasts long enough', 20, ['40'], 20],
  ['the longest one there is, again and again', 100, ['40', '40', '40'], 40],
])('one take of %s', (_, wanted, names, seconds) => {
  const stretches = oneTake(
    'post',
    [
      { name: '10', file: '', seconds: 10 },
      { name: '40', file: '', seconds: 40 },
    ],
    wanted,
  )
  expect(stretches.map(({ name }) => name)).toEqual(names)
  for (const stretch of stretches) {
    expect(stretch.seconds).toBe(seconds)
    expect(stretch.from + stretch.seconds).toBeLessThanOrEqual(40)
  }
})
