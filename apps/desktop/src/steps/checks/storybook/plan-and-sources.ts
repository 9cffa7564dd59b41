/*
 * Reads a Reel's layout and word timings, holds one to the other, and returns the findings
 * together with the numbers it took from both. The end of the narration comes from the timings and
 * the shot lengths from the layout, so both have to be read before the plan can be checked.
 * Timings without words end the step with an exception, while what the four checks object to comes
 * back in one list.
 */
import { join } from 'node:path'
import type { Finding } from '@vellora/records/checks/checks.ts'
import {
  checkCameraMoves,
  checkPlan,
  checkSources,
  checkStandInPictures,
  type PlanRules,
  planSources,
} from '@vellora/records/checks/plan-check.ts'
import { parseReelLayout } from '@vellora/records/compositions/reel/reel-layout.ts'
import { type HeardWord, parseWordTimings } from '@vellora/records/timings/word-timings.ts'
import { PermanentStepFailure } from '../../../base/permanent-step-failure.ts'
import { sizeIfThere } from '../../../files/file-size.ts'
import { readJsonFile } from '../../../runner/read-json-file.ts'
import { usable } from '../../../runner/step-io.ts'
import { arePlainColours } from '../../media-steps/library-pictures-step.ts'

export type ReelPlan = {
  /** Those of Check 1. */
  readonly findings: readonly Finding[]
  readonly narrationEnd: number
  readonly words: readonly HeardWord[]
  /**
   * It has the order of the layout's shots, as shotPlates does, so one index means the same shot
   * in both.
   */
  readonly shotFrames: readonly number[]
  /** Each shot's plate, by the name that a repaint knows it by. */
  readonly shotPlates: readonly (string | undefined)[]
}

/** Holds the layout to the narration, and to the pictures in the plates folder. */
export async function planAndSources(
  paths: Readonly<Record<'layout' | 'timings' | 'plates', string>>,
  rules: PlanRules,
): Promise<ReelPlan> {
  const layout = usable(
    parseReelLayout(await readJsonFile(paths.layout, 'the layout')),
    'The layout cannot be checked:',
  )
  const words = usable(
    parseWordTimings(await readJsonFile(paths.timings, 'the word timings')),
    'The word timings cannot be checked:',
  )
  // This is the end of the last word in the list, not the latest end found, so it relies on the
  // words being in order.
  const narrationEnd = words.at(-1)?.end
  if (narrationEnd === undefined) {
    throw new PermanentStepFailure(
      'The word timings have no words in them, so the plan cannot be held to the narration.',
    )
  }
  // The files are looked up beforehand because checkSources is given a test that answers at once
  // and cannot wait for the disk.
  const there = new Set<string>()
  for (const { name } of planSources(layout)) {
    if ((await sizeIfThere(join(paths.plates, name))) !== undefined) there.add(name)
  }
  const shotFrames = layout.shots.map(({ frames }) => frames)
  // A plate 'a.png' becomes 'a'. A shot without a plate, or with another ending, becomes undefined
  // and keeps its place.
  return {
    findings: [
      ...checkPlan({ shotFrames, lastWordEnd: narrationEnd }, rules),
      ...checkSources(layout, name => there.has(name)),
      ...checkCameraMoves(layout),
      ...checkStandInPictures(await arePlainColours(paths.plates)),
    ],
    narrationEnd,
    words,
    shotFrames,
    shotPlates: layout.shots.map(({ plate }) => /^(.*)\.png$/.exec(plate ?? '')?.[1]),
  }
}
