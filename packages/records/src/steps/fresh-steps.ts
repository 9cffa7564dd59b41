import {
  checkedValue,
  fieldsOf,
  isNumber,
  isOneOf,
  isText,
  jsonText,
  type ReadResult,
} from '../core/parsed.ts'
import { otherSettings, type WrittenStep, writesOther } from '../recipes/step-settings.ts'
import { type Cut, readCutList } from './cut-list.ts'

export const MEMBER_FILES_ACTION = 'member_files'
export const CUT_FOOTAGE_ACTION = 'cut_footage'
export const GENERAL_DRAWING_ACTION = 'general_drawing'
/** How far apart the stills of a video may be. */
export const STILLS_SECONDS = { min: 1, max: 120 } as const

/** The kinds of files that a Pipeline's Linked assets hold. */
export const MEMBER_FILE_KINDS = ['videos', 'pictures', 'logo', 'music', 'song', 'texts'] as const
export type MemberFileKind = (typeof MEMBER_FILE_KINDS)[number]

export type MemberFilesStep = { readonly linked: MemberFileKind; readonly stills?: number }

/** The footage's folder, and the cuts or the file that holds them. */
export type CutFootageStep =
  | { readonly footage: string; readonly cuts: readonly Cut[] }
  | { readonly footage: string; readonly cutList: string }

export function parseMemberFilesStep({
  settings: written,
  reads = [],
}: WrittenStep): ReadResult<MemberFilesStep> {
  const settings = fieldsOf(written)
  const { linked, stills } = settings
  const { min, max } = STILLS_SECONDS
  const isStills = isNumber(stills) && stills >= min && stills <= max
  const step = isOneOf(MEMBER_FILE_KINDS, linked) ? { linked, ...(isStills && { stills }) } : undefined
  return checkedValue(step, [
    ...unknownSettings(settings, ['linked', 'stills'], "bringing the Member's files"),
    !step &&
      `needs settings.linked, the kind of the Member's files it brings, one of ${MEMBER_FILE_KINDS.join(', ')} (it has ${jsonText(linked)}).`,
    stills !== undefined &&
      !isStills &&
      `has settings.stills ${jsonText(stills)}; it is the seconds between two stills of a video, from ${min} to ${max}.`,
    reads.length > 0 &&
      "reads nothing: the files it brings are the Member's, from the Pipeline's Linked assets.",
  ])
}

export function parseCutFootageStep({
  settings: written,
  reads = [],
  writes,
}: WrittenStep): ReadResult<CutFootageStep> {
  const settings = fieldsOf(written)
  const { footage, cutList, cuts } = settings
  const isRead = (path: unknown): path is string => isText(path) && reads.includes(path)
  const hasBoth = cuts !== undefined && cutList !== undefined
  const read = cuts === undefined || hasBoth ? undefined : readCutList(cuts)
  const cutBy = read?.ok ? { cuts: read.value } : isRead(cutList) && { cutList }
  const step = isRead(footage) && cutBy ? { footage, ...cutBy } : undefined
  const expected = read?.ok ? 1 : 2
  return checkedValue(step, [
    ...unknownSettings(settings, ['footage', 'cutList', 'cuts'], 'cutting the footage'),
    !isRead(footage) &&
      `needs settings.footage, the folder of the Member's footage, as one of the paths it reads (it has ${jsonText(footage)}).`,
    hasBoth && 'has both cuts and a cutList; it cuts by one of them.',
    ...(read?.ok === false ? read.problems : []).map(
      problem => `has settings.cuts that cannot be cut by: ${problem}`,
    ),
    cuts === undefined &&
      !isRead(cutList) &&
      `needs settings.cutList, the cut list an earlier AI step wrote, as one of the paths it reads, or the cuts written in settings.cuts (it has ${jsonText(cutList)}).`,
    writesOther(writes, '.mp4') &&
      `writes "${writes}", but the cuts are one clip, so the file it writes must end in .mp4.`,
    reads.length !== expected &&
      `reads ${expected === 2 ? 'the footage and the cut list' : 'the footage'}, and nothing else (it reads ${reads.length}).`,
  ])
}

export function parseGeneralDrawingStep({
  settings,
  writes,
}: WrittenStep): ReadResult<{ readonly action: typeof GENERAL_DRAWING_ACTION }> {
  return checkedValue({ action: GENERAL_DRAWING_ACTION }, [
    ...unknownSettings(fieldsOf(settings), [], 'the general Drawing'),
    writesOther(writes, '.mp4') &&
      `writes "${writes}", but the general Drawing makes the Post's video, so the file it writes must end in .mp4.`,
  ])
}

/** Whether a step, which may be written by anybody, is the general Drawing. */
export function isGeneralDrawing(step: unknown): boolean {
  return fieldsOf(fieldsOf(step).settings).action === GENERAL_DRAWING_ACTION
}

function unknownSettings(
  settings: Readonly<Record<string, unknown>>,
  known: readonly string[],
  what: string,
): readonly string[] {
  const only = known.join(', ') || 'action'
  return otherSettings(settings, ['action', ...known]).map(
    name => `has the setting "${name}", which ${what} does not take (only ${only}).`,
  )
}
