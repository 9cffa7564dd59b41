/*
 * Writes the prompt that asks an AI for the edit plan of a talking clip, and updates the answer
 * schema of a Recipe that still has zooms. talkingPlanPrompt puts fixed texts around two things
 * that change: the keep rule, which depends on the clip's length or on a given part, and the
 * numbered words. The limits in the texts come from TALKING_RULES, which the reader in
 * talking-plan.ts also goes by. When that reader refuses a plan, its sentences can be passed back
 * in as problems for the next try.
 */
import { isRecord } from '../../core/parsed.ts'
import { closedObject } from '../../recipes/answer-fields.ts'
import type { StepSchema } from '../../recipes/answer-schema.ts'
import type { HeardWord } from '../../timings/word-timings.ts'
import { TALKING_CUT_REASONS, TALKING_RULES, type WordRange } from './talking.ts'
import { TALKING_ICONS } from './talking-icons.ts'
import { spokenSeconds } from './talking-timeline.ts'

/** The part of the edit plan's schema that holds the spelling fixes. */
export const TALKING_SPELLING_SCHEMA: StepSchema = {
  type: 'array',
  items: closedObject({ word: { type: 'integer', minimum: 0 }, text: { type: 'string', minLength: 1 } }),
}

/** Brings the schema of an older Recipe up to date: the plan has no zooms any more, and spelling fixes instead. */
export function talkingPlanSchemaNow(schema: unknown): unknown {
  if (!isRecord(schema) || !isRecord(schema.properties)) return schema
  const { properties } = schema
  const required: readonly unknown[] = Array.isArray(schema.required) ? schema.required : []
  // Either trace is enough to rewrite the schema: a name left in required would still be asked for
  // after its property had gone.
  const hasZooms = Object.hasOwn(properties, 'zooms') || required.includes('zooms')
  // The same object comes back when nothing has to change, so a second run does nothing.
  if (Object.hasOwn(properties, 'spelling') && !hasZooms) return schema
  const kept = Object.entries(properties).filter(([name]) => name !== 'zooms')
  const names = required.filter(name => name !== 'zooms')
  // Kept properties are spread last, so a spelling schema the Recipe already has wins over the
  // default. With properties keep and zooms and required ["zooms", "keep"], the result requires
  // ["keep", "spelling"].
  return {
    ...schema,
    properties: { spelling: TALKING_SPELLING_SCHEMA, ...Object.fromEntries(kept) },
    required: names.includes('spelling') ? names : [...names, 'spelling'],
  }
}

/**
 * Asks for the edit plan of a clip. A Post that is made from one other part of a clip has that part given, and
 * a plan that could not be used is told what was wrong with it.
 */
export function talkingPlanPrompt(
  words: readonly HeardWord[],
  problems: readonly string[] = [],
  part?: WordRange,
): string {
  // The end of the last word stands for the clip's length, so silence after it is not counted;
  // without words it is 0.0.
  const seconds = (words.at(-1)?.end ?? 0).toFixed(1)
  // The number before each word is its index in the list, and readTalkingPlan looks words up by
  // the same index. Filtering or sorting the words for the prompt alone would make each answer
  // point at wrong words.
  return [
    `Plan the edit of a clip of someone talking to the camera. The clip is ${seconds} seconds long and has ${words.length} words. Write plan.json as one JSON object:`,
    SHAPE,
    'Words are given by their number in the list below.',
    `- keep: ${keepRule(words, part)}`,
    ...RULES,
    `- more: ${part ? "an empty list, because this Post is already one of the clip's other parts." : OTHER_PARTS}`,
    `- spelling: ${SPELLING}`,
    ...(problems.length > 0
      ? ['', `Your last plan could not be used: ${problems.join(' ')} Write it again with these mended.`]
      : []),
    '',
    'The words:',
    ...words.map(({ word, start }, n) => `${n} ${word} (${start.toFixed(1)})`),
  ].join('\n')
}

/**
 * talkingPlanPrompt can stand above these constants because it reads them only when called. The
 * texts below are built while the module loads, so they must come after this line.
 */
const { shortest, longest, keepWholeUpTo, firstPicture, pictureGap, wordsPerKey, hookWords, moreParts } =
  TALKING_RULES

const SHAPE = `{ "keep": { "from": n, "to": n }, "cut": [{ "from": n, "to": n, "why": ${TALKING_CUT_REASONS.map(reason => `"${reason}"`).join(' | ')} }], "key": [n], "topics": [{ "word": n, "icon": "<icon>", "what": "<a few words>" }], "hook": "<hook>", "more": [{ "from": n, "to": n }], "spelling": [{ "word": n, "text": "<right spelling>" }] }`

const RULES = [
  '- cut: what is left out, only inside the kept part: a repeated sentence ("repeat"; keep its last take), fillers such as um, uh and אה ("filler"), and what is not needed ("not_needed"). Cuts never overlap. Leave pauses alone: they are shortened for you. ' +
    `Where you choose the kept part and the Pipeline's goal says how long its Posts are, cut what is needed least until this one lasts that, but leave at least ${shortest} seconds.`,
  `- key: the words that carry the meaning, each word listed on its own: a single word, a short phrase (two to four words in a row), or now and then the one whole sentence that matters most. At most one key word for every ${wordsPerKey} kept words, and never a word that is cut.`,
  `- topics: the moments when a 3D picture of what is said comes on screen. Each is on a kept word, none before ${firstPicture} seconds of the Post, and at least ${pictureGap} seconds apart. "what" says in a few English words what the picture shows: one thing, without an article, such as "clay pot", as a picture may be ordered by them. The icon is one of: ${TALKING_ICONS.join(', ')}. Choose one only where it plainly shows the thing being said, and leave a moment that no icon shows without one: few right pictures are better than many loose ones, and an empty list is a fine answer.`,
  `- hook: 1 to ${hookWords} words for the first seconds, in the clip's own language, that make someone stop scrolling.`,
]

const OTHER_PARTS = `up to ${moreParts} other strong parts of ${shortest} to ${longest} seconds that do not overlap the kept part or each other, the best first, or an empty list.`

/**
 * The 3 words are written out by hand here, while the reader takes its limit from SPELLING_MOST in
 * talking-plan.ts; change both together.
 */
const SPELLING =
  "always write it. The words were heard by a machine that often spells them wrong, above all in Hebrew and other languages than English. Read every word in its sentence, and list each one that is not the word the speaker said, with its right spelling in the clip's own language. A word that was said in another language and is written as it sounds gets its own language and letters, up to 3 words. Keep the speaker's own words and slang. Write an empty list only when every word is right."

function keepRule(words: readonly HeardWord[], part: WordRange | undefined): string {
  // A given part goes before the length rule, so even a short clip is then asked for that part
  // alone.
  if (part) {
    const { from, to } = part
    return `fixed: exactly ${JSON.stringify({ from, to })}, from word ${from} to word ${to}, whatever you would pick.`
  }
  // This must stay the same comparison as in readKeep, or the AI would be asked for a range that
  // is then refused. Forty words of half a second are 20 seconds and are kept from word 0 to word
  // 39; two hundred are 100 seconds, so a stretch is chosen.
  return spokenSeconds(words) <= keepWholeUpTo
    ? `all of the clip, from word 0 to word ${words.length - 1}, because a clip of ${keepWholeUpTo} seconds or less is kept whole.`
    : `the strongest stretch of the clip, ${shortest} to ${longest} seconds once cut. It starts on a clear first sentence and ends on a finished thought.`
}
