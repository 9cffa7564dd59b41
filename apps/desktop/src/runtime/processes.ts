import { type ChildProcess, fork } from 'node:child_process'
import { constants } from 'node:os'
import { createListeners } from '../base/listeners.ts'
import { connectionEnvironment } from './network.ts'
import type { ParentPort, ProcessCalls, UtilityProcess } from './runtime.ts'

/** What a shell answers for a program that could not be started. */
const NOT_STARTED = 127

export function createProcesses(): ProcessCalls {
  return { startUtility, scriptRuntime: () => ({ program: process.execPath, environment: {} }) }
}

/** For the entry of a utility process, which ends with all that it started when the main process is gone. */
export function parentPort(): ParentPort {
  const messages = createListeners<[unknown]>()
  process.on('disconnect', endOwnGroup)
  return {
    post(message) {
      if (process.connected) process.send?.([message], undefined, undefined, () => {})
    },
    onMessage(listener) {
      const remove = messages.add(listener)
      // Subscribed this late on purpose: Node buffers messages until there is a listener.
      if (process.listenerCount('message') === 0)
        process.on('message', carried => messages.emit(unpacked(carried)))
      return remove
    },
  }
}

function startUtility(script: string, serviceName: string): UtilityProcess {
  const child = fork(script, [], {
    serialization: 'advanced',
    detached: true,
    execArgv: [...process.execArgv, `--title=${serviceName}`],
    env: { ...process.env, ...connectionEnvironment(process.env) },
  })
  const messages = createListeners<[unknown]>()
  const exits = createListeners<[number]>()
  child.on('message', carried => messages.emit(unpacked(carried)))
  child.on('exit', (code, signal) => exits.emit(signal ? 128 + constants.signals[signal] : (code ?? 0)))
  child.on('error', () => {
    if (child.pid === undefined) exits.emit(NOT_STARTED)
  })
  return {
    pid: child.pid,
    post(message) {
      // Sending to a process that has just exited fails; its exit event reports that.
      if (child.connected) child.send([message], () => {})
    },
    onMessage: messages.add,
    onExit: exits.add,
    kill: () => endGroup(child),
  }
}

/** Messages are wrapped in an array, since Node reserves some object shapes and rejects `undefined`. */
function unpacked(carried: unknown): unknown {
  return Array.isArray(carried) ? carried[0] : undefined
}

function endGroup(child: ChildProcess) {
  if (child.pid === undefined || child.exitCode !== null || child.signalCode !== null) return
  if (process.platform === 'win32') child.kill()
  else process.kill(-child.pid, 'SIGKILL')
}

function endOwnGroup() {
  // Windows has no process groups.
  if (process.platform === 'win32') process.exit()
  process.kill(-process.pid, 'SIGKILL')
}
