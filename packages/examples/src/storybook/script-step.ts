/*
 * Prepares the writing of a narration: a filled prompt, a schema for the answer, and a `finish`
 * function that turns the answer into the script file. The structure and the past lessons are
 * worked out once and used by both the prompt and `finish`, so the file names the structure that
 * was asked for. `finish` refuses an answer by throwing, and it does so for worn subjects, used
 * quotes, taught lessons and short narrations, in that order. The messages start with a verb and
 * leave the subject to whoever shows them. A script edited by a person gets its derived fields
 * from the same function as a new one.
 */
import { areStrings, fieldsOf, isNotBlank, isNumber, isRecord, isText } from '@vellora/records/core/parsed.ts'
import { type StepSchema, withFilledText, withHashtagsFree } from '@vellora/records/recipes/answer-schema.ts'
import { AGENT_CAPTIONS_RULE, withAgentCaptions } from '../asked-captions.ts'
import { formatLikePython } from '../prompt-filling.ts'
import { newest, type PastScript, type StoryMemory, sameLesson, usedQuote } from './story-memory.ts'
import { listed, type PreparedTextStep, type Settings } from './text-step-settings.ts'
import {
  nextStructure,
  readWriter,
  splitSentences,
  usesScreenQuote,
  type WriterSettings,
  wornSubjects,
} from './writer-rules.ts'

/**
 * These two limits shorten only what the prompt lists. The checks in `scriptOf` still compare an
 * answer with every past quote and lesson.
 */
const QUOTES_SHOWN = 200
const LESSONS_SHOWN = 1000
const YOUTUBE_DESCRIPTION_MAX = 5000
/** Even read slowly, fewer words make no reel that the Checks take, and its voice and paintings are paid for by then. */
const FEWEST_WORDS = 25
/**
 * Without a locale, the segmenter uses the default one of the runtime.
 */
const WORDS = new Intl.Segmenter(undefined, { granularity: 'word' })
const NONE = 'none yet'

const TEXT = { type: 'string' }
const FILLED_TEXT = { type: 'string', minLength: 1 }
const TEXTS = { type: 'array', items: TEXT }

/** The form of the Example's answer. */
export const SCRIPT_SCHEMA: StepSchema = withAgentCaptions({
  type: 'object',
  properties: {
    quote: FILLED_TEXT,
    author: TEXT,
    hook: FILLED_TEXT,
    subject: TEXT,
    script: FILLED_TEXT,
    source: TEXT,
    title: FILLED_TEXT,
    caption: FILLED_TEXT,
    hashtags: TEXTS,
    youtube_description: { ...FILLED_TEXT, maxLength: YOUTUBE_DESCRIPTION_MAX },
    key_words: TEXTS,
    key_word: TEXT,
    visuals: TEXTS,
  },
  // The author stands under the quote on the screen, and a tale has none.
  required: ['quote', 'hook', 'script', 'title', 'caption', 'hashtags'],
})

const DESCRIPTION_NOTE = `Add one more field to the JSON object, "youtube_description": the description under the YouTube video, up to 1000 characters. Two or three short paragraphs on the quote, who said it and what it asks of the viewer today (on the story, where that quotes nobody), with the words people would search for (the author's name, the idea) in the first sentence. No hashtags (they are added below it), no links and no angle brackets.`
const CAPTIONS_NOTE = `Add one more field to the JSON object, "captions": ${AGENT_CAPTIONS_RULE}`

/** What a script step is prepared from. */
export type ScriptParts = {
  readonly prompt: string
  readonly settings: Settings
  /** The file that the idea step wrote. */
  readonly brief: unknown
  readonly memory: StoryMemory
  readonly postId: string
}

/** Prepares the step that writes the narration, so that it says what no past reel said. */
export function prepareScript({ prompt, settings, brief, memory, postId }: ScriptParts): PreparedTextStep {
  const writer = readWriter(settings)
  if (!isRecord(brief)) throw new Error('reads a brief that is not an object.')
  // Chosen before the prompt is built and kept for `finish`; choosing again later could give
  // another name if the memory had grown.
  const structure = nextStructure(writer, memory.scripts)
  // A past script with neither subject nor hook has no lesson to compare with and is dropped.
  const lessons = memory.scripts.map(lessonOf).filter(isText)
  const subjects = listed(newest(lessons, LESSONS_SHOWN), NONE)
  // A note whose condition fails leaves a value that is no text, which the filter below removes.
  // The lessons become a note only when the settings have no RECENT_SUBJECTS; otherwise the prompt
  // is expected to show them in its own {subjects} place, and they would be there twice.
  const notes = [
    writer.recentSubjects === 0 &&
      lessons.length > 0 &&
      `What the past reels were about. Today's reel must not be about any of these, or say the same thing:\n${subjects}`,
    usesScreenQuote(structure, writer.screenEvery, postId) && writer.screenRule,
    isNotBlank(brief.idea) &&
      `This reel has an idea (from the Idea list, or the agent's own when none was waiting), so build the reel around it, told with people also where it is about an animal (every figure is painted as a cartoon person): ${brief.idea}`,
    DESCRIPTION_NOTE,
    CAPTIONS_NOTE,
  ]
  // All places are worked out even if the prompt does not use them, so a brief without a mood
  // stops the step in any case.
  const places = {
    structure_rule: structureRule(writer, structure),
    ...briefPlaces(brief),
    min_words: writer.minWords,
    max_words: writer.maxWords,
    max_sentence: writer.maxSentence,
    worn_themes: writer.wornThemes,
    ...pastPlaces(memory.scripts, writer),
    subjects,
  }
  // A schema stored in the settings takes the place of the built-in one; the wrappers below then
  // add the captions and the minimum lengths to either.
  const schema = isRecord(settings.schema) ? withHashtagsFree(settings.schema) : SCRIPT_SCHEMA
  // The notes are joined on after the formatting, so braces in an idea stay as they are and cannot
  // be taken for a place to fill.
  return {
    prompt: [formatLikePython(prompt, places), ...notes.filter(isText)].join('\n\n'),
    schema: withFilledText(withFilledScript(withAgentCaptions(schema))),
    // Runs once the answer is there. The length is checked last, so a short answer that also
    // repeats an old quote is refused for the quote.
    finish(answer) {
      const script = scriptOf(answer, structure, memory.scripts, lessons)
      refuseTooShort(script.narration, writer)
      return script
    },
  }
}

/** A script's schema whose YouTube description may not be empty. */
export function withFilledScript(schema: StepSchema): StepSchema {
  const properties = fieldsOf(schema.properties)
  // A description that is missing or no object is replaced by a text of at most 5000 characters.
  // An existing one keeps its own limits, apart from the minimum.
  const { youtube_description: description } = properties
  return {
    ...schema,
    properties: {
      ...properties,
      youtube_description: filled(
        isRecord(description) ? description : { ...TEXT, maxLength: YOUTUBE_DESCRIPTION_MAX },
      ),
    },
  }
}

/** A script that a person changed, with what is made from its narration and hashtags made again. */
export function scriptWrittenAgain(saved: unknown): unknown {
  // Only the narration, sentences and hashtags are made again. The checks for repetition and
  // length are not run on a person's edit, and a value without a text and a list of strings is
  // returned untouched.
  const { script, hashtags } = fieldsOf(saved)
  return typeof script === 'string' && areStrings(hashtags)
    ? { ...fieldsOf(saved), ...fromScript(script, hashtags) }
    : saved
}

/**
 * Callers spread this result over the older fields, so it has to come after them. "#Love" becomes
 * "love" and "##hope" becomes "hope"; the script's text is copied unchanged.
 */
function fromScript(script: string, hashtags: readonly string[]) {
  return {
    narration: script,
    sentences: splitSentences(script),
    hashtags: hashtags.map(hashtag => hashtag.replace(/^#+/, '').toLowerCase()),
  }
}

/** Turns an answer into the script file, unless it comes back to what was said before. */
function scriptOf(
  answer: unknown,
  structure: string,
  past: readonly PastScript[],
  lessons: readonly string[],
): Settings & { readonly narration: string } {
  const { script, hashtags, quote, hook, subject } = fieldsOf(answer)
  if (typeof script !== 'string' || !areStrings(hashtags)) {
    throw new Error('got a script answer without its script and hashtags.')
  }
  // Joined into one text, so that a worn subject is found in the quote or the hook as well as in
  // the narration.
  const worn = wornSubjects([quote, hook, script].filter(isText).join(' '))
  if (worn.length > 0) {
    throw new Error(
      `wrote about a worn subject the page has done too often (${worn.join(', ')}): it is written again about today's subject.`,
    )
  }
  // Holds the past quote as it was written then, or something falsy. With "Be kind." in the past,
  // an answer of "be KIND" gives "Be kind.", which the message shows. An answer without a quote
  // skips the check.
  const used =
    isText(quote) &&
    usedQuote(
      quote,
      past.map(script => script.quote),
    )
  if (used) {
    throw new Error(
      `used the quote "${used}", which an earlier Post used: it is written again with a quote no Post has used.`,
    )
  }
  // Here too the earlier lesson is what comes back, so the message can name both wordings.
  const taught = isText(subject) && sameLesson(subject, lessons)
  if (taught) {
    throw new Error(
      `wrote about "${subject}", the lesson an earlier Post taught ("${taught}"): it is written again about a lesson no Post has taught.`,
    )
  }
  // The order matters: the derived fields and the chosen structure win over fields of the same
  // name in the answer.
  return { ...fieldsOf(answer), ...fromScript(script, hashtags), structure }
}

function refuseTooShort(narration: string, { minWords, maxWords }: WriterSettings): void {
  // Not every language has spaces between its words.
  const words = Array.from(WORDS.segment(narration)).filter(({ isWordLike }) => isWordLike).length
  // The smaller number decides. With a minimum of 100, a narration of 60 words passes and one of
  // 24 is refused; with a minimum of 10, ten words are enough.
  if (words >= Math.min(FEWEST_WORDS, minWords)) return
  throw new Error(
    `wrote a narration of ${words} words, too short for a reel: it is written again with ${minWords} to ${maxWords}.`,
  )
}

/**
 * An empty text counts as missing. With a passageMin of 20, "At least {passage_min} words."
 * becomes "At least 20 words."
 */
function structureRule({ structures, passageMin }: WriterSettings, structure: string): string {
  const rule = structures.get(structure)
  if (!rule) throw new Error(`has no text for the structure "${structure}".`)
  return rule.replaceAll('{passage_min}', String(passageMin))
}

/**
 * Stops at the first field that is missing or no text, in the order of the list below, and names
 * it.
 */
function briefPlaces(brief: Settings) {
  const read = (name: string): string => {
    const value = brief[name]
    if (isText(value)) return value
    throw new Error(`reads a brief without ${name}.`)
  }
  return {
    lane: read('lane'),
    look: read('look'),
    voice: read('voice'),
    theme: read('theme'),
    mood: read('mood'),
  }
}

/**
 * The newest scripts are taken first and the empty ones dropped after that, so an empty script
 * uses up a place: of two recent scripts with one empty, one is listed.
 */
function pastPlaces(scripts: readonly PastScript[], { recentScripts }: WriterSettings) {
  return {
    recent: listed(
      newest(scripts, recentScripts)
        .map(({ script }) => script)
        .filter(isText),
      NONE,
    ),
    used: listed(
      newest(scripts, QUOTES_SHOWN).map(({ quote, hook }) => `"${quote}" / hook: "${hook}"`),
      NONE,
    ),
  }
}

function lessonOf({ subject, hook }: PastScript): string {
  // An empty subject falls back to the hook too, which `??` would not do.
  return subject || hook
}

function filled(node: StepSchema): StepSchema {
  // Raises a minimum but never lowers it: none or 0 becomes 1, and 20 stays 20.
  return { ...node, minLength: Math.max(1, isNumber(node.minLength) ? node.minLength : 0) }
}
