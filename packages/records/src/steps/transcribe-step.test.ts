/*
 * Tests which models and languages a transcribe step may name, and that its problems are gathered
 * into one answer.
 */
import { expect, test } from 'vitest'
import { parseTranscribeStep } from './transcribe-step.ts'

/**
 * A valid step with one read. The given settings are spread last, so they replace the valid ones.
 */
const step = (settings: object, reads = ['voice/voice.wav']) => ({
  settings: { action: 'transcribe_words', model: 'small', ...settings },
  reads,
})

// A model of 33 characters is too long, and one that starts with a dot or a dash is refused. A
// language may be left out, as in the first row, but may not be null.
test.each([
  [{ model: 'small.en' }, true],
  [{ language: 'eng' }, true],
  [{ model: 'Small' }, false],
  [{ model: '.small' }, false],
  [{ model: 'm'.repeat(33) }, false],
  [{ model: '--dir' }, false],
  [{ language: 'EN' }, false],
  [{ language: null }, false],
])('a step with %j can be transcribed: %s', (settings, can) => {
  expect(parseTranscribeStep(step(settings)).ok).toBe(can)
})

// The problems come in the order of the parser's checks: action, model and language, unknown
// settings, then the number of files.
test('everything wrong with a step is reported at once', () => {
  const reads = ['voice.wav', 'lyrics.txt', 'more.txt']
  expect(parseTranscribeStep({ settings: { beam: 5, language: 1 }, reads })).toEqual({
    ok: false,
    problems: [
      'needs settings.action "transcribe_words", the action that transcribes the voice (it has missing).',
      'needs settings.model, the transcriber\'s model, such as "small.en" (it has missing).',
      'has settings.language 1, which is not a language code such as "en".',
      'has the setting "beam", which the transcriber does not take (only model and language).',
      "reads the voice, and a song's lyrics second, and it reads 3 files.",
    ],
  })
})
