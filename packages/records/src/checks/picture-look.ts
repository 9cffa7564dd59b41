/*
 * Prepares the agent's review of a Post's still pictures and reads what it answers, as a thin
 * layer over the look that videos also go through. The points are gathered first, the Pipeline's
 * own look and voice can be added to them, and the same points must then serve both for the schema
 * the agent answers in and for checking that answer. When a picture cannot be opened there is no
 * answer to check, and a fixed finding takes its place.
 */
import type { ReadResult } from '../core/parsed.ts'
import { t } from '../core/words.ts'
import type { StepSchema } from '../recipes/answer-schema.ts'
import type { Finding } from './checks.ts'
import type { PipelineLook } from './look/look-settings.ts'
import { type JudgedPoints, withOwnLook } from './look/look-settings.ts'
import { checkLook, lookSchema } from './look/look-verdicts.ts'
import type { PictureLook } from './steps/picture-checks-step.ts'
import { worded } from './words/worded.ts'

/** The points that the agent judges a Post's pictures by. A single picture has no order. */
export function pictureLookPoints({ picture, words, order }: PictureLook, count: number): JudgedPoints {
  // With a count of 1 the order points are left out; from 2 on they follow the points about words.
  // If both hold the same key, the later one wins in the Map.
  return { picture, script: new Map([...words, ...(count > 1 ? order : [])]), narration: [] }
}

/** Adds the points about the Pipeline's own look and voice to those of pictures. */
export function withPictureLook(points: JudgedPoints, own: PipelineLook): JudgedPoints {
  return withOwnLook(points, own, {
    look: 'The pictures keep to it.',
    voice: 'The words on the pictures and the caption are written to sound that way.',
  })
}

export function pictureLookSchema(points: JudgedPoints): StepSchema {
  return lookSchema(points, { areas: false })
}

export function checkPictureLook(
  answer: unknown,
  points: JudgedPoints,
  lessons: ReadonlyMap<string, string> = new Map(),
): ReadResult<readonly Finding[]> {
  return checkLook(answer, points, { dropCaptionStyle: false, lessons })
}

export function checkPictureLookAtUnreadable(): readonly Finding[] {
  return [
    {
      owner: 'director',
      ...worded(() => t('The agent cannot review the pictures: one of them cannot be opened.')),
      fix: 'Make the pictures again.',
    },
  ]
}
