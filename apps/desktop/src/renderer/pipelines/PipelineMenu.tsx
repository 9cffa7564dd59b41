import { t } from '@vellora/records/core/words.ts'
import type { NamedPipeline } from '@vellora/records/pipelines/pipeline-answers.ts'
import type { PipelinesList } from '@vellora/records/pipelines/pipelines-list.ts'
import { useEffect, useEffectEvent, useState } from 'react'
import type { BuilderTabId } from '../builder/builder-tab-list.ts'
import { Icon } from '../kit/display/Icon.tsx'
import type { IconName } from '../kit/display/icons.ts'
import { type PopupMenuEntry, PopupMenuHolder } from '../kit/layers/PopupMenu.tsx'
import { Presence } from '../kit/motion/Presence.tsx'
import { pipelineStateToast } from '../logic/pipelines/pipeline-state.ts'
import type { PipelineView } from '../logic/pipelines/pipelines.ts'
import { PipelineQuestions } from '../shared/pipelines/PipelineQuestions.tsx'
import {
  usePipelineActions,
  usePipelineCopy,
  usePipelineRename,
} from '../shared/pipelines/pipeline-actions.ts'
import { pageOfList } from '../shared/pipelines/pipelines-list.ts'
import type { Point } from './PipelineCard.tsx'
import { PipelinePropertiesDialog, RenamePipelineDialog } from './PipelineDialogs.tsx'
import { type PipelineMenuId, pipelineMenuEntries } from './pipeline-menu-entries.ts'

export type PipelineMenuEvents = {
  readonly onOpen: (pipelineId: string, tab?: BuilderTabId) => void
  readonly onToast: (text: string) => void
  readonly onChanged: () => void
  readonly onCopied: (copy: NamedPipeline) => void
}

type PipelineMenuProps = PipelineMenuEvents & {
  readonly list: PipelinesList
  readonly head: PipelineView
  /** `undefined` while the menu is closed; a dialog that it opened stays. */
  readonly at: Point | undefined
  readonly onClose: () => void
}

export function PipelineMenu({
  list,
  head,
  at,
  onClose,
  onOpen,
  onToast,
  onChanged,
  onCopied,
}: PipelineMenuProps) {
  const [dialog, setDialog] = useState<'rename' | 'properties'>()
  const common = { pageId: list.pageId, pipelineId: head.id, onStale: onChanged, onToast }
  const actions = usePipelineActions({
    ...common,
    page: pageOfList(list),
    name: head.name,
    entry: head.entry,
    onChanged,
    onDeleted(name) {
      onToast(pipelineStateToast('delete', name))
      onChanged()
    },
  })
  const copy = usePipelineCopy({ ...common, onCopied, onFailed: onToast })
  const rename = usePipelineRename({ ...common, onRenamed: onChanged })
  const unlessBusy = (run: () => void) => (actions.running || copy.copying ? () => {} : run)
  const closeDialog = () => setDialog(undefined)
  // While the menu is open, a colleague's press must not turn Pause into Resume under the pointer.
  const [state, setState] = useState(head.state)
  if (!at && state !== head.state) setState(head.state)

  // Once the Pipeline has left the list, so has an open dialog.
  const noteGone = useEffectEvent(() => {
    if (dialog || (actions.deletion.asking && !actions.running))
      onToast(t('That Pipeline is not there any more.'))
  })
  useEffect(() => () => noteGone(), [])

  const items: Record<PipelineMenuId, readonly [label: string, icon: IconName, run: () => void]> = {
    open: [t('Open'), 'pipeline', () => onOpen(head.id)],
    recipe: [t('Edit Recipe'), 'pen', () => onOpen(head.id, 'recipe')],
    rename: [t('Rename'), 'font', () => setDialog('rename')],
    copy: [t('Copy Pipeline'), 'copy', unlessBusy(copy.copy)],
    pause: [t('Pause'), 'pause', unlessBusy(actions.pause)],
    resume: [t('Resume'), 'play', unlessBusy(actions.resume)],
    properties: [t('Properties'), 'info', () => setDialog('properties')],
    delete: [
      head.state === 'draft' ? t('Delete draft') : t('Delete Pipeline'),
      'trash',
      actions.deletion.ask,
    ],
  }
  const entries = pipelineMenuEntries(state, list.access).map((key): PopupMenuEntry => {
    if (key === 'line') return key
    const [label, icon, run] = items[key]
    return { key, label, icon: <Icon name={icon} />, run, danger: key === 'delete' }
  })

  return (
    <>
      <PopupMenuHolder open={at} label={t('Pipeline menu')} entries={entries} onClose={onClose} />
      <Presence>
        {dialog === 'rename' && (
          <RenamePipelineDialog name={head.name} onRename={rename} onClose={closeDialog} />
        )}
      </Presence>
      <Presence>
        {dialog === 'properties' && (
          <PipelinePropertiesDialog head={head} onOpen={() => onOpen(head.id)} onClose={closeDialog} />
        )}
      </Presence>
      <PipelineQuestions pageId={list.pageId} entry={head.entry} actions={actions} />
    </>
  )
}
