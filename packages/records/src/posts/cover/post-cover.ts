import { fieldsOf, isCount, type ReadResult, unreadable } from '../../core/parsed.ts'
import { ifAbsent, needs, oneOf, type Read, readerOf, resultReaderOf } from '../../core/shape.ts'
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
const readFacts = resultReaderOf(
  {
    /** The moment that the cover shows. */
    ms: needs(isMoment, () => t("The cover's moment is not a whole number of milliseconds.")),
    /** The moments that were offered, frame 1 first. */
    frames: needs(areFrames, () =>
      t("The cover's frames are not a list of at most {most} whole numbers of milliseconds.", {
        most: COVER_MOST_FRAMES,
      }),
    ),
    source: needs(ifAbsent(oneOf(REPORTED_COVER_SOURCES), 'agent'), () =>
      t("The cover's source is not {known}.", { known: REPORTED_COVER_SOURCES.join(' or ') }),
    ),
  },
  'The cover facts are not an object.',
)
/** The cover of a Version as its making reports it; all moments are in milliseconds. */
export type CoverFacts = Read<typeof readFacts>

/** The cover of a Version on the Post sheet. */
/** A Version's cover. */
export const readSheetCover = readerOf({
  ms: isMoment,
  frames: areFrames,
  source: oneOf(COVER_SOURCES),
  bytes: isCount,
})
export type SheetCover = Read<typeof readSheetCover>

export function readCoverFacts(value: unknown): ReadResult<CoverFacts | null> {
  return value === undefined ? { ok: true, value: null } : readFacts(value)
}

/** The new cover in the answer to a change. */
export function readChangedCover(body: unknown): ReadResult<SheetCover> {
  const cover = readSheetCover(fieldsOf(body).cover)
  return cover ? { ok: true, value: cover } : unreadable("The answer does not hold the Version's cover.")
}

function isMoment(value: unknown): value is number | null {
  return value === null || isCount(value)
}

function areFrames(value: unknown): value is readonly number[] {
  return Array.isArray(value) && value.length <= COVER_MOST_FRAMES && Array.from(value).every(isCount)
}
