import { LibraryCacheError } from '../session/library-cache-error.ts'

/** Takes one line for a making job's log. */
export type JobLog = (line: string) => unknown

/** Logs what a step goes without, and why. A log that fails keeps nobody from making the Post. */
export function logGoesWithout(log: JobLog, what: string, error: unknown): void {
  const line = error instanceof LibraryCacheError ? `${what}: ${error.message}` : `${what}.`
  const written = async () => log(line)
  written().catch(() => {})
}
