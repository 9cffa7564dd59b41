import { isAbsent, isNotNegative, isOneOf, isRecord, isWholeBetween } from '../core/parsed.ts'
import { isComplete } from '../core/read-fields.ts'
import { isPostFolderPath } from '../recipes/post-folder-paths.ts'
import { isHttps } from './addon-logo.ts'
import { type Fault, textWithin } from './entry-faults.ts'
import { pipRequirementProblems } from './pip-requirements.ts'

/** Downloads that several Add-ons share; each comes once, with the first Add-on that needs it. */
export const ADDON_BASES = {
  comfyui: { name: 'ComfyUI', mb: 2040 },
  onnxruntime: { name: 'onnxruntime', mb: 68.6 },
} as const
export type AddonBase = keyof typeof ADDON_BASES

/** What the installer keeps in an Add-on's folder; no file of an entry may take these names. */
export const KEPT_BY_THE_INSTALL: readonly string[] = ['ready.json', 'requirements.txt', 'site', 'pip-cache']

const DOWNLOAD_TIMES = ['first_use', 'install'] as const

const FINGERPRINT = /^[0-9a-f]{64}$/
const PLAIN_PATH = /^[a-z0-9_][a-z0-9._-]*(?:\/[a-z0-9_][a-z0-9._-]*)*$/i

export type AddonFile = {
  readonly name: string
  readonly mb: number | null
  readonly url: string | null
  readonly sha256: string | null
  readonly bytes?: number
  /** Its place in the Add-on's folder. */
  readonly path?: string
}

export type AddonDownload = {
  readonly when: (typeof DOWNLOAD_TIMES)[number]
  readonly mb: number
  readonly python: boolean
  readonly base: AddonBase | null
  readonly files: readonly AddonFile[]
  readonly pip?: { readonly requirements: string }
}

export function readDownload(value: unknown, fault: Fault): AddonDownload | undefined {
  if (!isRecord(value)) return fault('{where} has a download that is not an object.')
  const { when, mb, python, base } = value
  const read = {
    when: isOneOf(DOWNLOAD_TIMES, when) ? when : fault("{where}'s download does not say when it comes."),
    mb: isNotNegative(mb) ? mb : fault("{where}'s download has no size."),
    python:
      typeof python === 'boolean'
        ? python
        : fault("{where}'s download does not say whether it needs Python."),
    base:
      base === null || isAddonBase(base)
        ? base
        : fault("{where}'s download names a base this version of Vellora does not know."),
    files: Array.isArray(value.files)
      ? Array.from<unknown>(value.files).flatMap(file => readFile(file, fault) ?? [])
      : fault("{where}'s download does not list its files."),
  }
  const pip = isAbsent(value.pip) ? null : readPip(value.pip, fault)
  if (!isComplete(read) || pip === undefined) return undefined
  if (pip && !read.python) {
    return fault("{where}'s download lists Python packages but does not say it needs Python.")
  }
  return { ...read, ...(pip && { pip }) }
}

function readFile(value: unknown, fault: Fault): AddonFile | undefined {
  const name = isRecord(value) ? textWithin(160, value.name) : undefined
  if (!isRecord(value) || name === undefined) return fault('{where} has a file with no name.')
  const { mb, url, sha256, bytes, path } = value
  const file = {
    name,
    mb:
      mb === null || isNotNegative(mb)
        ? mb
        : fault("{where}'s file {name} has a size that is not a number.", { name }),
    url:
      url === null || isHttps(url)
        ? url
        : fault("{where}'s file {name} has an address that is not https.", { name }),
    sha256:
      sha256 === null || isFingerprint(sha256)
        ? sha256
        : fault("{where}'s file {name} has a fingerprint that is not 64 hex digits.", { name }),
  }
  const isSize = bytes === undefined || isWholeBetween(bytes, 1)
  const isPlace = path === undefined || isFilePath(path)
  if (!isSize) {
    fault("{where}'s file {name} has an exact size that is not a whole number of bytes above 0.", { name })
  }
  if (!isPlace) {
    fault("{where}'s file {name} has a place in the Add-on's folder that is not a plain relative path.", {
      name,
    })
  }
  if (!isSize || !isPlace || !isComplete(file)) return undefined
  return { ...file, ...(bytes !== undefined && { bytes }), ...(path !== undefined && { path }) }
}

function readPip(value: unknown, fault: Fault): AddonDownload['pip'] {
  if (!isRecord(value) || typeof value.requirements !== 'string') {
    return fault("{where}'s Python packages are not the text of a requirements file.")
  }
  const { requirements } = value
  const problems = pipRequirementProblems(requirements)
  for (const problem of problems) fault('{where}: {problem}', { problem })
  return problems.length === 0 ? { requirements } : undefined
}

export function isAddonBase(value: unknown): value is AddonBase {
  return typeof value === 'string' && Object.hasOwn(ADDON_BASES, value)
}

export function isFingerprint(value: unknown): value is string {
  return typeof value === 'string' && FINGERPRINT.test(value)
}

/** Whether a path stays in the Add-on's folder on every system and leaves alone what the installer keeps there. */
function isFilePath(value: unknown): value is string {
  if (typeof value !== 'string' || value.length > 200) return false
  const path = value.toLowerCase()
  return (
    PLAIN_PATH.test(path) &&
    isPostFolderPath(path) &&
    !path.endsWith('.part') &&
    !isOneOf(KEPT_BY_THE_INSTALL, path.split('/')[0])
  )
}
