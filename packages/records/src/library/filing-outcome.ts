import { joinedWithAnd, nameInSentence } from '../core/joined-words.ts'
import { type CheckResult, checkedFields, type FieldProblem, fieldsOf } from '../core/parsed.ts'
import { isRecordId } from '../core/record-id.ts'
import { t, tn } from '../core/words.ts'

/** The most Assets, and the most Folders, that the online service takes back in one request. */
export const UNDO_FILING_IDS_MAX = 50

/** A folder of a phone's photos may hold hundreds that can't be opened. */
const MOST_NAMED = 5

/** What became of a drop. */
export type FilingOutcome = {
  readonly filed: readonly {
    readonly folderName: string
    readonly newFolder: boolean
    readonly name?: string
    readonly isUnreadable?: true
    readonly isCutOff?: true
  }[]
  readonly notFiled: readonly { readonly problem: string }[]
  readonly cancelled?: boolean
}

/** What a filing added, to be taken back. */
export type UndoFiling = { readonly assetIds: readonly string[]; readonly folderIds: readonly string[] }
export type UndoFilingProblem = FieldProblem<keyof UndoFiling, 'invalid' | 'too_long' | 'required'>

/** What a Member is told after a drop, and whether it can be undone. */
export function describeFiling({ filed, notFiled, cancelled }: FilingOutcome): {
  readonly text: string
  readonly canUndo: boolean
} {
  const canUndo = filed.length > 0
  if (cancelled) return { text: cancelledText(filed.length), canUndo }
  const first = notFiled[0]?.problem ?? ''
  if (canUndo) {
    const texts = [filedText(filed), unreadableText(filed), notFiledText(notFiled.length, first)]
    return { text: texts.filter(Boolean).join(' '), canUndo }
  }
  return { text: notFiled.length > 1 ? t('Nothing was filed. {first}', { first }) : first, canUndo }
}

/** The ids to take back, each once. */
export function checkUndoFiling(
  typed: unknown,
  most = UNDO_FILING_IDS_MAX,
): CheckResult<UndoFiling, UndoFilingProblem> {
  const fields = fieldsOf(typed)
  const assetIds = readIds(fields.assetIds)
  const folderIds = readIds(fields.folderIds)
  const isNothing = assetIds?.length === 0 && folderIds?.length === 0
  return checkedFields(
    assetIds && folderIds && { assetIds, folderIds },
    ['assetIds', isNothing ? 'required' : idsProblem(assetIds, most)],
    ['folderIds', idsProblem(folderIds, most)],
  )
}

function cancelledText(left: number): string {
  if (left === 0) return t('Upload cancelled. Nothing was added.')
  return tn(
    left,
    'Upload cancelled, but Vellora could not take back the 1 file already added. Press Undo to try again.',
    'Upload cancelled, but Vellora could not take back the {count} files already added. Press Undo to try again.',
  )
}

function filedText(filed: FilingOutcome['filed']): string {
  const folders = new Set(
    filed.map(({ folderName, newFolder }) =>
      newFolder ? t('{folderName} (new Folder)', { folderName }) : folderName,
    ),
  )
  return t('The agent filed {assets} into {folders}.', {
    assets: tn(filed.length, '1 Asset', '{count} Assets'),
    folders: joinedWithAnd([...folders]),
  })
}

/** Names what was filed and Posts can't use: pictures that can't be opened, and videos that were cut off. */
export function unreadableText(filed: FilingOutcome['filed']): string {
  return [unopenedText(filed), cutOffText(filed)].filter(Boolean).join(' ')
}

function cutOffText(filed: FilingOutcome['filed']): string {
  const names = filed.flatMap(({ isCutOff, name = '' }) => (isCutOff ? nameInSentence(name) : []))
  if (names.length === 0) return ''
  return tn(
    names.length,
    "Vellora can't play {names} to its end: it may not have been copied whole. Copy it again, and add it again.",
    "Vellora can't play {names} to their ends: they may not have been copied whole. Copy them again, and add them again.",
    { names: someNames(names) },
  )
}

function unopenedText(filed: FilingOutcome['filed']): string {
  const unreadable = filed.filter(({ isUnreadable }) => isUnreadable)
  const [first] = unreadable
  if (!first) return ''
  return unreadable.length === 1
    ? t('Vellora can\'t open "{name}", so no Post will show it. Add it as a JPEG or a PNG.', {
        name: first.name ?? '',
      })
    : t("Vellora can't open {names}, so no Post will show them. Add them as JPEG or PNG.", {
        names: someNames(unreadable.map(({ name = '' }) => nameInSentence(name))),
      })
}

function someNames(names: readonly string[]): string {
  const more = names.length - MOST_NAMED
  if (more <= 0) return joinedWithAnd(names)
  return t('{names} and {more} more', { names: names.slice(0, MOST_NAMED).join(', '), more })
}

function notFiledText(length: number, first: string): string {
  return length > 1 ? t('{length} items were not filed. {first}', { length, first }) : first
}

function readIds(value: unknown): readonly string[] | undefined {
  if (value === undefined) return []
  const ids: readonly unknown[] | undefined = Array.isArray(value) ? Array.from(value) : undefined
  return ids?.every(isRecordId) ? [...new Set(ids)] : undefined
}

function idsProblem(ids: readonly string[] | undefined, most: number): 'invalid' | 'too_long' | undefined {
  if (!ids) return 'invalid'
  return ids.length > most ? 'too_long' : undefined
}
