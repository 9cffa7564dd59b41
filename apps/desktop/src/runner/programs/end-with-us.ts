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
 * Has a program, which leads a group of its own, end with this process, however that ends: a renderer that went on
 * would write into the files of the next making. Gives what to call once the program has ended. Windows does it alone.
 */
export function endWithUs(pid: number | undefined): () => void {
  if (pid === undefined || process.platform === 'win32') return () => {}
  watcher ??= startWatcher()
  watcher?.write(`+${pid}\n`)
  return () => void watcher?.write(`-${pid}\n`)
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
