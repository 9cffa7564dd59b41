import { tryDecodeUriPart } from '../core/decode-uri-part.ts'
import { extensionOf } from '../core/file-extension.ts'
import { ownValue } from '../core/own-value.ts'
import { isRecordId } from '../core/record-id.ts'
import { MANUAL_MEDIA_SCHEME, mediaPathAt } from './manual-media.ts'

export const TRIAL_MADE_HOST = 'trial-made'
export const BUILD_MADE_HOST = 'build-made'

/** Content types by lower-case extension. */
type ContentTypes = Readonly<Record<string, string>>

export const TRIAL_MADE_PAGES: ContentTypes = {
  html: 'text/html; charset=utf-8',
  htm: 'text/html; charset=utf-8',
}
export const TRIAL_MADE_SOUNDS: ContentTypes = {
  mp3: 'audio/mpeg',
  wav: 'audio/wav',
  m4a: 'audio/mp4',
  ogg: 'audio/ogg',
  flac: 'audio/flac',
}
export const TRIAL_MADE_PICTURES: ContentTypes = {
  png: 'image/png',
  jpg: 'image/jpeg',
  jpeg: 'image/jpeg',
  webp: 'image/webp',
}
const TRIAL_MADE_FILES = { ...TRIAL_MADE_PAGES, ...TRIAL_MADE_SOUNDS, ...TRIAL_MADE_PICTURES }
export const BUILD_MADE_FILES: ContentTypes = { mp4: 'video/mp4', ...TRIAL_MADE_PICTURES }

/** A file in the folder of a test Post or of a Pipeline's Build. */
export type MadeMediaRequest = {
  readonly id: string
  /** Inside the id's folder, written with "/". */
  readonly path: string
  readonly type: string
  readonly isPage: boolean
}

export function trialMadeAsk(address: string): MadeMediaRequest | undefined {
  return madeAsk(address, TRIAL_MADE_HOST, TRIAL_MADE_FILES)
}

export function buildMadeAsk(address: string): MadeMediaRequest | undefined {
  const asked = madeAsk(address, BUILD_MADE_HOST, BUILD_MADE_FILES)
  return asked && { ...asked, path: asked.path.slice(asked.path.indexOf('/') + 1) }
}

export function isTrialMadePage(value: unknown): boolean {
  return typeof value === 'string' && trialMadeAsk(value)?.isPage === true
}

/**
 * The version changes with the file. A new Build writes over the last one's, and the browser would play the rest of the
 * new film after what it still has of the old one.
 */
export function buildMadeAddress(pipelineId: string, path: string, version: number): string {
  return madeAddress(BUILD_MADE_HOST, pipelineId, `${version}/${path}`)
}

export function madeAddress(host: string, id: string, path: string): string {
  return `${MANUAL_MEDIA_SCHEME}://${host}/${id}/${path.split('/').map(encodeURIComponent).join('/')}`
}

/** The content type of a sound or a video, by its name. */
export function playableTypeOf(file: string): string | undefined {
  return ownValue({ mp4: 'video/mp4', ...TRIAL_MADE_SOUNDS }, extensionOf(file))
}

export function madeAsk(address: string, host: string, types: ContentTypes): MadeMediaRequest | undefined {
  const [, id, ...encoded] = mediaPathAt(address, host)?.split('/') ?? []
  const parts = encoded.map(tryDecodeUriPart)
  if (!isRecordId(id) || !parts.every(isPlainName)) return undefined
  const extension = extensionOf(parts.at(-1) ?? '')
  const type = ownValue(types, extension)
  if (type === undefined) return undefined
  return { id, path: parts.join('/'), type, isPage: Object.hasOwn(TRIAL_MADE_PAGES, extension) }
}

function isPlainName(part: string | undefined): part is string {
  return part !== undefined && !['', '.', '..'].includes(part) && !/[\\/:]/.test(part)
}
