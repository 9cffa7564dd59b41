import {
  LIBRARY_CHANNELS,
  LIBRARY_FILING_CHANNELS,
  LIBRARY_TEXT_CHANNELS,
  LIBRARY_THUMBNAIL_CHANNELS,
} from '../library/window-calls.ts'
import type { BridgeHost } from '../runtime/runtime.ts'
import { family } from './frame.ts'

export const libraryApi = (host: BridgeHost) =>
  family(host, {
    ...LIBRARY_CHANNELS,
    thumbnail: LIBRARY_THUMBNAIL_CHANNELS.read,
    keepThumbnail: LIBRARY_THUMBNAIL_CHANNELS.keep,
    text: LIBRARY_TEXT_CHANNELS.read,
    saveText: LIBRARY_TEXT_CHANNELS.save,
  })

export const libraryFilingApi = (host: BridgeHost) => ({
  ...family(host, LIBRARY_FILING_CHANNELS, { onProgress: LIBRARY_FILING_CHANNELS.progress }),
  /** Empty for a dropped file that is not on this Computer. */
  pathOf: (file: File) => host.pathOfFile(file),
})
