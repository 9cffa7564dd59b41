/*
 * Holds what the AI is asked when it plans the lines of a clip, the schema its answer must meet,
 * and the prompt for checking the frames. Names in braces, such as `{lines}`, are places that
 * `prepareLinePlan` fills for each song; a new one needs a value there, or filling throws. The
 * braces of the JSON sample stay, because a quote follows them and not a lower-case name. The
 * `${...}` parts are put in earlier, when the module loads. The sample, the instructions and the
 * schema describe the same answer, so a change to one belongs in the others.
 */
import { TITLE_MOST } from '@vellora/records/footage/lyric/lyric-post-words.ts'
import { textField } from '@vellora/records/recipes/answer-fields.ts'
import type { StepSchema } from '@vellora/records/recipes/answer-schema.ts'
import { AGENT_CAPTIONS_EXAMPLE, AGENT_CAPTIONS_RULE, withAgentCaptions } from '../asked-captions.ts'
import { LINE_LOOK_FIELDS, MOTION_NOTES, VIDEO_WORDS_FIELDS } from './line-fields.ts'

/**
 * Lines count from 1. There is no maximum because it depends on the song: `prepareLinePlan` sets
 * one on `from` and `to` when the step is prepared, while `n` in the rows keeps only this lower
 * bound.
 */
const LINE_NUMBER: StepSchema = { type: 'integer', minimum: 1 }

/**
 * `youtube_description` is a property but not in `required`, so an answer without it still passes.
 * `hashtags` must be present but may be empty. The schema checks shapes and listed choices only;
 * whether `from` and `to` make a part that was offered is left to `readLinePlan`. The Recipe also
 * stores this schema in the step's settings, and `prepareLinePlan` takes the stored one when there
 * is one, so a change here does not reach settings saved with another schema.
 */
export const LINE_PLAN_SCHEMA: StepSchema = withAgentCaptions({
  type: 'object',
  properties: {
    title: textField(1, TITLE_MOST),
    ...VIDEO_WORDS_FIELDS,
    from: LINE_NUMBER,
    to: LINE_NUMBER,
    lines: {
      type: 'array',
      minItems: 1,
      items: {
        type: 'object',
        properties: { n: LINE_NUMBER, ...LINE_LOOK_FIELDS },
        required: ['n', 'motion', 'zone', 'emphasis'],
      },
    },
  },
  required: ['title', 'caption', 'hashtags', 'accent', 'from', 'to', 'lines'],
})

/** Its places are filled when the step runs. */
export const LINE_PLAN_PROMPT = `Plan one short vertical video for social media: a part of a song, its lyrics set as moving type over performance footage of the artist, with the song underneath. You choose which part, and how each of its lines moves. You write no code: fill the answer in from the lists below.

The lyrics come one line a row, as "line number [second it starts to second it ends] words", the times in minutes and seconds. Where a part of the song begins, its name stands in brackets before the words.
{lines}

{notes}Choose the part of the song, from one line number to another:
- It works alone for someone who has never heard the song: a chorus, a hook, or a verse with a turn in it.
- It starts and ends on a whole line, never in the middle of a sentence.
- It makes a clip of {min} to {max} seconds, counting the {lead} s that the clip starts before its first line and the {tail} s that it ends after its last.

For every line of the part choose:
- motion, one of {motions}. ${MOTION_NOTES} The words come on as they are sung. Keep "slam" for the line that matters most and the rest quieter: two or three different motions in a clip are plenty.
- zone, one of {zones}. Stay off the middle, where the performer usually is, unless the footage is empty there. Lines that follow each other stay in the same zone unless there is a reason to move.
- emphasis: the one to three words that the song leans on, each word its own entry, written as in the line; an empty list when no word stands out.

Also choose, the texts in the language of the lyrics:
- accent, one of {accents}: the colour of the stressed words
- title: two to five words that name the clip ("Neon chorus")
- caption: one or two sentences in the artist's voice, with no hashtags
- hashtags: three to five, without the #
- youtube_description: the text under the YouTube video in the artist's voice, up to 1000 characters: two or three short paragraphs on the song and this part of it, with the song's and the artist's names in the first sentence if you know them; no hashtags (they are added under it), no links and no angle brackets
- captions: ${AGENT_CAPTIONS_RULE}

Reply with only a JSON object, no code fence:
{"title": "...", "caption": "...", "hashtags": ["..."], "youtube_description": "...", ${AGENT_CAPTIONS_EXAMPLE}, "accent": "...", "from": 1, "to": 1, "lines": [{"n": 1, "motion": "...", "zone": "...", "emphasis": ["..."]}]}`

/** Kept by the Checks step for the look at a video's frames, which is not made yet. */
export const FRAMES_CHECK_PROMPT = `You are looking at a contact sheet of frames from a short vertical video: the lyrics of a song set as moving type over performance footage of the artist. Each frame is labelled with its second. The line plan that the video was made from is in "plan/plan.json".

Check the frames against the plan and say what is wrong, if anything:
- Every line of the plan is on screen at its time, spelt as planned.
- The type is easy to read on the footage behind it.
- The type stays inside the picture, clear of the edges that the apps' buttons cover.
- The type is not over the performer's face.
- The footage is sharp and upright and fills the frame.

Answer with only a JSON object, without a code fence: "passed" (true or false) and "problems" (a list of texts, one sentence each, naming the frame's second).
`
