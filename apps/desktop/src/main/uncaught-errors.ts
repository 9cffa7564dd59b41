import { type FileLogger, logText } from './file-logger.ts'

/** The last line of defence: a failure that nothing handled is written down, and the process goes on. */
export function keepGoingAfterUncaughtErrors(
  process: Pick<NodeJS.Process, 'on' | 'stderr'>,
  logger: Pick<FileLogger, 'error'>,
): void {
  let lastLine: string | undefined

  function report(line: string) {
    if (line === lastLine) return
    lastLine = line
    for (const write of [() => logger.error(line), () => process.stderr.write(`${line}\n`)]) {
      try {
        write()
      } catch {
        // One output failing must not keep the line from the other.
      }
    }
  }

  // A closed terminal fails later, as an event that would itself be an uncaught failure.
  process.stderr.on('error', () => {})
  process.on('uncaughtException', error =>
    report(`An error nobody caught in the main process: ${logText(error)}`),
  )
  process.on('unhandledRejection', reason =>
    report(`A promise was refused and nobody caught it: ${logText(reason)}`),
  )
}
