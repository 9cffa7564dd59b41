import { join } from 'node:path'
import { isFingerprint } from '@vellora/records/addons/addon-download.ts'
import { lookedUpPin } from '@vellora/records/addons/catalogue/pin-addresses.ts'
import { ownValue } from '@vellora/records/core/own-value.ts'
import { isCount, isRecord, isText, isWholeBetween } from '@vellora/records/core/parsed.ts'
import { tryReadJson } from '../files/json-file.ts'
import { THIS_COMPUTER } from '../session/online-address.ts'
import { sizeOf } from './file-facts.ts'

/** A file of a kit, pinned to one address, one fingerprint and, where it is known, one size. */
export type KitFilePin = {
  /** Its path in the kit's folder, with "/" between the parts. */
  readonly name: string
  readonly url: string
  readonly sha256: string
  readonly bytes?: number
}

export type UnpackContext = { readonly signal: AbortSignal; readonly log: (line: string) => void }

/** Files that are downloaded together, the first time something needs them, and then kept. */
export type FirstUseKit = {
  readonly id: string
  readonly version: string
  readonly files: readonly KitFilePin[]
  /** The only system that the files run on: "win32-x64". */
  readonly system?: string
  /** Runs once every file is there and checked. The kit is ready only when it ends well. */
  readonly unpack?: (folder: string, context: UnpackContext) => Promise<void>
  /** The room that unpacking takes, beyond the files. */
  readonly unpackedBytes?: number
  /** The files that unpacking may delete. */
  readonly spent?: readonly string[]
}

/** The note that a kit was made ready, and from which files. */
export type ReadyNote = { readonly files: Readonly<Record<string, ReadyFile>> }
type ReadyFile = { readonly sha256: string; readonly bytes: number }

export const READY_NOTE = 'ready.json'

/** Stands for an address or a fingerprint that nobody has looked up. No kit with one is ever fetched. */
export const UNKNOWN = ''

const ID = /^[a-z0-9][a-z0-9-]*$/

/** A file whose fingerprint is `UNKNOWN` takes what script/pin has found at its address. */
export function pin(name: string, url: string, sha256: string, bytes?: number): KitFilePin {
  return {
    name,
    url,
    sha256,
    ...(bytes !== undefined && { bytes }),
    ...(sha256 === UNKNOWN && lookedUpPin(url)),
  }
}

export function runsOnThisSystem({ system }: FirstUseKit): boolean {
  return system === undefined || system === `${process.platform}-${process.arch}`
}

/** Everything that keeps a kit from being fetched and checked safely, for the log. */
export function kitProblems({ id, version, files, unpack }: FirstUseKit): readonly string[] {
  return [
    !ID.test(id) && `The kit id ${JSON.stringify(id)} is not a plain lower-case name.`,
    (version.trim() === '' || /[/\\]/.test(version)) &&
      `The kit ${id} has a version that is empty or has a slash in it.`,
    files.length === 0 && !unpack && `The kit ${id} has no files.`,
    ...files.flatMap((file, index) => {
      const isRepeated = files.findIndex(({ name }) => name === file.name) < index
      return pinProblems(file, isRepeated).map(problem => `${id}/${file.name}: ${problem}`)
    }),
  ].filter(isText)
}

/** Whether a kit is complete, judged by its note and its files' sizes: quick enough to ask before every use. */
export async function kitIsReady(root: string, kit: FirstUseKit): Promise<boolean> {
  const note = await readReadyNote(kitFolder(root, kit))
  if (!note) return false
  for (const { name, sha256, bytes } of kit.files) {
    const noted = ownValue(note.files, name)
    if (noted?.sha256 !== sha256) return false
    if (kit.spent?.includes(name)) continue
    if (bytes !== undefined && noted.bytes !== bytes) return false
    if ((await sizeOf(kitFile(root, kit, name))) !== noted.bytes) return false
  }
  return true
}

export async function missingKits(root: string, kits: readonly FirstUseKit[]) {
  const areReady = await Promise.all(kits.map(kit => kitIsReady(root, kit)))
  const missing = kits.filter((_, index) => !areReady[index])
  return { kits: missing, totalBytes: missing.reduce((sum, kit) => sum + kitBytes(kit), 0) }
}

export function kitFolder(root: string, { id, version }: Pick<FirstUseKit, 'id' | 'version'>): string {
  return join(root, `${id}-${version}`)
}

export function kitFile(root: string, kit: FirstUseKit, name: string): string {
  return fileIn(kitFolder(root, kit), name)
}

export function fileIn(folder: string, name: string): string {
  return join(folder, ...name.split('/'))
}

/** What there is to download, as far as the sizes are known. */
export function kitBytes(kit: FirstUseKit): number {
  return kit.files.reduce((sum, { bytes = 0 }) => sum + bytes, 0)
}

export async function readReadyNote(folder: string): Promise<ReadyNote | undefined> {
  const note = await tryReadJson(join(folder, READY_NOTE))
  if (!isRecord(note) || !isRecord(note.files)) return undefined
  const files = Object.entries(note.files).flatMap(([name, file]) => {
    if (!isRecord(file)) return []
    const { sha256, bytes } = file
    return typeof sha256 === 'string' && isCount(bytes) ? [[name, { sha256, bytes }] as const] : []
  })
  return { files: Object.fromEntries(files) }
}

function pinProblems({ name, sha256, bytes, url }: KitFilePin, isRepeated: boolean): readonly string[] {
  const address = URL.parse(url)
  return [
    !isPlainPath(name) && 'the name is not a plain relative path.',
    isRepeated && 'the name is used twice.',
    !isFingerprint(sha256) && 'the fingerprint is not 64 lower-case hex digits.',
    bytes !== undefined && !isWholeBetween(bytes, 1) && 'the size is not a whole number above 0.',
    !address && 'the address is not an address.',
    address && !isSafe(address) && 'the address is not https.',
  ].filter(isText)
}

function isPlainPath(name: string): boolean {
  const isPlain = (part: string) => !['', '.', '..'].includes(part) && !part.endsWith('.part')
  return !name.includes('\\') && name.split('/').every(isPlain)
}

function isSafe({ protocol, hostname }: URL): boolean {
  return protocol === 'https:' || (protocol === 'http:' && THIS_COMPUTER.includes(hostname))
}
