/*
 * Makes the named example posts, or every one in EXAMPLE_NAMES when none is named, and lays each
 * out in a folder of its own. They run one after another, each with a studio that is opened for it
 * and ended after it. An example that fails is printed with its name, and the rest still run.
 */
import { join, resolve } from 'node:path'
import { parseArgs } from 'node:util'
import { messageOf } from '../apps/desktop/src/base/error-message.ts'
import { EXAMPLE_NAMES, setUpOf } from '../apps/desktop/testing/examples/all-set-ups.ts'
import { layOut, makeExample } from '../apps/desktop/testing/examples/made-post.ts'
import { openStudio } from '../apps/desktop/testing/examples/studio.ts'

const { values, positionals } = parseArgs({
  allowPositionals: true,
  options: {
    hebrew: { type: 'boolean', default: false },
    short: { type: 'boolean', default: false },
    into: { type: 'string', default: join(import.meta.dirname, '../made-examples') },
  },
})
const language = values.hebrew ? 'he' : 'en'

for (const name of positionals.length > 0 ? positionals : EXAMPLE_NAMES) {
  await show(name).catch((error: unknown) => {
    console.error(`${name}: ${messageOf(error)}`)
    // Setting the code instead of exiting lets the loop go on, and the run still ends as failed.
    process.exitCode = 1
  })
}

async function show(name: string): Promise<void> {
  const setUp = await setUpOf(name)
  if (!setUp.languages.includes(language)) return console.log(`${name}: is not made in Hebrew.`)
  const studio = await openStudio()
  try {
    const made = await makeExample(studio, await setUp.pipeline({ language, short: values.short }))
    const folder = resolve(values.into, values.hebrew ? `${name}-hebrew` : name)
    await layOut(made, folder)
    console.log(`${name}: made in ${(made.tookMs / 1000).toFixed(1)} s, see ${folder}`)
    if (values.short && setUp.shortHasFewFrames) {
      console.log(`${name}: has few frames a second. Judge what moves by one made without --short.`)
    }
    // Thrown only after the post is laid out, so its folder is there to look at although the
    // example counts as failed.
    if (made.troubles.length > 0) throw new Error(made.troubles.join('\n'))
  } finally {
    await studio.end()
  }
}
