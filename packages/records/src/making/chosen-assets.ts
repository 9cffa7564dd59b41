import { isNotBlank, isRecord, type ReadResult, unreadable } from '../core/parsed.ts'
import { isRecordId } from '../core/record-id.ts'
import { t } from '../core/words.ts'

export const MOST_CHOSEN_ASSETS = 20
const CHOSEN_ASSET_NAME_MAX = 200

/** An Asset of the Library that a step chose to use. */
export type ChosenAsset = { readonly id: string; readonly name: string }

export function readChosenAssets(value: unknown): ReadResult<readonly ChosenAsset[]> {
  if (!Array.isArray(value)) return unreadable(t('The chosen Assets are not a list.'))
  const { length } = value
  if (length > MOST_CHOSEN_ASSETS) {
    return unreadable(
      t('A step chose {count} Assets, and at most {most} are kept.', {
        count: length,
        most: MOST_CHOSEN_ASSETS,
      }),
    )
  }
  const problems: string[] = []
  const assets: ChosenAsset[] = []
  for (const [index, entry] of value.entries()) {
    const label = t('Chosen Asset {number}', { number: index + 1 })
    if (!isRecord(entry)) {
      problems.push(t('{label} is not an object with an id and a name.', { label }))
      continue
    }
    const { id, name } = entry
    if (!isRecordId(id)) problems.push(t('{label} has no id that an Asset has.', { label }))
    else if (assets.some(asset => asset.id === id)) {
      problems.push(t('{label} is the Asset {id} again.', { label, id }))
    }
    if (!isNotBlank(name)) problems.push(t('{label} has no name.', { label }))
    else if (name.length > CHOSEN_ASSET_NAME_MAX) {
      problems.push(
        t('{label} has a name of more than {most} characters.', {
          label,
          most: CHOSEN_ASSET_NAME_MAX,
        }),
      )
    }
    if (typeof id === 'string' && typeof name === 'string') assets.push({ id, name })
  }
  return problems.length > 0 ? { ok: false, problems } : { ok: true, value: assets }
}
