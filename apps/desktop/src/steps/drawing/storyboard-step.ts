/*
 * Has HyperFrames draw stills of a project at chosen frames, and keeps them with a JSON record.
 * The frames come from the Blueprint, the command writes its pictures into a subfolder, and each
 * is then moved to a name made from its frame. Pictures and frames are matched by their order
 * alone, so that order must hold from the command's arguments to the last move.
 */
import { mkdir, readdir } from 'node:fs/promises'
import { join } from 'node:path'
import type { MeasuredBlueprint } from '@vellora/records/blueprint/measured-blueprint.ts'
import { areStrings, fieldsOf, parsedJson } from '@vellora/records/core/parsed.ts'
import {
  frameSecond,
  STORYBOARD_FILE,
  type Storyboard,
  storyboardFile,
  storyboardFrames,
  storyboardStills,
} from '@vellora/records/drawing/storyboard.ts'
import { PermanentStepFailure } from '../../base/permanent-step-failure.ts'
import { jsonFile } from '../../files/json-file.ts'
import { moveOver, remove } from '../../files/move-and-remove.ts'
import type { FfmpegPrograms } from '../../programs/find-ffmpeg.ts'
import { byFileName } from '../media-steps/fresh/footage-files.ts'
import { logTranscriber } from '../speech/transcriber-log.ts'
import { loggedRefusal, startHyperframes } from './hyperframes-render.ts'

export type StoryboardJob = {
  readonly project: string
  readonly blueprint: MeasuredBlueprint
  /** Where the stills and their record go. */
  readonly folder: string
  readonly ffmpeg: FfmpegPrograms
  readonly browser?: string
  readonly signal: AbortSignal
  readonly timeoutMs?: number
}

const STORYBOARD_TIMEOUT_MS = 10 * 60_000
const TAKEN = 'taken'
const WHAT = 'The Storyboard'
const NOT_THIS_TIME = 'The Storyboard could not be taken this time. Make the step again.'

/** Takes the stills of a drawing project and writes their record. */
export async function takeStoryboard(job: StoryboardJob): Promise<Storyboard> {
  const { blueprint, folder } = job
  const stills = storyboardStills(blueprint)
  const frames = storyboardFrames(stills)
  if (frames.length === 0) {
    throw new PermanentStepFailure(
      'The Post has no Part on screen, so there is nothing to take a Storyboard of.',
    )
  }
  const paths = await takeSnapshots(frames, job)
  // `takeSnapshots` returns exactly as many paths as there are frames, so each index has both.
  for (const [index, path] of paths.entries()) {
    await moveOver(path, join(folder, storyboardFile(frames[index] ?? 0)))
  }
  await remove(join(folder, TAKEN))
  const storyboard = { storyboard: 1, fps: blueprint.fps, stills } as const
  // Written after the moves, so a picture that cannot be moved stops the step before a new record
  // is there.
  await jsonFile(join(folder, STORYBOARD_FILE)).write(storyboard)
  return storyboard
}

/**
 * Six decimals keep neighbouring frames apart: second 1.5 is written as "1.500000".
 */
export function snapshotInstants(frames: readonly number[], fps: number): string {
  return frames.map(frame => frameSecond(frame, fps).toFixed(6)).join(',')
}

/** The pictures that the snapshot command says it wrote; lines of progress may come before its answer. */
export function takenPaths(output: string): readonly string[] | undefined {
  // With the `m` flag, `^` matches at the start of each line, so the answer begins at the first
  // line that opens with a brace.
  const start = output.search(/^\{/m)
  const { frames } = fieldsOf(start < 0 ? undefined : parsedJson(output.slice(start)))
  // The paths count as a whole or not at all: if they fail `areStrings`, the caller looks in the
  // folder instead.
  const paths = Array.isArray(frames) ? frames.map(frame => fieldsOf(frame).path) : undefined
  return areStrings(paths) ? paths : undefined
}

async function takeSnapshots(frames: readonly number[], job: StoryboardJob): Promise<readonly string[]> {
  const { project, folder, ffmpeg, browser, signal, timeoutMs = STORYBOARD_TIMEOUT_MS } = job
  await mkdir(folder, { recursive: true })
  const at = snapshotInstants(frames, job.blueprint.fps)
  const args = ['snapshot', project, '--at', at, '--no-end', '--output', join(folder, TAKEN), '--json']
  const run = await startHyperframes(WHAT, args, { ffmpeg, browser }, { signal, timeoutMs })
  if (run.code !== 0) {
    // Only a refusal marked permanent becomes a `PermanentStepFailure`; the others ask for another
    // try.
    if (!loggedRefusal(WHAT, run).permanent) throw new Error(NOT_THIS_TIME)
    throw new PermanentStepFailure(
      "The Post's page could not be drawn for its Storyboard: HyperFrames has no browser here, or cannot read the page. Make the page again.",
    )
  }
  const paths = takenPaths(run.stdout.toString()) ?? (await picturesIn(join(folder, TAKEN)))
  // One picture too few would shift the rest: were the second of five missing, the third would get
  // the second frame's name.
  if (paths?.length === frames.length) return paths
  logTranscriber(
    `The Storyboard's stills were not all said: asked for ${frames.length}, told of ${paths?.length ?? 'none'}.`,
  )
  throw new Error(NOT_THIS_TIME)
}

/** The HyperFrames that ships ignores "--json". It empties the folder first, and numbers its pictures as asked. */
async function picturesIn(taken: string): Promise<readonly string[] | undefined> {
  // A folder that cannot be read gives `undefined`, logged as "none", while an empty one is logged
  // as 0.
  const names = await readdir(taken).catch(() => undefined)
  return names
    ?.filter(name => /^frame-\d+-at-.+\.png$/.test(name))
    .sort(byFileName)
    .map(name => join(taken, name))
}
