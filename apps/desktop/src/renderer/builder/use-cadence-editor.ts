/*
 * Holds an unsaved edit of a Pipeline's Cadence and works out from it the planned slots, the
 * problems, the bar's line and the X warning. The edit itself lives in useDraft: row changes go
 * through cadenceRowEdits into draft.edit, and the next render derives the rest from the resulting
 * rows. A save sends the new Cadence together with the stored one it was based on. When it
 * succeeds, the remembered fit is dropped, a toast names the Pipeline, and the stored Cadence goes
 * back to the draft.
 */
import { t } from '@vellora/records/core/words.ts'
import type { Cadence } from '@vellora/records/pipelines/cadence/cadence.ts'
import {
  type CadenceEditProblem,
  cadenceEditProblems,
  sameCadence,
} from '@vellora/records/pipelines/cadence/cadence-edit.ts'
import {
  postsKeepingOldTimes,
  postsTheCadenceRemoves,
} from '@vellora/records/pipelines/cadence/cadence-posts.ts'
import { cadenceRefusalText, type SavedCadence } from '@vellora/records/pipelines/cadence/cadence-save.ts'
import { slotsUntilEnd } from '@vellora/records/pipelines/cadence/slots-a-month.ts'
import type { PipelinesList } from '@vellora/records/pipelines/pipelines-list.ts'
import { useMemo, useState } from 'react'
import { answered } from '../kit/state/reader.ts'
import { type CadenceChannel, type PlannedSlotRow, plannedSlotRows } from '../logic/pipelines/cadence.ts'
import type { PipelineView } from '../logic/pipelines/pipelines.ts'
import { cadenceBarWords, cadenceSavedWords } from '../logic/pipelines/saved-words.ts'
import { type XFit, type XWarning, xAllowanceWarning } from '../logic/pipelines/x-allowance.ts'
import { runListedAction } from '../shared/listed-action.ts'
import { pageOfList } from '../shared/pipelines/pipelines-list.ts'
import { type CadenceRowChange, cadenceRowEdits, fitRowsToChannels } from './cadence-rows.ts'
import { type BarLine, useDraft } from './use-draft.ts'

export type CadenceEditor = {
  readonly rows: Cadence
  readonly channels: readonly CadenceChannel[]
  readonly slots: readonly PlannedSlotRow[]
  /**
   * Empty while nothing is edited. A problem's row is an index into rows, or null when it belongs
   * to no single row.
   */
  readonly problems: readonly CadenceEditProblem[]
  readonly dirty: boolean
  readonly moved: boolean
  readonly saving: boolean
  readonly bar: BarLine
  readonly canSave: boolean
  readonly xWarning: XWarning | null
  readonly fitToLimit: () => void
  readonly change: (index: number, change: CadenceRowChange) => void
  readonly add: () => void
  readonly remove: (index: number) => void
  readonly discard: () => void
  readonly save: () => Promise<boolean>
}

/**
 * Shared with the Channel picker, so both editors of a Pipeline take the same list, entry and
 * callbacks.
 */
export type EditorDeps = {
  readonly list: PipelinesList
  readonly head: PipelineView
  readonly onChanged: () => void
  readonly onToast: (text: string) => void
}

export function useCadenceEditor({
  list,
  head,
  now,
  onChanged,
  onToast,
}: EditorDeps & { readonly now: number }): CadenceEditor {
  const { pageId, pageTimeZone } = list
  const { channels, endsOn, posts } = head.entry
  const channelIds = channels.map(({ id }) => id)
  // The last fit that was applied. Its text shows in the bar only while the rows still equal its
  // Cadence, so one further change hides it.
  const [fit, setFit] = useState<XFit>()
  const draft = useDraft<Cadence, SavedCadence>({
    list,
    listed: head.entry.cadence,
    same: sameCadence,
    // Runs on the held edit at each render, because the Pipeline's Channels can change while the
    // edit is open.
    fit: rows => fitRowsToChannels(rows, channelIds),
    send: (basedOn, cadence) =>
      answered(
        () =>
          runListedAction('save_cadence', pageOfList(list), () =>
            window.vellora.pipelines.saveCadence(pageId, head.id, { basedOn, cadence }),
          ),
        value => t('Vellora could not save the Cadence: {problem}', { problem: value }),
      ),
    notSaved: t('The Cadence was not saved.'),
    onSaved({ cadence, removedPosts }) {
      setFit(undefined)
      onToast(cadenceSavedWords(head.name, removedPosts))
      return cadence
    },
    onChanged,
  })
  const { value: rows, dirty, moved, saving } = draft
  const { problems, slots } = useMemo(() => {
    // Built again in here, since channelIds is a new array at each render and would defeat the
    // memo as a dependency.
    const ids = channels.map(({ id }) => id)
    const problems = dirty ? cadenceEditProblems(rows, ids) : []
    // Rows with a problem of their own stay out of the plan: of three rows with a problem at index
    // 1, rows 0 and 2 are planned. A problem whose row is null matches no index and drops nothing.
    const cadence = rows.filter((_, index) => problems.every(({ row }) => row !== index))
    const plan = { pageTimeZone, channels, cadence, endsOn, posts, isEdited: dirty }
    return { problems, slots: plannedSlotRows(plan, now) }
  }, [dirty, rows, pageTimeZone, channels, endsOn, posts, now])
  const canSave = dirty && !moved && problems.length === 0 && !saving
  const isEnded = head.state === 'ended'
  const { xAllowance } = list
  const xWarning = useMemo(() => {
    // Disconnected Channels don't count towards the X allowance.
    const reached = channels.filter(({ state }) => state !== 'disconnected')
    const platforms = reached.map(({ platform }) => platform)
    const slotsLeft = slotsUntilEnd({ pageTimeZone, channelIds: [], cadence: rows, endsOn }, now)
    return isEnded ? null : xAllowanceWarning(rows, platforms, xAllowance, slotsLeft)
  }, [isEnded, xAllowance, rows, pageTimeZone, channels, endsOn, now])

  function barLine(): BarLine {
    // One line at a time: a failed save comes first, then a Cadence that was changed elsewhere,
    // then the first problem in the rows.
    const problem = draft.problem ?? (moved ? cadenceRefusalText('stale') : problems.map(problemLine)[0])
    if (problem !== undefined) return { text: problem, isProblem: true }
    const plan = { pageTimeZone, channelIds, cadence: rows, endsOn }
    // Without an edit no Posts are handed over, so the bar doesn't announce removals for a Cadence
    // that is already stored.
    const touched = dirty ? posts : []
    const isAutopilot = head.autonomy === 'autopilot'
    const text = cadenceBarWords({
      removed: postsTheCadenceRemoves(plan, touched, now).length,
      kept: postsKeepingOldTimes(plan, head.entry.cadence, touched, now, isAutopilot),
      isAutopilot,
      fit: fit && sameCadence(rows, fit.cadence) ? fit.text : undefined,
    })
    return { text, isProblem: false }
  }

  return {
    ...{ rows, channels, slots, problems, dirty, moved, saving, canSave, xWarning },
    bar: barLine(),
    fitToLimit() {
      const fitted = xWarning?.fit
      if (!fitted) return
      // Replaces all the rows at once. The fit is remembered beside it, so that the bar can say
      // what was done.
      draft.edit(() => fitted.cadence)
      setFit(fitted)
    },
    change: (index, change) => draft.edit(last => cadenceRowEdits.change(last, index, change)),
    add: () => draft.edit(cadenceRowEdits.add),
    remove: index => draft.edit(last => cadenceRowEdits.remove(last, index)),
    discard() {
      setFit(undefined)
      draft.discard()
    },
    // Stricter than the draft's own check, which knows nothing of problems in the rows. When
    // saving is not possible, it answers false and sends nothing.
    save: async () => canSave && draft.save(),
  }
}

function problemLine({ row, text }: CadenceEditProblem): string {
  // Rows count from 0 here and from 1 for the reader: index 0 becomes "Row 1".
  return row === null ? text : t('Row {row}: {text}', { row: row + 1, text })
}
