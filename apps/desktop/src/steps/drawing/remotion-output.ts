import { stripVTControlCharacters } from 'node:util'
import { isText } from '@vellora/records/core/parsed.ts'
import { type Sentence, sentences } from '@vellora/records/core/sentence.ts'
import type { StepProgress } from '@vellora/records/making/making-progress.ts'
import { lastWords } from '../../programs/run-program.ts'
import { outputLines } from './output-lines.ts'

const DRAWING_SHARE = 0.9
const ENCODING_NOTE = 'Putting the frames into a video'
const START_KEPT = 300
const END_KEPT = 200
const LEFT_OUT = '(the middle of what Remotion said is left out)'
const KILLED = /SIGKILL|Page crashed|Compositor quit/
const KILLED_NOTE =
  'Something stopped a program the render started, which is usually the computer running out of memory: close other programs and make again.'

/** A listener for the renderer's output. */
export function readRemotionProgress(
  report: (progress: StepProgress) => void,
): (piece: Buffer | string) => void {
  return outputLines(line => {
    const [, stage, count, of] =
      /^(Rendered|Encoded) (\d+)\/(\d+)/.exec(stripVTControlCharacters(line).trim()) ?? []
    const total = Number(of)
    if (!(total > 0)) return
    const done = Math.min(Number(count), total)
    const share = done / total
    if (stage === 'Rendered') report({ count: { unit: 'frames', done, total }, fill: DRAWING_SHARE * share })
    else report({ note: ENCODING_NOTE, fill: DRAWING_SHARE + (1 - DRAWING_SHARE) * share })
  })
}

/** What a failed render said, without its stack and short enough to show. */
export function remotionFailure(output: string, signal: string | null): Sentence {
  const message = stripVTControlCharacters(output)
    .split(/\r?\n/)
    .filter(line => !/^\s+at /.test(line))
    .join('\n')
    .trim()
  const wasKilled = signal === 'SIGKILL' || KILLED.test(message)
  const said = withoutMiddle(message) || lastWords(output)
  return sentences(...[said, wasKilled ? KILLED_NOTE : ''].filter(isText))
}

function withoutMiddle(message: string): string {
  if (message.length <= START_KEPT + END_KEPT) return message
  return `${message.slice(0, START_KEPT).trimEnd()} ${LEFT_OUT} ${message.slice(-END_KEPT).trimStart()}`
}
