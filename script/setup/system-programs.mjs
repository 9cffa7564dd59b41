import { spawnSync } from 'node:child_process'
import { existsSync, mkdirSync, readdirSync, writeFileSync } from 'node:fs'
import { homedir } from 'node:os'
import { join } from 'node:path'
import { fail, hasProgram, IS_WINDOWS, runQuietly, say } from './commands.mjs'

/** As Vellora's own find-browser.ts has them, which an old Node.js can't read. */
const BROWSERS = [
  process.env.VELLORA_CHROMIUM || 'chromium',
  'chromium',
  'chromium-browser',
  'google-chrome',
  'google-chrome-stable',
  'microsoft-edge',
  'microsoft-edge-stable',
]

/** Where npm has none of them: the packages of Debian and its kin, by what shows that they are there. */
export function installSystemPrograms({ forTests }) {
  if (process.platform !== 'linux') return needFfmpeg()
  const needed = [
    ...(hasProgram(...BROWSERS) ? [] : ['chromium']),
    ...(hasProgram('ffmpeg') ? [] : ['ffmpeg']),
    ...(forTests ? missingForTests() : []),
  ]
  const useful = missingVoices()
  if (!hasProgram('apt-get')) {
    if (needed.length === 0) return
    fail(
      `Vellora needs these programs first: ${needed.join(' ')}. Install them with this system's package manager, then start again.`,
    )
  }
  if (forTests) install([...needed, ...useful], [])
  else install(needed, useful)
  installHeadlessShell()
}

/** The free voice's phonemes, and the hearing of the demo and the tests. */
function missingVoices() {
  return [
    ...(hasProgram('espeak-ng') ? [] : ['espeak-ng']),
    ...(hasProgram('pocketsphinx_continuous') ? [] : ['pocketsphinx', 'pocketsphinx-en-us']),
  ]
}

function missingForTests() {
  const hasScreen = Boolean(process.env.DISPLAY || process.env.WAYLAND_DISPLAY)
  const wheels = '/usr/share/python-wheels'
  return [
    ...(runQuietly('/usr/bin/python3', ['-c', 'import numpy']) === undefined
      ? []
      : ['python3', 'python3-numpy']),
    ...(existsSync(wheels) && readdirSync(wheels).some(file => file.startsWith('pip-'))
      ? []
      : ['python3-pip-whl']),
    ...(hasProgram('dbus-run-session') ? [] : ['dbus']),
    ...(hasProgram('gnome-keyring-daemon') ? [] : ['gnome-keyring']),
    ...(hasScreen || hasProgram('Xvfb') ? [] : ['xvfb']),
    ...(hasScreen || hasProgram('openbox') ? [] : ['openbox']),
  ]
}

/** What Vellora can do without is asked for once, and is no reason to refuse. */
function install(needed, useful) {
  const wanted = [...needed, ...(useful.length > 0 && isFirstTry('voices') ? useful : [])]
  if (wanted.length === 0) return
  const asRoot = rootCommand()
  const command = `apt-get install ${wanted.join(' ')}`
  if (!asRoot) {
    if (needed.length > 0) fail(`Vellora needs these programs first. As root: ${command}`)
    return say(
      `Vellora starts without them, but for its free voice: ${useful.join(' ')}. As root: ${command}`,
    )
  }
  say(`Installing ${wanted.join(' ')}...`)
  const problem = aptGet(asRoot, wanted)
  if (problem === undefined) return
  say(problem)
  const isThere =
    needed.length === 0 || (wanted.length > needed.length && aptGet(asRoot, needed) === undefined)
  if (!isThere) {
    fail(
      `These programs could not be installed: ${needed.join(' ')}. Whoever may install programs on this computer can do it: sudo ${command}`,
    )
  }
  say(`Vellora starts without these, but for its free voice: ${useful.join(' ')}.`)
}

function aptGet(asRoot, packages) {
  const apt = ['env', 'DEBIAN_FRONTEND=noninteractive', 'apt-get']
  const [program, ...args] = [...asRoot, ...apt]
  const isRenewed = runQuietly(program, [...args, 'update', '-qq']) === undefined
  const problem = runQuietly(program, [...args, 'install', '-y', '--no-install-recommends', ...packages])
  return problem === undefined || isRenewed
    ? problem
    : `${problem}\nThe list of packages could not be renewed. Is this computer online?`
}

/** Asks for the person's password at once, so that a refusal is not taken for a failed installation. */
function rootCommand() {
  if (process.getuid() === 0) return []
  if (!hasProgram('sudo')) return undefined
  return spawnSync('sudo', ['-v'], { stdio: 'inherit' }).status === 0 ? ['sudo'] : undefined
}

/**
 * Pages are drawn into films a third faster with it; any other browser does too. Where the system closes user
 * namespaces, Chromium needs a sandbox program of its own.
 */
function installHeadlessShell() {
  if (hasProgram('chromium-headless-shell') || !isFirstTry('headless-shell')) return
  const asRoot = process.getuid() === 0 ? [] : ['sudo', '-n']
  say('Installing chromium-headless-shell...')
  if (aptGet(asRoot, ['chromium-headless-shell', 'chromium-sandbox']) !== undefined) {
    say('It could not be installed; films are drawn in the ordinary browser.')
  }
}

function isFirstTry(name) {
  const folder = join(process.env.XDG_CACHE_HOME || join(homedir(), '.cache'), 'vellora')
  const tried = join(folder, `${name}-tried`)
  if (existsSync(tried)) return false
  mkdirSync(folder, { recursive: true })
  writeFileSync(tried, '')
  return true
}

/** Chrome or Edge is looked for by Vellora itself, which names what is missing. */
function needFfmpeg() {
  if (hasProgram('ffmpeg') && hasProgram('ffprobe')) return
  fail(
    IS_WINDOWS
      ? 'Vellora needs FFmpeg. In a terminal: winget install Gyan.FFmpeg. Then start again in a new terminal.'
      : 'Vellora needs FFmpeg. In a terminal: brew install ffmpeg. Then start again.',
  )
}
