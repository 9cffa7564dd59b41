import { spawn } from 'node:child_process'
import { Socket } from 'node:net'

/**
 * Is told of every program that starts ("+") and ends ("-"). When its input ends, this process is gone, perhaps
 * killed, and it ends what is left.
 */
const WATCHER = `
  pids=' '
  while read -r line; do
    pid=\${line#?}
    case $line in
      +*) pids="$pids$pid " ;;
      -*) pids="\${pids%% $pid *} \${pids#* $pid }" ;;
    esac
  done
  for pid in $pids; do kill -s KILL -- "-$pid"; done`

let watcher: Socket | undefined

/**
 * Has programs end with this process, however that ends: a renderer that went on would write into the files of the next
 * making. Ask before a program starts, so that no moment is left; what this gives takes its id, leads to what to call
 * once it has ended. Each program leads a group of its own. Windows does all this alone.
 */
export function endWithUs(): (pid: number | undefined) => () => void {
  if (process.platform === 'win32') return () => () => {}
  watcher ??= startWatcher()
  const tell = (line: string) => void watcher?.write(line)
  return pid => {
    if (pid === undefined) return () => {}
    tell(`+${pid}\n`)
    return () => tell(`-${pid}\n`)
  }
}

function startWatcher(): Socket | undefined {
  const child = spawn('/bin/sh', ['-c', WATCHER], { detached: true, stdio: ['pipe', 'ignore', 'ignore'] })
  child.on('error', () => {})
  child.unref()
  const { stdin } = child
  if (!(stdin instanceof Socket)) return undefined
  stdin.on('error', () => {})
  stdin.unref()
  return stdin
}
