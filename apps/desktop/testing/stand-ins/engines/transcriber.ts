/** Takes the transcriber's place: `transcribe` is answered by PocketSphinx, all else by the real program. */
import { readFileSync } from 'node:fs'
import { writeFile } from 'node:fs/promises'
import { homedir, tmpdir } from 'node:os'
import { join } from 'node:path'
import { parseArgs } from 'node:util'

const FRAMES_OF_A_WORKER = 300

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
  // It would look for a graphics card first, and find none.
  Object.assign(process.env, OWN_COPY, { PRODUCER_BROWSER_GPU_MODE: 'software' })
  // It notes each film in its home folder. That is not to be the one of whoever runs the tests.
  if (!homedir().startsWith(tmpdir())) Object.assign(process.env, { HOME: tmpdir(), USERPROFILE: tmpdir() })
  drawWithFewBrowsers()
  await import(
    new URL('../../../transcriber/node_modules/hyperframes/bin/hyperframes.mjs', import.meta.url).href
  )
}

/** Each worker is a browser of its own. On a short video most of their time goes into starting, while other tests wait. */
function drawWithFewBrowsers() {
  const { argv } = process
  const [, , command, project = ''] = argv
  const workers = argv.indexOf('--workers') + 1
  if (command !== 'render' || workers === 0) return
  const [, seconds] = /data-duration="([\d.]+)"/.exec(readFileSync(join(project, 'index.html'), 'utf8')) ?? []
  const frames = Number(seconds) * Number(argv[argv.indexOf('--fps') + 1])
  if (frames) argv[workers] = String(Math.min(Number(argv[workers]), Math.ceil(frames / FRAMES_OF_A_WORKER)))
}
