import { expect, test } from 'vitest'
import { testFolder } from '../../steps/drawing/fixtures/test-drawing.ts'
import { fileTurns, onlyLookedAt } from './file-turns.ts'

test('each Post shows the files that were not shown for longest, and one that is made again its own', async () => {
  const folder = await testFolder()
  const names = ['a', 'b', 'c', 'd']
  const shownBy = async (postId: string, count: number) =>
    (await fileTurns({ folder, pageId: 'page', pipelineId: 'line', postId })('pictures', names, count)).slice(
      0,
      count,
    )
  expect(await shownBy('first', 2)).toEqual(['a', 'b'])
  expect(await shownBy('second', 3)).toEqual(['c', 'd', 'a'])
  expect(await shownBy('first', 2)).toEqual(['a', 'b'])
  expect(await shownBy('second', 3)).toEqual(['c', 'd', 'a'])
  expect(await shownBy('third', 2)).toEqual(['b', 'c'])
})

test('an AI that looks at photos gets those that its Post shows, other ones in each', async () => {
  const folder = await testFolder()
  const photos = ['a', 'b', 'c', 'd', 'e'].map(name => ({ name, file: `/copies/${name}.jpg` }))
  const seenBy = async (postId: string, kind = 'pictures') => {
    const turns = fileTurns({ folder, pageId: 'page', pipelineId: 'line', postId })
    return (await onlyLookedAt(async () => photos, turns, 2)(kind)).map(({ name }) => name).join('')
  }
  expect([await seenBy('1'), await seenBy('2'), await seenBy('3'), await seenBy('2')]).toEqual([
    'ab',
    'cd',
    'ae',
    'cd',
  ])
  expect(await seenBy('4', 'videos')).toBe('abcde')
})
