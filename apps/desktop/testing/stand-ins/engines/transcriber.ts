/** Takes the transcriber's place: `transcribe` is answered by PocketSphinx, all else by the real program. */
import { execFileSync } from 'node:child_process'
import { readFileSync, renameSync } from 'node:fs'
import { writeFile } from 'node:fs/promises'
import { homedir, tmpdir } from 'node:os'
import { join } from 'node:path'
import { parseArgs } from 'node:util'

const FRAMES_OF_A_WORKER = 300

const { HYPERFRAMES_DRAWN_FPS: drawnFps, HYPERFRAMES_FFMPEG_PATH: ffmpeg = 'ffmpeg' } = process.env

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
  if (process.argv[2] === 'render' && drawnFps) drawFewFrames(drawnFps)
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

/** Draws so many frames a second, and shows each for as long as it takes to come to what was ordered. */
function drawFewFrames(drawn: string) {
  const { argv } = process
  const fps = argv.indexOf('--fps') + 1
  const ordered = argv[fps] ?? ''
  const output = argv[argv.indexOf('--output') + 1] ?? ''
  if (Number(ordered) <= Number(drawn) || Number(ordered) % Number(drawn) !== 0) return
  argv[fps] = drawn
  process.on('exit', code => {
    if (code !== 0) return
    const whole = output.replace(/(?=\.mp4$)/, '.whole')
    const encoding = ['-r', ordered, '-c:v', 'libx264', '-preset', 'veryfast', '-crf', '18']
    execFileSync(ffmpeg, ['-v', 'error', '-y', '-i', output, ...encoding, whole])
    renameSync(whole, output)
  })
}
