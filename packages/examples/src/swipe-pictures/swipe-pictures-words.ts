/*
 * Holds the wording and the answer schema of the carousel step, and can change both to another
 * number of pictures after the step was made. The phrases that depend on the number come from
 * countWords: the prompt is written with them, and withPictureCount later looks for the old ones
 * and puts the new ones in their place. That works only while the prompt carries them word for
 * word. The schema remembers the current number as the length of its list of points, two fewer
 * than the pictures.
 */
import { SWIPE_PICTURES } from '@vellora/records/compositions/pictures/swipe-pictures.ts'
import { fieldsOf, isWholePositive } from '@vellora/records/core/parsed.ts'
import { choiceField, closedObject, listField, textField } from '@vellora/records/recipes/answer-fields.ts'
import type { StepSchema } from '@vellora/records/recipes/answer-schema.ts'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import { MEMBER_WORDS_RULE, pipelineAboutLine } from '../about-line.ts'
import { withAgentCaptions } from '../asked-captions.ts'
import type { PipelineAbout } from '../example-project.ts'
import { POST_WORDS_EXAMPLE, POST_WORDS_FIELDS, postWordsAsked } from '../picture-post-words.ts'
import { QUOTE_LOOK_NAMES } from '../quote-picture/quote-looks.ts'

/**
 * The prompt tells these limits and the schema holds the answer to them, so both change together
 * when a number changes here.
 */
const HOOK_MAX = 100
const POINT_MAX = 80
const ENDING_MAX = 100
const DETAIL_MAX = 140

/** In a description, which people may edit in either language. */
const DESCRIBED_COUNT = /(?<=the carousel of |קרוסלה של )\d+(?= pictures| תמונות)/

const UNDESCRIBED =
  "Nobody has said yet what this Pipeline is for: choose a subject that a Page about living well could post. The Member can edit this step's prompt to say more."

/** What the Carousel step has to answer for so many pictures. */
export function swipePicturesSchema(
  pictures: number = SWIPE_PICTURES.count,
  looks: readonly string[] = QUOTE_LOOK_NAMES,
): StepSchema {
  // The least and the most are the same number, so an answer with a point too few or too many is
  // refused. withPictureCount reads that number back from minItems and needs hook and points among
  // the top properties of the schema. The mood may be left out of an answer.
  const points = pointsOf(pictures)
  return withAgentCaptions(
    closedObject(
      {
        look: choiceField(looks),
        hook: slideField(HOOK_MAX),
        points: listField(slideField(POINT_MAX), points, points),
        ending: slideField(ENDING_MAX),
        ...POST_WORDS_FIELDS,
      },
      ['mood'],
    ),
  )
}

export function swipePicturesPrompt(about?: PipelineAbout, pictures: number = SWIPE_PICTURES.count): string {
  // These phrases go into the text unchanged. Rewording one in the template instead of in
  // countWords would leave withPictureCount nothing to find, and the prompt would go on telling
  // the old number.
  const { people, between, subject, promise, list } = countWords(pictures)
  return `You are planning a carousel for a Post that a Page posts on Instagram, Facebook, TikTok and X. ${people}, each with a few words set large on a coloured picture: the first is the hook, then comes ${between}, and the last ends the carousel. You write the words on every picture and the words that go with the Post.

${pipelineAboutLine(about, UNDESCRIBED)}

${MEMBER_WORDS_RULE}

Choose a subject that fits what the Pipeline is for and is worth swiping through, with ${subject}. The Page posts carousels again and again, so pass over the first subjects that come to mind. Never invent a quotation, and never give words to a person who did not say them. Use plain letters, without emoji or arrows, which the font cannot draw.

The hook is the first picture and the reason why anyone swipes: a promise or a question ("What is your soup missing?"), not a title ("Soup tips"), and ${promise} Each point is one idea in a short line with, where it helps, one sentence under it that explains it. Vellora numbers the points itself, so never write their numbers. The ending tells people what to do next (save it, share it, follow the Page).

Answer with one JSON object with these fields:
  look: how the pictures are coloured, one of ${QUOTE_LOOK_NAMES.join(', ')}: the one that suits the subject; all the pictures have it
  hook: an object of "text", the words on the first picture, up to ${HOOK_MAX} characters, and "detail", optional smaller words under it, up to ${DETAIL_MAX} characters, such as a reason to swipe
  points: ${list}, each of "text", the point in a short line, up to ${POINT_MAX} characters, and "detail", optional smaller words under it, up to ${DETAIL_MAX} characters
  ending: an object of "text", the words on the last picture, up to ${ENDING_MAX} characters, and "detail", optional, up to ${DETAIL_MAX} characters
${postWordsAsked('carousel')}

For example: {"look": "midnight", "hook": {"text": "...", "detail": "..."}, "points": [{"text": "...", "detail": "..."}], "ending": {"text": "..."}, ${POST_WORDS_EXAMPLE}}`
}

/** A Carousel step that plans so many pictures, whatever its Recipe was started with. Other steps stay as they are. */
export function withPictureCount(step: Step, pictures: number): Step {
  const { does, prompt, settings } = step
  const schema = fieldsOf(settings.schema)
  const properties = fieldsOf(schema.properties)
  const points = fieldsOf(properties.points)
  // A step that is not a carousel step comes back as the same object. It is known by its shape,
  // not its id: it needs a prompt, a hook among the fields of its answer, and a least number of
  // points of 1 or more.
  if (prompt === undefined || !properties.hook || !isWholePositive(points.minItems)) return step
  // The old number of pictures is worked out from the schema, since the points leave out the hook
  // and the ending: a least of 4 points means 6 pictures. Both lists of phrases come from the same
  // function, so a phrase and its successor stand at the same place in each.
  const before = Object.values(countWords(points.minItems + 2))
  const now = Object.values(countWords(pictures))
  // The new number is used as it is given, without the rounding and the bounds that
  // swipePicturesRecipe applies, so callers settle it first.
  const items = { minItems: pointsOf(pictures), maxItems: pointsOf(pictures) }
  // Only the objects on the way to the points are copied, and the step passed in stays unchanged.
  // A phrase that somebody has edited out of the prompt is not found and is skipped, while the
  // others are still replaced.
  return {
    ...step,
    // An edit saved the count of its day, which the schema doesn't tell.
    ...(does !== undefined && { does: does.replace(DESCRIBED_COUNT, `${pictures}`) }),
    prompt: before.reduce((told, words, place) => told.replace(words, () => now[place] ?? words), prompt),
    settings: {
      ...settings,
      schema: { ...schema, properties: { ...properties, points: { ...points, ...items } } },
    },
  }
}

/** All that the Carousel step says of how many pictures it plans. */
export function countWords(pictures: number) {
  const points = pointsOf(pictures)
  // A carousel of 3 pictures has one point, which cannot differ from others or be counted in the
  // hook, so those words fall away. With 6 pictures the phrases speak of 4 points and tell the
  // hook to say 4 if it says how many.
  const isOne = points === 1
  // A phrase added here is picked up by withPictureCount without further change, as it goes
  // through all the values by their place.
  return {
    carousel: `the carousel of ${pictures} pictures`,
    people: `People swipe through ${pictures} pictures`,
    between: isOne ? 'a picture for the point' : `a picture for each of ${points} points`,
    subject: isOne
      ? '1 point that is true and useful'
      : `${points} points, each true and useful and different from the others`,
    promise: `the points keep it.${isOne ? '' : ` If it says how many, it says ${points}.`}`,
    list: `a list of exactly ${points} ${isOne ? 'object' : 'objects, in order'}`,
  }
}

/** Every picture but the hook and the ending holds a point. */
function pointsOf(pictures: number): number {
  // For 3 pictures this gives 1, and for 20 it gives 18. withPictureCount adds the 2 back, so the
  // two places have to agree.
  return pictures - 2
}

/**
 * The text needs at least 3 characters and the smaller words may be missing, but not empty. Any
 * other field is refused, such as a number that the AI gives a point itself.
 */
function slideField(most: number): StepSchema {
  return closedObject({ text: textField(3, most), detail: textField(1, DETAIL_MAX) }, ['detail'])
}
