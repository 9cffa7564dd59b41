import { rename } from 'node:fs/promises'
import { emptyFolder, removeFolder } from '../../files/work-folders.ts'

/** Fills a folder beside the output, and puts it in the output's place only when the work has ended well. */
export async function buildOutput(output: string, work: (building: string) => Promise<void>): Promise<void> {
  const building = `${output}.building`
  try {
    await emptyFolder(building)
    await work(building)
    await removeFolder(output)
    await rename(building, output)
  } finally {
    await removeFolder(building)
  }
}
