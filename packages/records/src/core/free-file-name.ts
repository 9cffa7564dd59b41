const ENDING = /\.[^.]*$/

/** A file's name, numbered when it is taken. Names that differ only in case are one file on Windows and macOS. */
export function freeFileName(name: string, taken: readonly string[]): string {
  const isTaken = (each: string) => taken.some(other => other.toLowerCase() === each.toLowerCase())
  const ending = ENDING.exec(name)?.[0] ?? ''
  const stem = name.slice(0, name.length - ending.length)
  let free = name
  for (let copy = 2; isTaken(free); copy++) free = `${stem} ${copy}${ending}`
  return free
}
