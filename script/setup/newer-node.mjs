import { createHash } from 'node:crypto'
import { existsSync, mkdirSync, realpathSync, renameSync, rmSync, writeFileSync } from 'node:fs'
import { homedir } from 'node:os'
import { delimiter, dirname, join } from 'node:path'
import { fail, flushToDisk, IS_WINDOWS, progressLine, runQuietly, say } from './commands.mjs'

const REGISTRY = 'https://registry.npmjs.org'
const FOLDER = join(process.env.XDG_CACHE_HOME || join(homedir(), '.cache'), 'vellora')
const PROGRAMS = join(FOLDER, 'programs')
const NPM = {
  name: 'npm',
  version: '11.19.1',
  sha512: 'ztsxKxt/kkIaAs+2i0GU6I+DRmUdrNasxTZKJe9TCdSjKxlhah/4r/hl5ygMD6XAg1qZ9c2TNomR4qgOydp10g==',
}
/** A connection that is lost, as with another Wi-Fi, says nothing of it for minutes. */
const SILENCE_MS = 60_000
const NODE_VERSION = '24.24.0'
const NODES = {
  'linux-x64': 'xYN4A7XAcYxmqIBttSk7fqc+bJzsZoID7vOkRt0Q15P21Sjc9NdoOQWk94YYs8LQNaCUhN7P0Kz0quC7Q6+/TA==',
  'linux-arm64': 'pxQg6NSyNSbDkc/kp1M+AiVWL5piml+GwA7qVlho/cwdJ/7EHbxWGlyM4rnaDtsSN6opRIRQb3mt0tzoslDotQ==',
}

/**
 * The Node.js and npm with which npm's packages are installed: the computer's own, or newer ones from npm's registry.
 * An old Node.js would leave some packages out without a word. Vellora itself runs with the one among its packages.
 */
export async function nodeForPackages() {
  const own = npmScript()
  if (installsAll(process.versions.node)) return { node: process.execPath, npm: own ?? (await getNpm()) }
  const sha512 = NODES[`${process.platform}-${process.arch}`]
  if (!sha512) {
    fail(`Vellora needs Node.js 22.12 or newer, and this is ${process.versions.node}: https://nodejs.org`)
  }
  const name = `node-${process.platform}-${process.arch}`
  const folder = await unpacked({ name, version: NODE_VERSION, sha512 })
  return { node: join(folder, 'bin/node'), npm: await getNpm() }
}

/** The environment for it: packages' own scripts start "node" by its name. */
export function pathWith(node) {
  return { PATH: [dirname(node), process.env.PATH, PROGRAMS].join(delimiter) }
}

/** As the packages with compiled parts ask for it. */
function installsAll(version) {
  const [major = 0, minor = 0] = version.split('.').map(Number)
  return major > 22 || (major === 22 && minor >= 12) || (major === 20 && minor >= 19)
}

/** Started by its script: on Windows npm is no program that Node.js can start. */
function npmScript() {
  const beside = IS_WINDOWS ? 'node_modules' : '../lib/node_modules'
  const places = [
    process.env.npm_execpath,
    join(dirname(process.execPath), beside, 'npm/bin/npm-cli.js'),
    // Elsewhere the program "npm" is a link to it.
    ...(process.env.PATH ?? '').split(delimiter).map(folder => linkedFrom(join(folder, 'npm'))),
  ]
  return places.find(place => place?.endsWith('npm-cli.js') && existsSync(place))
}

function linkedFrom(path) {
  return existsSync(path) ? realpathSync(path) : undefined
}

/** With a program "npm" beside it, which some packages call. */
async function getNpm() {
  const script = join(await unpacked(NPM), 'bin/npm-cli.js')
  const program = join(PROGRAMS, 'npm')
  mkdirSync(PROGRAMS, { recursive: true })
  writeFileSync(program, `#!/bin/sh\nexec node "${script}" "$@"\n`, { mode: 0o755 })
  return script
}

async function unpacked({ name, version, sha512 }) {
  const folder = join(FOLDER, `${name}-${version}`)
  if (existsSync(folder)) return folder
  say(`Getting ${name} ${version}...`)
  const part = `${folder}.part`
  rmSync(part, { recursive: true, force: true })
  mkdirSync(part, { recursive: true })
  const archive = join(part, 'package.tgz')
  writeFileSync(archive, await download(`${REGISTRY}/${name}/-/${name}-${version}.tgz`, sha512))
  const problem = runQuietly('tar', ['-xzf', archive, '-C', part, '--strip-components=1'])
  if (problem !== undefined) fail(`${name} could not be unpacked: ${problem}`)
  rmSync(archive)
  flushToDisk()
  renameSync(part, folder)
  return folder
}

async function download(url, sha512) {
  const silence = new AbortController()
  const timer = setTimeout(() => silence.abort(new Error('nothing comes any more')), SILENCE_MS)
  try {
    const answer = await fetch(url, { signal: silence.signal })
    if (!answer.ok) throw new Error(`the site answered ${answer.status}`)
    const size = Number(answer.headers.get('content-length'))
    const show = progressLine()
    const parts = []
    let got = 0
    for await (const part of answer.body) {
      timer.refresh()
      parts.push(part)
      got += part.length
      if (size) show(got / size)
    }
    const bytes = Buffer.concat(parts)
    if (createHash('sha512').update(bytes).digest('base64') !== sha512)
      throw new Error('it is not the right file')
    return bytes
  } catch (error) {
    return fail(
      `\n${url} could not be got (${error.cause?.message ?? error.message}). Is this computer online?`,
    )
  } finally {
    clearTimeout(timer)
  }
}
