import type { AssetType, LibraryAsset, LibraryFolder } from '@vellora/records/library/library.ts'
import {
  isLibraryMediaKind,
  LIBRARY_MEDIA_TYPES,
  type LibraryMediaKind,
} from '@vellora/records/library/library-media.ts'
import type { IconName } from '../kit/display/icons.ts'

type AssetFile = Pick<LibraryAsset, 'name' | 'type'>

export const KIND_ICONS: Readonly<Record<AssetType, IconName>> = {
  image: 'image',
  video: 'video',
  audio: 'music',
  font: 'font',
  document: 'document',
}

const TEXT_ENDINGS = ['txt', 'md', 'lrc', 'srt', 'vtt', 'csv', 'json']

/** The engine goes by a file's bytes, so an Asset that was renamed without its ending still shows. */
const USUAL_KINDS: Readonly<Partial<Record<AssetType, LibraryMediaKind>>> = {
  image: 'png',
  video: 'mp4',
  audio: 'mp3',
}

export function folderIcon({ isBrand }: LibraryFolder): IconName {
  return isBrand ? 'star' : 'folder'
}

export function thumbnailKindOf(asset: AssetFile): LibraryMediaKind | undefined {
  return asset.type === 'audio' ? undefined : mediaKindOf(asset)
}

export function playableKindOf(asset: AssetFile): LibraryMediaKind | undefined {
  return asset.type === 'image' ? undefined : mediaKindOf(asset)
}

export function isTextFile({ name, type }: AssetFile): boolean {
  return type === 'document' && TEXT_ENDINGS.includes(endingOf(name))
}

function mediaKindOf({ name, type }: AssetFile): LibraryMediaKind | undefined {
  const ending = endingOf(name)
  if (ending === '') return USUAL_KINDS[type]
  return isLibraryMediaKind(ending) && LIBRARY_MEDIA_TYPES[ending].media === type ? ending : undefined
}

function endingOf(name: string): string {
  return /\.([a-z0-9]+)$/i.exec(name)?.[1]?.toLowerCase() ?? ''
}
