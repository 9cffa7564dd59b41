import { readdir } from 'node:fs/promises'
import { expect, test } from 'vitest'
import { ffmpeg, type MediaFolder, mediaFolder, tone } from '../../runner/fixtures/test-media.ts'
import { testStep } from '../../runner/fixtures/test-recipe.ts'
import { libraryMusicStep } from './library-music-step.ts'
import { arePlainColours, libraryPicturesStep, readLibraryPlates } from './library-pictures-step.ts'

const SHOTS = ['one', 'two', 'three']

async function makePlates(post: MediaFolder, action: string, sources: readonly string[]) {
  await post.write('shots.json', { plates: SHOTS.map(name => ({ name, prompt: 'A hill.' })) })
  const pictures = sources.map((_, index) => ({
    id: `p${index}`,
    name: `${index}.png`,
    file: post.path(`${index}.png`),
  }))
  for (const [index, source] of sources.entries()) {
    await (source === 'damaged' ? post.write(`${index}.png`, source) : post.make(`${index}.png`, source))
  }
  const settings = { action, width: 64, height: 128, seconds: 1, fps: 12 }
  const step = testStep('plates', 'built_in', { settings, reads: ['shots.json'], writes: 'plates' })
  return post.run(libraryPicturesStep({ ffmpeg, pictures: async () => pictures }), step)
}

test('the shots take the readable pictures in turn, cropped to the frame', async () => {
  const post = await mediaFolder()
  const { assets = [], note } = await makePlates(post, 'library_pictures', [
    'color=white',
    'damaged',
    'color=black',
  ])
  const [first, second, third] = await Promise.all(SHOTS.map(name => post.grey(`plates/${name}.png`, 'null')))
  expect(first).toHaveLength(64 * 128)
  expect(third).toEqual(first)
  expect(second).not.toEqual(first)
  expect([assets.map(({ id }) => id).sort(), note]).toEqual([['p0', 'p2'], undefined])
  expect(await readLibraryPlates(post.path('plates'))).toContain("the Pipeline's own Library pictures")
  expect(await arePlainColours(post.path('plates'))).toBe(false)
})

test.each([
  [[], 'No picture is linked to this Pipeline from the Library, so each plate is a plain colour.'],
  [['damaged', 'damaged'], 'None of the 2 pictures linked to this Pipeline could be read'],
])('with the pictures %j the plates are plain colours', async (sources, why) => {
  const post = await mediaFolder()
  expect((await makePlates(post, 'library_pictures', sources)).note).toContain(why)
  expect(await readLibraryPlates(post.path('plates'))).toContain('The plates are plain colours')
  expect(await arePlainColours(post.path('plates'))).toBe(true)
})

test('a transparent logo can be read whole, whether it is dark or light', async () => {
  const post = await mediaFolder()
  const logo = (tone: number) =>
    `color=black:size=256x64:duration=1:rate=1,format=rgba,geq=r=${tone}:g=${tone}:b=${tone}:a='255*(lt(X,64)+gte(X,192))'`
  await makePlates(post, 'library_pictures', [logo(0), logo(255)])
  const drawn = await Promise.all(
    ['one', 'two'].map(async name => {
      const grey = await post.grey(`plates/${name}.png`, 'null')
      return [0, 12, 32, 52, 63].map(x => ((grey[64 * 64 + x] ?? 0) > 128 ? 'light' : 'dark')).join(' ')
    }),
  )
  expect(drawn.toSorted()).toEqual(['dark light dark light dark', 'light dark light dark light'])
})

test('scenes move, whether they zoom or pan', async () => {
  const post = await mediaFolder()
  await makePlates(post, 'library_scenes', ['testsrc2'])
  expect((await readdir(post.path('plates'))).sort()).toEqual(['one.mp4', 'three.mp4', 'two.mp4'])
  for (const scene of ['plates/one.mp4', 'plates/two.mp4']) {
    expect((await post.probe(scene)).video).toEqual({ width: 64, height: 128, fps: 12, seconds: 1 })
    const [start, end] = [await post.grey(scene, 'null'), await post.grey(scene, 'null', 0.9)]
    expect(start.filter((level, at) => Math.abs(level - (end[at] ?? 0)) > 30).length).toBeGreaterThan(100)
  }
})

test.each([
  ['Calm.wav', tone(1), /^The music is the track Calm\.wav/],
  [
    'Calm.wav',
    'anullsrc=duration=1',
    /could not be used \(.*silent all through\.\)\. The Post has Vellora's own/,
  ],
  ['Notes.txt', tone(1), /^The Music Folder has no audio file to use\./],
])('with the track %s of %s the voice gets a bed with a tail', async (name, source, expected) => {
  const post = await mediaFolder()
  await post.write('brief.json', { mood: 'calm', lane: 'story' })
  await post.make('voice.wav', tone(1.2))
  const file = await post.make('track.wav', source)
  const step = testStep('music', 'built_in', {
    settings: { action: 'library_music', tailSeconds: 1 },
    reads: ['brief.json', 'voice.wav'],
    writes: 'music/bed.wav',
  })
  const { note } = await post.run(
    libraryMusicStep({ ffmpeg, musicTracks: async () => [{ id: 't', name, file }] }),
    step,
  )
  expect(note).toMatch(expected)
  expect((await post.probe(step.writes)).audio?.seconds).toBeCloseTo(3)
})
