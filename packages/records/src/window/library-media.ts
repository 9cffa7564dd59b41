import { isRecordId } from '../core/record-id.ts'
import { mediaPathAt } from './manual-media.ts'

export const LIBRARY_MEDIA_HOST = 'library'

/** The file endings that the window can show or play. */
export const LIBRARY_MEDIA_TYPES = {
  png: { media: 'image', mime: 'image/png' },
  jpg: { media: 'image', mime: 'image/jpeg' },
  jpeg: { media: 'image', mime: 'image/jpeg' },
  gif: { media: 'image', mime: 'image/gif' },
  webp: { media: 'image', mime: 'image/webp' },
  avif: { media: 'image', mime: 'image/avif' },
  bmp: { media: 'image', mime: 'image/bmp' },
  svg: { media: 'image', mime: 'image/svg+xml' },
  mp4: { media: 'video', mime: 'video/mp4' },
  m4v: { media: 'video', mime: 'video/mp4' },
  mov: { media: 'video', mime: 'video/quicktime' },
  webm: { media: 'video', mime: 'video/webm' },
  mp3: { media: 'audio', mime: 'audio/mpeg' },
  m4a: { media: 'audio', mime: 'audio/mp4' },
  aac: { media: 'audio', mime: 'audio/aac' },
  wav: { media: 'audio', mime: 'audio/wav' },
  flac: { media: 'audio', mime: 'audio/flac' },
  ogg: { media: 'audio', mime: 'audio/ogg' },
  opus: { media: 'audio', mime: 'audio/ogg' },
} as const

export type LibraryMediaKind = keyof typeof LIBRARY_MEDIA_TYPES

export type MediaAsked = {
  readonly pageId: string
  readonly assetId: string
  readonly kind: LibraryMediaKind
}

export function libraryMediaAsked(address: string): MediaAsked | undefined {
  const [, pageId, assetId, kind = '', ...more] = mediaPathAt(address, LIBRARY_MEDIA_HOST)?.split('/') ?? []
  return isRecordId(pageId) && isRecordId(assetId) && isLibraryMediaKind(kind) && more.length === 0
    ? { pageId, assetId, kind }
    : undefined
}

export function isLibraryMediaKind(ending: string): ending is LibraryMediaKind {
  return Object.hasOwn(LIBRARY_MEDIA_TYPES, ending)
}
