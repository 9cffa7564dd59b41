import { type Repair, readRepairs } from '../checks/fixes/repairs.ts'
import {
  fieldsOf,
  isBoolean,
  isCount,
  isNotBlank,
  isPositive,
  isString,
  isText,
  isTime,
  isWholePositive,
  valueRead,
} from '../core/parsed.ts'
import { isRecordId } from '../core/record-id.ts'
import { by, ifGiven, nullIfAbsent, optional, orNull, type Read, readerOf, wholeList } from '../core/shape.ts'
import { isSpentByTool } from '../costs/spent-by-tool.ts'
import { readTalkingKept } from '../footage/talking/talking-kept.ts'
import { readFilmContents } from '../launch-film/film-contents.ts'
import { type NamedUser, readNamedUser } from '../people/named-user.ts'
import { readUserPhoto } from '../people/user-photo.ts'
import { readPlatformTexts } from '../posts/captions/platform-texts.ts'
import { readSheetCover } from '../posts/cover/post-cover.ts'
import { readTrialMadeFiles } from './trial-made-files.ts'
import { POST_SHEET_CHECKS, readCheck, type VersionCheck } from './version-checks.ts'
import { readFix, readRecipeChange, readRedo } from './version-next-steps.ts'

/** One making of a Post: what was made, how it came through its Checks, and what waits on it. */
const readPlainVersion = readerOf({
  number: isWholePositive,
  madeBy: orNull(by(readMadeBy)),
  /** The note that it answers. */
  redoNote: orNull(isString),
  /** What that note also asks for and no step can do. */
  notDone: optional(isText),
  createdAt: isTime,
  lengthSeconds: orNull(isPositive),
  captions: by(readPlatformTexts),
  /** The captions that a person wrote over. */
  editedCaptions: by((value = {}) => readPlatformTexts(value)),
  checks: orNull(by(readChecks)),
  fix: nullIfAbsent(by(readFix)),
  redo: nullIfAbsent(by(readRedo)),
  /** What it was sent back for, when nobody is making that. */
  openNote: optional(isText),
  recipeChange: nullIfAbsent(by(readRecipeChange)),
  cover: ifGiven(by(readSheetCover)),
  madeFiles: ifGiven(by(readTrialMadeFiles)),
  pictureCount: ifGiven(isCount),
  /** People took out, moved or added some. */
  picturesChanged: optional(isBoolean),
  /** Sent back with an approval, as what the person saw. */
  stamp: optional(isText),
  /** The Redo that made it. */
  redoId: optional(isRecordId),
  /** What the Post had cost when this Version was made, the Versions before it too. */
  spent: optional(isSpentByTool),
  /** What may have been paid besides, for orders that were never answered. */
  perhapsSpent: optional(isSpentByTool),
  platesReport: optional(isNotBlank),
  film: optional(by(value => valueRead(readFilmContents(value)))),
  talkingKept: optional(by(value => valueRead(readTalkingKept(value)))),
  repairs: optional(by(readMadeRepairs)),
})
/** One making of a Post: what was made, how it came through its Checks, and what waits on it. */
export type PostVersion = Read<typeof readPlainVersion>

export function readVersion(value: unknown): PostVersion | undefined {
  const { cover, madeFiles, ...fields } = fieldsOf(value)
  return readPlainVersion({ ...fields, cover: cover ?? undefined, madeFiles: madeFiles ?? undefined })
}

function readMadeBy(value: unknown): (NamedUser & { readonly photo?: string }) | undefined {
  const person = readNamedUser(value)
  const photo = readUserPhoto(fieldsOf(value).photo)
  return person && { ...person, ...(photo !== null && { photo }) }
}

function readChecks(value: unknown): readonly VersionCheck[] | undefined {
  const checks = wholeList(value, readCheck)
  return checks?.length === POST_SHEET_CHECKS.length ? checks : undefined
}

export function readMadeRepairs(value: unknown): readonly Repair[] | undefined {
  const repairs = valueRead(readRepairs(value))
  return repairs?.length ? repairs : undefined
}
