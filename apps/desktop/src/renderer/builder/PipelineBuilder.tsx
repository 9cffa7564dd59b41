import { t } from '@vellora/records/core/words.ts'
import type { EndDateChange } from '@vellora/records/pipelines/end-date.ts'
import { useEffect } from 'react'
import { Button } from '../kit/controls/Button.tsx'
import { FailedBox } from '../kit/display/StateBoxes.tsx'
import { useLocalCopy } from '../kit/state/use-local-copy.ts'
import { useNow } from '../kit/state/use-now.ts'
import { pipelineCardView } from '../logic/pipelines/pipelines.ts'
import { BuilderBody, type BuilderProps } from './BuilderBody.tsx'
import { useBuilderSheet } from './BuilderSheet.tsx'
import { NoteUnsavedContext, useUnsavedWords } from './use-builder-edit.ts'

/** Shows an end date or a name that was just saved until the list has been read again. */
export function PipelineBuilder({
  list: listed,
  pipelineId,
  ...rest
}: BuilderProps & { readonly pipelineId: string }) {
  const now = useNow()
  const { unsaved, note } = useUnsavedWords()
  const [list, showSaved] = useLocalCopy(listed)
  const head = pipelineCardView(list, pipelineId, now)
  if (!head) return <PipelineGone pageName={list.pageName} onClose={rest.onClose} />

  function noteSaved(change: EndDateChange | { readonly name: string }) {
    showSaved(last => ({
      ...last,
      pipelines: last.pipelines.map(each => (each.id === pipelineId ? { ...each, ...change } : each)),
    }))
    rest.onChanged()
  }

  return (
    <NoteUnsavedContext value={note}>
      <BuilderBody
        {...rest}
        {...{ list, head, now, unsaved }}
        onEndDateChanged={noteSaved}
        onRenamed={name => noteSaved({ name })}
      />
    </NoteUnsavedContext>
  )
}

function PipelineGone({ pageName, onClose }: { readonly pageName: string; readonly onClose: () => void }) {
  const { ready } = useBuilderSheet()
  useEffect(ready, [ready])
  return (
    <FailedBox
      title={t('That Pipeline is not there any more')}
      message={t('Someone removed it from {pageName}.', { pageName })}
    >
      <Button size="sm" onClick={onClose}>
        {t('Back to the Pipelines')}
      </Button>
    </FailedBox>
  )
}
