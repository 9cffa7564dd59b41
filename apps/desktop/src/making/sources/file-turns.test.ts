import { expect, test } from 'vitest'
import { testFolder } from '../../steps/drawing/fixtures/test-drawing.ts'
import { fileTurns } from './file-turns.ts'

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
