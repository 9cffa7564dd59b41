/*
 * Holds the voices and speeds of Kokoro and reads a written narration step into a voice and a
 * speed. A voice must be in the list and also have an eSpeak NG voice for its language, which
 * espeakVoiceFor finds by the first letter. The list of speakable voices is filtered with that
 * function while the module loads, so KOKORO_VOICES and ESPEAK_VOICES must be set up above it.
 */
import { checkedValue, fieldsOf, isNumber, isOneOf, jsonText, type ReadResult } from '../../core/parsed.ts'
import { otherSettings, type WrittenStep, writesOther } from '../../recipes/step-settings.ts'

export const KOKORO_VOICE_ACTION = 'kokoro_voice'
/**
 * Both ends are allowed: 0.5 and 2 pass, 2.1 does not.
 */
export const KOKORO_SPEED_RANGE = { min: 0.5, max: 2 } as const

/** The voices that Kokoro ships; the first letter of a name is its language's. */
export const KOKORO_VOICES = [
  'af',
  'af_alloy',
  'af_aoede',
  'af_bella',
  'af_heart',
  'af_jessica',
  'af_kore',
  'af_nicole',
  'af_nova',
  'af_river',
  'af_sarah',
  'af_sky',
  'am_adam',
  'am_echo',
  'am_eric',
  'am_fenrir',
  'am_liam',
  'am_michael',
  'am_onyx',
  'am_puck',
  'am_santa',
  'bf_alice',
  'bf_emma',
  'bf_isabella',
  'bf_lily',
  'bm_daniel',
  'bm_fable',
  'bm_george',
  'bm_lewis',
  'ef_dora',
  'em_alex',
  'em_santa',
  'ff_siwis',
  'hf_alpha',
  'hf_beta',
  'hm_omega',
  'hm_psi',
  'if_sara',
  'im_nicola',
  'jf_alpha',
  'jf_gongitsune',
  'jf_nezumi',
  'jf_tebukuro',
  'jm_kumo',
  'pf_dora',
  'pm_alex',
  'pm_santa',
  'zf_xiaobei',
  'zf_xiaoni',
  'zf_xiaoxiao',
  'zf_xiaoyi',
  'zm_yunjian',
  'zm_yunxi',
  'zm_yunxia',
  'zm_yunyang',
] as const
/**
 * Follows from the list, so a voice added there widens the type by itself.
 */
export type KokoroVoice = (typeof KOKORO_VOICES)[number]

/**
 * The speed is not optional here, because the parser fills in 1 when a step gives none.
 */
export type KokoroVoiceStep = { readonly voice: KokoroVoice; readonly speed: number }

/** The voices that an AI chooses from, as it is told of them. */
export const KOKORO_CHOICES = {
  english:
    'af_heart (American woman), am_michael (American man), bf_emma (British woman), bm_george (British man)',
  others:
    'ef_dora and em_alex (Spanish, woman and man), ff_siwis (French woman), if_sara and im_nicola (Italian), pf_dora and pm_alex (Brazilian Portuguese)',
} as const
export const KOKORO_SPEED_WORDS = '"speed" is 1, or 0.85 for slow and 1.15 for fast reading'

/** What eSpeak NG calls each language. It writes the sounds of no others. */
const ESPEAK_VOICES = new Map([
  ['a', 'en-us'],
  ['b', 'en-gb'],
  ['e', 'es'],
  ['f', 'fr-fr'],
  ['h', 'hi'],
  ['i', 'it'],
  ['p', 'pt-br'],
])

/**
 * The voices that can be spoken with.
 * @kept For a list of voices to pick from; a step asks `espeakVoiceFor`.
 */
export const KOKORO_SPEAKABLE_VOICES = KOKORO_VOICES.filter(voice => espeakVoiceFor(voice) !== undefined)

/** The eSpeak NG voice that writes the sounds for a Kokoro voice. */
export function espeakVoiceFor(voice: string): string | undefined {
  // The whole name is checked before its letter, so an unknown name that begins with "a" gets no
  // voice. For example, bf_emma gives "b" and en-gb, while jf_alpha is a known voice but gives
  // undefined, as "j" is not in the map.
  return isOneOf(KOKORO_VOICES, voice) ? ESPEAK_VOICES.get(voice.charAt(0)) : undefined
}

export function parseKokoroVoiceStep({
  settings: written,
  reads = [],
  writes,
}: WrittenStep): ReadResult<KokoroVoiceStep> {
  const settings = fieldsOf(written)
  // The 1 stands in for a missing speed only; null stays null and is refused below.
  const { action, voice, speed = 1 } = settings
  const isVoice = isOneOf(KOKORO_VOICES, voice)
  const { min, max } = KOKORO_SPEED_RANGE
  // The number test comes first, so a speed written as text such as "1" is refused and not
  // converted.
  const isSpeed = isNumber(speed) && speed >= min && speed <= max
  // A Japanese or Mandarin voice still makes a value here, and it is the sentence in the list that
  // refuses the step. That check asks isVoice first, so an unknown name gets one complaint about
  // its voice and not two. Unlike the speed, the action has no default and must be written.
  return checkedValue(isVoice && isSpeed ? { voice, speed } : undefined, [
    action !== KOKORO_VOICE_ACTION &&
      `needs settings.action "kokoro_voice", the action that speaks the narration with Kokoro (it has ${jsonText(action)}).`,
    !isVoice &&
      `needs settings.voice, the name of a Kokoro voice such as "af_heart" (it has ${jsonText(voice)}).`,
    isVoice &&
      espeakVoiceFor(voice) === undefined &&
      `has the voice "${voice}", which Vellora cannot speak yet: Japanese and Mandarin voices need a phonemizer it does not have.`,
    !isSpeed && `has settings.speed ${jsonText(speed)}, which is not a number from ${min} to ${max}.`,
    ...otherSettings(settings, ['action', 'voice', 'speed']).map(
      name => `has the setting "${name}", which the Kokoro voice does not take (only voice and speed).`,
    ),
    reads.length !== 1 &&
      `reads exactly one file, the script with the narration, and it reads ${reads.length}.`,
    writesOther(writes, '.wav') &&
      `writes "${writes}", but the Kokoro voice is a WAV file, so the file it writes must end in .wav.`,
  ])
}
