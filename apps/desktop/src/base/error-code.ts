/** Whether an error carries one of these codes: "ENOENT". */
export function hasCode(error: unknown, ...codes: readonly string[]): boolean {
  return error instanceof Error && 'code' in error && codes.some(code => code === error.code)
}

/** Whether another program, a virus scanner perhaps, holds the file that was to be changed. */
export function isFileLocked(error: unknown): boolean {
  return hasCode(error, 'EPERM', 'EBUSY', 'EACCES')
}
