import { chmod } from 'node:fs/promises'

/** What the person lets other accounts do with new files. */
let personsUmask: number | undefined

/** From now on, what this process and those that it starts write is closed to other accounts of the computer. */
export function writePrivately(): void {
  personsUmask ??= process.umask(0o077)
}

/** Starts a program that the person goes on using, such as their browser: what it writes is not Vellora's. */
export function startForPerson<Result>(start: () => Result): Result {
  if (personsUmask === undefined) return start()
  const umask = process.umask(personsUmask)
  try {
    return start()
  } finally {
    process.umask(umask)
  }
}

/** Gives a file that the person saved where they like the rights of their other files. */
export async function openLikeOtherFiles(file: string): Promise<void> {
  if (personsUmask === undefined) return
  // Fails on a disk that knows no accounts.
  await chmod(file, 0o666 & ~personsUmask).catch(() => {})
}
