/*
 * Tests how the script step builds its prompt and schema, and which answers and settings it
 * refuses. The tests share one set of writer settings, one brief and two past scripts, and the
 * helper `prepared` puts them together with the changes of a single case. Errors are compared with
 * an Error object, so the whole message has to match and not only a part of it.
 */
import { expect, test } from 'vitest'
import { prepareScript, SCRIPT_SCHEMA, scriptWrittenAgain } from './script-step.ts'
import { NO_MEMORY } from './story-memory.ts'

/**
 * RECENT_SUBJECTS is left out on purpose of the note on past lessons, which appears only without
 * it. The cycle has two names, so that a first reel gets "turn" and one after a "turn" gets
 * "passage".
 */
const writer = {
  CYCLE: ['turn', 'passage'],
  MIN_WORDS: 100,
  MAX_WORDS: 160,
  MAX_SENTENCE_WORDS: 16,
  PASSAGE_MIN_WORDS: 20,
  SCREEN_EVERY: 1,
  RECENT_SCRIPTS: 2,
}
const settings = {
  writer,
  structures: { turn: 'Turn.', passage: 'At least {passage_min} words.', open: 'Open.' },
  screen_rule: 'Quote a film.',
}
const brief = { lane: 'proof', look: 'desks', voice: 'sure', theme: 'work', mood: 'quiet', idea: 'A desk.' }
/**
 * The first script has no subject, so its hook counts as its lesson. The second has an empty text,
 * so it is missing from the recent narrations but still gives its quote and lesson.
 */
const scripts = [
  { quote: 'Be kind.', hook: 'A hook', script: 'Old text.', structure: 'turn' },
  { quote: 'Stay.', hook: 'b', script: '', structure: 'turn', subject: 'the friends who stayed' },
]
/**
 * The changes replace whole top-level settings, so a case that alters one writer value has to
 * spread `writer` itself.
 */
const prepared = (changes: object = {}, memory = { ...NO_MEMORY, scripts }) =>
  prepareScript({
    prompt: '{structure_rule}',
    settings: { ...settings, ...changes },
    brief,
    memory,
    postId: 'p',
  })
/**
 * Three words eight times are 24; "holds on" and "Go" make 27, just above the 25 below which a
 * narration is refused.
 */
const long = 'She waits and '.repeat(8)
const answer = { quote: 'New.', hook: 'h', script: `${long}holds on... Go!`, hashtags: ['#Love', '##hope'] }

test('the prompt says what was said before, and asks for all captions', () => {
  const prompt = '{lane} {min_words} {structure_rule}|{worn_themes}|{recent}|{used}|{subjects}'
  const { prompt: first } = prepareScript({ prompt, settings, brief, memory: NO_MEMORY, postId: 'p' })
  // With no past scripts, each list says "none yet" and the note on past lessons is left out. The
  // film rule is there because this reel's structure is "turn".
  expect(first).toMatch(
    /^proof 100 Turn\.\|\| {2}\(none yet\)\| {2}\(none yet\)\| {2}\(none yet\)\n\nQuote a film\.\n\nThis reel has an idea .*: A desk\.\n\nAdd one more field .*"youtube_description".*\n\nAdd one more field .*"captions": the post text/,
  )
  const { prompt: next } = prepareScript({
    prompt,
    settings,
    brief,
    memory: { ...NO_MEMORY, scripts },
    postId: 'p',
  })
  // The film rule is absent here: a dot does not match a line break, so nothing but the second
  // lesson fits between "A hook" and "This reel". A passage from an old text takes no film quote.
  expect(next).toMatch(
    /^proof 100 At least 20 words\.\|\| {2}- Old text\.\| {2}- "Be kind\." \/ hook: "A hook"\n {2}- "Stay\." .*\| {2}- A hook\n {2}- the friends who stayed\n\nWhat the past reels were about\..*\n {2}- A hook\n.*\n\nThis reel/,
  )
})

test('the past subjects are no note where the prompt has a place for them', () => {
  expect(prepared({ writer: { ...writer, RECENT_SUBJECTS: 5 } }).prompt).not.toContain('What the past reels')
})

// Each case changes one field of an answer that would otherwise pass. The quote differs from the
// past one in capitals and full stop, and the lesson in a plural, so both comparisons have to be
// looser than equality.
test.each([
  [
    { script: 'I am sorry ... I can not write that.' },
    'wrote a narration of 8 words, too short for a reel: it is written again with 100 to 160.',
  ],
  [{ script: 1 }, 'got a script answer without its script and hashtags.'],
  [
    { hook: 'Suddenly, you’re 30' },
    "wrote about a worn subject the page has done too often (suddenly you're, counting the viewer's age): it is written again about today's subject.",
  ],
  [
    { quote: 'be KIND' },
    'used the quote "Be kind.", which an earlier Post used: it is written again with a quote no Post has used.',
  ],
  [
    { subject: 'The friend who stayed' },
    'wrote about "The friend who stayed", the lesson an earlier Post taught ("the friends who stayed"): it is written again about a lesson no Post has taught.',
  ],
])('an answer with %j is refused', (changes, problem) => {
  expect(() => prepared().finish({ ...answer, ...changes })).toThrow(new Error(problem))
})

test('the script file has its sentences, clean hashtags and its structure', () => {
  const made = {
    narration: answer.script,
    sentences: [`${long}holds on...`, 'Go!'],
    hashtags: ['love', 'hope'],
  }
  // The structure is "passage" because both past scripts were a "turn".
  expect(prepared().finish(answer)).toEqual({ ...answer, ...made, structure: 'passage' })
  // A saved script keeps its own structure, even one that is in no cycle, and a script with
  // unusable hashtags comes back as it was.
  expect(scriptWrittenAgain({ ...answer, structure: 'x' })).toEqual({ ...answer, ...made, structure: 'x' })
  expect(scriptWrittenAgain({ script: 'x', hashtags: [1] })).toEqual({ script: 'x', hashtags: [1] })
})

test('whatever schema a Recipe stored, the captions are required and nothing needed is empty', () => {
  const schema = { type: 'object', properties: { script: { type: 'string' } }, required: ['script'] }
  expect(prepared({ schema }).schema).toMatchObject({
    required: ['script', 'captions'],
    properties: {
      script: { minLength: 1 },
      youtube_description: { minLength: 1, maxLength: 5000 },
    },
  })
  // The step's own schema already meets what is added to a stored one, so it comes out equal.
  expect(prepared().schema).toEqual(SCRIPT_SCHEMA)
})

// "toString" exists on every plain object, so a careless lookup would find a function instead of a
// missing text. The empty passage text is noticed only when that structure is next.
test.each<[object, string]>([
  [{ writer: [] }, "has no usable settings.writer: Hollowfern's writer settings."],
  [{ writer: { ...writer, CYCLE: ['turn', 'toString'] } }, 'has no structures.toString text.'],
  [{ writer: { ...writer, MAX_WORDS: -1 } }, 'has no usable writer.MAX_WORDS: a number of words.'],
  [{ structures: { turn: 'x', passage: '' } }, 'has no text for the structure "passage".'],
])('settings with %j stop the step', (changes, problem) => {
  expect(() => prepared(changes)).toThrow(new Error(problem))
})
