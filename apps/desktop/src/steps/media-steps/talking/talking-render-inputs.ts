import { fieldsOf, isCount, isNumber, isString } from '@vellora/records/core/parsed.ts'
import type { FaceBox } from '@vellora/records/footage/talking/talking-face.ts'
import {
  type PlacedPicture,
  TALKING_PICTURES,
} from '@vellora/records/footage/talking/talking-picture-places.ts'
import type { CutTimeline } from '@vellora/records/footage/talking/talking-timeline.ts'
import { PermanentStepFailure } from '../../../base/permanent-step-failure.ts'
import { readJsonFile } from '../../../runner/read-json-file.ts'
import { topicPictureIn } from './talking-topics.ts'

type Size = { readonly width: number; readonly height: number }

export async function readTimeline(file: string): Promise<Pick<CutTimeline, 'words' | 'seconds'>> {
  const { seconds, words } = fieldsOf(await readJsonFile(file, "the cut's timeline"))
  if (!isNumber(seconds) || !Array.isArray(words)) {
    throw new PermanentStepFailure("The cut's timeline cannot be used: make the cut again.")
  }
  return {
    seconds,
    words: words.flatMap((entry: unknown) => {
      const { n, word, start, end, breath } = fieldsOf(entry)
      if (!isCount(n) || !isString(word) || !isNumber(start) || !isNumber(end)) return []
      return [{ n, word, start, end, ...(breath === true && { breath }) }]
    }),
  }
}

/** The face in pixels of the frame. It was found in those of the clip, which may be smaller or larger. */
export async function readFace(file: string, clip: Size = TALKING_PICTURES): Promise<FaceBox | undefined> {
  const { x, y, width, height } = fieldsOf(fieldsOf(await readJsonFile(file, 'where the face is')).face)
  if (!isNumber(x) || !isNumber(y) || !isNumber(width) || !isNumber(height)) return undefined
  const across = (pixels: number) => Math.round((pixels * TALKING_PICTURES.width) / clip.width)
  const down = (pixels: number) => Math.round((pixels * TALKING_PICTURES.height) / clip.height)
  return { x: across(x), y: down(y), width: across(width), height: down(height) }
}

/** Each picture with its own file, else its icon's; one that has neither is left out. */
export function withFiles(
  pictures: readonly PlacedPicture[],
  folder: string,
): readonly (PlacedPicture & { readonly file: string })[] {
  return pictures.flatMap(picture => {
    const file = topicPictureIn(folder, picture)
    return file === undefined ? [] : [{ ...picture, file }]
  })
}
