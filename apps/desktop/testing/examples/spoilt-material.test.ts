/** Examples made from material that somebody would notice: the right Check, or the step before it, says what is wrong. */
import { execFile } from 'node:child_process'
import { readFile, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { promisify } from 'node:util'
import { expect, test } from 'vitest'
import { inScratchFolder } from '../../src/files/work-folders.ts'
import { argv } from '../../src/programs/argv.ts'
import { setUpOf } from './all-set-ups.ts'
import { makeExample } from './made-post.ts'
import type { ExamplePipeline, LibraryFile } from './set-up.ts'
import { withSettings } from './short-recipe.ts'
import { openStudio } from './studio.ts'

const MAKING_MS = 900_000

test.concurrent.for([
  [
    'words at the edge of a picture',
    'quote-picture',
    withWordsAtTheEdge,
    'A Check failed: The safe area (x 0 to 1080, y 0 to 700) comes closer than 60 pixels to an edge',
  ],
  [
    'a clip with a black stretch',
    'talking',
    withClip("-vf drawbox=t=fill:color=black:enable='between(t,3,5)' -c:a copy"),
    'A Check failed: The picture goes black.',
  ],
  [
    'a clip with a silent voice',
    'talking',
    withClip('-c:v copy -af volume=0'),
    'No words were heard in this clip, so there is nothing to cut to.',
  ],
] as const)('%s is told', { timeout: MAKING_MS }, async ([, name, spoil, told], { onTestFinished }) => {
  const studio = await openStudio()
  onTestFinished(studio.end)
  const example = await spoil(await (await setUpOf(name)).pipeline({ language: 'en', short: true }))
  const troubles = await makeExample(studio, example).then(
    made => made.troubles.join('\n'),
    (error: Error) => error.message,
  )
  expect(troubles).toContain(told)
})

function withWordsAtTheEdge(example: ExamplePipeline): ExamplePipeline {
  return {
    ...example,
    recipe: withSettings(example.recipe, { safe: { x: 0, y: 0, width: 1080, height: 700 } }),
  }
}

function withClip(change: string) {
  return async ({ library = {}, ...example }: ExamplePipeline): Promise<ExamplePipeline> => {
    const { Clips = [], ...others } = library
    return { ...example, library: { ...others, Clips: await Promise.all(Clips.map(changed)) } }
  }

  function changed(clip: LibraryFile): Promise<LibraryFile> {
    return inScratchFolder('vellora-spoilt-', async folder => {
      const [from, to] = [join(folder, 'from.mp4'), join(folder, 'to.mp4')]
      await writeFile(from, clip.bytes)
      await promisify(execFile)('ffmpeg', argv`-v error -i ${from} ${change.split(' ')} ${to}`)
      return { ...clip, bytes: await readFile(to) }
    })
  }
}
