import { readFile } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { type MadePicture, parseMadePictures } from '@vellora/records/compositions/pictures/made-pictures.ts'
import { valueRead } from '@vellora/records/core/parsed.ts'
import { redoStarted } from '@vellora/records/making/journal/journal-changes.ts'
import type { StepJournal } from '@vellora/records/making/journal/step-journal.ts'
import type { MakingWork } from '@vellora/records/making/making-post.ts'
import type { Recipe } from '@vellora/records/recipes/recipe.ts'
import {
  parseUploadPicturesStep,
  UPLOAD_PICTURES_ACTION,
} from '@vellora/records/steps/upload-pictures-step.ts'
import { tryReadJson } from '../../files/json-file.ts'
import { remove } from '../../files/move-and-remove.ts'
import { readJournal } from '../../runner/journal-file.ts'
import { inPostFolder } from '../../runner/run-step.ts'
import { writeJson } from '../../runner/step-io.ts'
import { forgetHandedIn } from '../../steps/media-steps/upload/same-again.ts'
import type { LinkedPicture } from '../sources/version-pictures.ts'
import type { PostJob } from './making-dependencies.ts'

/**
 * People may have taken out, moved or added pictures since a Version was made. What is made again of it begins with the
 * pictures as they left them, so that none comes back.
 */
export async function beginWithChosenPictures(
  { post, deps, signal }: PostJob,
  { steps }: Recipe,
  postFolder: string,
): Promise<void> {
  const { pageId, postId, version, work } = post
  const upload = steps.find(({ settings }) => settings.action === UPLOAD_PICTURES_ACTION)
  const path = upload && valueRead(parseUploadPicturesStep(upload))?.inputs.pictures
  if (!path || !deps.versionPictures || !deps.files) return
  // Later on, the folder may hold pictures that this very work drew.
  if (work.kind === 'make' || hasBegun(await readJournal(postFolder), work)) return
  const manifest = inPostFolder(postFolder, path)
  const made = valueRead(parseMadePictures(await tryReadJson(manifest)))
  if (!made) return

  const chosen = await deps.versionPictures({ pageId, postId, version: version - 1 }, signal)
  if (chosen.length === 0 || isAsMade(chosen, made.pictures)) return
  await forgetHandedIn(postFolder)
  const folder = dirname(manifest)
  const pictures: MadePicture[] = []
  for (const { number, size, width, height, ratio, url } of chosen) {
    const file = `version-${version - 1}-${number}.jpg`
    await deps.files.download({ path: file, size, url }, join(folder, file), signal)
    const left = made.pictures.filter(picture => !pictures.includes(picture))
    const before = await sameFile(folder, file, left)
    pictures.push(before ?? { file, width, height, bytes: size, ratio, text: [] })
    if (before && before.file !== file) await remove(join(folder, file))
  }
  await writeJson(manifest, { ...made, pictures })
}

function hasBegun(journal: StepJournal, work: Exclude<MakingWork, { kind: 'make' }>): boolean {
  return work.kind === 'fix' ? journal.startedFix === work.fixId : redoStarted(journal, work.redoId)
}

function isAsMade(chosen: readonly LinkedPicture[], made: readonly MadePicture[]): boolean {
  return (
    chosen.length === made.length &&
    chosen.every(({ number, size }, place) => number === place + 1 && size === made[place]?.bytes)
  )
}

/** The picture as a step made it, which also knows its words. */
async function sameFile(
  folder: string,
  file: string,
  made: readonly MadePicture[],
): Promise<MadePicture | undefined> {
  const wanted = await readFile(join(folder, file))
  for (const picture of made) {
    const bytes = await readFile(join(folder, picture.file)).catch(() => undefined)
    if (bytes?.equals(wanted)) return picture
  }
  return undefined
}
