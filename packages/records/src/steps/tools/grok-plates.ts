import {
  checkedValue,
  isNotBlank,
  isRecord,
  isTime,
  jsonText,
  type ReadResult,
  unreadable,
} from '../../core/parsed.ts'
import { sha1Hex } from '../../core/sha1.ts'
import { matching, needs, oneOf, optional, orElse, type Read, resultReaderOf } from '../../core/shape.ts'
import { t } from '../../core/words.ts'

/** The plates repository, owner/name. */
const REPOSITORY = /^[A-Za-z0-9][A-Za-z0-9-]*\/(?!\.\.?$)[A-Za-z0-9._-]+$/
export const isRepository = matching(REPOSITORY)
const COMMIT = /^[0-9a-f]{7,64}$/
export const isCommit = matching(COMMIT)
export const GROK_COMMIT_OUTCOMES = ['created', 'updated', 'unchanged'] as const
/** The note that Grok leaves beside the pictures when it is through. */
export const GROK_DONE_FILE = 'done.md'

const FIRST_SEED = 2000
const REEL_DATE = /^\d{4}-\d{2}-\d{2}$/
const POST_CODE = /^[0-9a-f]{8}$/
const PLATE_KEY = /^[0-9a-f]{20}$/
export const isGrokPlateKey = matching(PLATE_KEY)
const REQUEST_NAME = /^vellora-\d{4}-\d{2}-\d{2}(?:-[0-9a-f]{8}-[0-9a-f]{6})?$/
export const isGrokRequestName = matching(REQUEST_NAME)

/** What an Example has every prompt end with, and the path of the character's picture. */
export type GrokRules = { readonly suffix: string; readonly suffixIn: string; readonly reference: string }

/** What a plate list says of a plate that Grok is asked for. */
export type GrokPlate = {
  readonly prompt: string
  /** What the plate shows. Old lists lack it. */
  readonly place?: string
  readonly seed?: number
  /** Whether the story's character is painted in. */
  readonly character?: boolean
}

/** A plate as the request file lists it; its name hangs on the order of these fields. */
export type GrokRequestPlate = {
  readonly key: string
  /** From 1. */
  readonly shot: number
  readonly character?: true
  readonly reference?: string
  readonly prompt: string
}

export type GrokRequest = {
  readonly request: string
  readonly needed_by: string
  readonly plates: readonly GrokRequestPlate[]
}

const readCommit = resultReaderOf({
  via: needs(isRepository, () => t("The online service's answer names no repository.")),
  commit: needs(isCommit, () => t("The online service's answer names no commit.")),
  sentAt: needs(isTime, () => t("The online service's answer says no time the request was sent.")),
  outcome: needs(oneOf(GROK_COMMIT_OUTCOMES), () =>
    t("The online service's answer does not say how the file was written."),
  ),
  again: orElse(oneOf([true]), false),
  lateUntil: optional(isTime),
})

/** What the online service says of a request that it wrote into the plates repository. */
export type GrokAnswer = { readonly request: string } & Read<typeof readCommit>

/** The seed of a plate whose list gives none; places count from 0. */
export function plateSeed(place: number): number {
  return FIRST_SEED + place
}

/** Names a plate by what it is painted from, so that a changed one is asked for anew. */
export function grokPlateKey(seed: number, prompt: string): string {
  return sha1Hex(`grok|${seed}|${prompt}`).slice(0, 20)
}

export function grokPlateFile(key: string): string {
  return `${key}.png`
}

/** The part of a Post's id that names its requests. */
export function grokPostCode(postId: string): string | undefined {
  const code = postId.slice(0, 8)
  return POST_CODE.test(code) ? code : undefined
}

export function grokRequestName(day: string, postCode: string, plates: readonly GrokRequestPlate[]): string {
  return `vellora-${day}-${postCode}-${sha1Hex(JSON.stringify(plates)).slice(0, 6)}`
}

/** The request for a Post's plates, or all that keeps it from being made. */
export function grokRequest({
  reelDate,
  postId,
  plates,
  rules,
}: {
  readonly reelDate: string
  readonly postId: string
  readonly plates: readonly GrokPlate[]
  readonly rules: GrokRules
}): ReadResult<GrokRequest> {
  const isDay = REEL_DATE.test(reelDate)
  const postCode = grokPostCode(postId)
  const asked = plates.map((plate, place) => requestPlate(plate, place, rules))
  const withoutPlace = asked.flatMap((plate, place) => (plate ? [] : [place + 1]))
  const listed = asked.filter(plate => plate !== undefined)
  const request = postCode !== undefined && {
    request: grokRequestName(reelDate, postCode, listed),
    needed_by: `${reelDate}T04:00:00Z`,
    plates: listed,
  }
  return checkedValue(request || undefined, [
    !isDay &&
      `The reel's date (${jsonText(reelDate)}) is not a day written as 2026-10-28, so the request cannot be named.`,
    !request &&
      "The Post's id does not start with 8 letters or digits a request can be named after, so the request cannot be named.",
    plates.length === 0 && 'The plate list has no plates to ask Grok for.',
    withoutPlace.length > 0 && withoutPlaceProblem(withoutPlace),
  ])
}

/** The request as the file that the online service writes. */
export function grokRequestFile(request: GrokRequest): string {
  return `${JSON.stringify(request, null, 2)}\n`
}

/** Where the online service gives out what Grok left for a request. */
export function grokPickUpPath(postId: string, request: string, file: string): string {
  return `/plates/grok/${postId}/${request}/${file}`
}

/** Reads the online service's answer to a request that was sent under this name. */
export function readGrokAnswer(body: unknown, sent: string): ReadResult<GrokAnswer> {
  if (!isRecord(body)) return unreadable("The online service's answer is not an object.")
  const { request, state } = body
  const commit = readCommit(body)
  return checkedValue(commit.ok ? { request: sent, ...commit.value } : undefined, [
    request !== sent && t("The online service's answer is for another request."),
    state !== 'waiting_for_grok_plates' &&
      t("The online service's answer does not say the Post waits for Grok's plates."),
    ...(commit.ok ? [] : commit.problems),
  ])
}

function requestPlate(
  { prompt, place: shown, seed, character }: GrokPlate,
  place: number,
  rules: GrokRules,
): GrokRequestPlate | undefined {
  if (!isNotBlank(shown)) return undefined
  const named = { key: grokPlateKey(seed ?? plateSeed(place), prompt), shot: place + 1 }
  return character
    ? { ...named, character, reference: rules.reference, prompt: `${shown}. ${rules.suffixIn}` }
    : { ...named, prompt: `${shown}. ${rules.suffix}` }
}

function withoutPlaceProblem(shots: readonly number[]): string {
  const [plates, have] = shots.length === 1 ? ['Plate', 'has'] : ['Plates', 'have']
  return `${plates} ${shots.join(', ')} ${have} no place to ask Grok for: the visual script is from before Vellora kept each plate's place. Make the Visual script step again.`
}
