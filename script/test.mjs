import { execFile, spawn } from 'node:child_process'
import { readdirSync, readFileSync } from 'node:fs'
import { setPriority } from 'node:os'
import { delimiter, join, relative, resolve } from 'node:path'
import { promisify } from 'node:util'
import { ownSurroundings } from './own-surroundings.mjs'
import { bootstrap } from './setup/bootstrap.mjs'
import { fail, ROOT } from './setup/commands.mjs'
import { PROJECT_NODE } from './setup/packages.mjs'

const args = process.argv.slice(2)
process.chdir(ROOT)
const options = args.findIndex(argument => argument.startsWith('-'))
const words = options < 0 ? args : args.slice(0, options)
const paths = ['apps', 'packages', 'script'].flatMap(testsIn)
const isInPath = part => paths.some(path => path.includes(part))
if (words.length > 0 && !words.some(word => isInPath(relative(ROOT, resolve(word))))) {
  fail(`No test has a path that holds ${words.map(word => `"${word}"`).join(' or ')}.`)
}
await bootstrap({ forTests: true })
const env = { ...process.env, PATH: `${join(ROOT, 'node_modules/.bin')}${delimiter}${process.env.PATH}` }

// Vellora lowers its makings to this priority. Beside tests or checks of a higher one they would hardly run.
setPriority(10)
const isWhole = args.length === 0
const looks = [
  [packageProgram('typescript', 'tsc')],
  [packageProgram('@biomejs/biome', 'biome'), 'ci', '--error-on-warnings', '.'],
  ['script/check-layers.ts'],
  [packageProgram('knip'), '--no-progress', '--no-tag-hints', '--no-config-hints'],
  [packageProgram('knip'), '--no-progress', '--production', '--no-config-hints'],
  ['script/missing-hebrew.ts', '--check'],
]
const checks = startAll(isWhole ? looks : [])
// Some tests use what it builds.
const unbuilt = await startAll(isWhole ? [['apps/desktop/build.ts']] : []).failure
if (unbuilt !== undefined) {
  checks.stop()
  fail(unbuilt)
}
const tests = [
  PROJECT_NODE,
  packageProgram('vitest'),
  'run',
  ...(args.length > 0 ? [...words.map(fromItsStart), ...args.slice(words.length)] : ['--reporter=dot']),
]
// On Linux apart from the desktop, with a credential store of their own. Elsewhere these are the person's.
const isLinux = process.platform === 'linux'
const own = isLinux ? ownSurroundings(env) : { env, clear: async () => {} }
const [program, ...rest] = isLinux ? ['script/with-keyring', ...tests] : tests
const running = spawn(program, rest, { env: own.env, stdio: 'inherit' })
function stop(signal) {
  checks.stop()
  running.kill(signal)
}
for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.on(signal, stop)
// The tests go on meanwhile, and end with the first fault.
void checks.failure.then(failure => failure !== undefined && stop('SIGTERM'))
running.on('exit', async code => {
  await own.clear()
  const failure = await checks.failure
  if (failure !== undefined) console.error(`\nThe tests were stopped.\n${failure}`)
  process.exit(failure === undefined ? (code ?? 1) : 1)
})

function testsIn(folder) {
  return readdirSync(folder, { withFileTypes: true }).flatMap(entry => {
    const path = join(folder, entry.name)
    if (entry.isDirectory()) return ['node_modules', 'dist'].includes(entry.name) ? [] : testsIn(path)
    return /\.test\.tsx?$/.test(path) ? [path] : []
  })
}

/** `he.test` names a file, and would run `library-cache.test` as well. */
function fromItsStart(word) {
  const name = join('/', word)
  return word.includes('.test') && isInPath(name) ? name : word
}

/** `failure` is what the first that fails says, and `undefined` once all have passed. */
function startAll(programs) {
  const running = programs.map(program =>
    promisify(execFile)(PROJECT_NODE, program, { env, maxBuffer: Number.POSITIVE_INFINITY }),
  )
  return {
    failure: new Promise(resolve => {
      const ended = running.map(run => run.catch(({ stdout, stderr }) => resolve(stdout + stderr)))
      void Promise.all(ended).then(() => resolve())
    }),
    stop() {
      for (const { child } of running) child.kill()
    },
  }
}

/** Started by its script: on Windows its name in `.bin` is none that Node.js can start. */
function packageProgram(name, program = name) {
  const folder = join(ROOT, 'node_modules', name)
  const { bin } = JSON.parse(readFileSync(join(folder, 'package.json'), 'utf8'))
  return join(folder, typeof bin === 'string' ? bin : bin[program])
}
