/** Takes the transcriber's place: `transcribe` is answered by PocketSphinx, all else by the real program. */
import { writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { parseArgs } from 'node:util'

if (process.argv[2] === 'transcribe') {
  const { positionals, values } = parseArgs({
    allowPositionals: true,
    options: { dir: { type: 'string' }, model: { type: 'string' }, language: { type: 'string' } },
  })
  const { hear } = await import('./hearing.ts')
  const words = await hear(positionals[1] ?? '')
  const transcript = words.map(({ word, start, end }, id) => ({ id, text: word, start, end }))
  await writeFile(join(values.dir ?? '.', 'transcript.json'), JSON.stringify(transcript))
} else {
  const { OWN_COPY } = await import('../../../src/steps/speech/transcriber-environment.ts')
  Object.assign(process.env, OWN_COPY)
  await import(
    new URL('../../../transcriber/node_modules/hyperframes/bin/hyperframes.mjs', import.meta.url).href
  )
}
