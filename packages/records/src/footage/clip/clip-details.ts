import {
  isAbsent,
  isNotBlank,
  isNumber,
  isOneOf,
  isPositive,
  isRecord,
  isText,
  isTime,
  type ReadResult,
  unreadable,
} from '../../core/parsed.ts'
import { readFields } from '../../core/read-fields.ts'
import { CLIP_KINDS, CLIP_PLATFORMS, type Clip, isClipFolderName, isClipScore, readClipBox } from './clip.ts'

/** The Clip of a Post, as the online service gives it back to the Computer that makes the Post. */
export function readClipDetails(value: unknown): ReadResult<Clip> {
  if (!isRecord(value)) return unreadable('The Clip is not an object.')
  const { id, createdAt, durationS, game, kind, score, reason, hook } = value
  return readFields(addProblem => {
    const unusable = (field: keyof Clip) => addProblem(`The Clip has no usable ${field}.`)
    return {
      id: typeof id === 'string' && isClipFolderName(id) ? id : unusable('id'),
      createdAt: isTime(createdAt) ? createdAt : unusable('createdAt'),
      credit: readCredit(value.credit) ?? unusable('credit'),
      source: readSource(value.source) ?? unusable('source'),
      durationS: isPositive(durationS) ? durationS : unusable('durationS'),
      game: isText(game) ? game : unusable('game'),
      kind: isOneOf(CLIP_KINDS, kind) ? kind : unusable('kind'),
      score: isClipScore(score) ? score : unusable('score'),
      reason: typeof reason === 'string' ? reason : unusable('reason'),
      hook: typeof hook === 'string' ? hook : unusable('hook'),
      facecam: isAbsent(value.facecam) ? null : (readClipBox(value.facecam) ?? unusable('facecam')),
    }
  })
}

function readCredit(value: unknown): Clip['credit'] | undefined {
  if (!isRecord(value)) return undefined
  const { creator, platform, channelUrl } = value
  if (!isNotBlank(creator) || !isOneOf(CLIP_PLATFORMS, platform) || !isText(channelUrl)) return undefined
  return { creator, platform, channelUrl }
}

function readSource(value: unknown): Clip['source'] | undefined {
  if (!isRecord(value)) return undefined
  const { url, startS, endS } = value
  if (!isText(url) || !isNumber(startS) || !isNumber(endS)) return undefined
  return startS >= 0 && endS > startS ? { url, startS, endS } : undefined
}
