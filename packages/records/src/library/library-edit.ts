import { type CheckResult, checkedFields, type FieldProblem, fieldsOf, typedText } from '../core/parsed.ts'
import { t } from '../core/words.ts'
import { ASSET_NAME_MAX, type NameRule, nameProblem } from './library.ts'

export const ASSET_GONE = 'That Asset is not in the Library any more. Someone may have deleted it.'

const NAME_TEXTS: ReadonlyMap<string, string> = new Map<NameRule, string>([
  ['required', 'Give the Asset a name.'],
  ['too_long', "An Asset's name can be at most {most} characters."],
  ['characters', "An Asset's name cannot hold a slash or a character that shows nothing."],
])

export function checkAssetRename(
  typed: unknown,
): CheckResult<{ readonly name: string }, FieldProblem<'name', NameRule>> {
  const name = typedText(fieldsOf(typed).name).trim()
  return checkedFields({ name }, ['name', nameProblem(name, ASSET_NAME_MAX)])
}

/** Why an Asset was not changed, whichever rule the online service names. */
export function assetEditProblemText({ field, rule }: FieldProblem): string {
  const ofName = field === 'name' ? NAME_TEXTS.get(rule) : undefined
  if (ofName !== undefined) return t(ofName, { most: ASSET_NAME_MAX })
  if (rule === 'same_page') return t('Pick another Page to copy it to.')
  return field === 'folderId'
    ? t('That Folder is not there any more.')
    : t('That is not something Vellora can do with an Asset.')
}
