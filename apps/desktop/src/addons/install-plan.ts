/*
 * Decides whether a catalogue entry can be installed here and, if so, makes the plan that the
 * install works from. `planInstall` takes the entry through a row of refusals, each worded for the
 * person, and then builds the kit from the download's files under names chosen by `nameOfFile`.
 * The kit and `addonFolderOf` both pass the version through `folderVersion`, so a plan and a later
 * registry record lead to the same folder. Nothing here reads or writes files.
 */
import {
  type AddonBase,
  type AddonFile,
  KEPT_BY_THE_INSTALL,
} from '@vellora/records/addons/addon-download.ts'
import { type AddonEntry, isDownload, isPinned } from '@vellora/records/addons/addon-entry.ts'
import { type InstallLimits, installBlock, NO_LIMITS } from '@vellora/records/addons/install-limits.ts'
import { pipRequirementProblems } from '@vellora/records/addons/pip-requirements.ts'
import { tryDecodeUriPart } from '@vellora/records/core/decode-uri-part.ts'
import { sentence, type Wording } from '@vellora/records/core/sentence.ts'
import { type FirstUseKit, type KitFilePin, kitFolder, pin, UNKNOWN } from '../first-use/kit-records.ts'

/** A download that several Add-ons share. */
export type BaseSpec = {
  readonly root: string
  readonly kit: FirstUseKit
  /** Whether it is deleted with the last Add-on that names it. */
  readonly removeWhenUnused: boolean
}

export type InstallPlan = {
  readonly entry: AddonEntry
  readonly kit: FirstUseKit
  /** The kit's files that are unpacked and then deleted. */
  readonly zips: readonly string[]
  readonly python: boolean
  readonly base: AddonBase | null
  /** The text of its pinned Python requirements. */
  readonly pip: string | null
}

export type PlannedInstall =
  { readonly ok: true; readonly plan: InstallPlan } | { readonly ok: false; readonly words: Wording }

export const ZIP_ENDING = /\.zip$/i

export function planInstall(entry: AddonEntry, limits: InstallLimits = NO_LIMITS): PlannedInstall {
  const { id, name, status, version, download } = entry
  const refuse = (form: string) => ({ ok: false, words: sentence(form, { name }) }) as const
  if (status.state !== 'listed')
    return refuse('{name} was pulled from Add-ons and is not offered any more. Nothing was changed.')
  if (!isDownload(entry)) return refuse('{name} is not installed from the Add-ons page. Nothing was changed.')
  // An entry of the download kind can still come without a download.
  if (!download) return refuse('{name} has nothing to download. Nothing was changed.')
  const block = installBlock(entry, limits)
  if (block === 'other_system')
    return refuse(
      '{name} cannot be installed here: it only comes for 64-bit Windows so far. Nothing was changed.',
    )
  // Either test is enough to refuse: `isPinned` is also asked when `installBlock` finds no reason.
  if (block === 'not_pinned' || !isPinned(entry)) {
    return refuse(
      '{name} cannot be installed in this version of Vellora yet: the files it would download are not pinned to a fingerprint, so Vellora could not check them. Nothing was changed.',
    )
  }
  // Null means that the Add-on lists no Python packages, so there is nothing to check.
  const pip = download.pip?.requirements ?? null
  if (pip !== null && pipRequirementProblems(pip).length > 0) {
    return refuse(
      '{name} cannot be installed: the Python packages it lists are not all pinned to a fingerprint. Nothing was changed.',
    )
  }
  const files = pinsOf(download.files)
  // Judged by the local name and not by the address: a file fetched from `pack.zip` whose `path`
  // is `weights.bin` stays as it is.
  const zips = files.map(file => file.name).filter(file => ZIP_ENDING.test(file))
  const kit = { id, version: folderVersion(version), files }
  return { ok: true, plan: { entry, kit, zips, python: download.python, base: download.base, pip } }
}

/** A file's name in the Add-on's folder. Names are compared as Windows does, without regard to case. */
export function nameOfFile(
  { path, url }: Pick<AddonFile, 'path' | 'url'>,
  index: number,
  taken: readonly string[],
): string {
  if (path !== undefined) return path
  // The last part of the path that is not empty, so `/files/pack.zip/` gives `pack.zip`, and a
  // query is left out. An address that does not parse gives nothing, and the numbered name below
  // is used.
  const segment = URL.parse(url ?? '')
    ?.pathname.split('/')
    .findLast(Boolean)
  // `My%20Model%20(v2).zip` is decoded to `My Model (v2).zip` and becomes `My-Model-v2-.zip`: each
  // run of other characters turns into one dash. Leading dots and dashes go, and the rest is cut
  // to 100 characters.
  const plain = (tryDecodeUriPart(segment ?? '') ?? '')
    .replace(/[^A-Za-z0-9._-]+/g, '-')
    .replace(/^[-.]+/, '')
    .slice(0, 100)
  // Names that the install keeps for itself, and those ending in `.part`, give way to a numbered
  // one: `file-1` for the first file.
  const isUnfit = plain === '' || plain.endsWith('.part') || KEPT_BY_THE_INSTALL.includes(plain.toLowerCase())
  const name = isUnfit ? `file-${index + 1}` : plain
  // If the first file is `Model.zip` and the second would be `model.zip`, the second becomes
  // `2-model.zip`.
  return taken.some(other => other.toLowerCase() === name.toLowerCase()) ? `${index + 1}-${name}` : name
}

/** A version as a part of a folder's name. */
export function folderVersion(version: string): string {
  // `1.2 beta/3` becomes `1.2-beta-3`. A version of nothing but dots and dashes ends up empty and
  // is replaced by `1`. Changing this rule would make installed Add-ons look for their files in
  // other folders.
  const plain = version.replace(/[^A-Za-z0-9._]+/g, '-').replace(/^[-.]+|[-.]+$/g, '')
  return plain.slice(0, 40) || '1'
}

export function addonFolderOf(root: string, { id, version }: Pick<AddonEntry, 'id' | 'version'>): string {
  return kitFolder(root, { id, version: folderVersion(version) })
}

function pinsOf(files: readonly AddonFile[]): readonly KitFilePin[] {
  // Grows with each file, so a later one gives way to an earlier one. The names therefore depend
  // on the order of the files in the entry.
  const taken: string[] = []
  return files.map((file, index) => {
    const name = nameOfFile(file, index, taken)
    taken.push(name)
    return pin(name, file.url ?? UNKNOWN, file.sha256 ?? UNKNOWN, file.bytes)
  })
}
