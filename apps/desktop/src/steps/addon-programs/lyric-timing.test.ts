/*
 * Runs Lyric timing from song to transcript with real FFmpeg and Python, while tiny modules take
 * the place of the heavy libraries. The song is a tone that sounds only in the seconds a test
 * names, and the recognizer's replies come from a list, so each test sets both what is sung and
 * what is recognized, and then compares the corrected times. The script uses up the list from the
 * front, so the replies must stand in the order in which it asks.
 */
import { existsSync } from 'node:fs'
import { mkdir } from 'node:fs/promises'
import { expect, test } from 'vitest'
import { NO_PYTHON } from '../../../testing/system-gaps.ts'
import { listenToSteps } from '../../runner/fixtures/test-engines.ts'
import { ffmpeg, mediaFolder, signal } from '../../runner/fixtures/test-media.ts'
import { addonWith } from './fixtures/test-addon.ts'
import { LYRIC_TIMING_HEARD, timeLyricsWithAddon } from './lyric-timing.ts'

type Timed = readonly [text: string, start: number, end: number]

/** The libraries: the voice is the song itself, and Whisper gives the answers of "answers.json" one by one. */
const LIBRARIES = {
  'audio_separator/separator.py': `class Separator:
    def __init__(self, **settings): pass
    def load_model(self, model_filename): pass
    def separate(self, song): return ["song.wav"]
`,
  'soundfile.py': `import numpy, wave
def read(path, **settings):
    with wave.open(path) as file:
        return numpy.frombuffer(file.readframes(-1), "int16").reshape(-1, 2) / 32768, file.getframerate()
`,
  'scipy/__init__.py': '',
  'scipy/signal.py': `import numpy
def resample_poly(samples, up, down): return samples[numpy.arange(len(samples) * up // down) * down // up]
`,
  'stable_whisper.py': `import json
from types import SimpleNamespace as Of
answers = json.load(open("site/answers.json"))
def answer(*given, **settings):
    lines = answers.pop(0)
    if lines is None: raise RuntimeError("no   answer")
    return Of(segments=[Of(words=[Of(word=" " + w, start=a, end=b) for w, a, b in line]) for line in lines])
def load_model(name, **settings): return Of(align=answer, transcribe=answer)
`,
}

/** `sung` tells when the voice sounds; `answers` are the whole-song times, the hearing, then each stretch's. */
async function timing(sung: readonly [number, number][], answers: readonly (readonly Timed[][] | null)[]) {
  const media = await mediaFolder()
  const addon = await addonWith(media, 'lyric-timing', {
    ...LIBRARIES,
    'answers.json': JSON.stringify(answers),
  })
  // Gives 1 while the voice sounds and 0 otherwise: `[1, 2]` and `[7, 9]` become
  // `gte(t,1)*lt(t,2)+gte(t,7)*lt(t,9)`. The stretches must not overlap, or the sum would reach 2
  // and double the tone.
  const loudness = sung.map(([from, to]) => `gte(t,${from})*lt(t,${to})`).join('+')
  // Adds a second of silence after the last stretch, so a voice ending at 9 makes a song of 10
  // seconds.
  const seconds = (sung.at(-1)?.[1] ?? 0) + 1
  const song = await media.make('song.wav', `aevalsrc='0.5*sin(2*PI*400*t)*(${loudness})':d=${seconds}`)
  // The lyrics are taken from the words of the first reply, so the two can't differ. A first reply
  // of null gives no lines.
  const lines = (answers[0] ?? []).map(line => ({ text: line.map(([text]) => text).join(' ') }))
  // FFmpeg makes no folders, so this one has to exist before the song is converted into it.
  await mkdir(media.path('work'))
  await timeLyricsWithAddon({ ...addon, ffmpeg, song, lines, work: media.path('work'), signal })
  const words: { text: string; start: number; end: number }[] = await media.json('work/transcript.json')
  return {
    words: words.map(({ text, start, end }) => `${text} ${start}-${end}`).join(', '),
    hasHeard: existsSync(media.path(`work/${LYRIC_TIMING_HEARD}`)),
  }
}

const line = (text: string): Timed[] =>
  text.split(', ').map(word => {
    // 'oh 0-2.6' splits into 'oh', '0' and '2.6', so a word in these tests can hold neither a
    // space nor a hyphen.
    const [name = '', start, end] = word.split(/[ -]/)
    return [name, Number(start), Number(end)]
  })

// Each row holds the end of the test's name, the seconds sung, the times given for the lyrics and
// the times expected. In the third row the voice dips from 2.4 to 2.46, and `b` moves from 2 to
// 2.44, inside the dip. In the fourth, `b` has no length and gets the quarter second before `c` at
// 3, while `a` is stretched to meet it at 2.75.
test.skipIf(NO_PYTHON).each<[string, [number, number][], string, string]>([
  ['in a silent intro starts with the voice', [[2, 3]], 'oh 0-2.6', 'oh 2-2.6'],
  [
    'that is long starts with its last stretch of voice',
    [
      [1, 1.5],
      [2.5, 3],
      [3.1, 4],
    ],
    'oh 1-4',
    'oh 2.5-4',
  ],
  [
    "that was given a held note's tail starts after the dip",
    [
      [1, 2.4],
      [2.46, 4],
    ],
    'a 1-2, b 2-2.9',
    'a 1-2, b 2.44-2.9',
  ],
  [
    'without time is sung just before the next',
    [[1, 4]],
    'a 1-1.5, b 1.5-1.5, c 3-3.5',
    'a 1-2.75, b 2.75-3, c 3-3.5',
  ],
  ['that opens a line goes back to where the voice came in', [[1, 3]], 'a 1.5-2, b 2-2.5', 'a 1-2, b 2-2.5'],
])('a word %s, also when the hearing fails', async (_, sung, aligned, timed) => {
  // The null makes the hearing raise an error: the words are still timed, and only the file of
  // what was heard is missing.
  expect(await timing(sung, [[line(aligned)], null])).toEqual({ words: timed, hasHeard: false })
})

test.skipIf(NO_PYTHON)(
  'heard runs are sure points, and the words between are lined up without the solo',
  async () => {
    const { status } = listenToSteps()
    // None of the lyrics has a time of its own here, so the times must come from the hearing and
    // from the stretch lined up afterwards.
    const whole = [line('hold 0-0, on 0-0'), line('to 0-0, me 0-0'), line('my 0-0, darling 0-0')]
    // "la" is not in the lyrics and "darlin" is only close to a word that is. "hold on" and "my
    // darling" are still recognized and take the heard times.
    const heard = [line('Hold 1-1.5, on 1.5-2, la 7-7.5, my 8-8.5, darlin 8.5-9')]
    // The times of the third reply count from where the voice returns at 7, after the silence that
    // began at 2: `me` at 0.5-1 becomes 7.5-8. `to` at 0.02 starts at 7, right where the voice
    // comes in.
    expect(
      await timing(
        [
          [1, 2],
          [7, 9],
        ],
        [whole, heard, [line('to 0.02-0.5, me 0.5-1')]],
      ),
    ).toEqual({
      words: 'hold 1-1.5, on 1.5-2, to 7-7.5, me 7.5-8, my 8-8.5, darling 8.5-9',
      hasHeard: true,
    })
    // The null at the end takes the status away once the program has ended.
    expect(status).toEqual([
      'Lifting the voice out of the song',
      'Lining up the lyrics with the voice',
      "Listening for words the lyrics don't have",
      null,
    ])
  },
)

test.skipIf(NO_PYTHON)(
  'a chorus is paired with the place nearer its time, and no line stays split across a solo',
  async () => {
    const whole = [line('hey 1-1.5, you 1.5-2, there 8-8.5')]
    // "hey you" is heard at 1 and again at 8; the lyrics' own time of 1 decides for the first.
    const heard = [line('hey 1-1.5, you 1.5-2, hey 8-8.5, you 8.5-9')]
    const { words } = await timing(
      [
        [1, 2.5],
        [8, 9],
      ],
      [whole, heard, [line('there 0.6-1')]],
    )
    // `there` was first put at 8, beyond the silence from 2.5 to 8. It keeps the 0.4 seconds of
    // the last reply but follows straight after `you`, at 2-2.4.
    expect(words).toBe('hey 1-1.5, you 1.5-2, there 2-2.4')
  },
)

test.skipIf(NO_PYTHON)('a failure is logged with its reason', async () => {
  const { log } = listenToSteps()
  await expect(timing([[0, 1]], [null])).rejects.toThrow('Lyric timing stopped before it was done.')
  // The library's message has three spaces in a row and the log has one, so this also holds the
  // folding of white space in place.
  expect(log).toEqual(['Lyric timing failed (it ended with code 1): no answer'])
})
