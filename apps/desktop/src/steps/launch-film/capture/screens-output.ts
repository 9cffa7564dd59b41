import { mkdir } from 'node:fs/promises'
import { join } from 'node:path'
import type { LaunchFilmScreens } from '@vellora/records/launch-film/screens.ts'
import { writeJson } from '../../../runner/step-io.ts'
import { buildOutput } from '../building-folder.ts'

/** The folder of the pictures: as a path in the Post's folder, and from the step's output folder. */
export type PicturesFolder = { readonly listed: string; readonly inOutput: string }

/** Replaces the Screens step's output with the pictures that `take` puts into `folder`, and their list. */
export function buildScreens(
  output: string,
  { inOutput }: PicturesFolder,
  take: (folder: string, building: string) => Promise<LaunchFilmScreens>,
): Promise<void> {
  return buildOutput(output, async building => {
    const folder = join(building, inOutput)
    await mkdir(folder, { recursive: true })
    await writeJson(join(building, 'screens.json'), await take(folder, building))
  })
}
