import { TITLE_UNDER_CHARACTERS } from '@vellora/records/checks/pipeline-rules.ts'
import { listField, textField } from '@vellora/records/recipes/answer-fields.ts'
import { AGENT_CAPTIONS_EXAMPLE, AGENT_CAPTIONS_RULE } from './asked-captions.ts'

const CAPTION_MAX = 200
/** The answer may have more; platforms take the first ones. */
const HASHTAGS_ASKED_MOST = 5

export const TITLE_FIELD = textField(1, TITLE_UNDER_CHARACTERS - 1)

/** The words that go with the pictures of a Post, in the schema of the step that writes them. */
export const POST_WORDS_FIELDS = {
  mood: textField(1, 40),
  title: TITLE_FIELD,
  caption: textField(1, CAPTION_MAX),
  hashtags: listField(textField(1, 50), 0, 10),
}

/** The same fields in the step's prompt. */
export function postWordsAsked(what: 'picture' | 'carousel'): string {
  return `  mood: one or two plain words for the feeling of the ${what} (calm, hopeful, warm, uplifting), by which the Post's music is chosen when the Pipeline has music on; leave it out when none fits
${POST_TEXTS_ASKED}`
}

/** The captions and hashtags alone. */
export const POST_CAPTIONS_ASKED = `  caption: one short caption, up to ${CAPTION_MAX} characters, for a platform that has none of its own below; no hashtags and no links
  hashtags: the Post's own hashtags, lower case and without the #, at least one and at most ${HASHTAGS_ASKED_MOST}
  captions: ${AGENT_CAPTIONS_RULE}`

/** The fields without the mood. */
export const POST_TEXTS_ASKED = `  title: a short name for the Post, under ${TITLE_UNDER_CHARACTERS} characters, that says what it is; no hashtags
${POST_CAPTIONS_ASKED}`

/** The same fields in the prompt's example. */
export const POST_WORDS_EXAMPLE = `"mood": "calm", "title": "...", "caption": "...", "hashtags": ["..."], ${AGENT_CAPTIONS_EXAMPLE}`
