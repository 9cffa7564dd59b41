import { addonSizeText } from '@vellora/records/addons/addon-entry.ts'
import { ownValue } from '@vellora/records/core/own-value.ts'
import {
  asSentence,
  type Sentence,
  sentence,
  sentenceBy,
  type Wording,
} from '@vellora/records/core/sentence.ts'
import { t } from '@vellora/records/core/words.ts'
import { remove } from '../files/move-and-remove.ts'
import { type EnsureKitsOptions, ensureKits } from '../first-use/ensure-kits.ts'
import { type FirstUseKit, fileIn, kitFolder, kitIsReady } from '../first-use/kit-records.ts'
import { extractZip } from '../first-use/zip-reader.ts'
import { selfCheck } from './check-notes.ts'
import { type InstallPlan, ZIP_ENDING } from './install-plan.ts'
import type { PrivatePython } from './private-python.ts'
import { installPythonPackages } from './python-packages.ts'
import type { AddonSelfCheck } from './run/self-checks.ts'
import { needsPiece, type SharedPiece } from './shared-pieces.ts'

export type InstallStepsDeps = {
  readonly root: string
  readonly python: PrivatePython
  readonly pieces: readonly SharedPiece[]
  readonly checks: Readonly<Record<string, AddonSelfCheck>>
  readonly download: Pick<EnsureKitsOptions, 'fetch' | 'stallMs' | 'bytesFree' | 'lockStaleMs'>
  readonly signal: AbortSignal
  readonly log: (line: string) => void
  /** Reports what the job does now, and how far that is where it is known. */
  readonly show: (label: Wording, fraction: number | null) => void
  readonly refreshShared: () => Promise<void>
}

/** The Add-on's files are all there, but its self-check failed; the message is the cause. */
export class CannotStartError extends Error {
  override name = 'CannotStartError'
}

/** How much of the bar pip's collecting fills; its installing takes the rest. */
const COLLECTING_SHARE = 0.95

/** Brings all that an Add-on needs into its folder, and proves that it starts. Records nothing. */
export async function getEverything(plan: InstallPlan, deps: InstallStepsDeps): Promise<void> {
  const { root, signal, show, log } = deps
  const { id, name, download } = plan.entry
  signal.throwIfAborted()
  for (const piece of deps.pieces.filter(piece => needsPiece(plan, piece))) await getPiece(piece, deps)

  const kit = { ...plan.kit, spent: plan.zips, unpack: (folder: string) => unpackAddon(plan, folder, deps) }
  await fetchKit(deps, { root, kit, name }, bytes =>
    sentence('Downloading · {progress}', { progress: bytes ?? addonSizeText(download?.mb ?? 0) }),
  )
  signal.throwIfAborted()

  const check = ownValue(deps.checks, id)
  if (!check) return
  show(sentence('Checking that {name} starts', { name }), null)
  const cause = await selfCheck({ id, folder: kitFolder(root, kit), check, signal, log })
  signal.throwIfAborted()
  if (cause !== undefined) throw new CannotStartError(cause)
}

/** "12 of 843 MB", "0.4 of 2.0 GB" */
export function ofSize(doneBytes: number, totalBytes: number): string {
  if (totalBytes >= 1e9) {
    return t('{done} of {total} GB', {
      done: (doneBytes / 1e9).toFixed(1),
      total: (totalBytes / 1e9).toFixed(1),
    })
  }
  return t('{done} of {total} MB', {
    done: Math.round(doneBytes / 1e6),
    total: Math.max(1, Math.round(totalBytes / 1e6)),
  })
}

async function getPiece({ id, root, kit, name }: SharedPiece, deps: InstallStepsDeps): Promise<void> {
  if (await kitIsReady(root, kit)) return
  const unpack: FirstUseKit['unpack'] = async (folder, context) => {
    if (id !== 'python') deps.show(sentence('Unpacking {name}', { name }), null)
    await kit.unpack?.(folder, context)
  }
  await fetchKit(deps, { root, kit: kit.unpack ? { ...kit, unpack } : kit, name }, bytes =>
    bytes
      ? sentence('Getting {name} ready · {progress}', { name: asSentence(name), progress: bytes })
      : sentence('Getting {name} ready', { name: asSentence(name) }),
  )
  await deps.refreshShared()
}

async function fetchKit(
  { download, signal, log, show }: InstallStepsDeps,
  { root, kit, name }: Pick<SharedPiece, 'root' | 'kit' | 'name'>,
  label: (progress?: Sentence) => Wording,
): Promise<void> {
  const isSized = kit.files.length > 0 && kit.files.every(({ bytes }) => bytes !== undefined)
  let furthest = 0
  show(label(), isSized ? 0 : null)
  await ensureKits([kit], {
    ...download,
    root,
    what: name,
    signal,
    log,
    onProgress({ doneBytes, totalBytes }) {
      if (!isSized) return show(label(), null)
      // A file that starts afresh takes its bytes back; the bar stays.
      furthest = Math.max(furthest, Math.min(1, doneBytes / totalBytes))
      const size = sentenceBy(() => ofSize(doneBytes, totalBytes))
      show(label(asSentence(size)), furthest)
    },
  })
}

async function unpackAddon(
  { entry: { name }, zips, pip }: InstallPlan,
  folder: string,
  { root, python, signal, log, show }: InstallStepsDeps,
): Promise<void> {
  for (const zip of zips) {
    show(sentence('Unpacking {name}', { name }), null)
    await extractZip(fileIn(folder, zip), fileIn(folder, zip.replace(ZIP_ENDING, '')), { signal })
  }
  if (pip !== null) {
    show('Installing Python packages', 0)
    await installPythonPackages({
      ...{ root, python, folder, name, signal, log },
      requirements: pip,
      onCollected: (collected, total) =>
        show(
          sentence('Installing Python packages · {collected} of {total}', { collected, total }),
          (collected / total) * COLLECTING_SHARE,
        ),
    })
  }
  for (const zip of zips) await remove(fileIn(folder, zip))
}
