/*
 * Builds the five steps that turn one quote into a picture Post. The AI step writes the quote and
 * the Post's words to one file, the drawing step reads that file, and the checks, Reel and upload
 * steps are handed the same set of paths. What is known of the Pipeline goes only into the two
 * prompts, the one that chooses the quote and the one that judges the picture.
 */
import { PICTURE_SIZES } from '@vellora/records/compositions/pictures/post-pictures.ts'
import { QUOTE_PICTURE_ACTION } from '@vellora/records/compositions/pictures/quote-picture.ts'
import type { Recipe } from '@vellora/records/recipes/recipe.ts'
import { EXAMPLE_PICTURE_UPLOAD_INPUTS } from '@vellora/records/steps/upload-pictures-step.ts'
import type { PipelineAbout } from '../example-project.ts'
import { pictureLookPrompt } from '../picture-look.ts'
import { PICTURE_LOOK_POINTS } from '../picture-look-points.ts'
import { pictureChecksStep, pictureReelStep, pictureUploadStep } from '../picture-steps.ts'
import { QUOTE_LOOKS } from './quote-looks.ts'
import { quotePicturePrompt, quotePictureSchema } from './quote-picture-words.ts'

/**
 * The quote step writes to the very path that the later steps take from this record, so a path
 * changed there moves for all of them at once.
 */
const FILES = EXAMPLE_PICTURE_UPLOAD_INPUTS.quote_picture

/** One quote on a coloured picture, and a Reel of it when the Pipeline has music. */
export function quotePictureRecipe(about?: PipelineAbout): Recipe {
  // Three things have to stay in agreement here. The shape 4:5 is given to the drawing step as a
  // size and to the checks as a ratio. The owners of the checks are the ids of the two steps above
  // them, so a renamed step needs its owner renamed too. The looks are the table whose names the
  // quote step may choose from, so the chosen name has its colours here.
  return {
    steps: [
      {
        id: 'quote',
        name: 'Quote',
        kind: 'ai',
        does: 'Chooses the quote, who said it and how the picture is coloured, and writes the title, caption and hashtags of every platform',
        prompt: quotePicturePrompt(about),
        settings: { schema: quotePictureSchema() },
        reads: [],
        writes: FILES.words,
      },
      {
        id: 'picture',
        name: 'Picture',
        kind: 'built_in',
        does: 'Sets the quote large on a coloured 4:5 picture, in the serif Vellora ships, with a rule and the author under it, and keeps the words inside the safe area',
        settings: {
          action: QUOTE_PICTURE_ACTION,
          inputs: { quote: FILES.words },
          ...PICTURE_SIZES['4:5'],
          safe: { x: 120, y: 190, width: 840, height: 970 },
          quote: { maxSize: 118, minSize: 54, lineHeight: 1.18 },
          author: { ratio: 0.42, minSize: 38 },
          looks: QUOTE_LOOKS,
        },
        reads: [FILES.words],
        writes: 'picture',
      },
      pictureChecksStep({
        does: "Holds the picture to its shape, size and file limit, its words to the safe area and a size that reads, the words to the Pipeline's rules, and has the agent look at the picture and its words",
        prompt: pictureLookPrompt(about),
        ratio: '4:5',
        inputs: FILES,
        owners: { pictures: 'picture', words: 'quote' },
        look: PICTURE_LOOK_POINTS,
      }),
      pictureReelStep(
        "When the Pipeline's music is on, makes the picture a Reel with a track of the Pipeline's Music Folder under it, which Instagram and Facebook publish in the picture's place; with the music off it does nothing",
        FILES,
      ),
      pictureUploadStep(
        "Sends the picture, its Reel when it has one and the Checks' report to the online service, which checks it is a JPEG and keeps it with the Post's words; the Post waits for approval once the service has confirmed it",
        FILES,
      ),
    ],
  }
}
