import { readdir } from 'node:fs/promises'
import { join } from 'node:path'
import { assetTypeOfFileName } from '@vellora/records/library/asset-file-types.ts'
import type { FfmpegPrograms } from '../../../programs/find-ffmpeg.ts'
import { type MediaFacts, probeMedia } from '../../../programs/probe-media.ts'

/** Sorts "clip 2" before "clip 10". An AI counts the files in this order, and so do its cuts. */
export const byFileName = new Intl.Collator('en', { numeric: true }).compare

export type FootageFile = MediaFacts & { readonly file: string }

export function isVideoName(name: string): boolean {
  return assetTypeOfFileName(name) === 'video'
}

/** The videos directly in a folder, in their order. */
export async function footageIn(
  folder: string,
  { ffprobe }: FfmpegPrograms,
  signal: AbortSignal,
): Promise<readonly FootageFile[]> {
  const footage: FootageFile[] = []
  for (const name of (await readdir(folder)).filter(isVideoName).sort(byFileName)) {
    const file = join(folder, name)
    footage.push({ file, ...(await probeMedia(ffprobe, file, { signal })) })
  }
  return footage
}
