import { existsSync, mkdirSync } from 'node:fs'
import { homedir } from 'node:os'
import { delimiter, dirname, join } from 'node:path'
import { fail, hasProgram, IS_WINDOWS, run, say } from './commands.mjs'

const NEWER = ['node@24', 'npm@11']

/**
 * The Node.js and npm with which npm's packages are installed. An older Node.js leaves some of them out without a word,
 * so a newer one is then taken from npm. Vellora itself always runs with the one among its packages.
 */
export function nodeForPackages() {
  if (installsAll(process.versions.node)) return { node: process.execPath, npm: npmCommand() }
  const folder = join(process.env.XDG_CACHE_HOME || join(homedir(), '.cache'), 'vellora', 'node')
  const node = join(folder, 'node_modules/node/bin/node')
  const npm = join(folder, 'node_modules/npm/bin/npm-cli.js')
  if (!existsSync(node) || !existsSync(npm)) {
    say(`Node.js ${process.versions.node} is too old to install Vellora's packages. Getting a newer one...`)
    mkdirSync(folder, { recursive: true })
    const [program, ...args] = npmCommand()
    const how = ['install', '--prefix', folder, '--no-audit', '--no-fund', '--loglevel=error', ...NEWER]
    if (!run(program, [...args, ...how])) {
      fail(
        'It could not be got; see the lines above. Node.js 22.12 or newer from https://nodejs.org does too.',
      )
    }
  }
  return { node, npm: [node, npm] }
}

/** Its environment: packages' own scripts start "node" by its name. */
export function pathWith(node) {
  return { PATH: `${dirname(node)}${delimiter}${process.env.PATH ?? ''}` }
}

/** As the packages with compiled parts ask for it. */
function installsAll(version) {
  const [major = 0, minor = 0] = version.split('.').map(Number)
  return major > 22 || (major === 22 && minor >= 12) || (major === 20 && minor >= 19)
}

/** On Windows npm is no program, but "npm start" names its script. */
function npmCommand() {
  const script = process.env.npm_execpath
  if (script && existsSync(script)) return [process.execPath, script]
  const besideNode = join(dirname(process.execPath), 'node_modules/npm/bin/npm-cli.js')
  if (existsSync(besideNode)) return [process.execPath, besideNode]
  if (!IS_WINDOWS && hasProgram('npm')) return ['npm']
  return fail('Vellora needs Node.js with npm: https://nodejs.org')
}
