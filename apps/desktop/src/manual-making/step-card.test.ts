import type { Step } from '@vellora/records/recipes/recipe.ts'
import { expect, test } from 'vitest'
import { mediaFolder } from '../runner/fixtures/test-media.ts'
import { cardOf } from './step-card.ts'

test('what was drawn to be swiped through is shown as its pictures, and not as a video', async () => {
  const { path, write } = await mediaFolder()
  const step: Step = {
    id: 'draw',
    name: 'Drawing',
    kind: 'built_in',
    settings: {},
    reads: [],
    writes: 'draw/post.mp4',
  }
  const post = { folder: path(''), record: {} }
  await write(step.writes, 'a video')
  expect(await cardOf(post, step)).toMatchObject({ played: { kind: 'video' } })

  const picture = { width: 1080, height: 1350, bytes: 1, ratio: '4:5', text: [] }
  const pictures = ['page-1.jpg', 'page-2.jpg'].map(file => ({ ...picture, file }))
  for (const { file } of pictures) await write(`draw/pages/${file}`, file)
  await write('draw/pages/pictures.json', { pictures, safe: { x: 0, y: 0, width: 1, height: 1 } })
  expect(await cardOf(post, step)).toMatchObject({ file: '2 pictures', pictures: [{}, {}] })
})
