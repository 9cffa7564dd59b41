import { PART_KINDS, PART_RULES, type PartKind } from '../../blueprint/blueprint.ts'
import { MEASURED_ZONES } from '../../blueprint/measured-blueprint.ts'
import { textStart } from '../../core/cut-text.ts'
import { oneLine } from '../../core/line-fitting.ts'
import { FRESH_VIDEO_SECONDS } from '../../drawing/blueprint-checks.ts'
import { LYRIC_MOTIONS } from '../../footage/lyric/lyric-plan.ts'
import { DEFAULT_FORMAT_SETTINGS } from '../../posts/pipeline-format.ts'
import type { ExampleId } from '../../recipes/examples.ts'
import type { Recipe, Step } from '../../recipes/recipe.ts'
import {
  CUT_FOOTAGE_ACTION,
  GENERAL_DRAWING_ACTION,
  MEMBER_FILE_KINDS,
  MEMBER_FILES_ACTION,
} from '../../steps/fresh-steps.ts'
import { WEB_PAGE_ACTION, WEB_PAGE_FILE } from '../../steps/page-steps.ts'
import { typeWithId } from '../../steps/step-types.ts'
import { KOKORO_VOICE_ACTION } from '../../steps/tools/kokoro-voice-step.ts'
import { TRANSCRIBE_ACTION } from '../../steps/transcribe-step.ts'
import type { RequestPart } from '../fit/fit-answer.ts'
import { FIT_REQUEST_MAX, requestLines } from '../fit/fit-prompt.ts'
import { type FreshFormat, freshFormatLines } from './fresh-format.ts'

export const RECIPE_OPEN = '<vellora-recipe>'
export const RECIPE_CLOSE = '</vellora-recipe>'

const FRESH_TEXT_MAX = 4000
/** How much of an unusable answer goes back to the AI. */
const ANSWER_MAX = 20_000

/** The steps that a Recipe built fresh may have, and how the AI writes each. */
export const FRESH_STEP_TYPES: Readonly<Record<string, string>> = {
  ai_prompt:
    'Write it as kind "ai", with a "prompt" and settings { "schema": the JSON schema of its answer }; the schema uses only the types object, array, string, number, integer and boolean, with properties, required, items, enum, minLength and maxItems. It reads what it has to look at (stills, a transcript, a text) and writes one JSON file. Use it to pick or plan what the Member\'s files show only when looked at, such as a cut list for Cut footage.',
  member_files: `Write it as kind "built_in", settings { "action": "${MEMBER_FILES_ACTION}", "linked": one of ${MEMBER_FILE_KINDS.join(', ')} } (pictures are photos, videos are clips), and with "stills", the seconds between two stills of each video, when a later AI step has to look at them. It reads nothing and writes its own folder: the Member's files under their own names, in name order, which is how "n" counts them, and with "stills" a folder "stills" of pictures named by file and second.`,
  cut_footage: `Write it as kind "built_in", settings { "action": "${CUT_FOOTAGE_ACTION}", "footage": the folder of a Your files step, "cutList": the file of the AI step that wrote the cuts }, both among its reads; or with "cuts": [...] written out in place of "cutList". A cut is { "n": the file, from 1, "from": second, "to": second, "boxes": [[left, top, width, height], ...] }, in the file's own pixels. One box frames the cut upright on it, 2 or 3 boxes are set one above the other, and without boxes the cut is framed where its picture shows the most. The cuts are joined into one upright clip with its sound, the .mp4 it writes; the Blueprint takes it as { "step": its id }.`,
  transcribe_words: `Write it as kind "built_in", settings { "action": "${TRANSCRIBE_ACTION}", "model": "small.en" }, or for another language { "action": "${TRANSCRIBE_ACTION}", "model": "small", "language": its code, such as "he" }. It reads the file with the voice and, for a song whose lyrics the Member gave, the lyrics' text file second (the words are then the lyrics, timed to the singing). It writes a JSON file of the words and their seconds. Captions, and times counted in words, need one that reads what their sound Part is made of.`,
  web_page: `Write it as kind "built_in", settings { "action": "${WEB_PAGE_ACTION}", "address": the page's address as the Member gave it }. It reads nothing and writes "${WEB_PAGE_FILE}" in its own folder: the page's title, description, facts and text. An AI step that reads it writes the lines that a words Part shows, copied as the page writes them.`,
  kokoro_voice: `Write it as kind "built_in", settings { "action": "${KOKORO_VOICE_ACTION}", "voice": "af_heart" }. It reads one script and writes a .wav of it.`,
  general_drawing: `Write it as kind "built_in", settings { "action": "${GENERAL_DRAWING_ACTION}" }, always as the last step. It reads every file that the Blueprint is drawn or measured from, and writes the Post's .mp4.`,
}

export const FRESH_IDS: readonly string[] = Object.keys(FRESH_STEP_TYPES)

/** A request that no Example fits. */
export type FreshRequest = {
  readonly says: string
  /** One line for each file that the Member gave, and each video that they like. */
  readonly files?: readonly string[]
  /** Texts whose words the AI may use. */
  readonly texts?: readonly { readonly name: string; readonly text: string }[]
  readonly parts: readonly Pick<RequestPart, 'kind' | 'point' | 'from' | 'what'>[]
  /** How much of the video that the Member likes is in slow motion, from 0 to 1. */
  readonly slow?: number
  /** Reels, unless it says otherwise. */
  readonly posts?: FreshFormat
}

/** An Example's Recipe, shown for how its steps and its Blueprint go together. */
export type WorkedCase = { readonly example: ExampleId; readonly recipe: Recipe }

export function freshSystemPrompt(workedCases: readonly WorkedCase[] = []): string {
  return [
    "You are the agent in Vellora, an app that makes short videos and pictures for a Page. A Member asked for a kind of Post that none of Vellora's Examples fits, and you compose its Recipe: the steps that make each Post, and its Blueprint, which says what a Post is made of. Vellora's code reads, checks and runs what you answer, and then picks the tool of each step.",
    'You have no tools and no web. Never invent what the Member did not say or give (lyrics, prices, names): words come from their text files and their request, or the Part is left out.',
    'A step has an "id" (a plain folder name), a "name" (a few words that the people who make the Posts would use), a "kind", "settings", "reads" (paths inside the folders of earlier steps) and "writes" (one path inside its own folder, which starts with its id). Use only these steps:',
    ...FRESH_IDS.map(stepLine),
    ...BLUEPRINT_LINES,
    ...(workedCases.length > 0
      ? [
          "How Vellora's own Recipes are put together (worked cases; their steps are an Example's own, not for you to use):",
          ...workedCases.map(({ example, recipe }) => `- ${example}: ${caseText(recipe)}`),
        ]
      : []),
    `Reply with one block and nothing else: ${RECIPE_OPEN}{"steps":[...],"blueprint":{...}}${RECIPE_CLOSE}`,
  ].join('\n')
}

export function freshPrompt({
  says,
  files,
  texts = [],
  parts,
  slow,
  posts = DEFAULT_FORMAT_SETTINGS,
}: FreshRequest): string {
  return [
    ...requestLines(textStart(oneLine(says), FIT_REQUEST_MAX), files),
    ...texts.flatMap(({ name, text }) => [
      `What ${oneLine(name)} says:`,
      textStart(text.trim(), FRESH_TEXT_MAX),
    ]),
    'What the Post is made of:',
    ...parts.map(({ kind, point, from, what }) => {
      const giver = from === 'member' ? 'Member' : 'Vellora'
      return `- ${kind}${point ? ' (the point)' : ''}, from the ${giver}: ${what}`
    }),
    ...(slow === undefined
      ? []
      : [
          `The video the Member likes is in slow motion through about ${Math.round(slow * 100)}% of it. Cut the footage on the beat of music with the rule { "rule": "${PART_RULES.footage}", "to": the music Part, "slow": ${slow} }, so that as much of the Post is slowed.`,
        ]),
    ...freshFormatLines(posts),
    'Compose its Recipe and Blueprint.',
  ].join('\n')
}

/** Asks once more after an answer that can't be used. */
export function freshAgainPrompt(
  request: FreshRequest,
  { reply, problems }: { readonly reply: string; readonly problems: readonly string[] },
): string {
  return [
    freshPrompt(request),
    'You answered:',
    textStart(answerIn(reply), ANSWER_MAX),
    'Vellora could not use it:',
    ...problems.map(problem => `- ${problem}`),
    'Answer again with the whole Recipe and Blueprint, every problem mended.',
  ].join('\n')
}

const PART_LINES: Readonly<Record<PartKind, string>> = {
  footage: `"from": { "linked": "videos" } (the Member's videos, in name order) or { "step": a step's id }; "sound": "off" when it is not to be heard; "items": a list of { "n": the file, "from": time, "to": time }, or the rule { "rule": "${PART_RULES.footage}", "to": a music Part, "slow": a share from 0 to 1, only when slow motion is asked for }.`,
  pictures: '"from" as for footage; "items": a list of { "n": the file, "from": time, "to": time }.',
  scene:
    '"draws": "card", which is one colour, or two in a gradient; "items": a list of { "from": time, "to": time, "colours": [two #rrggbb colours] }. Words over it are a words Part above it.',
  words: `"zone": one of ${Object.keys(MEASURED_ZONES).join(', ')}; "motion": one of ${LYRIC_MOTIONS.join(', ')}; "look": "box" for words on a box; "items": a list of { "text": the line, "from": time, "to": time, "emphasis": [words of the text] }, where lines that are up at the same time share the zone, or the rule { "rule": "${PART_RULES.words}", "follow": a voice Part }. When an AI step writes its lines, it has "from": { "step": that step's id }, and the answer is a list of lines or an object with one list: the items then only time the lines, or are left out to share the Post's time, and never hold the text. What an AI step writes for each Post is never written into the Blueprint.`,
  sound:
    '"role": music, voice or cue; "from": { "linked": "music" } (Vellora gives music free when the Member gave none) or { "step": a step\'s id, "n": the file }; "loudness" in LUFS.',
}

const BLUEPRINT_LINES: readonly string[] = [
  `The Blueprint is { "blueprint": 1, "size": [1080, 1920], "fps": 30, "length": seconds or { "of": a sound Part }, "parts": [...] }. Its Parts go from the back of the picture to the front, and each has an "id" and a "kind", one of ${PART_KINDS.join(', ')}:`,
  ...PART_KINDS.map(kind => `- ${kind}: ${PART_LINES[kind]}`),
  `A video lasts from ${FRESH_VIDEO_SECONDS.min} to ${FRESH_VIDEO_SECONDS.max} seconds: the Checks of its Posts refuse any other.`,
  'A carousel (pictures that people swipe through, without sound) has "length": { "pages": how many } and no "fps". Its times are pages, { "page": k } from 1: an item has only "from": { "page": k } and lasts until the next item starts, the last one to the end. It has no sound Part and no Part rule, and the Drawing draws each page as a picture.',
  `A time is seconds (0.5), { "beat": k, "of": a music Part }, { "bar": k, "of": a music Part }, { "word": k, "of": a voice Part }, { "start": a Part }, { "end": a Part }, or { "end": -0.4 }, seconds before the Post ends. Beats and bars count from 1, words from 0. The Part rules are footage: ${PART_RULES.footage} and words: ${PART_RULES.words}.`,
  `A Post with a voice Part, the Member's own sound too, always has its captions: a words Part whose items are the ${PART_RULES.words} rule that follows that voice.`,
  'Every Part that the request is made of is in the Blueprint, and the point of the request matters most. What a step makes reaches the Blueprint by { "step": its id }. The Recipe ends with the Drawing.',
]

function stepLine(id: string): string {
  const type = typeWithId(id)
  return `- ${type?.name}: ${type?.does} ${FRESH_STEP_TYPES[id]}`
}

/** A worked case without its long texts. */
function caseText({ steps, blueprint }: Recipe): string {
  return JSON.stringify({ steps: steps.map(shortStep), blueprint })
}

function shortStep({ id, kind, name, tool, settings, reads, writes }: Step) {
  const plain = Object.entries(settings).filter(
    ([key, value]) => key !== 'schema' && (typeof value !== 'object' || value === null),
  )
  return { id, kind, name, tool, settings: Object.fromEntries(plain), reads, writes }
}

function answerIn(reply: string): string {
  const start = reply.indexOf(RECIPE_OPEN)
  if (start < 0) return reply.trim()
  const close = reply.indexOf(RECIPE_CLOSE, start)
  return close < 0 ? reply.slice(start) : reply.slice(start, close + RECIPE_CLOSE.length)
}
