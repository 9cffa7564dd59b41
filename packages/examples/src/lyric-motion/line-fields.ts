import {
  EMPHASIS_MAX,
  LYRIC_ACCENTS,
  LYRIC_MOTIONS,
  LYRIC_ZONES,
} from '@vellora/records/footage/lyric/lyric-plan.ts'
import {
  CAPTION_MOST,
  DESCRIPTION_MOST,
  HASHTAGS_MOST,
} from '@vellora/records/footage/lyric/lyric-post-words.ts'
import { choiceField, listField, textField } from '@vellora/records/recipes/answer-fields.ts'
import type { StepSchema } from '@vellora/records/recipes/answer-schema.ts'

export const ACCENT_NAMES = Object.keys(LYRIC_ACCENTS)

const WORDS: StepSchema = { type: 'string', minLength: 1 }

/** What the AI writes to go out with a video of moving type, besides its title. */
export const VIDEO_WORDS_FIELDS = {
  caption: textField(1, CAPTION_MOST),
  hashtags: listField(WORDS, 0, HASHTAGS_MOST),
  youtube_description: textField(0, DESCRIPTION_MOST),
  accent: choiceField(ACCENT_NAMES),
}

/** How a line is set. */
export const LINE_LOOK_FIELDS = {
  motion: choiceField(LYRIC_MOTIONS),
  zone: choiceField(LYRIC_ZONES),
  emphasis: listField(WORDS, 0, EMPHASIS_MAX),
}

/** What the motions do, as the prompts tell it. */
export const MOTION_NOTES =
  '"rise" brings the words up one by one, "type" puts them on one by one with no movement, "slam" hits the whole line on at once, "sweep" slides it across, "fade" fades it in.'
