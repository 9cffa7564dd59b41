import { HEBREW } from '@vellora/hebrew/he.ts'
import { ownValue } from '@vellora/records/core/own-value.ts'
import { stepWithAutopilot } from '@vellora/records/people/guide-steps.ts'
import { ALL_GUIDES, type GuideNote } from '@vellora/records/people/guides.ts'

/** Every step of every guide in both languages, for the agent's help search. It is the same whoever asks. */
export function guideNotes(autopilotOpen: boolean): readonly GuideNote[] {
  return ALL_GUIDES.flatMap(({ name, steps }) =>
    steps.map(step => {
      const { note, parts } = stepWithAutopilot(step, autopilotOpen)
      const pieces = [note, ...parts.map(part => part.note)]
      return {
        target: step.target,
        guide: { en: name, he: inHebrew(name) },
        note: { en: pieces.join(' '), he: pieces.map(inHebrew).join(' ') },
      }
    }),
  )
}

function inHebrew(english: string): string {
  const words = ownValue(HEBREW, english)
  return typeof words === 'string' ? words : english
}
