import { mkdtemp, readFile, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test, vi } from 'vitest'
import { FOOTAGE_POSTS_REMEMBERED, lyricRotation } from './lyric-rotation.ts'

vi.mock('node:fs/promises', async original => {
  const files = await original<typeof import('node:fs/promises')>()
  return { ...files, readFile: vi.fn(files.readFile) }
})

const SONGS = ['a', 'b', 'c']
const LYRICS = ['a1', 'b1', 'c1']

test('songs take turns, and one with lyrics that are too short waits for other lyrics', async () => {
  const rotationOf = await pipeline()
  const turns: (string | undefined)[] = []
  for (const post of ['1', '2', '3', '4']) turns.push(await rotationOf(post).songFor(SONGS, LYRICS))
  expect(turns).toEqual(['a', 'b', 'c', 'a'])
  expect(await rotationOf('2').cannotClip()).toBe(true)
  expect(await rotationOf('5').songFor(SONGS, LYRICS)).toBe('c')
  expect(await rotationOf('6').songFor(SONGS, ['a1', 'b2', 'c1'])).toBe('b')
  expect(await rotationOf('2').songFor(SONGS, LYRICS)).toBe('b')
  expect(await rotationOf('7').songFor(['b'], ['b1'])).toBe('b')
  expect(await rotationOf('7').cannotClip()).toBe(false)
  expect(await rotationOf('8').cannotClip()).toBe(false)
})

test('a Post knows the lines and the footage of the others, the newest first', async () => {
  const rotationOf = await pipeline()
  await rotationOf('1').planned(1, 2, 'Lost')
  for (let post = 1; post <= FOOTAGE_POSTS_REMEMBERED + 2; post += 1) {
    const rotation = rotationOf(String(post))
    await rotation.songFor([post === 2 ? 'b' : 'a'])
    if (post < 4)
      await rotation.planned(10 - post, 12, `Post ${post}`, post === 3 ? undefined : `Line ${post}`)
    await rotation.footage.played([{ footage: 'stage.mp4', from: post, to: post + 1 }])
  }
  const third = rotationOf('3')
  expect(await third.memory('a')).toEqual({ used: [{ from: 9, to: 12, title: 'Post 1' }] })
  expect((await third.memory()).used.map(({ from }) => from)).toEqual([8, 9])
  expect(await third.earlierLines()).toEqual(['Line 2', 'Line 1'])
  const shown = await third.footage.earlier()
  expect([shown.length, shown[0]]).toEqual([
    FOOTAGE_POSTS_REMEMBERED,
    [{ footage: 'stage.mp4', from: FOOTAGE_POSTS_REMEMBERED + 2, to: FOOTAGE_POSTS_REMEMBERED + 3 }],
  ])
})

test('a record that another program holds for a moment is written to all the same', async () => {
  const rotationOf = await pipeline()
  await rotationOf('1').songFor(SONGS)
  const busy = Object.assign(new Error('busy'), { code: 'EBUSY' })
  vi.mocked(readFile).mockRejectedValueOnce(busy).mockRejectedValueOnce(busy)
  await rotationOf('1').planned(1, 2)
  expect(await rotationOf('2').memory()).toEqual({ used: [{ from: 1, to: 2 }] })
})

/** A Pipeline's record, with a clock that goes on by itself. */
async function pipeline() {
  const folder = await mkdtemp(join(tmpdir(), 'vellora-rotation-'))
  onTestFinished(() => rm(folder, { recursive: true, force: true }))
  let time = 0
  const now = () => (time += 1000)
  return (postId: string) => lyricRotation({ folder, pageId: 'p', pipelineId: 'l', postId, now })
}
