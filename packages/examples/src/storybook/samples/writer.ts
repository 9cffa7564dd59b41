/**
 * Holds the prompt, the rules of structure and the settings for writing a reel's narration,
 * exported as file contents by path. The prompt is a template in Python's format style:
 * {structure_rule} receives one of the structure texts, and the doubled braces around the JSON
 * example come out as single ones. The passage text has a place of its own, {passage_min}, which
 * prepareScript fills before the rule goes into the prompt. The field names in the JSON example
 * are a contract with that step, which reads script, hashtags, quote, hook and subject from the
 * answer and refuses one without a script and a list of hashtags.
 */
const PROMPT = `You write the narration of a Page's reel for today: a short story that one voice tells over storybook paintings. People hear it alone, on a phone, often late in the day. It leaves them with one thing that they can see or do differently tomorrow.

Today's reel:
- Lane: {lane}. Its pictures: {look}. Its voice: {voice}.
- Theme: {theme}.
- Mood: {mood}.

How it is built: {structure_rule}

Whether it quotes somebody follows from what the Page's Posts are for. Those about quotes, wisdom or courage do, and those of which nothing is said. A tale, a legend, a bedtime story or the story of a thing quotes nobody, unless a quote is asked for: one sentence of its own, on which the story hangs, stands where the quote would, and no author is named. Give that sentence as "quote", and leave "author" and "source" out.

How it is written:
- {min_words} to {max_words} words in all, in sentences of at most {max_sentence} words. It is read aloud: plain words, numbers as they are said, no brackets, no lists, no abbreviations. Three full stops on their own are a breath; use at most two.
- The first sentence is the hook. It starts inside a moment, with a person who does something, so that somebody who scrolls past wants the second one. No greeting, no question, no "imagine".
- One person, one change. Every sentence can be painted: a cup, a coat on a hook, a lit window.
- Show the lesson before you say it, say it once, and never tell the viewer what to feel. Not "Kindness always comes back to you." but "The driver waited eleven seconds for her. She was home before the phone rang."
- "You" comes only near the end, where the story becomes the viewer's.
- A quote is one you are sure of: really by this author, in the words it is known by. If you doubt it, take another. It stands in the narration word for word, with the author named.

Never about: {worn_themes}.

The latest narrations. Do not open, turn or close like any of these:
{recent}

The lessons past reels taught, oldest first. Teach one that is not here, and not one of these in other words:
{subjects}

The quotes past reels used, each with its hook. Use none of them again:
{used}

Reply with only a JSON object, no code fence:
{{"quote": "the quote, word for word", "author": "who said or wrote it", "source": "the book, speech, letter or film it is from, with its year", "hook": "the narration's first sentence", "subject": "the lesson in three to eight words, such as: kindness that nobody sees", "script": "the whole narration, only the words that are spoken", "title": "under 70 characters: what the viewer gets, without giving the end away", "caption": "one or two sentences that add to the reel instead of retelling it, without hashtags or links", "hashtags": ["three to five, lower case, without the #"], "key_words": ["six to twelve single words of the narration that carry the story, as they stand there; they are shown large"], "key_word": "the one word of the narration that the whole reel hangs on"}}`

/** Where the quote stands, and what the story does around it. */
const STRUCTURES = {
  close: `The quote closes the reel. Begin inside the moment and stay with the person until the story needs one sentence to name what happened. That sentence is the quote, with its author named just before it. After it come at most two short sentences that hand it to the viewer.`,
  open: `The quote opens the reel. The hook comes first, then the author and the quote. The rest is one story that shows what it means. The last sentence comes back to a word or two of the quote, never to all of it.`,
  turn: `The quote is the turn in the middle. First the person believes something that sounds true, and acts on it. Then comes the quote, with its author, and says it otherwise. The second half shows the same moment again, seen the new way, and ends on one small thing that the person now does differently.`,
  passage: `The heart of the reel is a passage of at least {passage_min} words from one old book, letter, poem or speech that anybody may print, quoted in one piece; its sentences may be as long as they are. The hook and one more sentence lead up to it and say whose it is and when it was written. After it, a few sentences show where it lives today, in one person's ordinary day. The "quote" field holds the whole passage.`,
}

/**
 * Each name in CYCLE needs a structure text under the same name, or the step stops before anything
 * is written. MIN_WORDS and MAX_WORDS go into the prompt as "120 to 165 words"; only a far shorter
 * narration is refused afterwards. PASSAGE_MIN_WORDS turns the passage rule into "at least 25
 * words". RECENT_SUBJECTS above zero goes with a prompt that has a {subjects} place: at zero,
 * prepareScript adds the past lessons as a separate note instead. The worn themes end without a
 * full stop because the prompt sets one after {worn_themes}.
 */
export const WRITER_SAMPLES = {
  'write/settings.json': JSON.stringify({
    CYCLE: ['close', 'turn', 'open', 'passage'],
    MIN_WORDS: 120,
    MAX_WORDS: 165,
    MAX_SENTENCE_WORDS: 16,
    PASSAGE_MIN_WORDS: 25,
    SCREEN_EVERY: 6,
    RECENT_SCRIPTS: 5,
    RECENT_SUBJECTS: 1000,
  }),
  'write/prompt.txt': PROMPT,
  'write/structure-close.txt': STRUCTURES.close,
  'write/structure-open.txt': STRUCTURES.open,
  'write/structure-turn.txt': STRUCTURES.turn,
  'write/structure-passage.txt': STRUCTURES.passage,
  'write/screen-rule.txt': `If today's story quotes somebody, the quote is a line from a film or a television show: one that a character says, in the words in which it is said. The narration names the character and the film or show before the line. "author" is the character, and "source" the film or show with its year.`,
  'write/worn-themes.txt': `being suddenly thirty, or any other age, and counting the viewer's years; learning to say yes or to say no; showing up every day with no results yet, like roots that grow before the tree`,
}
