import { spawn } from 'node:child_process'
import { constants } from 'node:os'
import { type CancellableEvent, createListeners, isCancelled } from '../base/listeners.ts'
import { startForPerson } from '../base/umask.ts'
import type { ApplicationCalls, OperatingSystem } from './runtime.ts'
import { takeInstanceLock } from './single-instance.ts'

export type ApplicationDeps = {
  readonly platform: OperatingSystem
  readonly isPackaged: boolean
  readonly name: string
  readonly version: string
  readonly switches: Switches
  readonly dataFolder: () => string
  /** Called once this process holds the lock of the data folder. */
  readonly onOnlyInstance: () => void
  readonly whenReady: ApplicationCalls['whenReady']
  /** False when a listener kept a window open. */
  readonly closeWindows: () => boolean
  /** Ends all that the runtime started; the process ends after it. */
  readonly close: () => Promise<void>
  readonly onQuitForUpdate: ApplicationCalls['onQuitForUpdate']
  /** Runs after this run, with the command of the next one as its arguments. */
  readonly installerAtEnd: () => string | undefined
  /** Whether work is under way that an exiting process would wait for, however long it takes. */
  readonly blocksExit: () => boolean
}

/** The switches of the command line, and those that the application adds for the browser. */
export type Switches = {
  readonly has: (name: string) => boolean
  readonly value: (name: string) => string | undefined
  readonly add: (name: string, value?: string) => void
  readonly added: () => ReadonlyMap<string, string | undefined>
}

/**
 * Asks `script/start` for the next run. On Windows a new process cannot take this one's place there, and the online
 * service ends with the script.
 */
export const STARTS_AGAIN = 75

/** A signal to a whole process group comes twice: the program that started us passes it on. */
const SAME_SIGNAL_MS = 300

/** A browser that does not end must not keep the application from ending. */
const CLOSE_WITHIN_MS = 5_000

export function createApplication(deps: ApplicationDeps): ApplicationCalls {
  const { platform, isPackaged, name, version, switches } = deps
  const beforeQuit = createListeners<[CancellableEvent]>()
  const willQuit = createListeners<[CancellableEvent]>()
  const secondInstance = createListeners()
  let lock: Promise<boolean> | undefined
  let argsOfNextRun: readonly string[] | undefined
  let isEnding = false

  function quit() {
    if (isEnding || isCancelled(beforeQuit) || !deps.closeWindows() || isCancelled(willQuit)) return
    isEnding = true
    void end()
  }

  async function end() {
    const tooLong = setTimeout(exit, CLOSE_WITHIN_MS)
    await deps.close().catch(error => console.error(error))
    clearTimeout(tooLong)
    exit()
  }

  function exit() {
    if (argsOfNextRun && platform === 'win32' && switches.has('vellora-from-terminal')) {
      endProcess(STARTS_AGAIN)
      return
    }
    const installer = deps.installerAtEnd()
    const nextRun = argsOfNextRun ? commandOfThisProgram(argsOfNextRun) : []
    const [program, ...args] = installer ? [installer, ...nextRun] : nextRun
    // The last listener of all, so that files are written before the next run reads them.
    if (program) process.on('exit', () => startForPerson(() => handOverTo(program, args)))
    endProcess()
  }

  function endProcess(code?: number) {
    process.on('exit', () => {
      if (deps.blocksExit()) process.kill(process.pid, 'SIGKILL')
    })
    process.exit(code)
  }

  quitOnSignals(quit, endProcess)
  return {
    platform,
    isPackaged,
    name,
    version,
    arguments: [process.execPath, ...process.argv.slice(2)],
    hasSwitch: switches.has,
    addSwitch: switches.add,
    takeSingleInstanceLock() {
      lock ??= takeInstanceLock(deps.dataFolder(), secondInstance.emit).then(isOnly => {
        if (isOnly) deps.onOnlyInstance()
        return isOnly
      })
      return lock
    },
    onSecondInstance: secondInstance.add,
    whenReady: deps.whenReady,
    quit,
    relaunch(args) {
      argsOfNextRun = args
    },
    onBeforeQuit: beforeQuit.add,
    onWillQuit: willQuit.add,
    onQuitForUpdate: deps.onQuitForUpdate,
    // The Dock icon is the browser's, and its presses never reach this process.
    onActivate: createListeners().add,
  }
}

export function readSwitches(commandLine: readonly string[]): Switches {
  const given = new Map<string, string | undefined>()
  const added = new Map<string, string | undefined>()
  for (const argument of commandLine) {
    const [, name, value] = /^--([^=]+)(?:=(.*))?$/s.exec(argument) ?? []
    if (name) given.set(name, value)
  }
  return {
    has: name => given.has(name) || added.has(name),
    value: name => added.get(name) ?? given.get(name),
    add: (name, value) => added.set(name, value),
    added: () => added,
  }
}

/** A second signal ends the application at once, whatever delays the quit. */
function quitOnSignals(quit: () => void, endProcess: (code: number) => void) {
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP'] as const) {
    let first: number | undefined
    process.on(signal, () => {
      if (first === undefined) {
        first = performance.now()
        quit()
      } else if (performance.now() - first > SAME_SIGNAL_MS) {
        endProcess(128 + constants.signals[signal])
      }
    })
  }
}

function commandOfThisProgram(args: readonly string[]): readonly string[] {
  return [process.execPath, ...process.execArgv, ...process.argv.slice(1, 2), ...args]
}

/** Replaces the process in place where the system can, so that a terminal keeps waiting for it. */
function handOverTo(program: string, args: readonly string[]) {
  if (process.platform !== 'win32') process.execve?.(program, [program, ...args], process.env)
  spawn(program, args, { detached: true, stdio: 'ignore' }).unref()
}
