import { stat } from 'node:fs/promises'
import { join } from 'node:path'
import {
  PICTURES_MANIFEST_FILE,
  parseMadePictures,
} from '@vellora/records/compositions/pictures/made-pictures.ts'
import { valueRead } from '@vellora/records/core/parsed.ts'
import type { ManualPicture } from '@vellora/records/making/manual/manual-making-state.ts'
import { manualStepPictureAddress } from '@vellora/records/window/manual-media.ts'
import { tryReadJson } from '../files/json-file.ts'

/** All the pictures that a step's folder lists, or `undefined` when any of them is missing. */
export async function stepPicturesOf(
  folder: string,
  stepId: string,
): Promise<readonly ManualPicture[] | undefined> {
  const listed = await listedPictures(folder)
  if (!listed) return undefined
  const pictures = await Promise.all(
    listed.map(async ({ file, ratio, says }, place) => {
      const version = await versionOf(join(folder, file))
      if (version === undefined) return undefined
      return { src: manualStepPictureAddress(stepId, place + 1, version), ratio, ...(says && { says }) }
    }),
  )
  return pictures.every(picture => picture !== undefined) ? pictures : undefined
}

/** Pictures are counted from 1. */
export async function stepPictureFileOf(folder: string, number: number): Promise<string | undefined> {
  const picture = (await listedPictures(folder))?.[number - 1]
  return picture && fileIfThere(join(folder, picture.file))
}

/** Changes whenever the file does; `undefined` for anything but a regular file. */
export async function versionOf(file: string): Promise<string | undefined> {
  const status = await stat(file).catch(() => undefined)
  return status?.isFile() ? `${status.mtimeMs}-${status.size}` : undefined
}

export async function fileIfThere(file: string): Promise<string | undefined> {
  return (await versionOf(file)) === undefined ? undefined : file
}

async function listedPictures(folder: string) {
  return valueRead(parseMadePictures(await tryReadJson(join(folder, PICTURES_MANIFEST_FILE))))?.pictures
}
