/*
 * Finds the translation of a problem of which only the finished English sentence is left. A list
 * of shapes is built once, when the module loads, each pairing an English pattern with a function
 * that words it again through `t` or `tn`. knownProblemWords tries them in order, reads the values
 * back out of the sentence and hands them to the first shape that fits. The patterns must
 * therefore stay as the old sentences were written, even where the rest of the code words things
 * differently by now.
 */
import { t, tn, type WordValues } from '../core/words.ts'
import { RHYTHM_SHAPES } from './reference/reading-hold.ts'
import { isolateQuoted } from './said-in-language.ts'
import { type TextShape, textShape, valuesIn } from './text-shapes.ts'

/**
 * The problems of Posts that were checked before findings carried their Hebrew, and of what the online service words,
 * as keys of `t`. A new Check has no line here.
 */
const PROBLEMS = [
  'The picture ends {seconds} before the last word is said; it should go on {min} to {max} s after it.',
  'The picture ends {seconds} after the last word; it should end {min} to {max} s after it.',
  'The shots average {average}; the average must be at least {least}.',
  "Shot {shot}'s plate {name} is not in the plates folder.",
  "Shot {shot}'s depth map {name} is not in the plates folder.",
  'The video is {width}×{height}, not {rightWidth}×{rightHeight}.',
  'The video is {width}×{height}, which is not upright 9:16.',
  'The video is {width}×{height}, narrower than the {minWidth} pixels a Post needs.',
  'The video runs at {measured} frames a second, not {fps}.',
  'The video runs at {fps} frames a second; a Post runs at {minFps} to {maxFps}.',
  'The video is {seconds} long; a Post runs from {min} to {max} s.',
  'The picture stands still for {seconds}; the most is {most}.',
  '{share}% of the video stands still; the most is {most}%.',
  'The file is {size} MB; the most is {most} MB.',
  'The video has no sound, so it has no loudness; it should be {loudness} LUFS, {tolerance} either way.',
  'The sound is silent; it should be {loudness} LUFS, {tolerance} either way.',
  'The sound is {measured} LUFS; it should be {loudness} LUFS, {tolerance} either way.',
  'The sound peaks at {peak} dB; it must stay under {most} dB.',
  '{differ} of {of} words differ between the voice and the word cloud.',
  '{differ} of {of} words differ between the script and the captions.',
  '{differ} of {of} words differ between the narration and the captions.',
  'The title is {length} characters; a title must be under {most}.',
]

/** Counted problems, as keys of `tn`, and the other ways in which they are written. */
const COUNTED_PROBLEMS: readonly (readonly [one: string, other: string, ...written: string[]])[] = [
  ['{count} shot is shorter than {seconds}.', '{count} shots are shorter than {seconds}.'],
  [
    'The camera jumps back at a cut: two shots in a row use the same painting after a camera move, so the move snaps back to where it began.',
    'The camera jumps back at {count} cuts: two shots in a row use the same painting after a camera move, so the move snaps back to where it began.',
  ],
  ['{count} caption is outside the safe area.', '{count} captions are outside the safe area.'],
  [
    '{count} spoken word is not on screen while it is said.',
    '{count} spoken words are not on screen while they are said.',
    '1 spoken word is not on screen while they are said.',
    '{count} spoken words are not on screen while it is said.',
  ],
  [
    'No narration can be heard in the video, but its captions show {count} word.',
    'No narration can be heard in the video, but its captions show {count} words.',
    'No narration can be heard in the video, but its captions show {count} word.',
  ],
  [
    'The video shows no captions, but its narration says {count} word.',
    'The video shows no captions, but its narration says {count} words.',
    'The video shows no captions, but its narration says {count} word.',
  ],
  [
    '{count} word is said while its caption is not on screen.',
    '{count} words are said while their captions are not on screen.',
    '1 word is said while their captions are not on screen.',
    '{count} words are said while its caption is not on screen.',
  ],
  ["{count} picture is not in the pictures' folder.", "{count} pictures are not in the pictures' folder."],
  ['{count} picture is not the file that was made.', '{count} pictures are not the file that was made.'],
  ['{count} picture is not a JPEG.', '{count} pictures are not a JPEG.'],
  [
    '{count} picture is over {most} MB, the most the platforms take.',
    '{count} pictures are over {most} MB, the most the platforms take.',
  ],
  ['{count} picture is not {ratio}.', '{count} pictures are not {ratio}.'],
  ['{count} picture is not {size} pixels.', '{count} pictures are not {size} pixels.'],
  [
    '{count} line of words is outside the safe area (x {left} to {right}, y {top} to {bottom}).',
    '{count} lines of words are outside the safe area (x {left} to {right}, y {top} to {bottom}).',
  ],
  [
    '{count} line of words is set smaller than {most} pixels, too small to read on a phone.',
    '{count} lines of words are set smaller than {most} pixels, too small to read on a phone.',
  ],
]

/**
 * These two spell out what the rule for avoided words fills into one sentence, where "a word" or
 * "words" is itself a value. They serve both as shapes to find the old sentence by and as the
 * singular and plural keys of `tn`.
 */
const AVOIDED_ONE = 'The Post uses a word the Pipeline avoids: {list}.'
const AVOIDED_MORE = 'The Post uses words the Pipeline avoids: {list}.'

/**
 * What the shape reads out of the sentence is passed to `translate`, so the names in the pattern
 * must be those that the translated sentence asks for.
 */
type ProblemShape = TextShape & { readonly translate: (values: WordValues) => string }

/**
 * Built while the module loads, so the constants it reads must stand above it; the functions below
 * are hoisted and may follow. A counted problem gives several shapes with one translation: "1 shot
 * is shorter than {seconds}.", the plural with {count}, and any other way it was written. In the
 * first the 1 is part of the pattern, so no count is read from it and `?? 1` supplies it. A count
 * read from the text goes through `Number`, so that `tn` can choose between singular and plural.
 */
const SHAPES: readonly ProblemShape[] = [
  ...PROBLEMS.map(sentence => written(sentence, values => t(sentence, values))),
  ...COUNTED_PROBLEMS.flatMap(([one, other, ...more]) =>
    [one.replace('{count}', '1'), other, ...more].map(sentence =>
      written(sentence, values => tn(Number(values.count ?? 1), one, other, values)),
    ),
  ),
  written(AVOIDED_ONE, ({ list }) => avoidedWords(1, list)),
  written(AVOIDED_MORE, ({ list }) => avoidedWords(2, list)),
  // The values in these are English.
  written('The video cannot be read: {reason}', () => t('The video cannot be read.')),
  written('Point {name} of the look failed: {reason}', () => t('A point of the look failed.')),
  written('The Credit is missing: {list} does not name {creator}.', creditMissing),
  written('The Credit is missing: {list} do not name {creator}.', creditMissing),
  written('You sing "{words}" at {time} that your lyrics don\'t have.', values =>
    t('You sing "{words}" at {time} that your lyrics don\'t have', values),
  ),
  ...RHYTHM_SHAPES.map(shape => ({ ...shape, translate: (values: WordValues) => t(shape.sentence, values) })),
]

/** Translates a problem by the English text that it was filled from, which is found by its shape. */
export function knownProblemWords(sentence: string): string | undefined {
  // The first shape that fits wins, so the order of SHAPES matters when a sentence could fit two
  // of them. A narrower pattern has to stand before a wider one.
  for (const shape of SHAPES) {
    // Without values the shape does not fit, and the search goes on.
    const values = valuesIn(shape, sentence)
    // `translate` runs at each call, not when the list is built, so the sentence is worded in the
    // language that holds at that moment.
    if (values) return shape.translate(values)
  }
  // An unknown sentence gives undefined, not the English text, which leaves it to the caller to
  // choose what to show.
  return undefined
}

/**
 * Makes the pattern from the same sentence that is usually also the key of the translation, so the
 * two cannot drift apart where a line passes it to both.
 */
function written(sentence: string, translate: ProblemShape['translate']): ProblemShape {
  return { ...textShape(sentence), translate }
}

/** Keeps the avoided words; where each was found is left out. */
function avoidedWords(count: number, list: string | number = ''): string {
  // Picks out the quoted parts and drops what stands between them. From '"#sale" (in the quote and
  // caption), "free gift" (in the hashtags)' it keeps "#sale" and "free gift", quotes included. A
  // list without quotes gives null, which becomes an empty list.
  const words = String(list).match(/"[^"]*"/g) ?? []
  // `count` only chooses between the singular and the plural sentence. The caller passes 1 or 2
  // for the shape that fitted, so 2 also stands for three words or more.
  return tn(count, AVOIDED_ONE, AVOIDED_MORE, { list: isolateQuoted(words.join(', ')) })
}

/**
 * Serves both the "does" and the "do" shape. The list of captions that was read out is not used,
 * as its names are English; only the Creator is carried over into the general sentence.
 */
function creditMissing({ creator = '' }: WordValues): string {
  return t('The Credit is missing: not every caption names {creator}.', { creator })
}
