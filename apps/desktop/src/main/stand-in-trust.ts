import { isRecord } from '@vellora/records/core/parsed.ts'

/** Written by a stand-in of an outside service on a developer's computer, so that its certificate is taken. */
export const STAND_IN_TRUST_FILE = 'stand-in-download.json'

const STAND_IN_KIND = 'vellora-stand-in-download-1'

/** A certificate's public key as the base64 of its SHA-256 hash. */
const SPKI_HASH = /^[A-Za-z0-9+/]{43}=$/
const MOST_KEYS = 4

/** The value of the browser's switch that trusts the stand-in's keys, for a run from source alone. */
export function standInTrustSwitch(isPackaged: boolean, file: unknown): string | undefined {
  if (isPackaged || !isRecord(file) || file.standIn !== STAND_IN_KIND || !Array.isArray(file.spki)) {
    return undefined
  }
  const keys = file.spki.filter(key => typeof key === 'string' && SPKI_HASH.test(key))
  return keys.slice(0, MOST_KEYS).join(',') || undefined
}
