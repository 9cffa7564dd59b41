import { shortened } from '../../core/cut-text.ts'
import {
  fieldsOf,
  isNotBlank,
  isNotNegative,
  isRecord,
  jsonText,
  type ReadResult,
  recordsIn,
  unreadable,
} from '../../core/parsed.ts'
import { t } from '../../core/words.ts'

/** The longest and the usual wait before a job is asked about again. */
export const MAX_POLL_AFTER_SECONDS = 15
export const DEFAULT_POLL_AFTER_SECONDS = 5

/** Any of these in an answer to a price call says that there is a job. */
const JOB_FIELDS = ['jobs', 'job_id', 'result_url', 'status']
const SHOWN_MAX = 300
const ADDRESS = /https?:\/\/[^\s"\\]+/gi
const LOOPBACK_HOSTS = ['localhost', '127.0.0.1', '[::1]']

export type PlateOrder = {
  readonly model: string
  readonly prompt: string
  readonly variant?: string
  readonly resolution?: string
  readonly aspectRatio?: string
  /** The hero's picture, by the id that Higgsfield has for it. */
  readonly referenceMedia?: string
}

export type MediaUpload = {
  readonly mediaId: string
  readonly uploadUrl: string
  readonly contentType: string
}

export type PlateProgress =
  | { readonly state: 'waiting'; readonly afterSeconds: number }
  | { readonly state: 'done'; readonly url: string }
  | {
      readonly state: 'failed'
      readonly why: string
      /** Whether Higgsfield's moderation refused the plate. */
      readonly turnedDown: boolean
      /** Its credits were not given back. */
      readonly charged?: true
    }

/** What a plate is ordered with. */
export function plateParams(plate: PlateOrder) {
  const { model, prompt, variant, resolution, aspectRatio, referenceMedia } = plate
  return {
    model,
    prompt,
    ...(variant !== undefined && { variant }),
    ...(resolution !== undefined && { resolution }),
    ...(aspectRatio !== undefined && { aspect_ratio: aspectRatio }),
    ...(referenceMedia !== undefined && { medias: [{ role: 'image_references', value: referenceMedia }] }),
    use_unlim: false,
  }
}

/** Where the hero's picture is to be sent. */
export function readMediaUpload(answer: unknown): ReadResult<MediaUpload> {
  const { uploads } = fieldsOf(answer)
  const upload = fieldsOf(Array.isArray(uploads) ? uploads[0] : undefined)
  const { media_id: mediaId, upload_url: uploadUrl, method = 'PUT', content_type: type } = upload
  if (isNotBlank(mediaId) && isSecureAddress(uploadUrl) && method === 'PUT') {
    return { ok: true, value: { mediaId, uploadUrl, contentType: isNotBlank(type) ? type : 'image/png' } }
  }
  return unreadable(
    t(
      "Higgsfield did not give an address to send the hero's picture to (it answered {shown}), so nothing was ordered.",
      { shown: shown(answer) },
    ),
  )
}

export function readMediaConfirm(answer: unknown, mediaId: string): ReadResult<string> {
  const result = recordsIn(fieldsOf(answer).results).find(({ media_id: id }) => id === mediaId)
  return result?.status === 'uploaded'
    ? { ok: true, value: mediaId }
    : unreadable(
        t("Higgsfield did not take the hero's picture (it answered {shown}), so nothing was ordered.", {
          shown: shown(answer),
        }),
      )
}

/** The job that Higgsfield made though it was only asked the price. Even an empty record says there is one. */
export function plateJobInCost(
  answer: unknown,
): { readonly ids?: { readonly job_id: string }; readonly credits?: number } | undefined {
  if (!isRecord(answer) || !JOB_FIELDS.some(name => Object.hasOwn(answer, name))) return undefined
  const job = [answer, ...recordsIn(answer.jobs)].map(({ job_id: id }) => id).find(isNotBlank)
  const credits = costIn(answer)
  return { ...(job !== undefined && { ids: { job_id: job } }), ...(credits !== undefined && { credits }) }
}

export function readPlateCost(answer: unknown): ReadResult<number> {
  if (plateJobInCost(answer)) {
    return unreadable(
      t(
        'Higgsfield answered the price call (get_cost) with a job ({shown}), so it ordered the plate although it was only asked the price.',
        { shown: shown(answer) },
      ),
    )
  }
  const credits = costIn(answer)
  return credits === undefined
    ? unreadable(
        t('Higgsfield did not say what the plate costs (it answered {shown}), so nothing was ordered.', {
          shown: shown(answer),
        }),
      )
    : { ok: true, value: credits }
}

/** The id of the job that was made for the plate at this place of an order. */
export function readSubmittedJob(answer: unknown, index: number): ReadResult<string> {
  const job = recordsIn(fieldsOf(answer).jobs).find(entry => entry.index === index)
  return isNotBlank(job?.job_id)
    ? { ok: true, value: job.job_id }
    : unreadable(
        t('Higgsfield did not make a job for the plate (it answered {shown}).', { shown: shown(answer) }),
      )
}

export function readPlateProgress(answer: unknown, jobId: string): ReadResult<PlateProgress> {
  const { all_terminal: hasEnded, poll_after_seconds: seconds, jobs } = fieldsOf(answer)
  const job = recordsIn(jobs).find(({ job_id: id }) => id === jobId)
  if (typeof hasEnded !== 'boolean' || !job) {
    return unreadable(
      t("Higgsfield's answer about job {jobId} could not be read (it answered {shown}).", {
        jobId,
        shown: shown(answer),
      }),
    )
  }
  if (!hasEnded) {
    const afterSeconds = isNotNegative(seconds)
      ? Math.min(seconds, MAX_POLL_AFTER_SECONDS)
      : DEFAULT_POLL_AFTER_SECONDS
    return { ok: true, value: { state: 'waiting', afterSeconds } }
  }
  const { status, result_url: url } = job
  if (status === 'completed') {
    if (isNotBlank(url)) return { ok: true, value: { state: 'done', url } }
    const why = 'Higgsfield finished the plate without a picture.'
    return { ok: true, value: { state: 'failed', why, turnedDown: false, charged: true } }
  }
  const turnedDown = status === 'nsfw'
  const why = turnedDown
    ? "Higgsfield's moderation turned the plate down."
    : 'Higgsfield could not paint the plate.'
  return { ok: true, value: { state: 'failed', why, turnedDown } }
}

/** A cost that is there but no number is none, whatever else stands beside it. */
function costIn(answer: unknown): number | undefined {
  const { credits_exact: exact, credits } = fieldsOf(fieldsOf(answer).cost)
  const cost = exact ?? credits
  return isNotNegative(cost) ? cost : undefined
}

/** An answer as a sentence shows it. Signed addresses lose the part that opens them: sentences are kept and sent. */
function shown(answer: unknown): string {
  const text = jsonText(answer).replace(ADDRESS, address => address.replace(/[?#].*$/, ''))
  return shortened(text, SHOWN_MAX)
}

/** The picture may only go out encrypted, or to this computer itself. */
function isSecureAddress(value: unknown): value is string {
  if (typeof value !== 'string' || !/^https?:\/\//.test(value) || !URL.canParse(value)) return false
  const { protocol, hostname } = new URL(value)
  return protocol === 'https:' || LOOPBACK_HOSTS.includes(hostname)
}
