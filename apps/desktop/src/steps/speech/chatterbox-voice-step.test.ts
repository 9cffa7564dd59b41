/*
 * Runs the whole Chatterbox voice step in Python against small modules that take the place of the
 * speech model, and tests the choice of takes and the reading of progress lines on their own.
 * `chatterbox` prepares the addon folder, the recordings the model plays back, and the script.
 * What a sentence sounds like depends on its text and on whether a seed has been set, so a test
 * can bring about a good, a wrong, a failing or a hanging take through the narration alone.
 */
import { existsSync } from 'node:fs'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import { expect, test, vi } from 'vitest'
import { hear } from '../../../testing/stand-ins/engines/hearing.ts'
import { speak } from '../../../testing/stand-ins/engines/speaking.ts'
import { NO_PYTHON } from '../../../testing/system-gaps.ts'
import { PermanentStepFailure } from '../../base/permanent-step-failure.ts'
import { useEngineStandIns } from '../../runner/fixtures/test-engines.ts'
import { ffmpeg, mediaFolder } from '../../runner/fixtures/test-media.ts'
import { addonWith } from '../addon-programs/fixtures/test-addon.ts'
import { bestTake, type ProgressLine, progressLines } from './chatterbox-takes.ts'
import { chatterboxVoiceStep } from './chatterbox-voice-step.ts'

const STEP: Step = {
  id: 'voice',
  name: 'Voice',
  kind: 'built_in',
  settings: { action: 'chatterbox_voice' },
  reads: ['script.json'],
  writes: 'voice.wav',
}

/**
 * The word "lighthouse" makes the model play first.wav, so it has to stay in this sentence and out
 * of the other.
 */
const FIRST = 'The lighthouse keeper climbs the stairs.'
const SECOND = 'Another ship comes safely home.'

/** Plays back "first.wav", and for the second sentence "wrong.wav" until it is seeded anew. */
const SPEECH_MODEL = `import numpy, time, torch, wave
class Speech(numpy.ndarray):
    detach = cpu = numpy = lambda self: self
class ChatterboxMultilingualTTS:
    sr, watermarker = 16000, object()
    @classmethod
    def from_local(cls, weights, device): return cls()
    def generate(self, text, **settings):
        if text == "Fail.": raise RuntimeError("out of memory")
        if text == "Hang.": time.sleep(60)
        name = "first" if "lighthouse" in text else "second" if torch.seeds else "wrong"
        with wave.open(name + ".wav") as file:
            return (numpy.frombuffer(file.readframes(-1), "int16") / 32767)[None].view(Speech)
`

async function chatterbox(narration: string) {
  const lines = useEngineStandIns()
  const media = await mediaFolder()
  const addons = await addonWith(media, 'chatterbox', {
    'torch.py': 'seeds = []\nmanual_seed = seeds.append\nclass cuda:\n    is_available = lambda: False\n',
    'perth.py': 'PerthImplicitWatermarker = object\n',
    'chatterbox/mtl_tts.py': SPEECH_MODEL,
  })
  // `first` runs on by one word after its sentence, and `wrong` has no word of the second
  // sentence. `manual_seed` adds to the list `seeds`, and once that holds anything the model plays
  // `second` instead of `wrong`.
  const takes = { first: `${FIRST} purple`, second: SECOND, wrong: 'yellow bananas taste funny' }
  await Promise.all(Object.entries(takes).map(([name, text]) => speak(text, `${addons.folder}/${name}.wav`)))
  await media.write('script.json', { narration })
  return { ...media, ...lines, addons }
}

test.skipIf(NO_PYTHON)(
  'a sentence that came out wrong is said again, and one that ran on is cut where it ends',
  async () => {
    const { run, path, addons, log } = await chatterbox(`${FIRST} ${SECOND}`)
    const { progress } = await run(chatterboxVoiceStep({ addons }), STEP)

    const heard = (await hear(path('voice.wav'))).map(({ word }) => word)
    // The lookahead fails if "purple" follows the first sentence, which shows that the extra word
    // was cut.
    expect(heard.join(' ')).toMatch(/climbs the stairs (?!purple).*ship comes safely home$/)
    // The lines come in the order of the work: saying again, cutting, choosing. Only part 1 is
    // sure to be cut, so the number of cut parts is left open.
    expect(log).toEqual([
      expect.stringMatching(
        /in part 2 \(0 of its 5 words heard, \d of its own, its end not heard\), so Chatterbox says it/,
      ),
      expect.stringMatching(/went on after its sentence in \d of 2 parts \(1/),
      "Chatterbox's part 2: take 2 of 2 kept, 5 of its 5 words heard, 0 of its own.",
    ])
    // The fill stays at 1 once it is there, though one sentence is spoken a second time.
    expect(progress.map(({ fill }) => fill)).toEqual([undefined, 0.5, 1, 1])
  },
)

// Hebrew is never sent to the hearing, while the English sentence is tried once and not again
// after the failure.
test.skipIf(NO_PYTHON).each([
  ['שלום לכולם ובוקר טוב', 0, "Hebrew can't be checked word by word here"],
  [SECOND, 1, "could not hear Chatterbox's voice"],
])('%j goes into the voice as first said when it cannot be heard', async (narration, hearings, line) => {
  const { run, probe, addons, log } = await chatterbox(narration)
  const deaf = vi.fn(() => Promise.reject(new Error('deaf')))
  await run(chatterboxVoiceStep({ addons, hear: deaf, ffmpeg, tempo: 0.5 }), STEP)
  expect(deaf).toHaveBeenCalledTimes(hearings)
  // A single line in the log also shows that nothing was said again or cut.
  expect(log).toEqual([expect.stringContaining(line)])
  // Neither narration names the lighthouse and no seed is set, so both play wrong.wav. Half the
  // tempo makes it last twice as long.
  expect((await probe('voice.wav')).audio?.seconds).toBeGreaterThan(3)
})

// The three rows cover an error in the model, a sleep of 60 seconds against a limit of 200 ms, and
// an addon that is not there.
test.skipIf(NO_PYTHON).each([
  ['Fail.', {}, 'Chatterbox could not speak the narration.'],
  ['Hang.', { timeoutMs: 200 }, 'Chatterbox had not finished after 0.2 seconds'],
  ['Hello.', { addons: { root: '/nowhere', folders: {} } }, 'Chatterbox is not installed on this Computer'],
])('%j with %j fails for good and leaves no voice', async (narration, deps, sentence) => {
  // `deps` is spread after `addons` below, so the last row's empty addons replace the prepared
  // ones.
  const { run, path, addons } = await chatterbox(narration)
  // The step runs once, and both expectations look at the same promise.
  const failing = run(chatterboxVoiceStep({ addons, ...deps }), STEP)
  await expect(failing).rejects.toThrow(sentence)
  await expect(failing).rejects.toThrow(PermanentStepFailure)
  expect(existsSync(path('voice.wav'))).toBe(false)
})

test.skipIf(NO_PYTHON)('a long wait for the hearing takes nothing of the time to speak', async () => {
  const { run, addons } = await chatterbox(SECOND)
  // Only the clocks are faked. Timers stay real, so waiting for the Python process works as usual.
  vi.useFakeTimers({ toFake: ['Date', 'performance'] })
  const slow = async () => {
    // Three hours pass on the clock during the hearing; if they counted as speaking time, the step
    // could run out of it.
    vi.advanceTimersByTime(3 * 60 * 60_000)
    return []
  }
  // The real clocks come back even when the step fails, so later tests are not affected.
  await run(chatterboxVoiceStep({ addons, hear: slow }), STEP).finally(() => vi.useRealTimers())
})

// Take a heard the most words but is not clean, b and c are equal, and the last was not heard at
// all, which loses to any take that was.
test('a clean take beats one with more words, and the earlier of two equals stays', () => {
  const take = (file: string, clean: boolean, heard: number, extras: number) => ({
    file,
    from: 0,
    to: 1,
    heard: { words: 5, heard, extras, clean },
  })
  const unheard = { file: 'd', from: 0, to: 1 }
  const takes = [take('a', false, 5, 2), take('b', true, 3, 0), take('c', true, 3, 0), unheard] as const
  expect(bestTake({ number: 1, text: '', breath: 0, takes }).file).toBe('b')
})

test('a progress line is read whole, wherever the output is cut', () => {
  const lines: ProgressLine[] = []
  const read = progressLines(line => lines.push(line))
  // The line with `of` 0 is turned down like the noise, "\r\n" ends a line as "\n" does, and the
  // unfinished last line is held back.
  const output =
    'noise\n{"line":1,"of":0}\n{"line":1,"of":2,"piece":3,"text":"é","breath":0,"from":0,"to":1}\r\n{"li'
  // One byte at a time also splits the two bytes of "é", which must still come out as one letter.
  for (const byte of Buffer.from(output)) read(Buffer.of(byte))
  expect(lines).toEqual([{ line: 1, of: 2, piece: { number: 3, text: 'é', breath: 0, from: 0, to: 1 } }])
})
