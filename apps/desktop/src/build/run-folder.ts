/** What the main process writes into a run's folder, and what it finds there after a restart. */
import { join } from 'node:path'
import {
  BUILD_CHANGE_FILE,
  BUILD_CHANGES_FOLDER,
  BUILD_FULL_FOLDER,
  BUILD_MADE_FROM,
  BUILD_RECORD,
  BUILD_TRIES_FOLDER,
  BUILD_USES_PLAN_UP,
  type BuildChangeSaved,
  type BuildMadeFrom,
  type BuildRecord,
  QUIT_UNDER_WAY,
  THE_LOOK_FOLDER,
} from '@vellora/records/builds/build-folder.ts'
import { TAKES_FOLDER, TAKES_RECORD } from '@vellora/records/builds/build-takes.ts'
import { fieldsOf } from '@vellora/records/core/parsed.ts'
import { isFileOnDisk } from '../files/is-file.ts'
import { jsonFile, tryReadJson } from '../files/json-file.ts'
import { writeWhole } from '../files/write-atomically.ts'
import type { BuildJob } from './build-job.ts'
import { removeAll } from './post-folders.ts'
import {
  changeFolder,
  changeNumbers,
  readChangeSavedAt,
  readMadeFromAt,
  readRecordAt,
} from './stored-runs.ts'

/** Without what it goes on from, a change makes the whole Post, by a Recipe that was composed again. */
export type ChangeRun = { readonly number: number; readonly saved?: BuildChangeSaved | undefined }

/** How a run begins, besides what it is asked to make. */
export type Beginning = {
  readonly change?: ChangeRun
  /** It was under way when Vellora stopped. */
  readonly resumed?: boolean
  /** The tries that are there are forgotten. */
  readonly anew?: boolean
  /** The Member who started it. */
  readonly by?: string
  /** What it goes on from was made from this. The Pipeline may have another Recipe by now. */
  readonly recipe?: BuildMadeFrom['recipe']
  /** What the Pipeline wanted of its Posts when it began. */
  readonly wishes?: BuildMadeFrom['wishes']
  /** Asked before anything that was made gives way. */
  readonly isWanted?: () => boolean
}

export async function prepareRunFolder(
  { start, recipe, folder }: BuildJob,
  { change, resumed, anew, by, wishes }: Beginning,
): Promise<void> {
  if (anew) await forgetTries(folder)
  const remove = (...names: readonly string[]) => removeAll(...names.map(name => join(folder, name)))
  // Without an outcome from the first moment on, so that a run which is cut off anywhere is carried on.
  await jsonFile(join(folder, BUILD_RECORD)).write({
    build: 1,
    costOk: start.costOk,
    tries: [],
  } satisfies BuildRecord)
  if (change?.saved) await writeLine(folder, BUILD_CHANGE_FILE, change.saved)
  await writeMadeFrom(folder, { build: 1, start, recipe, by, wishes })
  await remove(QUIT_UNDER_WAY)
  if (resumed) return
  await remove(BUILD_USES_PLAN_UP, BUILD_CHANGES_FOLDER)
  // A take is finished with what was bought for the first result, but never with what another Recipe had bought.
  if (!start.take) await remove(TAKES_FOLDER, TAKES_RECORD, BUILD_FULL_FOLDER)
}

export function writeMadeFrom(folder: string, madeFrom: BuildMadeFrom): Promise<void> {
  return writeLine(folder, BUILD_MADE_FROM, madeFrom)
}

/** What the Look passed in those tries goes with them: it says nothing about new ones. */
export function forgetTries(folder: string): Promise<void> {
  return removeAll(join(folder, BUILD_TRIES_FOLDER), join(folder, THE_LOOK_FOLDER))
}

export function writeLine(folder: string, name: string, value: unknown): Promise<void> {
  return writeWhole(join(folder, name), `${JSON.stringify(value)}\n`)
}

export type RunCutOff = {
  readonly madeFrom: BuildMadeFrom
  readonly change?: ChangeRun
  /** By the sign-out of its Member, who alone carries it on. */
  readonly signedOut: boolean
}

/** The run of a Pipeline that a quit, a crash or a sign-out cut off. */
export async function runCutOff(pipelineFolder: string, pipelineId: string): Promise<RunCutOff | undefined> {
  const own = await madeFromIfCutOff(pipelineFolder, pipelineId)
  if (own) return { madeFrom: own, signedOut: await isSignedOutOf(pipelineFolder) }
  // A change that another one followed was given up, and must buy nothing any more.
  const number = (await changeNumbers(pipelineFolder)).at(-1)
  if (number === undefined) return undefined
  const folder = changeFolder(pipelineFolder, number)
  const madeFrom = await madeFromIfCutOff(folder, pipelineId)
  const saved = madeFrom && (await readChangeSavedAt(folder))
  if (!madeFrom || (!saved && (await isFileOnDisk(join(folder, BUILD_CHANGE_FILE))))) return undefined
  return { madeFrom, change: { number, saved }, signedOut: await isSignedOutOf(folder) }
}

async function isSignedOutOf(folder: string): Promise<boolean> {
  return fieldsOf(await tryReadJson(join(folder, QUIT_UNDER_WAY))).signedOut === true
}

async function madeFromIfCutOff(folder: string, pipelineId: string): Promise<BuildMadeFrom | undefined> {
  const record = await readRecordAt(folder)
  if (!record || record.accepted) return undefined
  const isCutOff = !record.outcome || (await isFileOnDisk(join(folder, QUIT_UNDER_WAY)))
  return isCutOff ? readMadeFromAt(folder, pipelineId) : undefined
}
