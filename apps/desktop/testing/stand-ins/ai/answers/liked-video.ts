/*
 * Answers two questions about videos: what role a Member's remark gives one, and what a liked one
 * looks like. The first is read from English or Hebrew words in the prompt, and the second is
 * built from the choices that the schema offers.
 */
import { fieldsOf } from '@vellora/records/core/parsed.ts'
import {
  VIDEO_CLOSE,
  VIDEO_OPEN,
  VIDEO_WORDS_SYSTEM_PROMPT,
} from '@vellora/records/planning/reference/video-words.ts'
import { type AnswerKind, asksFor, propertiesOf } from './answer-kind.ts'

const LIKES_IT = /like th|this style|same vibe|כזה|בסגנון/i
const USES_IT = /use th|my (?:clip|footage)|put this|תשתמש|הסרטון שלי/i
const SEEN = ['words', 'music', 'slam', 'headline']

/** What a Member said of a video that they dropped. */
export const REMARK_ON_A_VIDEO: AnswerKind = {
  name: 'said of a video',
  fits: ({ system }) => system === VIDEO_WORDS_SYSTEM_PROMPT,
  answer({ prompt }) {
    // When a remark fits both patterns, `reference` wins because it comes first.
    const role =
      [LIKES_IT.test(prompt) && 'reference', USES_IT.test(prompt) && 'footage'].find(Boolean) ?? 'neither'
    return `${VIDEO_OPEN}${JSON.stringify({ current: role, previous: 'neither' })}${VIDEO_CLOSE}`
  },
}

/** It cannot see, so it always sees words that move on a flat colour. */
export const LOOK_AT_A_LIKED_VIDEO: AnswerKind = {
  name: 'look at a liked video',
  fits: asksFor('picture', 'popups', 'wordsShown'),
  answer({ schema }) {
    const fields = Object.entries(propertiesOf(schema)).flatMap(([name, field]) => {
      // A field with choices takes the first that is in `SEEN`, else its first: ["faces", "words"]
      // gives "words". Fields without choices are left out here.
      const choices = fieldsOf(field).enum
      return Array.isArray(choices)
        ? [[name, choices.find(choice => SEEN.includes(choice)) ?? choices[0]]]
        : []
    })
    return {
      ...Object.fromEntries(fields),
      popups: false,
      wordsShown: true,
      sit: ['middle'],
      colours: ['#16131d', '#ff5a3c'],
    }
  },
}
