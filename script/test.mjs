import { spawn, spawnSync } from 'node:child_process'
import { readdirSync, readFileSync } from 'node:fs'
import { setPriority } from 'node:os'
import { delimiter, join, relative, resolve } from 'node:path'
import { ownSurroundings } from './own-surroundings.mjs'
import { bootstrap } from './setup/bootstrap.mjs'
import { fail, ROOT } from './setup/commands.mjs'
import { PROJECT_NODE } from './setup/packages.mjs'

const args = process.argv.slice(2)
process.chdir(ROOT)
const options = args.findIndex(argument => argument.startsWith('-'))
const words = options < 0 ? args : args.slice(0, options)
if (words.length > 0 && !['apps', 'packages', 'script'].some(hasWantedTest)) {
  fail(`No test has a path that holds ${words.map(word => `"${word}"`).join(' or ')}.`)
}
await bootstrap({ forTests: true })
const env = { ...process.env, PATH: `${join(ROOT, 'node_modules/.bin')}${delimiter}${process.env.PATH}` }

if (args.length === 0) {
  check(packageProgram('typescript', 'tsc'))
  check(packageProgram('@biomejs/biome', 'biome'), 'ci', '--error-on-warnings', '.')
  check('script/check-layers.ts')
  check(packageProgram('knip'), '--no-progress', '--no-tag-hints', '--no-config-hints')
  check(packageProgram('knip'), '--no-progress', '--production', '--no-config-hints')
  check('script/missing-hebrew.ts', '--check')
  check('apps/desktop/build.ts')
}
// Vellora lowers its makings to this priority. Beside tests of a higher one they would hardly run.
setPriority(10)
const tests = [
  PROJECT_NODE,
  packageProgram('vitest'),
  'run',
  ...(args.length > 0 ? args : ['--reporter=dot']),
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

function hasWantedTest(folder) {
  return readdirSync(folder, { withFileTypes: true }).some(entry => {
    const path = join(folder, entry.name)
    if (entry.isDirectory()) return !['node_modules', 'dist'].includes(entry.name) && hasWantedTest(path)
    return /\.test\.tsx?$/.test(path) && words.some(word => path.includes(relative(ROOT, resolve(word))))
  })
}

function check(script, ...options) {
  const { status } = spawnSync(PROJECT_NODE, [script, ...options], { env, stdio: 'inherit' })
  if (status !== 0) process.exit(status ?? 1)
}

/** Started by its script: on Windows its name in `.bin` is none that Node.js can start. */
function packageProgram(name, program = name) {
  const folder = join(ROOT, 'node_modules', name)
  const { bin } = JSON.parse(readFileSync(join(folder, 'package.json'), 'utf8'))
  return join(folder, typeof bin === 'string' ? bin : bin[program])
}
