/*
 * Holds the schema and the prompt of the step that writes a Story's words. The two share their
 * limits and look names, so the AI is asked for what its answer is then held to. The kind of Story
 * changes one phrase of the prompt and nothing in the schema, so a picture and a video are drawn
 * from the same answer.
 */
import { TITLE_UNDER_CHARACTERS } from '@vellora/records/checks/pipeline-rules.ts'
import type { StoryKind } from '@vellora/records/posts/pipeline-format.ts'
import { choiceField, closedObject, textField } from '@vellora/records/recipes/answer-fields.ts'
import type { StepSchema } from '@vellora/records/recipes/answer-schema.ts'
import { CHOOSE_ANY_LINE, MEMBER_WORDS_RULE, pipelineAboutLine } from '../about-line.ts'
import type { PipelineAbout } from '../example-project.ts'
import { TITLE_FIELD } from '../picture-post-words.ts'
import { QUOTE_LOOK_NAMES } from '../quote-picture/quote-looks.ts'

/**
 * Both limits stand in the schema and in the prompt's text, so changing one here changes what is
 * asked and what is accepted together.
 */
const WORDS_MAX = 160
const AUTHOR_MAX = 80

/** What the Story step has to answer. A Story has no caption and no hashtags. */
export function storySchema(looks: readonly string[] = QUOTE_LOOK_NAMES): StepSchema {
  // The title is the only field about the Post itself, since a Story shows no caption. The author
  // is listed after the fields because a line of the AI's own has none.
  return closedObject(
    {
      quote: textField(3, WORDS_MAX),
      author: textField(1, AUTHOR_MAX),
      look: choiceField(looks),
      title: TITLE_FIELD,
    },
    ['author'],
  )
}

export function storyPrompt(kind: StoryKind, about?: PipelineAbout): string {
  // The title is asked for as "under" its limit, so a title of exactly TITLE_UNDER_CHARACTERS
  // characters is already one too long. The look in the example has to remain one of
  // QUOTE_LOOK_NAMES.
  return `You are writing the words of one Story that a Page posts on Instagram and Facebook. A Story is shown full screen on a phone for a few seconds and is gone after a day. It carries no caption, no hashtags and no link, so the words you write are the whole of it. They are set large on a coloured ${kind === 'video' ? 'video, fading in line by line' : 'picture'}.

${pipelineAboutLine(about, CHOOSE_ANY_LINE)}

${MEMBER_WORDS_RULE}

Write words that stand on their own when they are read in a moment, and that fit what the Pipeline is for. The Page posts Stories again and again, so pass over the first lines that come to mind. Never invent a quotation, and never give words to a person who did not say them: when you are not sure who said it, write it as a line of its own and leave the author out. Use plain letters, without emoji, and no hashtag or web address.

Answer with one JSON object with these fields:
  quote: the words on the Story, up to ${WORDS_MAX} characters, without quotation marks around them
  author: who said it, up to ${AUTHOR_MAX} characters; leave it out when the line is your own
  look: how the Story is coloured, one of ${QUOTE_LOOK_NAMES.join(', ')}: the one that suits the mood of the words
  title: a short name for the Post, under ${TITLE_UNDER_CHARACTERS} characters, that says what it is; only for the people who run the Page, as the Story does not show it; no hashtags

For example: {"quote": "...", "author": "...", "look": "midnight", "title": "..."}`
}
