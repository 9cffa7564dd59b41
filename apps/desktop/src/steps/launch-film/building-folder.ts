import { discard, moveOver, remove } from '../../files/move-and-remove.ts'
import { emptyFolder } from '../../files/work-folders.ts'

/** Fills a folder beside the output, and puts it in the output's place only when the work has ended well. */
export async function buildOutput(output: string, work: (building: string) => Promise<void>): Promise<void> {
  const building = `${output}.building`
  try {
    await emptyFolder(building)
    await work(building)
    await remove(output)
    await moveOver(building, output)
  } finally {
    await discard(building)
  }
}
