import { type Repair, readRepairs } from '../checks/fixes/repairs.ts'
import {
  isCount,
  isNotBlank,
  isPositive,
  isRecord,
  isTime,
  isWholePositive,
  valueRead,
} from '../core/parsed.ts'
import { isRecordId } from '../core/record-id.ts'
import { isSpentByTool, type SpentByTool } from '../costs/spent-by-tool.ts'
import { type KeptRecord, readTalkingKept } from '../footage/talking/talking-kept.ts'
import { type FilmContents, readFilmContents } from '../launch-film/film-contents.ts'
import { type NamedUser, readNamedUser } from '../people/named-user.ts'
import { readUserPhoto } from '../people/user-photo.ts'
import { type PlatformTexts, readPlatformTexts } from '../posts/captions/platform-texts.ts'
import { readSheetCover, type SheetCover } from '../posts/cover/post-cover.ts'
import { readTrialMadeFiles, type TrialMadeFile } from './trial-made-files.ts'
import { POST_SHEET_CHECKS, readCheck, type VersionCheck } from './version-checks.ts'
import {
  type PostSheetFix,
  type PostSheetRecipeChange,
  type PostSheetRedo,
  readFix,
  readRecipeChange,
  readRedo,
} from './version-next-steps.ts'

/** What only some Versions have. */
type VersionExtras = {
  /** The Redo that made it. */
  readonly redoId?: string
  /** What the Post had cost when this Version was made, the Versions before it too. */
  readonly spent?: SpentByTool
  readonly platesReport?: string
  readonly film?: FilmContents
  readonly talkingKept?: KeptRecord
  readonly repairs?: readonly Repair[]
}

/** One making of a Post: what was made, how it came through its Checks, and what waits on it. */
export type PostVersion = VersionExtras & {
  readonly number: number
  readonly madeBy: (NamedUser & { readonly photo?: string }) | null
  /** The note that it answers. */
  readonly redoNote: string | null
  readonly createdAt: string
  readonly lengthSeconds: number | null
  readonly captions: PlatformTexts
  /** The captions that a person wrote over. */
  readonly editedCaptions: PlatformTexts
  readonly checks: readonly VersionCheck[] | null
  readonly fix: PostSheetFix | null
  readonly redo: PostSheetRedo | null
  readonly recipeChange: PostSheetRecipeChange | null
  readonly cover?: SheetCover
  readonly madeFiles?: readonly TrialMadeFile[]
  readonly pictureCount?: number
}

export function readVersion(value: unknown): PostVersion | null {
  if (!isRecord(value)) return null
  const { number, redoNote, createdAt, lengthSeconds, pictureCount } = value
  const madeBy = value.madeBy === null ? null : readMadeBy(value.madeBy)
  const captions = readPlatformTexts(value.captions)
  const editedCaptions = value.editedCaptions === undefined ? {} : readPlatformTexts(value.editedCaptions)
  const checks = value.checks === null ? null : readChecks(value.checks)
  const fix = readFix(value.fix)
  const redo = readRedo(value.redo)
  const recipeChange = readRecipeChange(value.recipeChange)
  const cover = readSheetCover(value.cover)
  const madeFiles = readTrialMadeFiles(value.madeFiles ?? [])

  if (!isWholePositive(number) || !isTime(createdAt)) return null
  if (redoNote !== null && typeof redoNote !== 'string') return null
  if (lengthSeconds !== null && !isPositive(lengthSeconds)) return null
  if (pictureCount !== undefined && !isCount(pictureCount)) return null
  if (madeBy === undefined || !captions || !editedCaptions || checks === undefined || !madeFiles) return null
  if (fix === undefined || redo === undefined || recipeChange === undefined || cover === undefined)
    return null
  return {
    number,
    madeBy,
    redoNote,
    createdAt,
    lengthSeconds,
    captions,
    editedCaptions,
    checks,
    fix,
    redo,
    recipeChange,
    ...(cover && { cover }),
    ...(Array.isArray(value.madeFiles) && { madeFiles }),
    ...(pictureCount !== undefined && { pictureCount }),
    ...readExtras(value),
  }
}

/** What does not read here is left out. */
function readExtras(value: Readonly<Record<string, unknown>>): VersionExtras {
  const { redoId, spent, platesReport } = value
  const film = valueRead(readFilmContents(value.film))
  const talkingKept = valueRead(readTalkingKept(value.talkingKept))
  const repairs = valueRead(readRepairs(value.repairs))
  return {
    ...(isRecordId(redoId) && { redoId }),
    ...(isSpentByTool(spent) && { spent }),
    ...(isNotBlank(platesReport) && { platesReport }),
    ...(film && { film }),
    ...(talkingKept && { talkingKept }),
    ...(repairs && repairs.length > 0 && { repairs }),
  }
}

function readMadeBy(value: unknown): PostVersion['madeBy'] | undefined {
  const person = readNamedUser(value)
  const photo = isRecord(value) ? readUserPhoto(value.photo) : null
  return person && { ...person, ...(photo !== null && { photo }) }
}

function readChecks(value: unknown): readonly VersionCheck[] | undefined {
  if (!Array.isArray(value) || value.length !== POST_SHEET_CHECKS.length) return undefined
  const checks = Array.from(value, readCheck).filter(check => check !== null)
  return checks.length === value.length ? checks : undefined
}
