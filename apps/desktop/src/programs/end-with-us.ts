import { type ChildProcess, spawn } from 'node:child_process'
import { randomUUID } from 'node:crypto'

/** Stands in the environment of all that this process starts, and of all that those start. */
const MARK = `VELLORA_STARTED_BY=${randomUUID()}`

/** Every running command with its environment, after its process group. */
const LIST = process.platform === 'darwin' ? 'ps -AEww -o pgid=,command=' : 'ps axeww -o pgid=,command='

/**
 * Its input ends with this process, however that ends. What the process started is ended then, and once more a moment
 * later: a program may have been about to start. The brackets keep it from finding itself.
 */
const WATCHER = `
  cat
  for pause in 0 1; do
    sleep $pause
    ${LIST} | grep '[${MARK.charAt(0)}]${MARK.slice(1)}' | while read -r group _; do
      kill -s KILL -- "-$group"
    done
  done`

let watcher: ChildProcess | undefined

/**
 * The environment for a program that must not outlive this process, not even when this process is killed: a renderer
 * that went on would write into the files of the next making. Windows does it alone.
 */
export function endingWithUs(env: NodeJS.ProcessEnv = process.env): NodeJS.ProcessEnv {
  if (process.platform === 'win32') return env
  if (!watcher) watcher = startWatcher()
  const [name = '', value] = MARK.split('=')
  return { ...env, [name]: value }
}

function startWatcher(): ChildProcess {
  const started = spawn('/bin/sh', ['-c', WATCHER], {
    env: { PATH: process.env.PATH },
    stdio: ['pipe', 'ignore', 'ignore'],
    detached: true,
  })
  started.on('error', () => {})
  started.unref()
  return started
}
