import { fieldsOf } from '@vellora/records/core/parsed.ts'
import { type AnswerKind, asksFor, propertiesOf } from './answer-kind.ts'

/** It sees no pictures, so it trusts the render's own moment, and otherwise takes a frame from the middle. */
export const COVER_PICK: AnswerKind = {
  name: 'cover pick',
  fits: asksFor('frame', 'why'),
  answer({ prompt, schema }) {
    if (prompt.includes('Frame 1 is the one')) {
      return { frame: 1, why: 'Its words are whole and sharp, and no other frame is clearly better.' }
    }
    const frames = Number(fieldsOf(propertiesOf(schema).frame).maximum ?? 1)
    return { frame: Math.ceil(frames / 2), why: 'It shows what the video is about at a glance.' }
  },
}
