import { ownValue } from '@vellora/records/core/own-value.ts'
import { stepWithAutopilot } from '@vellora/records/help/guides/guide-steps.ts'
import { ALL_GUIDES, type GuideNote } from '@vellora/records/help/guides/guides.ts'

/** Every step of every guide in both languages, for the agent's help search. It is the same whoever asks. */
export async function guideNotes(autopilotOpen: boolean): Promise<readonly GuideNote[]> {
  // Large, and needed by nothing else in an English run.
  const { HEBREW } = await import('@vellora/hebrew/he.ts')
  const inHebrew = (english: string) => {
    const words = ownValue(HEBREW, english)
    return typeof words === 'string' ? words : english
  }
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
