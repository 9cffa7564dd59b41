/*
 * Draws a Post's pictures with words on them, and a video if one is asked for, into the step's
 * output folder. Look and tools are settled before that folder is touched; then one set of fonts
 * and one work folder serve all drawings. Each drawing is made under a partial name and moved to
 * its own name when done, and the manifest that lists them is written at the end.
 */
import { join } from 'node:path'
import {
  type MadePicture,
  type MadePictures,
  PICTURES_MANIFEST_FILE,
} from '@vellora/records/compositions/pictures/made-pictures.ts'
import type { PictureSettings } from '@vellora/records/compositions/pictures/picture-settings.ts'
import { type PictureRatio, pictureRatioOf } from '@vellora/records/compositions/pictures/post-pictures.ts'
import type { WordsLayout } from '@vellora/records/compositions/pictures/words-layout.ts'
import { STORY_VIDEO_FILES, storyVideoTimes } from '@vellora/records/compositions/story-video.ts'
import { ownValue } from '@vellora/records/core/own-value.ts'
import type { StepSize } from '@vellora/records/making/step-size.ts'
import { moveOver, remove } from '../../../files/move-and-remove.ts'
import { fillFolder } from '../../../files/work-folders.ts'
import type { StepContext } from '../../../runner/run-types.ts'
import { writeJson } from '../../../runner/step-io.ts'
import {
  drawWordsPicture,
  drawWordsVideo,
  prepareFonts,
  type WordsDeps,
  wordsTools,
} from './words-on-pictures.ts'

/**
 * One picture of the folder: `file` is its name in the output folder, and `says` goes into the
 * manifest beside the layout's boxes.
 */
export type PictureToDraw = {
  readonly file: string
  /** Of its ASS file. */
  readonly name: string
  readonly layout: WordsLayout
  readonly says: string
}

export type PictureFolder = {
  readonly settings: PictureSettings
  /** The name of one of the settings' looks. */
  readonly look: string
  /**
   * Used only when the settings' width and height match no known ratio.
   */
  readonly defaultRatio: PictureRatio
  readonly stepSize: StepSize
  readonly pictures: readonly PictureToDraw[]
  readonly video?: { readonly layout: WordsLayout; readonly seconds: number }
  /**
   * Called after each picture with the number done so far, as in 1, 2, 3 for three pictures; the
   * video is not counted.
   */
  readonly onDrawn?: (done: number) => void
}

/** Fills a step's output folder with its pictures, its video and their manifest; a failure leaves no folder. */
export async function drawPictureFolder(
  deps: WordsDeps,
  { output, signal, recordSize }: StepContext,
  folder: PictureFolder,
): Promise<void> {
  const { width, height, safe, looks } = folder.settings
  const look = ownValue(looks, folder.look)
  // Thrown before the output folder is filled, so a wrong look changes nothing on disk.
  if (!look) throw new RangeError(`The step has no look "${folder.look}".`)
  const ratio = pictureRatioOf(width, height) ?? folder.defaultRatio
  const tools = await wordsTools(deps, signal)

  await fillFolder(output, async () => {
    const work = join(output, 'work')
    await recordSize(folder.stepSize)
    // What all drawings share. The fonts are prepared once here rather than for each picture.
    const drawing = {
      tools,
      work,
      fonts: await prepareFonts(tools, work),
      look,
      size: { width, height },
      signal,
    }

    const pictures: MadePicture[] = []
    for (const { file, name, layout, says } of folder.pictures) {
      // The same partial name serves each picture in turn, which works because they are drawn one
      // at a time and moved away before the next.
      const partial = join(output, 'partial.jpg')
      const bytes = await drawWordsPicture({ ...drawing, name, partial, layout })
      await moveOver(partial, join(output, file))
      // Added only after the move, so each entry in the manifest stands for a file that is in
      // place.
      pictures.push({ file, width, height, bytes, ratio, text: layout.boxes, says })
      folder.onDrawn?.(pictures.length)
    }

    // Stays undefined without a video, and the manifest is then written with no video to name.
    let video: MadePictures['video']
    if (folder.video) {
      const { layout, seconds } = folder.video
      const partial = join(output, 'partial.mp4')
      const times = storyVideoTimes(layout, seconds)
      const bytes = await drawWordsVideo({ ...drawing, name: 'video', partial, layout, times, seconds })
      await moveOver(partial, join(output, STORY_VIDEO_FILES.video))
      video = { file: STORY_VIDEO_FILES.video, bytes }
    }

    // The work folder goes before the manifest is written, so it is not part of the finished
    // output.
    await remove(work)
    await writeJson(join(output, PICTURES_MANIFEST_FILE), { pictures, safe, video })
  })
}

/** Says in the step's note which letters are missing from `where` ("the picture"), if any are. */
export async function noteLeftOut(
  { recordNote }: StepContext,
  leftOut: readonly string[],
  where: string,
): Promise<void> {
  // A letter missing several times is named once, and with nothing missing no note is written.
  const letters = [...new Set(leftOut)]
  if (letters.length === 0) return
  const were = letters.length === 1 ? 'it was' : 'they were'
  await recordNote(`Vellora's font cannot draw ${letters.join(' ')}, so ${were} left out of ${where}.`)
}
