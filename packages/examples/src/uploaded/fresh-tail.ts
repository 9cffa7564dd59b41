/*
 * Supplies the closing part for a Recipe that was built without an Example. A video gets prompts,
 * a schema and numbers for its checks; pictures get their own words and a function that makes the
 * closing steps once it is known what was drawn. Those steps are the checks, a Reel unless the
 * pictures are a Story, and the upload, which is told where the other two wrote their results.
 */
import type { DrawnPictures, FreshTail } from '@vellora/records/builds/fresh-tail.ts'
import { PICTURE_REEL_FILES } from '@vellora/records/compositions/pictures/picture-reel.ts'
import { FRESH_VIDEO_SECONDS } from '@vellora/records/drawing/blueprint-checks.ts'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import { type PipelineAbout, type SampleFileReader, sampleFields } from '../example-project.ts'
import { pictureLookPrompt } from '../picture-look.ts'
import { PICTURE_LOOK_POINTS } from '../picture-look-points.ts'
import { pictureChecksStep, pictureReelStep, pictureUploadStep } from '../picture-steps.ts'
import { storyLookPoints, storyLookPrompt } from '../story/story-look.ts'
import {
  freshPicturesPrompt,
  freshPicturesSchema,
  freshTextPrompt,
  uploadedTextSchema,
} from './words-prompts.ts'

/** What ends a Recipe that was built without an Example. */
export function freshTail(files: SampleFileReader, { about }: { readonly about: PipelineAbout }): FreshTail {
  // A Member may ask for a Reel as short as the platforms take; its test Post has shown them the length.
  const { min, max } = FRESH_VIDEO_SECONDS
  // MIN_SECONDS and MAX_SECONDS stand after the spread so that they replace the lengths in the
  // publisher file, while its other numbers stay as they are.
  return {
    words: { prompt: freshTextPrompt({ about }), schema: uploadedTextSchema() },
    numbers: { ...sampleFields(files, 'publisher/measured-checks.json'), MIN_SECONDS: min, MAX_SECONDS: max },
    pictures: {
      words: { prompt: freshPicturesPrompt({ about }), schema: freshPicturesSchema() },
      // A function, because the ratio, the files and their owners are known only after the drawing
      // steps have been settled.
      steps: drawn => picturesTail(drawn, about),
    },
  }
}

/** As the Examples end that make pictures. */
function picturesTail({ ratio, files, owners }: DrawnPictures, about: PipelineAbout): readonly Step[] {
  // The ratio alone decides between a Story and a carousel: 9:16 changes the prompt and the points
  // of the look and leaves out the Reel, and any other ratio is treated as pictures for the feed.
  const isStory = ratio === '9:16'
  const checks = pictureChecksStep({
    id: 'post_checks',
    does: "Holds the pictures to their shape, size and file limit and the words to the Pipeline's rules, and has the agent look at the pictures and their words",
    prompt: isStory ? storyLookPrompt('picture', about) : pictureLookPrompt(about),
    look: isStory ? storyLookPoints('picture') : PICTURE_LOOK_POINTS,
    ratio,
    inputs: files,
    owners,
  })
  // A Story has no Reel of its own.
  const reel = isStory
    ? []
    : [
        pictureReelStep(
          "When the Pipeline's music is on, makes the pictures a Reel with a track of the Pipeline's Music Folder under it, which Instagram and Facebook publish in their place; with the music off it does nothing",
          files,
          'post_reel',
        ),
      ]
  // The paths are taken from the steps made above, so the upload follows them if they write
  // elsewhere. For a Story the list of Reels is empty, and no reel field is added at all.
  const upload = pictureUploadStep(
    'Sends the pictures and their words to the online service, and the Post waits for your approval. Free.',
    {
      ...files,
      report: checks.writes,
      ...(reel[0] && { reel: `${reel[0].writes}/${PICTURE_REEL_FILES.manifest}` }),
    },
    'post_upload',
  )
  // The upload has to come last, since it takes in what the others write. A Story ends with two
  // steps, other pictures with three.
  return [checks, ...reel, upload]
}
