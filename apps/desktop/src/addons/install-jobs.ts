/*
 * Carries out the three kinds of Add-on job, install, update and remove, and returns the news to
 * show afterwards. Install and update leave the fetching to `getEverything` and write the registry
 * record only once it has succeeded, so a failure there leaves the registry as it was. A removal
 * goes the other way: first the folder, then the record, then the shared pieces that nothing else
 * needs. Failures are logged for the maintainer and worded separately for the person.
 */
import { basename } from 'node:path'
import { addonSizeText } from '@vellora/records/addons/addon-entry.ts'
import type { AddonInstalls, InstalledAddon } from '@vellora/records/addons/install-standings.ts'
import { joinedWithAnd } from '@vellora/records/core/joined-words.ts'
import {
  asSentence,
  englishText,
  type Sentence,
  sentence,
  sentenceBy,
  sentences,
  type Wording,
} from '@vellora/records/core/sentence.ts'
import { t } from '@vellora/records/core/words.ts'
import { messageOf } from '../base/error-message.ts'
import { remove } from '../files/move-and-remove.ts'
import { FirstUseDownloadError, sayTryAgain } from '../first-use/download-failures.ts'
import { kitFolder } from '../first-use/kit-records.ts'
import { folderBytes } from './addon-files.ts'
import { addonFolderOf, type InstallPlan } from './install-plan.ts'
import type { InstallRegistry } from './install-registry.ts'
import { CannotStartError, getEverything, type InstallStepsDeps } from './install-steps.ts'
import { needsPiece, type PieceNeeds } from './shared-pieces.ts'

export type JobDeps = InstallStepsDeps & {
  readonly registry: InstallRegistry
  /** What the jobs that still wait for their turn will need. */
  readonly queuedNeeds: () => readonly PieceNeeds[]
  readonly now: () => number
}

/** The news of a job that has ended; a stopped one has none. */
export type JobNews =
  | {
      readonly kind: NonNullable<AddonInstalls['news']>['kind']
      readonly title: Wording
      readonly words: Wording
    }
  | undefined

export async function runInstall(plan: InstallPlan, deps: JobDeps): Promise<JobNews> {
  const { name } = plan.entry
  try {
    await getEverything(plan, deps)
  } catch (error) {
    // The signal is asked and not the error, since a stop can surface as an error of many kinds. A
    // stopped job has nothing to tell.
    if (deps.signal.aborted) return undefined
    return {
      kind: 'failed',
      title: sentence('{name} was not installed', { name }),
      words: installFailure(error, plan, deps),
    }
  }
  await deps.registry.put(recordOf(plan, deps))
  const words = sentence('{name} is installed. Vellora can use it in new Recipes now.', { name })
  return { kind: 'installed', title: sentence('{name} is installed', { name }), words }
}

/** The new version has a folder of its own, so the installed one works until the registry names the new. */
export async function runUpdate(plan: InstallPlan, old: InstalledAddon, deps: JobDeps): Promise<JobNews> {
  const { name, version } = plan.entry
  try {
    await getEverything(plan, deps)
  } catch (error) {
    if (deps.signal.aborted) return undefined
    return {
      kind: 'failed',
      title: sentence('{name} was not updated', { name }),
      words: updateFailure(error, plan, old, deps),
    }
  }
  await deps.registry.put(recordOf(plan, deps))
  // Comes after the new record is put, so that the registry does not name a folder that is already
  // deleted.
  await dropOldVersion(old, deps)
  const words = sentence('{name} is updated to {version}. New Posts use it.', { name, version })
  return { kind: 'updated', title: sentence('{name} is updated', { name }), words }
}

export async function runRemove(addon: InstalledAddon, deps: JobDeps): Promise<JobNews> {
  const { root, registry, log } = deps
  const { id, name } = addon
  deps.show(sentence('Removing {name}', { name }), null)
  const folder = addonFolderOf(root, addon)
  // Measured before the discard, while the files are still there to count.
  const bytes = await folderBytes(folder)
  try {
    await registry.discard(id, folder)
  } catch (error) {
    log(`Removing ${id} failed: ${messageOf(error)}`)
    const words = sentence(
      'Vellora could not remove {name}: something on this computer is still using its files (is it running?). Close it, then press Remove again. Nothing else was changed.',
      { name },
    )
    return { kind: 'failed', title: sentence('{name} was not removed', { name }), words }
  }
  // Must come before the shared pieces are judged: while its record stands, the removed Add-on
  // would still count as needing them, and none would go.
  await registry.drop(id)
  const pieces = await dropUnusedPieces(addon, deps)
  // The Add-on's own bytes are the starting sum. With a folder of 300,000,000 bytes and one piece
  // of 4,487,647,194, the total is 4,787,647,194, handed on as 4787.647194 megabytes.
  const freed = addonSizeText(pieces.reduce((sum, piece) => sum + piece.bytes, bytes) / 1e6)
  const names = sentenceBy(() => joinedWithAnd(pieces.map(piece => t(piece.name))))
  const form =
    pieces.length > 0
      ? '{name} removed. {freed} freed, with {pieces}, which nothing else needed.'
      : '{name} removed. {freed} freed.'
  // `pieces` is passed in both cases; the shorter form has no place for it.
  const words = sentence(form, { name, freed, pieces: asSentence(names) })
  return { kind: 'removed', title: sentence('{name} removed', { name }), words }
}

function recordOf(
  { entry: { id, name, version }, python, base }: InstallPlan,
  { now }: JobDeps,
): InstalledAddon {
  // `python` and `base` are kept because `needsPiece` is later asked with the record alone, when
  // the plan is gone.
  return { id, name, version, installedAt: new Date(now()).toISOString(), python, base }
}

async function dropOldVersion(old: InstalledAddon, { root, registry, log }: JobDeps): Promise<void> {
  const folder = addonFolderOf(root, old)
  try {
    await remove(folder)
  } catch (error) {
    log(`The files of ${old.id} ${old.version} could not be deleted after its update: ${messageOf(error)}`)
    // The update has succeeded by now, so a locked file must not fail it. The folder's name is
    // noted instead, and the registry tries to delete it again when it is next loaded.
    await registry.noteLeftover(basename(folder))
  }
}

/** A piece that is in use stays whole: the Add-on itself is gone by now, so its removal has not failed. */
async function dropUnusedPieces(removed: InstalledAddon, { pieces, registry, queuedNeeds, log }: JobDeps) {
  const gone: { readonly name: string; readonly bytes: number }[] = []
  // Only pieces that this Add-on needed are looked at, and only those marked to go when unused.
  for (const piece of pieces.filter(piece => piece.removeWhenUnused && needsPiece(removed, piece))) {
    // Waiting jobs count like installed Add-ons; otherwise a piece could be deleted just before a
    // queued install needs it.
    if ([...registry.records(), ...queuedNeeds()].some(needs => needsPiece(needs, piece))) continue
    const folder = kitFolder(piece.root, piece.kit)
    const bytes = await folderBytes(folder)
    // A piece that cannot be discarded is logged and passed over, so the news counts only the
    // space that was really freed.
    await registry.discard(piece.id, folder).then(
      () => gone.push({ name: piece.name, bytes }),
      error => log(`Removing ${piece.id} failed: ${messageOf(error)}`),
    )
  }
  return gone
}

function installFailure(error: unknown, { entry: { id, name } }: InstallPlan, { log }: JobDeps): Sentence {
  if (error instanceof FirstUseDownloadError) {
    const words = sayTryAgain(error, 'press Install again')
    // The log gets the English text, whatever language the person reads.
    log(`Installing ${id} failed (${error.kind}): ${englishText(words)}`)
    return words
  }
  if (error instanceof CannotStartError) {
    log(`Installing ${id} failed its self-check: ${error.message}`)
    return sentence("{name} was installed but can't start: {cause}. Vellora will offer a fix in an update.", {
      name,
      cause: causeOf(error),
    })
  }
  // The sentence below cannot name the cause of an unforeseen error, so the stack goes into the
  // log.
  log(`Installing ${id} failed: ${stackOf(error)}`)
  return sentence(
    'Vellora could not install {name}: something went wrong on this computer. Press Install to try again; what was already fetched is kept.',
    { name },
  )
}

function updateFailure(error: unknown, plan: InstallPlan, old: InstalledAddon, { log }: JobDeps): Sentence {
  const { id, name, version } = plan.entry
  // Holds because `runUpdate` touches neither the old folder nor its record before `getEverything`
  // has succeeded. Each of the three answers below includes it.
  const stays = sentence('{name} stays at {version} and still works.', { name, version: old.version })
  if (error instanceof FirstUseDownloadError) {
    const words = sayTryAgain(error, 'press Update again')
    log(`Updating ${id} failed (${error.kind}): ${englishText(words)}`)
    return sentences(words, stays)
  }
  log(`Updating ${id} failed: ${stackOf(error)}`)
  if (error instanceof CannotStartError) {
    const form = "{name} {version} was downloaded but can't start: {cause}."
    return sentences(sentence(form, { name, version, cause: causeOf(error) }), stays)
  }
  return sentences(
    sentence('Vellora could not update {name}: something went wrong on this computer.', { name }),
    stays,
    'Press Update to try again; what was already fetched is kept.',
  )
}

function causeOf({ message }: CannotStartError): string {
  // The sentences set their own full stop after the cause, so "No graphics card found." loses its
  // last one here and does not end in two.
  return message.replace(/\.$/, '')
}

function stackOf(error: unknown): string {
  return (error instanceof Error && error.stack) || messageOf(error)
}
