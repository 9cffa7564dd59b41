import { t } from '@vellora/records/core/words.ts'
import type { EndDateChange } from '@vellora/records/pipelines/end-date.ts'
import { useEffect, useMemo, useState } from 'react'
import { Button } from '../kit/controls/Button.tsx'
import { FailedBox } from '../kit/display/StateBoxes.tsx'
import { useNow } from '../kit/state/use-now.ts'
import { pipelineCardView } from '../logic/pipelines/pipelines.ts'
import { BuilderBody, type BuilderProps } from './BuilderBody.tsx'
import { useBuilderSheet } from './BuilderSheet.tsx'
import { NoteUnsavedContext, useUnsavedWords } from './use-builder-edit.ts'

/** Shows an end date or a name that was just saved until the list has caught up. */
export function PipelineBuilder({
  list: listed,
  pipelineId,
  ...rest
}: BuilderProps & { readonly pipelineId: string }) {
  const now = useNow()
  const { unsaved, note } = useUnsavedWords()
  const [ending, setEnding] = useState<EndDateChange>()
  const [renamed, setRenamed] = useState<{ readonly name: string; readonly was: string | undefined }>()

  const entry = listed.pipelines.find(({ id }) => id === pipelineId)
  if (ending && entry?.state === ending.state && entry.endsOn === ending.endsOn) setEnding(undefined)
  if (renamed && entry?.name !== renamed.was) setRenamed(undefined)

  const list = useMemo(() => {
    const saved = { ...ending, ...(renamed && { name: renamed.name }) }
    return {
      ...listed,
      pipelines: listed.pipelines.map(each => (each.id === pipelineId ? { ...each, ...saved } : each)),
    }
  }, [listed, pipelineId, ending, renamed])
  const head = pipelineCardView(list, pipelineId, now)
  if (!head) return <PipelineGone pageName={list.pageName} onClose={rest.onClose} />

  return (
    <NoteUnsavedContext value={note}>
      <BuilderBody
        {...rest}
        {...{ list, head, now, unsaved }}
        onEndDateChanged={changed => {
          setEnding(changed)
          rest.onChanged()
        }}
        onRenamed={name => {
          setRenamed({ name, was: entry?.name })
          rest.onChanged()
        }}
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
