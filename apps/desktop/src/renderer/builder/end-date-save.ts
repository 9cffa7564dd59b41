import { t } from '@vellora/records/core/words.ts'
import type { EndDateChange, EndDateRule } from '@vellora/records/pipelines/end-date.ts'
import { useState } from 'react'
import { answered } from '../kit/state/reader.ts'
import { endDateWords } from '../logic/pipelines/pipeline-card-body.ts'
import type { EndDateAction } from '../logic/pipelines/pipeline-state.ts'
import { endDateToast } from '../logic/pipelines/saved-words.ts'
import { useOneAtATime } from '../shared/use-one-at-a-time.ts'
import type { EditorDeps } from './use-cadence-editor.ts'

/** The refusals that show the list to be out of date. */
const STALE: readonly EndDateRule[] = ['changed', 'ended', 'not_ended']

export type EndDateEdit = {
  /** What the open dialog does; `undefined` while it is closed. */
  readonly action: EndDateAction | undefined
  readonly busy: boolean
  readonly problem: string | undefined
  readonly open: () => void
  readonly close: () => void
  /** Null takes the end date away. Resolves to whether it was saved. */
  readonly save: (endsOn: string | null) => Promise<boolean>
}

type EndDateDeps = EditorDeps & { readonly onEndDateChanged: (changed: EndDateChange) => void }

export function useEndDateEdit({
  list,
  head,
  onChanged,
  onToast,
  onEndDateChanged,
}: EndDateDeps): EndDateEdit {
  const [dialog, setDialog] = useState<{ readonly action: EndDateAction; readonly problem?: string }>()
  const { running, run } = useOneAtATime<EndDateAction>()

  async function saveEndDate(action: EndDateAction, endsOn: string | null): Promise<boolean> {
    const notSaved = (problem: string) => {
      setDialog({ action, problem: problem || t('The end date was not changed.') })
      return false
    }
    setDialog({ action })
    const answer = await answered(
      () =>
        window.vellora.pipelines[action === 'restart' ? 'restart' : 'setEndDate'](
          list.pageId,
          head.id,
          endsOn,
        ),
      value => t('Vellora could not change the end date: {problem}', { problem: value }),
    )
    if (!answer.ok) return notSaved(answer.message)
    if ('refused' in answer.value) {
      if (STALE.includes(answer.value.refused)) onChanged()
      return notSaved(answer.value.text)
    }
    const { changed } = answer.value
    setDialog(undefined)
    onEndDateChanged(changed)
    onToast(
      endDateToast(
        action,
        head.name,
        changed.endsOn && endDateWords(changed.endsOn, Date.now(), list.pageTimeZone),
      ),
    )
    return true
  }

  return {
    action: dialog?.action,
    busy: running !== undefined,
    problem: dialog?.problem,
    open: () => setDialog({ action: head.state === 'ended' ? 'restart' : 'set' }),
    close: () => setDialog(undefined),
    save: async endsOn =>
      (dialog && (await run(dialog.action, () => saveEndDate(dialog.action, endsOn)))) ?? false,
  }
}
