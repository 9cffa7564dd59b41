/*
 * Tests how the speech model gets onto the Computer and how the transcriber hears with it. Each
 * test builds a transcriber folder whose program is either the shipped one, with a module loaded
 * ahead of it to replace the speech runtime or the network, or a short script that acts as a
 * fetch. `ensureSpeechModel` is then watched through its status lines, its log, its errors and the
 * note in the home folder by which processes tell each other of a fetch.
 */
import { execFile } from 'node:child_process'
import { existsSync, readFileSync } from 'node:fs'
import { mkdir, readdir, rm, truncate, utimes } from 'node:fs/promises'
import { join } from 'node:path'
import { pathToFileURL } from 'node:url'
import { promisify } from 'node:util'
import { expect, onTestFinished, test } from 'vitest'
import { putFolderAt } from '../../../testing/system-gaps.ts'
import { PermanentStepFailure } from '../../base/permanent-step-failure.ts'
import { listenToSteps } from '../../runner/fixtures/test-engines.ts'
import { mediaFolder, signal, tone } from '../../runner/fixtures/test-media.ts'
import { ensureSpeechModel } from './speech-model.ts'
import { transcribeWords } from './transcribe-words.ts'
import { transcriberProgram, useTranscriberFolder } from './transcriber.ts'
import { startedWith } from './transcriber-environment.ts'

const SHIPPED = join(import.meta.dirname, '../../../transcriber/node_modules')
const CLI = 'node_modules/hyperframes/bin/hyperframes.mjs'
const NOTE = 'home/speech-model.json'
/**
 * The status line starts with these words, and the progress is added after a colon.
 */
const GETTING = 'Getting the speech model the transcriber hears with (about 640 MB, once only)'
/**
 * Together 670,478,772 bytes, which are the 639.4 MB that the progress test expects as the total.
 */
const MODEL_SIZES = {
  'encoder.int8.onnx': 652_184_281,
  'decoder.int8.onnx': 11_845_275,
  'joiner.int8.onnx': 6_355_277,
  'tokens.txt': 93_939,
}

/** A transcriber folder with the real speech runtime, whose program is the given script. */
async function transcriberOf(script: string) {
  const media = await mediaFolder()
  await media.write(CLI, script)
  // The runtime loads its part for this system from beside itself.
  for (const name of (await readdir(SHIPPED)).filter(entry => entry.startsWith('sherpa-onnx-'))) {
    await putFolderAt(media.path(`node_modules/${name}`), join(SHIPPED, name))
  }
  // Has to come before `startedWith` below, so that the environment's home is the one of this
  // test.
  useTranscriberFolder(media.path('.'), media.path('home'))
  // The folder is set for the whole process, so it is taken back or later tests would find it.
  onTestFinished(() => useTranscriberFolder(undefined))
  await mkdir(media.path('home'))
  const folder = media.path('.')
  const place = {
    cli: media.path(CLI),
    folder,
    home: media.path('home'),
    environment: startedWith(true),
    signal,
  }
  return { ...media, ...listenToSteps(), place }
}

/** The real program, with a module loaded first into it and into the processes that it starts. */
function realProgramAfter(module: string) {
  // As a data URL the module needs no file and can be handed on as an option.
  const first = `data:text/javascript,${encodeURIComponent(module)}`
  // `NODE_OPTIONS` is set too late for this process and reaches just those that it starts, so the
  // module is imported here as well, ahead of the program.
  return transcriberOf(`process.env.NODE_OPTIONS = ${JSON.stringify(`--import=${first}`)}
    await import(${JSON.stringify(first)})
    await import(${JSON.stringify(pathToFileURL(join(SHIPPED, 'hyperframes/bin/hyperframes.mjs')))})`)
}

/** Has the model once the file "there" is in its home. */
function fetchingBy(install: string) {
  // Asked to `list`, the script says whether the model is there. Any other call runs `install`,
  // whose exit code decides whether the fetch went well.
  return transcriberOf(`import { execFile } from 'node:child_process'
import { existsSync, readFileSync } from 'node:fs'
    const installed = existsSync(process.env.HOME + '/there')
    if (process.argv[3] === 'list') console.log(JSON.stringify({ models: [{ engine: 'parakeet', installed }] }))
    else { ${install} }`)
}

/**
 * Exactly the room that a fetch asks for. One byte less is refused below, and is told as 749 MB
 * because the number is rounded down.
 */
const ROOMY = { bytesFree: async () => 750 * 2 ** 20 }

test('the real transcriber gives the words that its runtime hears, and refuses Hebrew for good', async () => {
  // A leading space begins a new word, and a word ends at its timestamp plus its duration: 0.1 +
  // 0.3 gives 0.4, and 0.5 + 0.4 gives 0.9.
  const recognizer = `exports.OfflineRecognizer = class {
    createStream() { return { acceptWaveform() {} } }
    decode() {}
    getResult() { return { tokens: [' Good', ' bread'], timestamps: [0.1, 0.5], durations: [0.3, 0.4] } } }`
  // Swaps the source of the speech runtime's main module as it is loaded, and leaves all other
  // modules to the next loader.
  const media = await realProgramAfter(`import { registerHooks } from 'node:module'
    registerHooks({ load: (url, context, next) => url.endsWith('/sherpa-onnx.js')
      ? { format: 'commonjs', source: ${JSON.stringify(recognizer)}, shortCircuit: true } : next(url, context) })`)
  // The model counts as there by the sizes of its files.
  for (const [name, bytes] of Object.entries(MODEL_SIZES)) {
    const file = `home/.cache/hyperframes/parakeet/parakeet-tdt-0.6b-v3-int8/${name}`
    await media.write(file, '')
    // Stretches the empty file to its full size, without any model data.
    await truncate(media.path(file), bytes)
  }
  const job = {
    program: transcriberProgram(),
    file: await media.make('v.wav', tone(1)),
    work: media.path('.'),
    signal,
  }

  expect(await transcribeWords({ ...job, transcriber: { model: 'small.en' } })).toEqual([
    { word: 'Good', start: 0.1, end: 0.4 },
    { word: 'bread', start: 0.5, end: 0.9 },
  ])
  const hebrew = transcribeWords({ ...job, transcriber: { model: 'small', language: 'he' } })
  await expect(hebrew).rejects.toThrow("Vellora's built-in transcriber cannot hear Hebrew yet")
  await expect(hebrew).rejects.toThrow(PermanentStepFailure)
  // With the model counted as there, no status about getting it may appear.
  expect(media.status).toEqual([])
})

test("the real transcriber's download shows its progress, and a dropped connection is told as such", async () => {
  // Sends 80 pieces of 1 MB and then breaks off. Of 639.4 MB that is about 12%, hence a status
  // between 10% and 19%.
  const media = await realProgramAfter(`let left = 80
    globalThis.fetch = async () => new Response(new ReadableStream({ async pull(stream) {
      await new Promise(resolve => setTimeout(resolve, 10))
      left-- > 0 ? stream.enqueue(new Uint8Array(2 ** 20)) : stream.error(new Error('socket hang up')) } }))`)
  await expect(ensureSpeechModel(media.place, ROOMY)).rejects.toThrow(
    /could not reach the site, or the connection/,
  )
  expect(media.status).toContainEqual(expect.stringMatching(/once only\): 1\d% \([\d.]+ MB of 639.4 MB\)$/))
  // The status line is cleared and the note removed after a failure too, so that nothing seems to
  // be going on any more.
  expect(media.status.at(-1)).toBeNull()
  expect(existsSync(media.path(NOTE))).toBe(false)
})

// "HTTP 4030" must not be taken for a 403, so that row has to give the reason of the full drive.
test.each([
  ['HTTP 403', /^Vellora could not get the speech model .* The network refused the download/],
  ['HTTP 4030, ENOSPC', /There is no room left/],
  ['sha256 did not match', /What arrived was damaged/],
])('a fetch that ends with %j says why', async (words, sentence) => {
  const { place } = await fetchingBy(`console.error('${words}'); process.exitCode = 1`)
  await expect(ensureSpeechModel(place, ROOMY)).rejects.toThrow(sentence)
})

test('progress that only repeats is a stall, and too little room stops a fetch before it begins', async () => {
  // The output keeps coming every 20 ms but the numbers never change, so output alone must not
  // count as progress.
  const { place, log } = await fetchingBy(`setInterval(() => console.error('4% (1 MB / 25 MB)'), 20)`)
  await expect(ensureSpeechModel(place, { ...ROOMY, stallMs: 500 })).rejects.toThrow('It stopped arriving')
  expect(log).toEqual([expect.stringContaining('speech model stopped arriving')])
  await expect(ensureSpeechModel(place, { bytesFree: async () => 750 * 2 ** 20 - 1 })).rejects.toThrow(
    'it needs about 750 MB free on the drive Vellora keeps its files on, and 749 MB is free',
  )
})

test("a process shows another one's fetch and waits for it", async () => {
  const media = await fetchingBy('process.exitCode = 1')
  const progress = { percent: 40, done: '4 MB', total: '10 MB' }
  // The parent process is surely running and is not this one. A note with the test's own pid would
  // not count as another's fetch.
  await media.write(NOTE, { pid: process.ppid, updatedAt: Date.now(), progress })
  const ensuring = ensureSpeechModel(media.place, { pollMs: 10 })
  await expect.poll(() => media.status, { timeout: 30_000 }).toEqual([`${GETTING}: 40% (4 MB of 10 MB)`])
  // The model has to be there before the note goes. The other way round, the waiting process could
  // find neither and start a fetch, which fails here.
  await media.write('home/there', '')
  await rm(media.path(NOTE))
  await ensuring
})

// The first note's process is running, so its age alone has to rule it out. The second is fresh,
// so there it is the pid.
test.each([
  ['that is stale', { pid: process.ppid, updatedAt: Date.now() - 331_000 }],
  ['of a process that is gone', { pid: 2 ** 30, updatedAt: Date.now() }],
  ['that a crash cut short', '{"pid'],
])('a note %s holds up no fetch', async (_, note) => {
  const media = await fetchingBy('')
  await media.write(NOTE, note)
  // Dates the file back to 1970. A fresh unreadable note is taken for one still being written, and
  // would hold the fetch up for 30 seconds.
  await utimes(media.path(NOTE), 1, 1)
  await ensureSpeechModel(media.place, ROOMY)
  expect(media.status).toEqual([GETTING, null])
})

test('of three processes that find the note of a dead one, one fetches and the others wait', async () => {
  // Each fetch adds one "x" to a file, so a second fetch would show as "xx". The model appears
  // after half a second, which keeps the others waiting for a while.
  const media = await fetchingBy(`const { appendFileSync, writeFileSync } = await import('node:fs')
    appendFileSync(process.env.HOME + '/fetches', 'x')
    setTimeout(() => writeFileSync(process.env.HOME + '/there', ''), 500)`)
  await media.write(NOTE, { pid: 2 ** 30, updatedAt: Date.now() })
  // A signal does not survive being turned into JSON, so each process makes its own.
  const { signal: _, ...place } = media.place
  const waiter = `import { ensureSpeechModel } from ${JSON.stringify(new URL('speech-model.ts', import.meta.url))}
    const signal = new AbortController().signal
    // Each has read the note before another one removes it.
    const bytesFree = () => new Promise(answer => setTimeout(answer, 1000, 2 ** 40))
    await ensureSpeechModel({ ...${JSON.stringify(place)}, signal }, { pollMs: 10, bytesFree })`
  // Rejects when a process ends with an error, so the test also fails if one of those waiting
  // does.
  const run = () => promisify(execFile)(process.execPath, ['--input-type=module', '--eval', waiter])
  await Promise.all([run(), run(), run()])
  expect(readFileSync(media.path('home/fetches'), 'utf8')).toBe('x')
})

test('a speech runtime that does not load fails for good', async () => {
  const media = await fetchingBy('')
  await rm(media.path('node_modules/sherpa-onnx-node'), { recursive: true })
  // Trying again cannot bring a missing module back, so the failure is permanent. Node's own
  // reason is kept in the log.
  await expect(ensureSpeechModel(media.place)).rejects.toThrow(PermanentStepFailure)
  expect(media.log).toEqual([
    expect.stringContaining('did not load (it ended with code 1): Cannot find module'),
  ])
})
