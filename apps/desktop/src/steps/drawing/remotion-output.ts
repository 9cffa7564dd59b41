import { stripVTControlCharacters } from 'node:util'
import type { StepProgress } from '@vellora/records/making/making-progress.ts'
import { lastWords } from '../../programs/run-program.ts'
import { outputLines } from './output-lines.ts'

const DRAWING_SHARE = 0.9
const ENCODING_NOTE = 'Putting the frames into a video'
const SAID_START = 300
const SAID_END = 200
const LEFT_OUT = '(the middle of what Remotion said is left out)'
const KILLED = /SIGKILL|Page crashed|Compositor quit/
const KILLED_NOTE =
  'Something stopped a program the render started, which is usually the computer running out of memory: close other programs and make again.'

/** A listener for the renderer's output. */
export function readRemotionProgress(
  say: (progress: StepProgress) => void,
): (piece: Buffer | string) => void {
  return outputLines(line => {
    const [, stage, count, of] =
      /^(Rendered|Encoded) (\d+)\/(\d+)/.exec(stripVTControlCharacters(line).trim()) ?? []
    const total = Number(of)
    if (!(total > 0)) return
    const done = Math.min(Number(count), total)
    const share = done / total
    if (stage === 'Rendered') say({ count: { unit: 'frames', done, total }, fill: DRAWING_SHARE * share })
    else say({ note: ENCODING_NOTE, fill: DRAWING_SHARE + (1 - DRAWING_SHARE) * share })
  })
}

/** What a failed render said, without its stack and short enough to show. */
export function remotionFailure(said: string, signal: string | null): string {
  const message = stripVTControlCharacters(said)
    .split(/\r?\n/)
    .filter(line => !/^\s+at /.test(line))
    .join('\n')
    .trim()
  const wasKilled = signal === 'SIGKILL' || KILLED.test(message)
  return [withoutMiddle(message) || lastWords(said), wasKilled && KILLED_NOTE].filter(Boolean).join(' ')
}

function withoutMiddle(message: string): string {
  if (message.length <= SAID_START + SAID_END) return message
  return `${message.slice(0, SAID_START).trimEnd()} ${LEFT_OUT} ${message.slice(-SAID_END).trimStart()}`
}
