import { appendFileSync, statSync } from 'node:fs'
// biome-ignore lint/style/noRestrictedImports: A log that somebody reads is moved aside another time.
import { appendFile, mkdir, rename, stat } from 'node:fs/promises'
import { dirname } from 'node:path'

/** Writes one log file. Logging returns at once and never fails. */
export type FileLogger = {
  info: (message: unknown) => void
  warn: (message: unknown) => void
  error: (message: unknown) => void
  /** Ends when everything logged so far has been handed to the file. */
  flush: () => Promise<void>
}

type Level = 'INFO' | 'WARN' | 'ERROR'

/** The size at which a log becomes the older one, whose name ends in ".1". */
const LOG_FILE_MAX_BYTES = 1_000_000

/** What each log still has to write when the process ends. */
const lastWrites: (() => void)[] = []
process.on('exit', () => {
  for (const write of lastWrites) write()
})

export function fileLogger(path: string, maxBytes = LOG_FILE_MAX_BYTES): FileLogger {
  let queue: string[] = []
  /** Handed to the file, which may not have them yet. */
  let onTheirWay = ''
  let writing: Promise<void> | undefined
  let size: number | undefined

  function log(level: Level, message: unknown) {
    queue.push(`${new Date().toISOString()} ${level} ${logText(message)}\n`)
    writing ??= writeOut()
  }

  async function writeOut() {
    while (queue.length > 0) {
      onTheirWay = queue.join('')
      queue = []
      // A full disk or a missing right costs these lines, never the work that logged them.
      await write(onTheirWay).catch(() => {})
      onTheirWay = ''
    }
    writing = undefined
  }

  async function write(lines: string) {
    const bytes = Buffer.byteLength(lines)
    await mkdir(dirname(path), { recursive: true })
    size ??= await sizeOf(path)
    if (size > 0 && size + bytes > maxBytes && (await movedAside(path))) size = 0
    await appendFile(path, lines)
    size += bytes
  }

  lastWrites.push(() => {
    const lines = Buffer.from(onTheirWay + queue.join(''))
    if (lines.length === 0) return
    try {
      const there = statSync(path, { throwIfNoEntry: false })?.size ?? 0
      const arrived = onTheirWay ? Math.max(0, there - (size ?? there)) : 0
      appendFileSync(path, lines.subarray(arrived))
    } catch {
      // The process is exiting, so there is nowhere to report this.
    }
  })

  return {
    info: message => log('INFO', message),
    warn: message => log('WARN', message),
    error: message => log('ERROR', message),
    async flush() {
      while (writing) await writing
    },
  }
}

/** A failure as a log shows it: its stack where it has one. */
export function logText(message: unknown): string {
  return message instanceof Error ? message.stack || message.message : String(message)
}

function sizeOf(path: string): Promise<number> {
  return stat(path).then(
    file => file.size,
    () => 0,
  )
}

function movedAside(path: string): Promise<boolean> {
  return rename(path, `${path}.1`).then(
    () => true,
    () => false,
  )
}
