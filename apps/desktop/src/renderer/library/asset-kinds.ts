import { extensionOf } from '@vellora/records/core/file-extension.ts'
import type { AssetType, LibraryAsset, LibraryFolder } from '@vellora/records/library/library.ts'
import {
  isLibraryMediaKind,
  LIBRARY_MEDIA_TYPES,
  type LibraryMediaKind,
} from '@vellora/records/window/library-media.ts'
import type { IconName } from '../kit/display/icons.ts'

type AssetFile = Pick<LibraryAsset, 'name' | 'type'>

export const KIND_ICONS: Readonly<Record<AssetType, IconName>> = {
  image: 'image',
  video: 'video',
  audio: 'music',
  font: 'font',
  document: 'document',
}

const TEXT_EXTENSIONS = ['txt', 'md', 'lrc', 'srt', 'vtt', 'csv', 'json']

/** The engine goes by a file's bytes, so an Asset that was renamed without its extension still shows. */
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
  return type === 'document' && TEXT_EXTENSIONS.includes(extensionOf(name))
}

function mediaKindOf({ name, type }: AssetFile): LibraryMediaKind | undefined {
  const extension = extensionOf(name)
  if (extension === '') return USUAL_KINDS[type]
  return isLibraryMediaKind(extension) && LIBRARY_MEDIA_TYPES[extension].media === type
    ? extension
    : undefined
}
