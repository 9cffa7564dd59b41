import { globSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { DRAWN_BLUEPRINT } from '@vellora/records/drawing/drawing-files.ts'
import { TALKING_FILES } from '@vellora/records/footage/talking/talking.ts'
import { type AnswerKind, asksFor, propertiesOf } from './answer-kind.ts'
import { SCRIPTS } from './fresh-lines.ts'
import { postWords } from './post-words.ts'
import { TALK } from './talking-plan.ts'

/** The title and captions of a finished video, or of drawn pictures: those of the script that it shows, when that is one of ours. */
export const VIDEO_WORDS: AnswerKind = {
  name: 'video words',
  fits: asksFor('title', 'hashtags', 'captions'),
  answer({ cwd, choose, schema }) {
    const textOf = (pattern: string) =>
      globSync(pattern, { cwd })
        .map(file => readFileSync(join(cwd, file), 'utf8'))
        .join('\n')
    const shown = textOf(`*/${DRAWN_BLUEPRINT}`)
    const isHebrew = (text: string) => /[\u05D0-\u05EA]/.test(text)
    const copy =
      (TALK.suits?.test(textOf(TALKING_FILES.transcript)) ? TALK : undefined) ??
      SCRIPTS.find(({ lines: [first = ''] }) => shown.includes(first)) ??
      choose(SCRIPTS.filter(({ title }) => shown === '' || isHebrew(title) === isHebrew(shown)))
    const isVideo = Object.hasOwn(propertiesOf(schema), 'youtube_description')
    return {
      ...postWords(copy),
      ...(isVideo && { youtube_description: `${copy.caption}\n\n${copy.story}` }),
    }
  },
}
