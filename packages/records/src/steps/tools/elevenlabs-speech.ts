import { shortened } from '../../core/cut-text.ts'
import {
  fieldsOf,
  isFilledTextList,
  isNotNegative,
  isPositive,
  isRecord,
  isText,
  jsonText,
  type ReadResult,
  recordsIn,
  unreadable,
} from '../../core/parsed.ts'
import { type Read, readerOf } from '../../core/shape.ts'
import { t } from '../../core/words.ts'
import type { SpeechStep } from './elevenlabs-steps.ts'

export const SPEECH_TOOL = 'creative_generate_speech'
export const FLOW_STATUS_TOOL = 'creative_get_flow_run_status'
/** The longest that ElevenLabs may say a job takes; more is not believed. */
export const MOST_ESTIMATED_RUNTIME_SECONDS = 3600

const CONTEXT = 'Vellora is making the narration of a Post for its Maker.'
const SEEN_MAX = 200

/** What a job makes, as sentences name it. */
type Sound = 'narration' | 'music'

/** A job's ids, under the names that ElevenLabs and the step journal have for them. */
const readIds = readerOf({ flow_id: isText, session_ids: isFilledTextList })
export type ElevenlabsJob = Read<typeof readIds>

export type SpeechPrice = { readonly credits: number; readonly runtimeMs?: number }

export type SpeechStatus =
  | { readonly state: 'waiting'; readonly afterSeconds?: number }
  | { readonly state: 'done'; readonly url: string }
  | { readonly state: 'failed'; readonly why: string }

/** What the speech tool is called with, for the price alone and then for the order. */
export function speechArguments({ modelId, voiceId }: SpeechStep, narration: string, onlyPrice: boolean) {
  return {
    prompt: narration,
    model_id: modelId,
    voice_id: voiceId,
    generations_count: 1,
    estimate_only: onlyPrice,
    context: CONTEXT,
  }
}

export function readSpeechEstimate(answer: unknown, what: Sound = 'narration'): ReadResult<SpeechPrice> {
  if (!isRecord(answer))
    return unreadable(t("ElevenLabs' price was {seen}, with no estimate.", { seen: seen(answer) }))
  if (speechJobInEstimate(answer)) {
    return unreadable(
      t(
        'ElevenLabs answered the price call (estimate_only) with a job ({seen}), so it started the {what} although it was only asked the price.',
        { seen: seen(answer), what },
      ),
    )
  }
  const estimate = fieldsOf(answer.estimate)
  const errors = [answer.node_errors, estimate.node_errors].flatMap(list =>
    Array.isArray(list) ? Array.from<unknown>(list) : [],
  )
  if (errors.length > 0) {
    const reasons = errors.map(error => nodeErrorText(error, SEEN_MAX)).join('; ')
    return unreadable(t('ElevenLabs says the {what} cannot be made: {reasons}.', { what, reasons }))
  }
  const { credits, estimated_runtime_seconds: seconds } = estimate
  if (!isNotNegative(credits)) {
    return unreadable(
      t("ElevenLabs' price had no estimate.credits ({seen}), so Vellora did not make the call.", {
        seen: seen(answer),
      }),
    )
  }
  const isBelieved = isPositive(seconds) && seconds <= MOST_ESTIMATED_RUNTIME_SECONDS
  return { ok: true, value: { credits, ...(isBelieved && { runtimeMs: Math.round(seconds * 1000) }) } }
}

/** The job that ElevenLabs started though it was only asked the price. Even an empty record says there is one. */
export function speechJobInEstimate(
  answer: unknown,
): { readonly ids?: ElevenlabsJob; readonly credits?: number } | undefined {
  if (!isRecord(answer) || !Object.hasOwn(answer, 'session_ids')) return undefined
  const ids = readIds(answer)
  const { credits } = fieldsOf(answer.estimate)
  return { ...(ids && { ids }), ...(isNotNegative(credits) && { credits }) }
}

export function readSpeechJob(answer: unknown, what: Sound = 'narration'): ReadResult<ElevenlabsJob> {
  const job = readIds(answer)
  return job
    ? { ok: true, value: job }
    : unreadable(
        t('ElevenLabs started the {what}, but its answer had no flow_id and session_ids ({seen}).', {
          what,
          seen: seen(answer),
        }),
      )
}

export function readSpeechStatus(answer: unknown, what: Sound = 'narration'): ReadResult<SpeechStatus> {
  const {
    all_completed: isCompleted,
    has_failures: hasFailures,
    generations,
    error,
    poll_after_seconds: seconds,
  } = fieldsOf(answer)
  if (typeof isCompleted !== 'boolean' && typeof hasFailures !== 'boolean') {
    return unreadable(
      t("ElevenLabs' answer about the {what} said neither all_completed nor has_failures ({seen}).", {
        what,
        seen: seen(answer),
      }),
    )
  }
  const made = recordsIn(generations)
  if (hasFailures === true) {
    const reasons = [error, ...made.flatMap(generation => [generation.error_message, generation.error])]
    return { ok: true, value: { state: 'failed', why: reasons.find(isText) ?? 'it did not say why' } }
  }
  if (isCompleted !== true) {
    return {
      ok: true,
      value: { state: 'waiting', ...(isNotNegative(seconds) && { afterSeconds: seconds }) },
    }
  }
  const url = made.map(generation => generation.content_url).find(isText)
  return url === undefined
    ? unreadable(
        t(
          'ElevenLabs said the {what} was made, but none of its generations has a content_url for the audio ({seen}).',
          { what, seen: seen(made[0]) },
        ),
      )
    : { ok: true, value: { state: 'done', url } }
}

/** What an unexpected answer looks like, without its values. */
export function seen(answer: unknown): string {
  if (!isRecord(answer)) return `something that is not an object (${typeof answer})`
  const names = Object.keys(answer).join(', ')
  return names === '' ? 'an empty object' : `only ${shortened(names, SEEN_MAX)}`
}

/** What a node's error says; one that is not said in words is cut. */
export function nodeErrorText(error: unknown, most = Number.POSITIVE_INFINITY): string {
  const reason = isRecord(error) ? error.message : error
  return typeof reason === 'string' ? reason : shortened(jsonText(error), most)
}
