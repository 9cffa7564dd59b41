import { extensionOf } from '@vellora/records/core/file-extension.ts'
import { findFfmpegAsync } from '../programs/find-ffmpeg.ts'
import { decodesAsPicture } from '../programs/probe-media.ts'

export type OpensPicture = (file: string, signal: AbortSignal) => Promise<boolean>

/** Whether Posts can show a picture. One that can't be tried counts as one that they can. */
export const opensPicture: OpensPicture = async (file, signal) => {
  // Logos, which the browser draws.
  if (extensionOf(file) === 'svg') return true
  try {
    const { ffmpeg } = await findFfmpegAsync()
    return await decodesAsPicture(ffmpeg, file, { signal })
  } catch {
    return true
  }
}
