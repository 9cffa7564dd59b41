import { getCompileCacheDir } from 'node:module'
import { isNotBlank, parsedJson } from '@vellora/records/core/parsed.ts'
import { keptVariables, SYSTEM_VARIABLES } from '../../programs/kept-variables.ts'
import { NO_REPORTS } from '../../programs/onnx-runtime.ts'
import { ProgramCouldNotStart } from '../../programs/program-failures.ts'
import type { ProgramRun, ProgramRunOptions } from '../../programs/run-program.ts'
import { runUnlessStopped } from '../../programs/run-to-end.ts'
import { givenTranscriberHome } from './transcriber.ts'
import { logTranscriber } from './transcriber-log.ts'

type Settings = Readonly<Record<string, string>>

const PROXIES = ['HTTP_PROXY', 'HTTPS_PROXY']
const PASSED_ON = [
  ...SYSTEM_VARIABLES,
  ...PROXIES,
  'NO_PROXY',
  'ALL_PROXY',
  'SSL_CERT_FILE',
  'SSL_CERT_DIR',
  'REQUESTS_CA_BUNDLE',
  'CURL_CA_BUNDLE',
  'NODE_EXTRA_CA_CERTS',
]

export const OWN_COPY: Settings = {
  HYPERFRAMES_NO_TELEMETRY: '1',
  HYPERFRAMES_NO_UPDATE_CHECK: '1',
  HYPERFRAMES_NO_AUTO_INSTALL: '1',
  HYPERFRAMES_NO_OPTIONAL_INSTALL: '1',
}

export function transcriberEnvironment(
  environment: NodeJS.ProcessEnv = process.env,
  settings: Settings = {},
): NodeJS.ProcessEnv {
  const replaced = Object.keys(settings).map(name => name.toUpperCase())
  const kept = keptVariables(
    environment,
    name => !replaced.includes(name) && (PASSED_ON.includes(name) || name.startsWith('HYPERFRAMES_')),
  )
  const hasProxy = Object.values(keptVariables(kept, name => PROXIES.includes(name))).some(isNotBlank)
  return { ...kept, ...NO_REPORTS, ...(hasProxy && { NODE_USE_ENV_PROXY: '1' }), ...settings }
}

export function startedWith(own: boolean): NodeJS.ProcessEnv {
  return hyperframesEnvironment(own, {})
}

export function hyperframesEnvironment(own: boolean, settings: Settings): NodeJS.ProcessEnv {
  const home = givenTranscriberHome()
  const ownSettings = { ...OWN_COPY, ...(home !== undefined && { HOME: home, USERPROFILE: home }) }
  // HyperFrames starts itself several times for one film, and most of each start goes into compiling it.
  const compiled = getCompileCacheDir()
  return transcriberEnvironment(process.env, {
    ...(own && ownSettings),
    ...(compiled !== undefined && { NODE_COMPILE_CACHE: compiled }),
    ...settings,
  })
}

/** Runs a script of the transcriber folder; `args` begin with that script. */
export async function startOwn(
  what: string,
  args: readonly string[],
  options: ProgramRunOptions,
): Promise<ProgramRun> {
  try {
    return await runUnlessStopped(what, process.execPath, args, options)
  } catch (cause) {
    if (!(cause instanceof ProgramCouldNotStart)) throw cause
    logTranscriber(cause.message)
    throw new Error(
      "Vellora's built-in transcriber could not be started on this computer: a security program may be blocking it. Make this step again; if it keeps failing, installing Vellora again puts the transcriber's files back.",
      { cause },
    )
  }
}

/** The transcriber's answer to `--json`, which is the last line of its output. */
export function jsonAnswerOf({ stdout }: ProgramRun): unknown {
  return parsedJson(stdout.toString('utf8').trim().split('\n').at(-1) ?? '')
}
