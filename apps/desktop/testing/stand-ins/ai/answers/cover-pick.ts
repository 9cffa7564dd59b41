import { type AnswerKind, asksFor } from './answer-kind.ts'

/** It sees no pictures, so it trusts the render's own moment, and otherwise the opening, which holds the hook. */
export const COVER_PICK: AnswerKind = {
  name: 'cover pick',
  fits: asksFor('frame', 'why'),
  answer: ({ prompt }) => ({
    frame: 1,
    why: prompt.includes('Frame 1 is the one')
      ? 'Its words are whole and sharp, and no other frame is clearly better.'
      : 'It shows what the video is about at a glance.',
  }),
}
