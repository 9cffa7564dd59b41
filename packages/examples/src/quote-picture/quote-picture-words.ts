/*
 * Holds the two halves of the Quote step: the schema that its answer must fit and the prompt that
 * asks for it. Both are built from the same limits and look names, so the AI is told the bounds
 * that its answer is held to.
 */
import { choiceField, closedObject, textField } from '@vellora/records/recipes/answer-fields.ts'
import type { StepSchema } from '@vellora/records/recipes/answer-schema.ts'
import { CHOOSE_ANY_LINE, MEMBER_WORDS_RULE, pipelineAboutLine } from '../about-line.ts'
import { withAgentCaptions } from '../asked-captions.ts'
import type { PipelineAbout } from '../example-project.ts'
import { POST_WORDS_EXAMPLE, POST_WORDS_FIELDS, postWordsAsked } from '../picture-post-words.ts'
import { QUOTE_LOOK_NAMES } from './quote-looks.ts'

/**
 * Used in the schema and in the prompt's text, so a new limit reaches both.
 */
const QUOTE_MAX = 220
const AUTHOR_MAX = 80

/** What the Quote step has to answer. */
export function quotePictureSchema(looks: readonly string[] = QUOTE_LOOK_NAMES): StepSchema {
  // The author is in the list after the fields because the prompt tells the AI to leave it out
  // when the line is its own.
  return withAgentCaptions(
    closedObject(
      {
        quote: textField(3, QUOTE_MAX),
        author: textField(1, AUTHOR_MAX),
        look: choiceField(looks),
        ...POST_WORDS_FIELDS,
      },
      ['author', 'mood'],
    ),
  )
}

/**
 * The looks named in the text are QUOTE_LOOK_NAMES, which is also what the schema takes when it is
 * called without a list. The example answer spells out "midnight", so renaming that look means
 * changing it here as well. Line breaks and indents inside the template are part of the prompt.
 */
export function quotePicturePrompt(about?: PipelineAbout): string {
  return `You are choosing one quote for a picture that a Page posts on Instagram, Facebook, TikTok and X. The quote is set large on a coloured picture, and you also write the words that go with the picture.

${pipelineAboutLine(about, CHOOSE_ANY_LINE)}

${MEMBER_WORDS_RULE}

Choose a quote that stands on its own when it is read in a moment, and that fits what the Pipeline is for. The Page posts such pictures again and again, so pass over the first quotes that come to mind. Never invent a quotation, and never give words to a person who did not say them: when you are not sure who said it, write it as a line of its own and leave the author out. Use plain letters, without emoji.

Answer with one JSON object with these fields:
  quote: the words on the picture, up to ${QUOTE_MAX} characters, without quotation marks around them
  author: who said it, up to ${AUTHOR_MAX} characters; leave it out when the line is your own
  look: how the picture is coloured, one of ${QUOTE_LOOK_NAMES.join(', ')}: the one that suits the mood of the quote
${postWordsAsked('picture')}

For example: {"quote": "...", "author": "...", "look": "midnight", ${POST_WORDS_EXAMPLE}}`
}
