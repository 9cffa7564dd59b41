import { t } from '@vellora/records/core/words.ts'
import { PIPELINE_NAME_MAX } from '@vellora/records/pipelines/pipeline.ts'
import { exampleName } from '@vellora/records/recipes/examples.ts'
import { Fragment, type ReactNode, useRef, useState } from 'react'
import { Button } from '../kit/controls/Button.tsx'
import { Field } from '../kit/controls/Field.tsx'
import { Dialog } from '../kit/layers/Dialog.tsx'
import type { PipelineView } from '../logic/pipelines/pipelines.ts'
import { AutonomyChip, ChannelMarks, PipelineStateChip } from '../shared/pipelines/PipelineFacts.tsx'
import type { RenamePipeline } from '../shared/pipelines/pipeline-actions.ts'
import { useOneAtATime } from '../shared/use-one-at-a-time.ts'
import './PipelineDialogs.css'

type RenameProps = { readonly name: string; readonly onRename: RenamePipeline; readonly onClose: () => void }

export function RenamePipelineDialog({ name, onRename, onClose }: RenameProps) {
  const field = useRef<HTMLInputElement>(null)
  const [typed, setTyped] = useState(name)
  const [problem, setProblem] = useState<string>()
  const { running, run } = useOneAtATime<'rename'>()
  const busy = running !== undefined
  const isNew = typed.trim() !== '' && typed.trim() !== name

  async function rename() {
    setProblem(undefined)
    const words = await onRename(typed)
    if (words === null) onClose()
    else setProblem(words)
  }

  return (
    <Dialog
      title={t('Rename Pipeline')}
      text={t('Its Posts, Recipe and Stats stay as they are.')}
      busy={busy}
      initialFocus={field}
      onClose={onClose}
      onSubmit={() => isNew && void run('rename', rename)}
      foot={
        <>
          <Button variant="ghost" disabled={busy} onClick={onClose}>
            {t('Cancel')}
          </Button>
          <Button type="submit" variant="primary" disabled={busy || !isNew}>
            {t('Rename')}
          </Button>
        </>
      }
    >
      <Field
        ref={field}
        label={t('Pipeline name')}
        value={typed}
        error={problem && <span role="alert">{problem}</span>}
        dir="auto"
        maxLength={PIPELINE_NAME_MAX}
        autoComplete="off"
        spellCheck={false}
        readOnly={busy}
        onFocus={event => event.currentTarget.select()}
        onChange={event => setTyped(event.currentTarget.value)}
      />
    </Dialog>
  )
}

type PropertiesProps = {
  readonly head: PipelineView
  readonly onOpen: () => void
  readonly onClose: () => void
}

export function PipelinePropertiesDialog({ head, onOpen, onClose }: PropertiesProps) {
  const { recipeExample, builtFresh, posts, publishedPosts, goal } = head.entry
  const rows: readonly { readonly label: string; readonly value: ReactNode }[] = [
    { label: t('State'), value: <PipelineStateChip of={head} /> },
    { label: t('Format'), value: head.formatName },
    { label: t('Makes'), value: recipeExample && !builtFresh && exampleName(recipeExample) },
    { label: t('Autonomy'), value: <AutonomyChip of={head} /> },
    {
      label: t('Channels'),
      value: head.channels.length === 0 ? t('None yet') : <ChannelMarks channels={head.channels} named />,
    },
    { label: t('Cadence'), value: head.cadenceLine },
    { label: t('Ends'), value: head.ends },
    { label: t('Next Posts'), value: posts.length },
    { label: t('Posts published'), value: publishedPosts },
    { label: t('Goal'), value: goal.trim() && <bdi>{goal}</bdi> },
  ]
  return (
    <Dialog
      wide
      title={<bdi>{head.name}</bdi>}
      text={t('Properties')}
      onClose={onClose}
      foot={
        <>
          <Button
            onClick={() => {
              onClose()
              onOpen()
            }}
          >
            {t('Open')}
          </Button>
          <Button variant="primary" onClick={onClose}>
            {t('Close')}
          </Button>
        </>
      }
    >
      <dl className="pipeline-properties">
        {rows
          .filter(({ value }) => value)
          .map(({ label, value }) => (
            <Fragment key={label}>
              <dt>{label}</dt>
              <dd>{value}</dd>
            </Fragment>
          ))}
      </dl>
    </Dialog>
  )
}
