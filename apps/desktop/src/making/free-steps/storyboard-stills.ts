/*
 * Turns an open drawing into a folder of PNG pictures with a JSON file that describes them. The
 * caller keeps the drawing and closes it.
 */
import { mkdir, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import type { MeasuredBlueprint } from '@vellora/records/blueprint/measured-blueprint.ts'
import {
  STORYBOARD_FILE,
  type Storyboard,
  storyboardFile,
  storyboardFrames,
  storyboardStills,
} from '@vellora/records/drawing/storyboard.ts'
import { remove } from '../../files/move-and-remove.ts'
import { writeJson } from '../../runner/step-io.ts'
import type { OpenedDrawing } from '../../steps/drawing/drawing-probe.ts'

/** Replaces the folder by the Storyboard of an open drawing, and returns how many pictures it has. */
export async function takeStills(
  drawing: OpenedDrawing,
  measured: MeasuredBlueprint,
  folder: string,
): Promise<number> {
  const stills = storyboardStills(measured)
  const frames = storyboardFrames(stills)
  // Removing the folder first keeps pictures of an earlier look from staying among the new ones.
  await remove(folder)
  await mkdir(folder, { recursive: true })
  // One page shows one frame at a time, so each picture is finished before the next move.
  for (const frame of frames) {
    await drawing.goTo(frame)
    await writeFile(join(folder, storyboardFile(frame)), await drawing.page.screenshot('png'))
  }
  // Written last, so a screenshot that throws leaves no description of an incomplete set.
  await writeJson(join(folder, STORYBOARD_FILE), {
    storyboard: 1,
    fps: measured.fps,
    stills,
  } satisfies Storyboard)
  return frames.length
}
