/*
 * Pins what the parsers of the voice and music steps return, and what is read as narration from a
 * script. Results are compared whole, problem sentences included, so a changed word, a changed
 * order or one problem more fails a test. The cases are mostly a valid step with a few things
 * altered, which shows what each alteration alone brings about.
 */
import { describe, expect, test } from 'vitest'
import { parseChatterboxVoiceStep } from './chatterbox-voice-step.ts'
import { parseMusicStep, parseSpeechStep } from './elevenlabs-steps.ts'
import { parseKokoroVoiceStep } from './kokoro-voice-step.ts'
import { readNarration } from './narration.ts'

/**
 * The one file that a voice step reads. The music test uses it too, as a list that is one file
 * short.
 */
const script = ['script/script.json']

describe('a Kokoro voice', () => {
  // A valid step to start from: settings replaces single settings, and more replaces fields of the
  // step itself, such as reads. The capital ending in voice.WAV shows that the case of the file
  // ending does not matter.
  const kokoro = (settings: object, more: object = {}) =>
    parseKokoroVoiceStep({
      settings: { action: 'kokoro_voice', voice: 'af_heart', ...settings },
      reads: script,
      writes: 'voice/voice.WAV',
      ...more,
    })

  // The speed is filled in as 1 when it is left out. 0.5 is the lowest speed allowed and still
  // passes.
  test('speaks at its own speed unless a step says another', () => {
    expect(kokoro({})).toEqual({ ok: true, value: { voice: 'af_heart', speed: 1 } })
    expect(kokoro({ speed: 0.5 })).toEqual({ ok: true, value: { voice: 'af_heart', speed: 0.5 } })
  })

  // Each row expects exactly one problem, so one mistake must not bring on a second sentence.
  // "constructor" is a name that plain objects inherit, and it must still count as an unknown
  // voice. "jf_alpha" is a known voice and gets a sentence of its own. A speed of null is refused
  // and not treated as left out.
  test.each<[string, object, string]>([
    [
      'an unknown voice',
      { voice: 'constructor' },
      'needs settings.voice, the name of a Kokoro voice such as "af_heart" (it has "constructor").',
    ],
    [
      'a language without sounds',
      { voice: 'jf_alpha' },
      'has the voice "jf_alpha", which Vellora cannot speak yet: Japanese and Mandarin voices need a phonemizer it does not have.',
    ],
    [
      'a speed out of range',
      { speed: 2.01 },
      'has settings.speed 2.01, which is not a number from 0.5 to 2.',
    ],
    ['a speed of null', { speed: null }, 'has settings.speed null, which is not a number from 0.5 to 2.'],
    [
      'another setting',
      { pitch: 1 },
      'has the setting "pitch", which the Kokoro voice does not take (only voice and speed).',
    ],
  ])('%s is refused with one sentence', (_, settings, problem) => {
    expect(kokoro(settings)).toEqual({ ok: false, problems: [problem] })
  })

  test('reads one script and writes a WAV file', () => {
    expect(kokoro({}, { reads: [], writes: 'voice/voice.mp3' })).toEqual({
      ok: false,
      problems: [
        'reads exactly one file, the script with the narration, and it reads 0.',
        'writes "voice/voice.mp3", but the Kokoro voice is a WAV file, so the file it writes must end in .wav.',
      ],
    })
  })
})

// The parser passes "auto" on as it is, so the language is not yet settled in its result. Capitals
// are refused: "he" passes and "EN" does not.
test('Chatterbox takes the language from the narration unless a step says it', () => {
  const chatterbox = (settings: object) =>
    parseChatterboxVoiceStep({ settings: { action: 'chatterbox_voice', ...settings }, reads: script })
  expect(chatterbox({})).toEqual({ ok: true, value: { language: 'auto' } })
  expect(chatterbox({ language: 'he' })).toEqual({ ok: true, value: { language: 'he' } })
  expect(chatterbox({ language: 'EN', addon: 'kokoro' })).toEqual({
    ok: false,
    problems: [
      'has settings.addon "kokoro", but this step speaks with the Add-on "chatterbox".',
      'has settings.language "EN", which is not "auto" or a two-letter language such as "he" or "en".',
    ],
  })
})

test('an ElevenLabs voice names the voice and the model', () => {
  // An id of 64 characters is still accepted.
  const settings = { action: 'text_to_speech', voice_id: 'a'.repeat(64), model_id: 'eleven_v2' }
  expect(parseSpeechStep({ settings, reads: script })).toEqual({
    ok: true,
    value: { tool: 'elevenlabs', action: 'text_to_speech', voiceId: settings.voice_id, modelId: 'eleven_v2' },
  })
  // The id fails on its dot and the model on its leading underscore. The absent action is shown as
  // the word missing.
  expect(parseSpeechStep({ settings: { voice_id: 'a.bcdefgh', model_id: '_v2' }, reads: script })).toEqual({
    ok: false,
    problems: [
      'needs settings.action "text_to_speech", the call this step makes ("compose_music" is the Music step\'s; it has missing).',
      'needs settings.voice_id, the id of an ElevenLabs voice (it has "a.bcdefgh").',
      'needs settings.model_id, such as "eleven_multilingual_v2" (it has "_v2").',
    ],
  })
})

test('music is composed from a prompt whose places can all be filled', () => {
  const settings = {
    action: 'compose_music',
    model_id: 'eleven_music_v1',
    prompt: 'A {mood} bed, {lane}.',
    moods: { calm: 'slow and calm' },
    lanes: { folk: 'with a guitar' },
  }
  // The order counts: the brief comes first and the voice second.
  const reads = ['brief/brief.json', 'voice/voice.wav']
  const { moods, lanes, prompt } = settings
  // No tail is set here, so the 12 seconds in the result are the default.
  expect(parseMusicStep({ settings, reads })).toEqual({
    ok: true,
    value: {
      tool: 'elevenlabs',
      action: 'compose_music',
      modelId: 'eleven_music_v1',
      prompt,
      moods,
      lanes,
      tailSeconds: 12,
    },
  })
  // Places are judged by what is in the braces, so an empty {} is reported as well as {tempo}. A
  // lane whose words are only a space counts as having none, and 12.5 fails because the tail must
  // be whole seconds. That the prompt does not use {lane} is no problem.
  const wrong = {
    ...settings,
    prompt: '{mood} {tempo} {}',
    moods: {},
    lanes: { folk: ' ' },
    tail_seconds: 12.5,
  }
  expect(parseMusicStep({ settings: wrong, reads: script })).toEqual({
    ok: false,
    problems: [
      'has {tempo} in its prompt, which nothing fills in (only {mood} and {lane}).',
      'has {} in its prompt, which nothing fills in (only {mood} and {lane}).',
      'needs settings.moods: at least one name, each with the words that take its place in the prompt.',
      'needs settings.lanes: at least one name, each with the words that take its place in the prompt.',
      'needs settings.tail_seconds, a whole number of seconds above 0, or none (it has 12.5).',
      'reads exactly two files, the brief with the mood and lane and then the voice, and it reads 1.',
    ],
  })
})

// The narration keeps its outer spaces. The text null is valid JSON, so it gets the problem about
// the missing narration and not the one about JSON.
test.each([
  ['{"narration":" Once. "}', { ok: true, value: ' Once. ' }],
  [
    'Once.',
    { ok: false, problems: ['The script file is not JSON, so Vellora cannot find the narration in it.'] },
  ],
  ['null', { ok: false, problems: ['The script has no "narration" text to read aloud.'] }],
])('the narration of %s', (text, read) => {
  expect(readNarration(text)).toEqual(read)
})
