/*
 * Builds the Recipe of a swipe carousel: an AI step plans the words, a built-in step draws them,
 * and the checks, the Reel and the upload follow. One count, settled before the steps are made,
 * goes into the first step's description, prompt and schema and into the drawing step's settings,
 * so that the words planned and the pictures drawn agree in number. The steps hand their results
 * on through files, which is why their order matters.
 */
import { PICTURE_SIZES } from '@vellora/records/compositions/pictures/post-pictures.ts'
import {
  SWIPE_DETAIL_LINES,
  SWIPE_PICTURES,
  SWIPE_PICTURES_ACTION,
  swipePicturesCount,
} from '@vellora/records/compositions/pictures/swipe-pictures.ts'
import type { Recipe } from '@vellora/records/recipes/recipe.ts'
import { EXAMPLE_PICTURE_UPLOAD_INPUTS } from '@vellora/records/steps/upload-pictures-step.ts'
import type { PipelineAbout } from '../example-project.ts'
import { pictureLookPrompt } from '../picture-look.ts'
import { SWIPE_LOOK_POINTS } from '../picture-look-points.ts'
import { pictureChecksStep, pictureReelStep, pictureUploadStep } from '../picture-steps.ts'
import { QUOTE_LOOKS } from '../quote-picture/quote-looks.ts'
import { countWords, swipePicturesPrompt, swipePicturesSchema } from './swipe-pictures-words.ts'

/**
 * The carousel step writes the words path from here, and the drawing step both reads it and takes
 * it as an input. The last three steps get the whole object, so a path changed here changes for
 * all of them.
 */
const FILES = EXAMPLE_PICTURE_UPLOAD_INPUTS.swipe_pictures

/** A carousel of pictures with a few words on each, and a Reel of them when the Pipeline has music. */
export function swipePicturesRecipe({
  about,
  pictures = SWIPE_PICTURES.count,
}: {
  readonly about?: PipelineAbout
  readonly pictures?: number
} = {}): Recipe {
  // A range that starts and ends at one number asks for exactly that many, and swipePicturesCount
  // brings it within bounds: 2.6 is rounded to 3 and stays 3, while 25 comes back as 20.
  const asked = Math.round(pictures)
  const count = swipePicturesCount({ from: asked, to: asked })
  // The checks name the ids carousel and pictures again as the owners of the words and the
  // pictures, so an id renamed in one place has to be renamed in the other. The safe area below
  // runs from 120 to 960 across and from 190 to 1160 down.
  return {
    steps: [
      {
        id: 'carousel',
        name: 'Carousel',
        kind: 'ai',
        does: `Plans ${countWords(count).carousel}: the hook, the points and the ending, how the pictures are coloured, and the title, caption and hashtags of every platform`,
        prompt: swipePicturesPrompt(about, count),
        settings: { schema: swipePicturesSchema(count) },
        reads: [],
        writes: FILES.words,
      },
      {
        id: 'pictures',
        name: 'Pictures',
        kind: 'built_in',
        does: "Sets the words of every picture large on a coloured 4:5 picture, in the serif Vellora ships, with a rule under them, a point's number above it and the smaller words under the rule, and keeps the words inside the safe area",
        settings: {
          action: SWIPE_PICTURES_ACTION,
          inputs: { carousel: FILES.words },
          pictures: count,
          ...PICTURE_SIZES['4:5'],
          safe: { x: 120, y: 190, width: 840, height: 970 },
          text: { maxSize: 112, minSize: 56, lineHeight: 1.18 },
          detail: { ratio: 0.5, minSize: 44, lines: SWIPE_DETAIL_LINES },
          number: { size: 150 },
          looks: QUOTE_LOOKS,
        },
        reads: [FILES.words],
        writes: 'pictures',
      },
      pictureChecksStep({
        does: "Holds the pictures to their shape, size and file limit, their words to the safe area and a size that reads, the words to the Pipeline's rules, and has the agent look at the pictures, their words and their order",
        prompt: pictureLookPrompt(about),
        ratio: '4:5',
        inputs: FILES,
        owners: { pictures: 'pictures', words: 'carousel' },
        look: SWIPE_LOOK_POINTS,
      }),
      pictureReelStep(
        "When the Pipeline's music is on, makes the pictures a Reel, a slideshow with a track of the Pipeline's Music Folder under it, which Instagram and Facebook publish in the carousel's place; with the music off it does nothing",
        FILES,
      ),
      pictureUploadStep(
        "Sends the pictures, in order, their Reel when they have one and the Checks' report to the online service, which checks they are JPEGs and keeps them with the Post's words; the Post waits for approval once the service has confirmed them",
        FILES,
      ),
    ],
  }
}
