import { verify } from 'node:crypto'
import { isCount, isText } from '@vellora/records/core/parsed.ts'
import { matching, type Read, readerOf } from '@vellora/records/core/shape.ts'

const isVersion = matching(/^\d{1,9}\.\d{1,9}\.\d{1,9}$/)

/** Settings of the build. Without them there is never a newer version. */
export type UpdateFeed = {
  /** Of a JSON object that holds the newest `Release` under each target, such as "linux-x64". */
  readonly address: string
  /** Ed25519, as PEM. */
  readonly publicKey: string
}

export const readRelease = readerOf({
  /** Three numbers: "1.4.0". */
  version: isVersion,
  /** The installer's address, which may be relative to the feed's. */
  file: isText,
  size: isCount,
  /** Of the installer, in hexadecimal. */
  sha256: isText,
  /** Of `signedText`, in base64. */
  signature: isText,
})
export type Release = Read<typeof readRelease>

export const THIS_TARGET = `${process.platform}-${process.arch}`

/** It names the version and the target, so that an old installer, or another system's, cannot pass as the new one. */
export function signedText({ version, size, sha256 }: Pick<Release, 'version' | 'size' | 'sha256'>): Buffer {
  return Buffer.from(['Vellora', THIS_TARGET, version, size, sha256].join('\n'))
}

export function isSignedWith(publicKey: string, text: Buffer, signature: string): boolean {
  return verify(null, text, publicKey, Buffer.from(signature, 'base64'))
}

export function isNewer(version: string, than: string): boolean {
  return version.localeCompare(than, 'en', { numeric: true }) > 0
}
