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

if (args.length === 0) {
  console.log('Looking at types, style and leftovers. The tests follow in a minute...')
  await pass([
    [packageProgram('typescript', 'tsc')],
    [packageProgram('@biomejs/biome', 'biome'), 'ci', '--error-on-warnings', '.'],
    ['script/check-layers.ts'],
    [packageProgram('knip'), '--no-progress', '--no-tag-hints', '--no-config-hints'],
    [packageProgram('knip'), '--no-progress', '--production', '--no-config-hints'],
    ['script/missing-hebrew.ts', '--check'],
    ['apps/desktop/build.ts'],
  ])
}
// Vellora lowers its makings to this priority. Beside tests of a higher one they would hardly run.
setPriority(10)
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
for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.on(signal, () => running.kill(signal))
running.on('exit', async code => {
  await own.clear()
  process.exit(code ?? 1)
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

/** All at once. What each says is printed whole, in their order, and ends with the first that fails. */
async function pass(checks) {
  const running = checks.map(check => {
    const done = promisify(execFile)(PROJECT_NODE, check, { env, maxBuffer: Number.POSITIVE_INFINITY })
    return { child: done.child, ended: done.catch(error => error) }
  })
  for (const { ended } of running) {
    const { stdout, stderr, code = 0 } = await ended
    process.stdout.write(stdout + stderr)
    if (code === 0) continue
    for (const { child } of running) child.kill()
    process.exit(1)
  }
}

/** Started by its script: on Windows its name in `.bin` is none that Node.js can start. */
function packageProgram(name, program = name) {
  const folder = join(ROOT, 'node_modules', name)
  const { bin } = JSON.parse(readFileSync(join(folder, 'package.json'), 'utf8'))
  return join(folder, typeof bin === 'string' ? bin : bin[program])
}
