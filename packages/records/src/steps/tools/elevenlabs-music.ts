import { ownValue } from '../../core/own-value.ts'
import {
  checkedValue,
  fieldsOf,
  isNotBlank,
  isRecord,
  jsonText,
  type ReadResult,
  unreadable,
} from '../../core/parsed.ts'
import { needs, type Read, resultReaderOf } from '../../core/shape.ts'
import { t } from '../../core/words.ts'
import { nodeErrorText, readSpeechEstimate, seen, speechJobInEstimate } from './elevenlabs-speech.ts'
import { BED_EXTRA_SECONDS, type MusicStep, type WordsByName } from './elevenlabs-steps.ts'

export const ADD_NODE_TOOL = 'creative_add_flow_node'
export const RUN_NODES_TOOL = 'creative_run_flow_nodes'
/** The longest music that ElevenLabs is asked for. */
export const MOST_SECONDS = 600

const CONTEXT = 'Vellora is making the music bed of a Post for its Maker.'
const PLACES = /\{(?:mood|lane)\}/g

const NOT_OFFERED =
  /\b(?:plan|subscription|upgrade|tier|not available|unavailable|not enabled|not included|not offered|no access|full ElevenLabs connector)\b/i
const NO_SUCH_TOOL = /\b(?:unknown tool|no such tool|no tool)\b|\btool\b[^.]{0,60}\bnot found\b/i

export const readMusicBrief = resultReaderOf({
  mood: needs(isNotBlank, 'The brief has no "mood" to choose the music by.'),
  lane: needs(isNotBlank, 'The brief has no "lane" to choose the music by.'),
})
export type MusicBrief = Read<typeof readMusicBrief>

/** The piece of a flow that makes the music. */
export type MusicNode = { readonly flowId: string; readonly nodeId: string }

export type MusicPrice =
  | { readonly state: 'priced'; readonly credits: number }
  /** Music is not offered to this Tool Account. */
  | { readonly state: 'unavailable'; readonly why: string }
  | { readonly state: 'unreadable'; readonly problems: readonly string[] }

/** The step's prompt with the words for the brief's mood and lane. */
export function musicPrompt(
  { prompt, moods, lanes }: MusicStep,
  { mood, lane }: MusicBrief,
): ReadResult<string> {
  const moodWords = ownValue(moods, mood)
  const laneWords = ownValue(lanes, lane)
  const filled =
    moodWords !== undefined && laneWords !== undefined
      ? prompt.replace(PLACES, place => (place === '{mood}' ? moodWords : laneWords))
      : undefined
  return checkedValue(filled, [
    moodWords === undefined && noWordsProblem('mood', mood, moods),
    laneWords === undefined && noWordsProblem('lane', lane, lanes),
  ])
}

/** How long the music under a voice is, in whole seconds. */
export function musicSeconds(voiceSeconds: number, tailSeconds = BED_EXTRA_SECONDS): number {
  return Math.min(Math.ceil(voiceSeconds) + tailSeconds, MOST_SECONDS)
}

export function musicNodeArguments({ modelId }: MusicStep, prompt: string, seconds: number) {
  return {
    node_type: 'music',
    model_id: modelId,
    prompt,
    model_parameters: { duration_seconds: seconds, lyrics_type: 'instrumental', instrumental: true },
    context: CONTEXT,
  }
}

export function readMusicNode(answer: unknown): ReadResult<MusicNode> {
  const { flow_id: flowId, node_ids: nodeIds } = fieldsOf(answer)
  const [nodeId, ...others]: readonly unknown[] = Array.isArray(nodeIds) ? nodeIds : []
  if (isNotBlank(flowId) && isNotBlank(nodeId) && others.length === 0) {
    return { ok: true, value: { flowId, nodeId } }
  }
  const answered = isRecord(answer) ? `only ${Object.keys(answer).join(', ') || 'nothing'}` : seen(answer)
  return unreadable(
    t(
      'ElevenLabs added the music node, but its answer had no flow_id and one node in node_ids ({answered}).',
      { answered },
    ),
  )
}

/** What a node is run with, for the price alone and then for the order. */
export function musicRunArguments({ flowId, nodeId }: MusicNode, onlyPrice: boolean) {
  return {
    flow_id: flowId,
    node_ids: [nodeId],
    generations_count: 1,
    estimate_only: onlyPrice,
    context: CONTEXT,
  }
}

export function readMusicPrice(answer: unknown): MusicPrice {
  const price = readSpeechEstimate(answer, 'music')
  if (price.ok) return { state: 'priced', credits: price.value.credits }
  const { node_errors: errors } = fieldsOf(answer)
  const isRefused =
    !speechJobInEstimate(answer) &&
    Array.isArray(errors) &&
    errors.some(error => NOT_OFFERED.test(nodeErrorText(error)))
  return isRefused
    ? { state: 'unavailable', why: price.problems.join(' ') }
    : { state: 'unreadable', problems: price.problems }
}

/** Whether the words of a refused call say that music, or its tool, is not offered here. */
export function saysNoMusicHere(words: string): boolean {
  return NOT_OFFERED.test(words) || NO_SUCH_TOOL.test(words)
}

function noWordsProblem(kind: keyof MusicBrief, name: string, words: WordsByName): string {
  const names = Object.keys(words).join(', ')
  return `The brief has ${kind} ${jsonText(name)}, which the Recipe's music step has no words for (it has ${names}).`
}
