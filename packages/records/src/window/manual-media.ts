import { tryDecodeUriPart } from '../core/decode-uri-part.ts'

/** The scheme by which the window shows files, and its host for the Post that is made by hand. */
export const MANUAL_MEDIA_SCHEME = 'vellora-media'
export const MANUAL_MEDIA_HOST = 'manual'

/** A finished video that the Maker chose, and its cover. */
export const MANUAL_MEDIA_KINDS = ['video', 'picture'] as const
export type ManualMediaKind = (typeof MANUAL_MEDIA_KINDS)[number]

/** The first part of the path to a picture that a step made. */
export const STEP_PICTURE = 'step-picture'

/** The first part of the path to the sound or video that a step made. */
export const STEP_PLAYABLE = 'step-played'

const STEP_PLAYED_PATH = new RegExp(`^/${STEP_PLAYABLE}/([^/]+)$`)
const STEP_PICTURE_PATH = new RegExp(`^/${STEP_PICTURE}/([^/]+)/([1-9]\\d{0,2})$`)

/** The version changes with the file, so that the window loads it afresh. */
export function manualMediaAddress(kind: ManualMediaKind, version: string): string {
  return addressOf(kind, version)
}

/** The pictures of a step are counted from 1. */
export function manualStepPictureAddress(step: string, number: number, version: string): string {
  return addressOf(`${STEP_PICTURE}/${encodeURIComponent(step)}/${number}`, version)
}

export function manualStepPlayableAddress(step: string, version: string): string {
  return addressOf(`${STEP_PLAYABLE}/${encodeURIComponent(step)}`, version)
}

/** The id of the step whose sound or video is asked for. */
export function manualStepPlayableOf(address: string): string | undefined {
  const [, segment] = STEP_PLAYED_PATH.exec(urlAt(address, MANUAL_MEDIA_HOST)?.pathname ?? '') ?? []
  return segment === undefined ? undefined : tryDecodeUriPart(segment)
}

export function manualMediaKindOf(address: string): ManualMediaKind | undefined {
  const path = urlAt(address, MANUAL_MEDIA_HOST)?.pathname
  return MANUAL_MEDIA_KINDS.find(kind => path === `/${kind}`)
}

export function manualStepPictureOf(
  address: string,
): { readonly step: string; readonly number: number } | undefined {
  const [, segment, number] = STEP_PICTURE_PATH.exec(urlAt(address, MANUAL_MEDIA_HOST)?.pathname ?? '') ?? []
  const step = segment === undefined ? undefined : tryDecodeUriPart(segment)
  return step === undefined ? undefined : { step, number: Number(number) }
}

/** The path of an address on a host of the scheme that takes neither a query nor a fragment. */
export function mediaPathAt(address: string, host: string): string | undefined {
  const url = urlAt(address, host)
  return url?.search === '' && url.hash === '' ? url.pathname : undefined
}

function addressOf(path: string, version: string): string {
  return `${MANUAL_MEDIA_SCHEME}://${MANUAL_MEDIA_HOST}/${path}?v=${encodeURIComponent(version)}`
}

function urlAt(address: string, host: string): URL | undefined {
  const url = URL.parse(address)
  const isThere = url?.protocol === `${MANUAL_MEDIA_SCHEME}:` && url.host === host
  return isThere && url.username === '' && url.password === '' ? url : undefined
}
