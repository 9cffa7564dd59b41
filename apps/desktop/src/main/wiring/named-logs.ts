import { join } from 'node:path'
import { type FileLogger, fileLogger } from '../file-logger.ts'

export type LogName = 'update' | 'session' | 'agent-chat' | 'handoff' | 'making'
export type NamedLogs = (name: LogName) => FileLogger

/** One logger a file, however often it is asked for: two would each count its size and rotate it. */
export function namedLogs(folder: string): NamedLogs {
  const logs = new Map<LogName, FileLogger>()
  return name => {
    const log = logs.get(name) ?? fileLogger(join(folder, `${name}.log`))
    logs.set(name, log)
    return log
  }
}
