import { type CheckResult, checkedFields, type FieldProblem, fieldsOf, trimmedText } from '../core/parsed.ts'
import { isRecordId } from '../core/record-id.ts'
import { hasHiddenCharacter } from '../people/page.ts'

export const ASSET_MAX_BYTES = 100 * 1024 ** 3
export const FOLDER_NAME_MAX = 60
export const ASSET_NAME_MAX = 200
export const ASSET_DESCRIPTION_MAX = 1000
export const LIBRARY_UPLOAD_LINK_SECONDS = 6 * 24 * 60 * 60
export const DOWNLOAD_LINK_SECONDS = 15 * 60
export const BRAND_FOLDER_NAME = 'Brand'

export const ASSET_TYPES = ['image', 'video', 'audio', 'font', 'document'] as const
export type AssetType = (typeof ASSET_TYPES)[number]

/** The Folders that Vellora makes itself, and the English texts for `t` that they are shown as. */
export const MADE_FOLDER_WORDS: ReadonlyMap<string, string> = new Map([
  [BRAND_FOLDER_NAME, 'Brand'],
  ['Plates', 'Plates'],
  ['Music', 'Music'],
  ['Footage', 'Footage'],
  ['Documents', 'Documents'],
  ['Images', 'Images'],
  ['Video', 'Videos'],
  ['Audio', 'Audio'],
  ['Fonts', 'Fonts'],
  ['Clips', 'Clips'],
])

/** Whether a Folder is the Brand, which every Pipeline uses without linking it. */
export function isBrandFolder(name: string): boolean {
  return name.toLowerCase() === BRAND_FOLDER_NAME.toLowerCase()
}

export type LibraryFolder = {
  readonly id: string
  readonly pageId: string
  readonly name: string
  readonly isBrand: boolean
  /** The Folder it is in; none at the top. */
  readonly parentId?: string
}

export type LibraryAsset = {
  readonly id: string
  readonly pageId: string
  readonly folderId: string
  readonly name: string
  readonly type: AssetType
  readonly size: number
}

export type NameRule = 'required' | 'characters' | 'too_long'
export type NewFolder = { readonly name: string; readonly parentId: string | null }

export function checkNewFolder(
  typed: unknown,
): CheckResult<NewFolder, FieldProblem<keyof NewFolder, NameRule | 'invalid'>> {
  const fields = fieldsOf(typed)
  const name = trimmedText(fields.name)
  const parentId = fields.parentId ?? null
  const isParent = parentId === null || isRecordId(parentId)
  return checkedFields(
    isParent ? { name, parentId } : undefined,
    ['name', nameProblem(name, FOLDER_NAME_MAX)],
    ['parentId', isParent ? undefined : 'invalid'],
  )
}

/** What is wrong with a trimmed name. Names become parts of paths. */
export function nameProblem(name: string, most: number): NameRule | undefined {
  if (name === '') return 'required'
  if (hasHiddenCharacter(name) || /[/\\]/.test(name)) return 'characters'
  return name.length > most ? 'too_long' : undefined
}
