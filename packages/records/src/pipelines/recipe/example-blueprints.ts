/*
 * Holds the plan that each Example starts with and hands it out by the Example's id. Video plans
 * are written out in one constant table, while the three picture plans are built by a shared
 * helper as the table is made. A lookup first checks the id. The stricter lookup also parses the
 * plan together with a Recipe's steps, and gives nothing when the two do not go together. Both
 * return the table's own objects, so a caller that changed one would change it for everybody.
 */
import { BLUEPRINT_FORMAT, type Blueprint } from '../../blueprint/blueprint.ts'
import { PICTURE_SIZES, type PictureRatio } from '../../compositions/pictures/post-pictures.ts'
import { QUOTE_PICTURE_ACTION } from '../../compositions/pictures/quote-picture.ts'
import { SWIPE_PICTURES, SWIPE_PICTURES_ACTION } from '../../compositions/pictures/swipe-pictures.ts'
import { FILM_FRAME } from '../../posts/pipeline-format.ts'
import { type ExampleId, isExampleId } from '../../recipes/examples.ts'
import type { Step } from '../../recipes/recipe.ts'
import { parseRecipe } from '../../steps/parse-recipe.ts'

/** An upright video. */
const REEL = { blueprint: BLUEPRINT_FORMAT, size: [1080, 1920], fps: 30 } as const
/**
 * Frames per second of the launch film, which takes its size from `FILM_FRAME` and so does not
 * spread `REEL`.
 */
const FILM_FPS = 30
/** How much of the song a Post with a line of its own uses. */
const OWN_LINE_SECONDS = [10, 20] as const

/**
 * The plan that each Example's Recipe starts with. Its lines stand for the words that a step writes for each Post. Its
 * fields have the order in which they are read from a file: a card's Recipe is found by the text of its Blueprint.
 */
export const EXAMPLE_BLUEPRINTS: Readonly<Record<ExampleId, Blueprint>> = {
  storybook: {
    ...REEL,
    length: { of: 'voice', tail: 1.2 },
    parts: [
      {
        id: 'story',
        kind: 'scene',
        draws: 'storybook_shot',
        items: [
          { plate: { step: 'plates', n: 1 }, layout: { step: 'layout' }, from: { word: 0, of: 'voice' } },
        ],
      },
      {
        id: 'captions',
        kind: 'words',
        zone: 'top',
        look: 'word_cloud',
        items: { rule: 'captions', follow: 'voice' },
      },
      { id: 'voice', kind: 'sound', role: 'voice', from: { step: 'voice' }, loudness: -14 },
      {
        id: 'music',
        kind: 'sound',
        role: 'music',
        from: { step: 'music' },
        under: 'voice',
        fade: [1.5, 1.2],
      },
    ],
  },
  lyric_motion: {
    ...REEL,
    length: { of: 'song' },
    parts: [
      {
        id: 'footage',
        kind: 'footage',
        from: { linked: 'videos' },
        sound: 'off',
        items: { rule: 'beat_cut', to: 'song' },
      },
      {
        id: 'lyrics',
        kind: 'words',
        motion: 'rise',
        items: { rule: 'captions', follow: 'song' },
      },
      { id: 'song', kind: 'sound', role: 'music', from: { linked: 'song' }, loudness: -14 },
    ],
  },
  motion_promo: {
    ...REEL,
    length: { of: 'voice' },
    parts: [
      { id: 'scenes', kind: 'scene', draws: 'promo_scene', items: [{ scenes: { step: 'plan' }, from: 0 }] },
      { id: 'captions', kind: 'words', zone: 'lower', items: { rule: 'captions', follow: 'voice' } },
      { id: 'voice', kind: 'sound', role: 'voice', from: { step: 'voice' } },
      { id: 'music', kind: 'sound', role: 'music', from: { step: 'music' }, under: 'voice' },
    ],
  },
  quote_picture: pictureStart({
    draws: QUOTE_PICTURE_ACTION,
    ratio: '4:5',
    pages: 1,
    look: 'quote',
    words: 'The quote written for each Post',
    under: 'Its author',
  }),
  swipe_pictures: pictureStart({
    draws: SWIPE_PICTURES_ACTION,
    ratio: '4:5',
    pages: SWIPE_PICTURES.count,
    look: 'carousel',
    words: 'The words of each picture',
    under: "A point's detail",
  }),
  story: pictureStart({
    draws: QUOTE_PICTURE_ACTION,
    ratio: '9:16',
    pages: 1,
    look: 'story',
    words: 'The line written for each Story',
    under: 'Its author',
  }),
  kinetic: {
    ...REEL,
    length: { of: 'music' },
    parts: [
      {
        id: 'words',
        kind: 'words',
        zone: 'middle',
        items: [{ text: 'The words of each beat', from: { beat: 1, of: 'music' } }],
      },
      { id: 'music', kind: 'sound', role: 'music', from: { step: 'music' } },
    ],
  },
  launch_film: {
    blueprint: BLUEPRINT_FORMAT,
    size: [FILM_FRAME.width, FILM_FRAME.height],
    fps: FILM_FPS,
    length: { of: 'track' },
    parts: [
      {
        id: 'screens',
        kind: 'pictures',
        from: { step: 'screens' },
        items: [{ shots: { step: 'build' }, from: { bar: 1, of: 'track' } }],
      },
      {
        id: 'typed',
        kind: 'words',
        zone: 'middle',
        items: [{ text: 'The lines typed in the film', from: { bar: 1, of: 'track' } }],
      },
      { id: 'track', kind: 'sound', role: 'music', from: { step: 'track' } },
    ],
  },
  talking: {
    ...REEL,
    length: { of: 'voice' },
    parts: [
      { id: 'clip', kind: 'footage', from: { step: 'tk_cut' }, sound: 'off' },
      {
        id: 'pictures',
        kind: 'pictures',
        from: { step: 'tk_icons' },
        items: [{ topics: { step: 'tk_plan' } }],
      },
      { id: 'captions', kind: 'words', items: { rule: 'captions', follow: 'voice' } },
      { id: 'voice', kind: 'sound', role: 'voice', from: { step: 'tk_cut' } },
      { id: 'music', kind: 'sound', role: 'music', from: { linked: 'music' }, under: 'voice' },
    ],
  },
  footage_line: {
    ...REEL,
    length: { of: 'song' },
    parts: [
      {
        id: 'footage',
        kind: 'footage',
        from: { linked: 'videos' },
        sound: 'off',
        items: { rule: 'beat_cut', to: 'song', slow: 'some', burn: 'some' },
      },
      {
        id: 'line',
        kind: 'words',
        motion: 'rise',
        items: [{ text: 'The line written for each Post', from: 0.5, to: { end: -0.4 } }],
      },
      {
        id: 'song',
        kind: 'sound',
        role: 'music',
        from: { linked: 'song' },
        part: { choose: 'loudest', seconds: OWN_LINE_SECONDS },
        loudness: -14,
      },
    ],
  },
}

/**
 * Takes any string, so a stored or unknown name can be passed as it is and gives undefined.
 */
export function exampleBlueprint(example: string): Blueprint | undefined {
  // The check comes before the lookup because a plain object also answers to inherited keys:
  // "constructor" would otherwise give a function in place of a Blueprint.
  return isExampleId(example) ? EXAMPLE_BLUEPRINTS[example] : undefined
}

/** An Example's Blueprint, when the steps still hold everything that it names. */
export function fittingExampleBlueprint(example: string, steps: readonly Step[]): Blueprint | undefined {
  // Undefined for an unknown Example, in which case the steps are not parsed at all.
  const blueprint = exampleBlueprint(example)
  // The parse only decides whether the plan fits; its own value is dropped and the table's object
  // is returned. For "talking", steps with the ids `tk_cut` and `tk_icons` fit, but with `tk_cut`
  // alone the parse fails, as the pictures Part takes its files from `tk_icons`, and the result is
  // undefined.
  return blueprint && parseRecipe({ steps, blueprint }).ok ? blueprint : undefined
}

/** Words on a colour, whose look the step chooses that writes the words. */
function pictureStart(start: {
  /**
   * The action that draws the pictures; it becomes `draws` of the scene at the back.
   */
  readonly draws: string
  /**
   * A key of `PICTURE_SIZES`, so a ratio without a size there does not compile.
   */
  readonly ratio: PictureRatio
  /**
   * How many pictures one Post has. It stands as the plan's length, where a video names a sound to
   * follow.
   */
  readonly pages: number
  /**
   * The id of the step that gives the look, not the name of a look: "quote" for `quote_picture`.
   */
  readonly look: string
  /**
   * Sample text for the middle of the picture, shown in place of what the step writes.
   */
  readonly words: string
  /**
   * Sample text for the lower zone, such as the author below a quote.
   */
  readonly under: string
}): Blueprint {
  // The size follows from the ratio alone, so the Examples with "4:5" share one size and "story"
  // has that of "9:16".
  const { width, height } = PICTURE_SIZES[start.ratio]
  // The fields keep the order of the plans in the table, since a Recipe is found by the text of
  // its Blueprint. A still picture has no `fps`. The Part ids are the same for each picture
  // Example; only the drawing action, look, size, page count and sample words differ.
  return {
    blueprint: BLUEPRINT_FORMAT,
    size: [width, height],
    length: { pages: start.pages },
    parts: [
      { id: 'colour', kind: 'scene', draws: start.draws, items: [{ look: { step: start.look } }] },
      { id: 'words', kind: 'words', zone: 'middle', items: [{ text: start.words }] },
      { id: 'under', kind: 'words', zone: 'lower', items: [{ text: start.under }] },
    ],
  }
}
