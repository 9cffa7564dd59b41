import { mkdir, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { pipPackageCount, pipRequirementProblems } from '@vellora/records/addons/pip-requirements.ts'
import { messageOf } from '../base/error-message.ts'
import { discard, remove } from '../files/move-and-remove.ts'
import { type DownloadFailureKind, FirstUseDownloadError, worded } from '../first-use/download-failures.ts'
import { programEnvironment } from '../first-use/program-environment.ts'
import { keptVariables } from '../programs/kept-variables.ts'
import { endedWith, lastWords, type ProgramRun, runProgram } from '../programs/run-program.ts'
import { addonSiteFolder, type PrivatePython, pipProgram, pythonProgram } from './private-python.ts'

export type PackagesJob = {
  readonly root: string
  readonly python: PrivatePython
  /** The Add-on's folder and name. */
  readonly folder: string
  readonly name: string
  readonly requirements: string
  readonly signal: AbortSignal
  readonly log: (line: string) => void
  readonly environment?: NodeJS.ProcessEnv
  readonly onCollected?: (collected: number, total: number) => void
}

const PIP_TIMEOUT_MS = 90 * 60_000
const NETWORK_NAMES = [
  'HTTP_PROXY',
  'HTTPS_PROXY',
  'ALL_PROXY',
  'NO_PROXY',
  'SSL_CERT_FILE',
  'REQUESTS_CA_BUNDLE',
]

const FORMS = {
  'not-pinned':
    "Vellora did not install {name}'s Python packages: they are not all pinned to a fingerprint, so Vellora could not check them.",
  unpack:
    'Vellora could not start its Python to set up {name}: a security program may be blocking it. Allow Vellora in the security program, then {again}.',
  stopped: 'The install was stopped.',
  stalled:
    "Vellora stopped setting up {name}'s Python packages: it was taking far too long. Check that this computer is online, then {again}. What was fetched is kept.",
  swapped:
    'Vellora did not install {name}: a Python package that arrived was not the file Vellora expected (its fingerprint did not match), so pip refused it and nothing of {name} was kept. {Again}. If this keeps happening, a network that changes what it carries may be the cause.',
  room: "There is no room left on this computer to set up {name}'s Python packages. Free some space, then {again}. What was fetched is kept.",
  offline:
    "Vellora could not set up {name}'s Python packages: pip, the program that fetches them, stopped before it was done. Check that this computer is online, then {again}. What was fetched is kept.",
} satisfies Partial<Record<DownloadFailureKind, string>>

/** Installs an Add-on's pinned packages into its own folder. Throws a `FirstUseDownloadError`. */
export async function installPythonPackages(job: PackagesJob): Promise<void> {
  const { root, python, folder, name, requirements, signal, log, onCollected } = job
  const problems = pipRequirementProblems(requirements)
  if (problems.length > 0) throw pipFailure('not-pinned', name, new Error(problems.join(' ')))
  const site = addonSiteFolder(folder)
  const file = join(folder, 'requirements.txt')
  const cache = join(folder, 'pip-cache')
  await remove(site)
  await mkdir(folder, { recursive: true })
  await writeFile(file, requirements)

  const total = pipPackageCount(requirements)
  const args = pipArguments(pipProgram(root, python), file, site, cache)
  const run = await runProgram(pythonProgram(root, python), args, {
    cwd: folder,
    env: pipEnvironment(job.environment),
    signal,
    timeoutMs: PIP_TIMEOUT_MS,
    onStdout: countCollected(collected => onCollected?.(Math.min(collected, total), total)),
  }).catch((error: unknown) => {
    log(`pip could not be started for ${name}: ${messageOf(error)}`)
    throw pipFailure('unpack', name, error)
  })
  throwUnlessClean(run, job)
  await discard(cache)
  onCollected?.(total, total)
  log(`${name}: ${total} Python packages installed into ${site}.`)
}

function pipArguments(wheel: string, requirements: string, target: string, cache: string): readonly string[] {
  return [
    // A wheel is a zip, so Python runs pip straight from it.
    ...['-I', join(wheel, 'pip'), 'install', '--isolated'],
    ...['--require-hashes', '--no-deps', '--only-binary=:all:'],
    ...['--disable-pip-version-check', '--no-input', '--no-color', '--no-warn-script-location'],
    ...['--progress-bar', 'off', '--cache-dir', cache, '--target', target, '-r', requirements],
  ]
}

function pipEnvironment(environment = process.env): NodeJS.ProcessEnv {
  return {
    ...programEnvironment(environment),
    ...keptVariables(environment, name => NETWORK_NAMES.includes(name)),
  }
}

function countCollected(onCount: (collected: number) => void): (piece: Buffer) => void {
  let partial = ''
  let collected = 0
  return piece => {
    const lines = (partial + piece.toString()).split('\n')
    partial = lines.pop() ?? ''
    for (const line of lines) if (line.startsWith('Collecting ')) onCount(++collected)
  }
}

function throwUnlessClean({ stopped, code, signal, stderr }: ProgramRun, { name, log }: PackagesJob): void {
  if (stopped === 'abort') throw pipFailure('stopped', name)
  if (stopped === 'timeout') {
    log(`pip for ${name} ran out of time.`)
    throw pipFailure('stalled', name)
  }
  if (code === 0) return
  log(`pip for ${name} ended with ${endedWith(code, signal)}: ${lastWords(stderr)}`)
  if (/DO NOT MATCH THE HASHES/i.test(stderr)) throw pipFailure('swapped', name)
  const isFull = /No space left on device|\[Errno 28\]|not enough space on the disk/i.test(stderr)
  throw pipFailure(isFull ? 'room' : 'offline', name)
}

function pipFailure(kind: keyof typeof FORMS, name: string, cause?: unknown): FirstUseDownloadError {
  return new FirstUseDownloadError(worded(FORMS[kind], { name }, 'press Install again'), kind, { cause })
}
