/** Drawn models and made pictures stay on this Computer, so that none is drawn or paid for twice. */
import { mkdir, open } from 'node:fs/promises'
import { join } from 'node:path'
import { textStart } from '@vellora/records/core/cut-text.ts'
import { messageOf } from '../../../base/error-message.ts'
import { discard, moveOver, remove } from '../../../files/move-and-remove.ts'
import { inScratchFolder } from '../../../files/work-folders.ts'
import { type FirstUseSettings, firstUseRoot } from '../../../first-use/step-kits.ts'
import { STOPPED, stoppedError } from '../../../programs/program-failures.ts'
import type { StepContext } from '../../../runner/run-types.ts'

/** A topic of the edit plan that can get a picture of its own. */
export type Topic = { readonly word: number; readonly icon: string; readonly what: string }

export type PicturesJob = {
  readonly stepId: string
  readonly topics: readonly Topic[]
  /** The folder of kept pictures. */
  readonly kept: string
  readonly firstUse: FirstUseSettings | undefined
  readonly context: StepContext
}

export const KEPT_FOLDER = 'talking-pictures'

const PNG_SIGNATURE = Buffer.from([137, 80, 78, 71, 13, 10, 26, 10])
const SENTENCE_MOST = 160

export async function inKeptFolder<Result>(
  firstUse: FirstUseSettings | undefined,
  work: (folder: string) => Promise<Result>,
): Promise<Result> {
  const root = firstUseRoot(firstUse)
  if (!root) return inScratchFolder('vellora-talking-pictures-', work)
  const folder = join(root, KEPT_FOLDER)
  await mkdir(folder, { recursive: true })
  return work(folder)
}

export async function isPicture(file: string): Promise<boolean> {
  const handle = await open(file).catch(() => undefined)
  if (!handle) return false
  try {
    const { buffer } = await handle.read(Buffer.alloc(PNG_SIGNATURE.length))
    return buffer.equals(PNG_SIGNATURE)
  } catch {
    return false
  } finally {
    await handle.close()
  }
}

/** Has a picture written to `part` and moves it into place, so that half a picture is never kept. */
export async function keepPicture(
  file: string,
  part: string,
  write: (part: string) => Promise<void>,
  noPicture = 'No picture was written.',
): Promise<void> {
  await remove(part)
  try {
    await write(part)
    if (!(await isPicture(part))) throw new Error(noPicture)
    await moveOver(part, file)
  } finally {
    await discard(part)
  }
}

export function throwIfStopped(error: unknown, signal: AbortSignal): void {
  if (messageOf(error) === STOPPED) throw error
  if (signal.aborted) throw stoppedError()
}

export function firstSentence(error: unknown): string {
  const [sentence = ''] = messageOf(error)
    .replace(/\s+/g, ' ')
    .trim()
    .split(/[.!?](?: |$)/, 1)
  return textStart(sentence, SENTENCE_MOST)
}
