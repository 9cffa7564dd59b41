import { verify } from 'node:crypto'
import { fieldsOf, isCount, isText } from '@vellora/records/core/parsed.ts'

/** Settings of the build. Without them there is never a newer version. */
export type UpdateFeed = {
  /** Of a JSON object that holds the newest `Release` under each target, such as "linux-x64". */
  readonly address: string
  /** Ed25519, as PEM. */
  readonly publicKey: string
}

export type Release = {
  /** Three numbers: "1.4.0". */
  readonly version: string
  /** The installer's address, which may be relative to the feed's. */
  readonly file: string
  readonly size: number
  /** Of the installer, in hexadecimal. */
  readonly sha256: string
  /** Of `signedText`, in base64. */
  readonly signature: string
}

export const THIS_TARGET = `${process.platform}-${process.arch}`

const VERSION = /^\d{1,9}\.\d{1,9}\.\d{1,9}$/

export function readRelease(value: unknown): Release | undefined {
  const { version, file, size, sha256, signature } = fieldsOf(value)
  const isWhole = isText(version) && isText(file) && isCount(size) && isText(sha256) && isText(signature)
  return isWhole && VERSION.test(version) ? { version, file, size, sha256, signature } : undefined
}

/** It names the version and the target, so that an old installer, or another system's, cannot pass as the new one. */
export function signedText({ version, size, sha256 }: Pick<Release, 'version' | 'size' | 'sha256'>): Buffer {
  return Buffer.from(['Vellora', THIS_TARGET, version, size, sha256].join('\n'))
}

export function isSignedWith(publicKey: string, release: Release): boolean {
  return verify(null, signedText(release), publicKey, Buffer.from(release.signature, 'base64'))
}

export function isNewer(version: string, than: string): boolean {
  return version.localeCompare(than, 'en', { numeric: true }) > 0
}
