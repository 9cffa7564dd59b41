/*
 * Checks which names count as footage, how a Post's seed picks and shuffles them, and what the
 * Sources step accepts. The footage tests share one list of names, six of which are usable.
 */
import { expect, test } from 'vitest'
import { footageClips, footageOrder, parseLyricSourcesStep, pickFootageClip } from './lyric-sources.ts'

/**
 * Covers upper-case extensions, two names that differ in case alone, a hidden and a temporary
 * file, a text file, and a name without an extension.
 */
const names = [
  'b.MP4',
  'A.mov',
  'a.mov',
  '.hidden.mp4',
  '~tmp.mp4',
  'notes.txt',
  'Our beach',
  'c.webm',
  'd.MTS',
]

test('all that the Library calls a video is used, also renamed, in one order everywhere', () => {
  // Case is ignored first, so `Our beach` comes last; `A.mov` and `a.mov` then tie and are ordered
  // by their exact characters.
  expect(footageClips(names)).toEqual(['A.mov', 'a.mov', 'b.MP4', 'c.webm', 'd.MTS', 'Our beach'])
})

test('a Post keeps its video and its order of videos, and other Posts have others', () => {
  const posts = Array.from({ length: 60 }, (_, n) => `post-${n}`)
  const picked = posts.map(post => pickFootageClip(names, post))
  const orders = posts.map(post => footageOrder(names, post))
  expect(posts.map(post => pickFootageClip(names, post))).toEqual(picked)
  expect(posts.map(post => footageOrder(names, post))).toEqual(orders)
  // Sixty seeds are enough here for each of the six videos to be picked at least once.
  expect(new Set(picked.map(pick => pick.ok && pick.value)).size).toBe(6)
  expect(new Set(orders.map(order => order.join())).size).toBeGreaterThan(15)
  // Sorting both sides the same way shows that the shuffle neither loses nor repeats a video.
  for (const order of orders) expect(order.toSorted()).toEqual(footageClips(names).toSorted())
  expect(pickFootageClip(['notes.txt'], 'post-1')).toMatchObject({ ok: false })
})

test('the Sources step takes its sizes, and reads no file', () => {
  const settings = {
    action: 'bring_lyric_sources',
    width: 1080,
    height: 1920,
    fps: 30,
    maxFootageSeconds: 96,
  }
  const { action: _, ...sizes } = settings
  expect(parseLyricSourcesStep({ settings: { ...settings, words: 'own' } })).toEqual({
    ok: true,
    value: { ...sizes, ownWords: true },
  })
  // The problems have to come in the order of the checks: sizes, `words`, unknown settings, then
  // reads.
  expect(
    parseLyricSourcesStep({
      settings: { ...settings, fps: 29.97, words: 'lyrics', song: 'a' },
      reads: ['a'],
    }),
  ).toEqual({
    ok: false,
    problems: [
      'needs settings.fps, a whole number above 0 (it has 29.97).',
      'has settings.words "lyrics"; the only one there is is "own".',
      'has the setting "song", which bringing the sources does not take (only width, height, fps, maxFootageSeconds, words).',
      "reads nothing: the song, the lyrics and the footage come from the Pipeline's Linked assets.",
    ],
  })
})
