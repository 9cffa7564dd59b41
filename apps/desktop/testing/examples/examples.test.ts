import { readFile } from 'node:fs/promises'
import { expect, test } from 'vitest'
import { EXAMPLE_NAMES, setUpOf } from './all-set-ups.ts'
import { makeExample } from './made-post.ts'
import { openStudio } from './studio.ts'

/** Many times what a making takes on a quiet machine. */
const RENDER_MS = 900_000

const isJpeg = (bytes: Buffer) => bytes.readUInt16BE(0) === 0xffd8
const isMp4 = (bytes: Buffer) => bytes.toString('latin1', 4, 8) === 'ftyp'

// The launch film is made in a test of its own. A making waits for one program after another, so several go on at once.
test.concurrent.for(EXAMPLE_NAMES.filter(name => name !== 'launch-film'))(
  'a Post of the Example %s passes its Checks at the first try and waits for approval',
  { timeout: RENDER_MS },
  async (name, { onTestFinished }) => {
    const studio = await openStudio()
    onTestFinished(studio.end)
    const example = await (await setUpOf(name)).pipeline({ language: 'en', short: true })
    const { postId, files, troubles } = await makeExample(studio, example)

    expect([studio.post(postId)?.state, troubles]).toEqual(['needs_approval', []])
    expect(files.has('video.mp4') || files.has('picture-1.jpg')).toBe(true)
    for (const [file, path] of files)
      expect(await readFile(path), file).toSatisfy(file.endsWith('.mp4') ? isMp4 : isJpeg)
    const started = studio.events.filter(({ phase }) => phase === 'started').map(({ step }) => step.id)
    expect(started).toEqual(example.recipe.steps.map(({ id }) => id))
  },
)
