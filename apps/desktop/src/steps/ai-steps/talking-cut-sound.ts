import { mediaInput } from '@vellora/records/core/media-input.ts'
import { TALKING_RULES } from '@vellora/records/footage/talking/talking.ts'
import type { CutTimeline, QuietStretch } from '@vellora/records/footage/talking/talking-timeline.ts'
import { argv } from '../../programs/argv.ts'
import type { FfmpegPrograms } from '../../programs/find-ffmpeg.ts'
import { runToEnd } from '../../programs/run-to-end.ts'

export const CUT_TIMEOUT_MS = 10 * 60_000

const QUIET = { db: -32, seconds: 0.2 } as const
/** Keeps a join from clicking. */
const JOIN_FADE = 0.012
/** H.264 takes no odd width or height. */
const EVEN_SIZE = 'crop=trunc(iw/2)*2:trunc(ih/2)*2'
const SILENCE_MARK = /silence_(start|end):\s*([-+]?[\d.]+(?:e[-+]?\d+)?)/gi

export async function quietStretches(
  { ffmpeg }: FfmpegPrograms,
  clip: string,
  signal: AbortSignal,
): Promise<readonly QuietStretch[]> {
  const args = argv`-nostats ${mediaInput(clip)} -vn -af silencedetect=noise=${QUIET.db}dB:d=${QUIET.seconds} -f null -`
  // A run keeps only the end of its error output, and a long clip has many pauses.
  let log = ''
  const onStderr = (piece: string) => {
    log += piece
  }
  await runToEnd('Finding the pauses', ffmpeg, args, { signal, timeoutMs: CUT_TIMEOUT_MS, onStderr })
  return parseQuietStretches(log)
}

export function parseQuietStretches(text: string): readonly QuietStretch[] {
  const stretches: QuietStretch[] = []
  let from: number | undefined
  for (const [, mark = '', seconds] of text.matchAll(SILENCE_MARK)) {
    if (mark.toLowerCase() === 'start') {
      from = Math.max(0, Number(seconds))
    } else if (from !== undefined) {
      stretches.push({ from, to: Number(seconds) })
      from = undefined
    }
  }
  return from === undefined ? stretches : [...stretches, { from, to: Number.POSITIVE_INFINITY }]
}

/**
 * Joins the kept pieces, with a breath of silence between two. The sound alone sets where each piece starts, and the
 * last `fps` holds the picture still meanwhile: a picture padded by whole frames would make every join a little late.
 */
export function cutFilterGraph(pieces: CutTimeline['pieces'], fps: number, colours = ''): string {
  const breath = fixed(TALKING_RULES.breath)
  const even = `fps=${fixed(fps)}:start_time=0`
  const chains = pieces.flatMap(({ from, to }, n) => {
    const length = Math.max(0, to - from)
    const fade = Math.min(JOIN_FADE, length / 4)
    const range = `start=${fixed(from)}:end=${fixed(to)}`
    const fades = `afade=t=in:d=${fixed(fade)},afade=t=out:st=${fixed(length - fade)}:d=${fixed(fade)}`
    const isLast = n === pieces.length - 1
    return [
      `[0:v]${even},trim=${range},setpts=PTS-STARTPTS[v${n}]`,
      `[0:a]atrim=${range},asetpts=PTS-STARTPTS,${fades}${isLast ? '' : `,apad=pad_dur=${breath}`}[a${n}]`,
    ]
  })
  const labels = pieces.map((_, n) => `[v${n}][a${n}]`).join('')
  const joined = `${labels}concat=n=${pieces.length}:v=1:a=1[joined][a]`
  return [...chains, joined, `[joined]${even},${colours}${EVEN_SIZE}[v]`].join(';')
}

function fixed(seconds: number): string {
  return seconds.toFixed(3)
}
