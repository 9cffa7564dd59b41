import { ownValue } from '../../core/own-value.ts'
import lookedUp from './looked-up-pins.json' with { type: 'json' }

/** What is known of the file at an address, by script/pin or from public lists of fingerprints. */
export type LookedUpPin = {
  /** That address at a fixed revision, where it names none itself. */
  readonly url?: string
  readonly sha256: string
  readonly bytes?: number
  /** The fingerprints of the other files of a Python package's release: pip takes the file that fits. */
  readonly others?: readonly string[]
}

/** In place of a revision that nobody has chosen yet: script/pin fixes the one that is newest then. */
export const NEWEST_REVISION = 'main'

export const MODEL_HOST = 'https://huggingface.co'
export const RAW_FILE_HOST = 'https://raw.githubusercontent.com'

export function huggingFace(repository: string, revision: string, path: string): string {
  return `${MODEL_HOST}/${repository}/resolve/${revision}/${path}`
}

export function rawFile(repository: string, commit: string, path: string): string {
  return `${RAW_FILE_HOST}/${repository}/${commit}/${path}`
}

/** Where a Python package lists its wheels. */
export function wheelAddress(name: string, version: string): string {
  return `https://pypi.org/pypi/${name}/${version}/json`
}

/** Where a file inside a zip stands among the fingerprints. */
export function entryAddress(zip: string, entry: string): string {
  return `${zip}#${entry}`
}

export function lookedUpPin(address: string): LookedUpPin | undefined {
  return ownValue<LookedUpPin>(lookedUp, address)
}
