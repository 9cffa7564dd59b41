import { readdir } from 'node:fs/promises'
import { isText } from '@vellora/records/core/parsed.ts'
import { isClipFolderName } from '@vellora/records/footage/clip/clip.ts'
import type { HandoffSetting } from '@vellora/records/footage/clip/handoff.ts'
import { hasCode } from '../base/error-code.ts'
import type { Warnings } from '../base/warnings.ts'
import { describeFailure } from '../session/describe-failure.ts'
import { LibraryCacheError } from '../session/library-cache-error.ts'
import { type LookedAtClip, lookAtClip, newestFirst } from './clip-folder.ts'
import { clipVideoPath, copyVideo } from './clip-store.ts'
import { type HandoffMemory, handledClips, withHandled } from './handoff-memory.ts'
import type { HandoffNotes } from './handoff-notes.ts'
import { type HandoffSource, PipelineGoneError } from './handoff-source.ts'

export type HandoffCheck = {
  readonly setting: () => Promise<HandoffSetting | null | undefined>
  readonly source: Pick<HandoffSource, 'taken' | 'takeClip' | 'refuseClip'>
  readonly memory: HandoffMemory
  readonly notes: HandoffNotes
  readonly warnings: Warnings
  readonly userData: string
  readonly perCheck: number
  /** For how long nothing in a Clip's folder may have changed. */
  readonly settledMs: number
  /** A Clip waits as its folder still changes. */
  readonly onChanging: () => void
  /** The person signed out, or Vellora quits. */
  readonly isStale: () => boolean
  /** Stale, or a new check waits for this one. */
  readonly shouldYield: () => boolean
}

/** Looks at the Handoff folder once, and gives or refuses its newest Clips that were not handled before. */
export async function checkOnce(check: HandoffCheck): Promise<void> {
  const { memory, notes, warnings, isStale } = check
  const setting = await check.setting()
  if (isStale()) return
  if (!setting) {
    await notes.folderBack((await memory.read()).missing ?? '')
    return notes.pipelineReplaced('')
  }
  const names = await clipFoldersIn(check, setting.folder)
  if (!names || isStale()) return
  await notes.folderBack(setting.folder)
  if ((await memory.read()).gone === setting.pipelineId) return
  await notes.pipelineReplaced(setting.folder)
  if (isStale()) return

  const { taken, told } = handledClips(await memory.read(), setting.pipelineId)
  const untaken = names.filter(name => !taken.includes(name))
  const mended = await mendedOf(setting, untaken, told)
  const fresh = untaken.filter(name => !told.includes(name) || mended.includes(name))
  if (fresh.length === 0) return warnings.forget()
  try {
    const toHandle = await withoutTaken(check, setting, fresh)
    if (toHandle && (await handleNewest(check, setting, toHandle))) warnings.forget()
  } catch (error) {
    if (!(error instanceof PipelineGoneError)) throw error
    await notes.pipelineGone(setting)
  }
}

async function clipFoldersIn({ notes, warnings }: HandoffCheck, folder: string) {
  try {
    const entries = await readdir(folder, { withFileTypes: true })
    return entries
      .filter(entry => entry.isDirectory() && isClipFolderName(entry.name))
      .map(({ name }) => name)
  } catch (error) {
    if (hasCode(error, 'ENOENT', 'ENOTDIR')) await notes.folderMissing(folder)
    else warnings.warnIfChanged(`The Handoff folder could not be listed: ${codeOrDescription(error)}`)
    return undefined
  }
}

/** The Clips that were refused and could be taken by now. */
async function mendedOf(
  { folder }: HandoffSetting,
  names: readonly string[],
  told: readonly string[],
): Promise<readonly string[]> {
  const looked = names
    .filter(name => told.includes(name))
    .map(name => lookAtClip(folder, name, 0).catch(() => undefined))
  return (await Promise.all(looked)).flatMap(clip => (clip?.kind === 'ready' ? clip.name : []))
}

/**
 * Leaves out what the online service has already, such as a Clip from just before a crash. `undefined` ends the
 * check.
 */
async function withoutTaken(
  { source, memory, warnings, isStale }: HandoffCheck,
  { pipelineId }: HandoffSetting,
  fresh: readonly string[],
): Promise<readonly string[] | undefined> {
  try {
    const online = new Set(await source.taken(pipelineId))
    if (isStale()) return undefined
    const known = fresh.filter(name => online.has(name))
    if (known.length > 0) await memory.keep(local => withHandled(local, pipelineId, 'taken', known))
    return fresh.filter(name => !online.has(name))
  } catch (error) {
    if (error instanceof PipelineGoneError) throw error
    warnings.warnIfChanged(`Could not read which Clips are taken: ${describeFailure(error)}`)
    return undefined
  }
}

/** Returns whether the check ran to its end with no Clip failed or waiting. */
async function handleNewest(check: HandoffCheck, setting: HandoffSetting, names: readonly string[]) {
  const { warnings, shouldYield, perCheck, settledMs, onChanging } = check
  const looked: Exclude<LookedAtClip, { readonly kind: 'changing' }>[] = []
  for (const name of names) {
    if (shouldYield()) return false
    try {
      const clip = await lookAtClip(setting.folder, name, settledMs)
      if (clip.kind === 'changing') onChanging()
      else looked.push(clip)
    } catch (error) {
      warnings.warnIfChanged(
        `Clip ${name} could not be looked at, so it waits for the next check: ${codeOrDescription(error)}`,
      )
    }
  }
  let isClean = looked.length === names.length
  for (const clip of looked.toSorted(newestFirst).slice(0, perCheck)) {
    if (shouldYield()) return false
    try {
      await handle(check, setting, clip)
    } catch (error) {
      if (error instanceof PipelineGoneError) throw error
      warnings.warnIfChanged(
        `Clip ${clip.name} was not taken, and is tried again at the next check: ${codeOrDescription(error)}`,
      )
      if (error instanceof LibraryCacheError && error.retryable) return false
      isClean = false
    }
  }
  return isClean
}

async function handle(
  { source, memory, userData, shouldYield }: HandoffCheck,
  setting: HandoffSetting,
  looked: Exclude<LookedAtClip, { readonly kind: 'changing' }>,
): Promise<void> {
  if (looked.kind === 'refuse') {
    await source.refuseClip(setting, looked.name, looked.why)
  } else {
    await copyVideo(looked.video, clipVideoPath(userData, looked.name), looked.size)
    if (shouldYield()) return
    await source.takeClip(setting, looked.clip)
  }
  const list = looked.kind === 'refuse' ? 'told' : 'taken'
  await memory.keep(local => withHandled(local, setting.pipelineId, list, [looked.name]))
}

function codeOrDescription(error: unknown): string {
  const code = error instanceof Error && 'code' in error ? error.code : undefined
  return isText(code) ? code : describeFailure(error)
}
