import { checkedValue, isCount, isOneOf, isRecord, type ReadResult, unreadable } from '../../core/parsed.ts'
import { t } from '../../core/words.ts'
import { COVER_MOST_FRAMES } from './cover-pick.ts'

/** Where a Version's cover came from: the agent's pick, the video's own moment, a Member's pick or picture. */
export const COVER_SOURCES = ['agent', 'render', 'frame', 'upload'] as const
export type CoverSource = (typeof COVER_SOURCES)[number]

/** The sources that a making reports. */
export const REPORTED_COVER_SOURCES = ['agent', 'render'] as const satisfies readonly CoverSource[]

/** What became of the cover on one Channel of the Post. */
export const COVER_RESULTS = ['set', 'needs_verification', 'not_accepted'] as const

/** The cover of a Version as its making reports it; all moments are in milliseconds. */
export type CoverFacts = {
  /** The moment that the cover shows. */
  readonly ms: number | null
  /** The moments that were offered, frame 1 first. */
  readonly frames: readonly number[]
  readonly source: (typeof REPORTED_COVER_SOURCES)[number]
}

/** The cover of a Version on the Post sheet. */
export type SheetCover = Pick<CoverFacts, 'ms' | 'frames'> & {
  readonly source: CoverSource
  readonly bytes: number
}

export function readCoverFacts(value: unknown): ReadResult<CoverFacts | null> {
  if (value === undefined) return { ok: true, value: null }
  if (!isRecord(value)) return unreadable('The cover facts are not an object.')
  const { ms, frames, source = 'agent' } = value
  const facts =
    isMoment(ms) && areFrames(frames) && isOneOf(REPORTED_COVER_SOURCES, source)
      ? { ms, frames, source }
      : undefined
  return checkedValue(facts, [
    !isMoment(ms) && t("The cover's moment is not a whole number of milliseconds."),
    !areFrames(frames) &&
      t("The cover's frames are not a list of at most {COVER_MOST_FRAMES} whole numbers of milliseconds.", {
        COVER_MOST_FRAMES,
      }),
    !isOneOf(REPORTED_COVER_SOURCES, source) &&
      t("The cover's source is not {value}.", { value: REPORTED_COVER_SOURCES.join(' or ') }),
  ])
}

/** A Version's cover; null when it has none, `undefined` when it does not read. */
export function readSheetCover(value: unknown): SheetCover | null | undefined {
  if (value === undefined || value === null) return null
  if (!isRecord(value)) return undefined
  const { ms, frames, source, bytes } = value
  return isMoment(ms) && areFrames(frames) && isOneOf(COVER_SOURCES, source) && isCount(bytes)
    ? { ms, frames, source, bytes }
    : undefined
}

/** The new cover in the answer to a change. */
export function readChangedCover(body: unknown): ReadResult<SheetCover> {
  const cover = isRecord(body) ? readSheetCover(body.cover) : undefined
  return cover ? { ok: true, value: cover } : unreadable("The answer does not hold the Version's cover.")
}

function isMoment(value: unknown): value is number | null {
  return value === null || isCount(value)
}

function areFrames(value: unknown): value is readonly number[] {
  return Array.isArray(value) && value.length <= COVER_MOST_FRAMES && Array.from(value).every(isCount)
}
