import { entryAccess } from '../../actions/action-list.ts'
import {
  type CheckResult,
  type FieldProblem,
  fieldsOf,
  isCount,
  isRecord,
  isTime,
  type ReadResult,
  unreadable,
} from '../../core/parsed.ts'
import { isRecordId } from '../../core/record-id.ts'
import { ifGiven, optional, type Read, readerOf, wholeListOf } from '../../core/shape.ts'
import { t } from '../../core/words.ts'
import { isSpentByTool } from '../../costs/spent-by-tool.ts'
import { type Cadence, checkCadence } from './cadence.ts'

export const SAVE_CADENCE_ACCESS = entryAccess('save_cadence')

/** A changed Cadence, and the one it was made from, so that nobody's save is lost. */
export type CadenceSave = {
  readonly basedOn: Cadence
  readonly cadence: Cadence
  /** When the Cadence was saved that this one puts back: the Posts that only that one brought go with it. */
  readonly undoes?: string
}

type CadenceField = 'basedOn' | 'cadence'

export type CadenceSaveProblem = FieldProblem<CadenceField, 'required' | 'invalid'> & {
  readonly text?: string
}

const readKeptPost = readerOf({ id: isRecordId, slotAt: isTime })

/** What came of a save, beside the Cadence. */
const readSaveEffects = readerOf({
  removedPosts: isCount,
  savedAt: optional(isTime),
  /** Of a Cadence that was put back: how many of the Posts that it had brought went, and those that stay. */
  takenBack: optional(isCount),
  stay: ifGiven(wholeListOf(readKeptPost)),
  /** What had been paid for those that went. */
  spent: optional(isSpentByTool),
})

export type SavedCadence = Read<typeof readSaveEffects> & { readonly cadence: Cadence }

export type CadenceRefusal = 'stale' | 'unchanged'

/** Holds a save to its form. Without Channel ids, the Channels that the Cadence itself names are taken as known. */
export function checkCadenceSaveBody(
  typed: { readonly basedOn?: unknown; readonly cadence?: unknown; readonly undoes?: unknown },
  channelIds?: readonly string[],
): CheckResult<CadenceSave, CadenceSaveProblem> {
  const basedOn = checkSaved('basedOn', typed.basedOn, namedChannels(typed.basedOn))
  const cadence = checkSaved('cadence', typed.cadence, channelIds ?? namedChannels(typed.cadence))
  if (basedOn.ok && cadence.ok) {
    const undoes = isTime(typed.undoes) && { undoes: typed.undoes }
    return { ok: true, value: { basedOn: basedOn.value, cadence: cadence.value, ...undoes } }
  }
  return { ok: false, problems: [basedOn, cadence].flatMap(checked => (checked.ok ? [] : checked.problems)) }
}

export function cadenceSaveProblemText(problem: CadenceSaveProblem): string {
  if (problem.text !== undefined) return problem.text
  return problem.field === 'basedOn'
    ? t('The Cadence edit does not say which Cadence it was made from.')
    : t('The Cadence edit has no Cadence in it.')
}

export function cadenceRefusalText(code: CadenceRefusal): string {
  return code === 'stale'
    ? t(
        'Someone saved this Cadence since you opened it, so your change was not saved. Discard it to see their Cadence, then make the change again.',
      )
    : t('Nothing in the Cadence is different, so there is nothing to save.')
}

/** The online service's answer to a save. */
export function readSavedCadence(body: unknown): ReadResult<SavedCadence> {
  const { cadence } = fieldsOf(body)
  const checked = checkCadence(cadence, namedChannels(cadence))
  const effects = readSaveEffects(body)
  return checked.ok && effects
    ? { ok: true, value: { ...effects, cadence: checked.value } }
    : unreadable(t("The online service's answer is not a saved Cadence."))
}

/** The Channels that a typed Cadence gives times of their own. */
export function namedChannels(typed: unknown): readonly string[] {
  if (!Array.isArray(typed)) return []
  const entries = typed.flatMap((row: unknown): readonly unknown[] =>
    isRecord(row) && Array.isArray(row.channelTimes) ? row.channelTimes : [],
  )
  const named = entries.flatMap(entry =>
    isRecord(entry) && typeof entry.channelId === 'string' ? [entry.channelId] : [],
  )
  return [...new Set(named)]
}

function checkSaved(
  field: CadenceField,
  typed: unknown,
  channelIds: readonly string[],
): CheckResult<Cadence, CadenceSaveProblem> {
  if (typed === undefined) return { ok: false, problems: [{ field, rule: 'required' }] }
  const checked = checkCadence(typed, channelIds)
  if (checked.ok) return checked
  const [first] = checked.problems
  const text = t('{part} is not right ({field}: {rule}).', {
    part: field === 'basedOn' ? t('The Cadence it was made from') : t('The Cadence'),
    field: first?.field ?? '',
    rule: first?.rule ?? '',
  })
  return { ok: false, problems: [{ field, rule: 'invalid', text }] }
}
