import type { Step } from '@vellora/records/recipes/recipe.ts'
import { BACKGROUND_MODELS } from '@vellora/records/steps/tools/remove-background-step.ts'
import { expect, test } from 'vitest'
import { PermanentStepFailure } from '../../base/permanent-step-failure.ts'
import { useEngineStandIns } from '../../runner/fixtures/test-engines.ts'
import { ffmpeg, mediaFolder } from '../../runner/fixtures/test-media.ts'
import { maskBytes, pictureNumbers } from './background-mask.ts'
import { removeBackgroundStep } from './remove-background.ts'

const PIXELS = 1024 * 1024
const withFree = (gigabytes: number) =>
  removeBackgroundStep({ ffmpeg, memoryFree: () => gigabytes * 2 ** 30 })
const step = (model: string): Step => ({
  id: 'cut',
  name: 'Cut-out',
  kind: 'built_in',
  settings: { action: 'remove_background', model },
  reads: ['picture.jpg'],
  writes: 'cut.png',
})

test.each(BACKGROUND_MODELS)(
  "the mask of %s becomes the alpha of the picture, in the picture's shape",
  async model => {
    useEngineStandIns()
    const media = await mediaFolder()
    await media.make('picture.jpg', 'color=white:size=400x100,drawbox=x=200:y=0:w=100:h=50:c=red:t=fill')
    await media.run(withFree(8), step(model))
    expect((await media.probe('cut.png')).video).toMatchObject({ width: 400, height: 100 })
    expect([...(await media.grey('cut.png', 'alphaextract,scale=4:2:flags=neighbor'))]).toEqual([
      0, 0, 255, 0, 0, 0, 0, 0,
    ])
  },
)

test('too little memory is worth another try and names a model that fits; a file that is no picture is not', async () => {
  const media = await mediaFolder()
  await media.make('picture.jpg', 'color=size=16x16')
  const cut = (free: number) => media.run(withFree(free), step('birefnet_lite'))
  await expect(cut(3)).rejects.toThrow(/needs about 7 GB .* has 3 GB free .* ISNet needs less \(about 2 GB\)/)
  await expect(cut(1.5)).rejects.toThrow(/has 1.5 GB free .* again after five\.$/)
  await expect(cut(1.5)).rejects.not.toThrow(PermanentStepFailure)
  await media.write('picture.jpg', 'words')
  await expect(cut(8)).rejects.toThrow(PermanentStepFailure)
})

test('a black picture and an even mask are not divided by zero', () => {
  expect(pictureNumbers(new Uint8Array(PIXELS * 3), 'isnet')[PIXELS]).toBeCloseTo(-0.456)
  expect(maskBytes(new Float32Array(PIXELS).fill(0.5), 'isnet')[0]).toBe(128)
  expect(() => maskBytes(new Float32Array(PIXELS).fill(Number.NaN), 'isnet')).toThrow('not a number')
})
