import {
  checkedValue,
  fieldsOf,
  isNotBlank,
  isRecord,
  isWholePositive,
  jsonText,
  matchesPattern,
  type ReadResult,
} from '../../core/parsed.ts'
import { otherSettings, type WrittenStep } from '../../recipes/step-settings.ts'

export const SPEECH_ACTION = 'text_to_speech'
export const COMPOSE_MUSIC_ACTION = 'compose_music'
/** How long the music runs on after the narration when its step doesn't say. */
export const BED_EXTRA_SECONDS = 12

const VOICE_ID = /^[A-Za-z0-9_-]{8,64}$/
const MODEL_ID = /^[A-Za-z0-9][A-Za-z0-9_.-]{0,63}$/

const SPEECH_SETTINGS = ['action', 'voice_id', 'model_id']
const MUSIC_SETTINGS = ['action', 'model_id', 'prompt', 'moods', 'lanes', 'tail_seconds']
const PLACE = /\{[^{}]*\}/g
const PLACES = ['{mood}', '{lane}']

export type SpeechStep = {
  readonly tool: 'elevenlabs'
  readonly action: typeof SPEECH_ACTION
  readonly voiceId: string
  readonly modelId: string
}

/** The words that take a place in the music prompt, by the names that a brief may choose. */
export type WordsByName = Readonly<Record<string, string>>

export type MusicStep = {
  readonly tool: 'elevenlabs'
  readonly action: typeof COMPOSE_MUSIC_ACTION
  readonly modelId: string
  readonly prompt: string
  readonly moods: WordsByName
  readonly lanes: WordsByName
  readonly tailSeconds: number
}

export function parseSpeechStep({ settings: written, reads = [] }: WrittenStep): ReadResult<SpeechStep> {
  const settings = fieldsOf(written)
  const { action, voice_id: voiceId, model_id: modelId } = settings
  const isVoice = matchesPattern(VOICE_ID, voiceId)
  const isModel = matchesPattern(MODEL_ID, modelId)
  const step =
    isVoice && isModel
      ? ({ tool: 'elevenlabs', action: SPEECH_ACTION, voiceId, modelId } as const)
      : undefined
  return checkedValue(step, [
    action !== SPEECH_ACTION &&
      `needs settings.action "text_to_speech", the call this step makes ("compose_music" is the Music step's; it has ${jsonText(action)}).`,
    !isVoice && `needs settings.voice_id, the id of an ElevenLabs voice (it has ${jsonText(voiceId)}).`,
    !isModel && `needs settings.model_id, such as "eleven_multilingual_v2" (it has ${jsonText(modelId)}).`,
    ...otherSettings(settings, SPEECH_SETTINGS).map(
      name =>
        `has the setting "${name}", which ElevenLabs' connection does not take (only voice_id and model_id).`,
    ),
    reads.length !== 1 &&
      `reads exactly one file, the script with the narration, and it reads ${reads.length}.`,
  ])
}

export function parseMusicStep({ settings: written, reads = [] }: WrittenStep): ReadResult<MusicStep> {
  const settings = fieldsOf(written)
  const { action, model_id: modelId, prompt, moods, lanes, tail_seconds: tail = BED_EXTRA_SECONDS } = settings
  const isModel = matchesPattern(MODEL_ID, modelId)
  const step =
    isModel && isNotBlank(prompt) && isWordsByName(moods) && isWordsByName(lanes) && isWholePositive(tail)
      ? ({
          tool: 'elevenlabs',
          action: COMPOSE_MUSIC_ACTION,
          modelId,
          prompt,
          moods,
          lanes,
          tailSeconds: tail,
        } as const)
      : undefined
  return checkedValue(step, [
    action !== COMPOSE_MUSIC_ACTION &&
      `needs settings.action "compose_music" to make music (it has ${jsonText(action)}).`,
    !isModel && `needs settings.model_id, such as "eleven_music_v1" (it has ${jsonText(modelId)}).`,
    ...promptProblems(prompt),
    !isWordsByName(moods) && needsWords('moods'),
    !isWordsByName(lanes) && needsWords('lanes'),
    !isWholePositive(tail) &&
      `needs settings.tail_seconds, a whole number of seconds above 0, or none (it has ${jsonText(tail)}).`,
    ...otherSettings(settings, MUSIC_SETTINGS).map(
      name =>
        `has the setting "${name}", which a compose step does not have (only model_id, prompt, moods, lanes, tail_seconds).`,
    ),
    reads.length !== 2 &&
      `reads exactly two files, the brief with the mood and lane and then the voice, and it reads ${reads.length}.`,
  ])
}

function promptProblems(prompt: unknown): readonly string[] {
  if (!isNotBlank(prompt)) {
    return ['needs settings.prompt, the text of the music prompt with {mood} and {lane} where they go.']
  }
  return (prompt.match(PLACE) ?? [])
    .filter(place => !PLACES.includes(place))
    .map(place => `has ${place} in its prompt, which nothing fills in (only {mood} and {lane}).`)
}

function needsWords(setting: string): string {
  return `needs settings.${setting}: at least one name, each with the words that take its place in the prompt.`
}

function isWordsByName(value: unknown): value is WordsByName {
  const words = isRecord(value) ? Object.values(value) : []
  return words.length > 0 && words.every(isNotBlank)
}
