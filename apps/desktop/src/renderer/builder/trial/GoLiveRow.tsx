import type { PipelineFormat } from '@vellora/records/posts/pipeline-format.ts'
import { useRef, useState } from 'react'
import { guideTarget } from '../../guides/guide-targets.ts'
import { Button } from '../../kit/controls/Button.tsx'
import { Dialog } from '../../kit/layers/Dialog.tsx'
import { Presence } from '../../kit/motion/Presence.tsx'
import { isolated } from '../../logic/members.ts'
import type { GoLiveView } from '../../logic/pipelines/go-live.ts'
import type { PipelineView } from '../../logic/pipelines/pipelines.ts'
import { goLiveWords, stopTrialWords } from '../../logic/pipelines/trial-words.ts'
import type { PipelineActions } from '../../shared/pipelines/pipeline-actions.ts'
import { TrialNoteSwap } from './TrialNote.tsx'

type GoLiveRowProps = {
  readonly view: GoLiveView
  readonly head: PipelineView
  readonly actions: PipelineActions
}

export function GoLiveRow({ view: { goLive, goLiveNote }, head, actions }: GoLiveRowProps) {
  const [asking, setAsking] = useState(false)
  return (
    <>
      {goLive && (
        <div className="trial-row" {...guideTarget('builder.trial')}>
          <Button
            variant="primary"
            size="lg"
            disabled={!goLive.enabled || actions.running !== undefined}
            aria-busy={actions.running === 'go_live'}
            onClick={() => setAsking(true)}
          >
            {goLive.label}
          </Button>
        </div>
      )}
      <Presence>
        {asking && goLive?.enabled && (
          <GoLiveDialog
            head={head}
            note={goLiveNote?.tone === 'muted' ? goLiveNote.text : undefined}
            onKeep={() => setAsking(false)}
            onGoLive={() => {
              setAsking(false)
              actions.goLive()
            }}
          />
        )}
      </Presence>
      <TrialNoteSwap note={goLiveNote} />
    </>
  )
}

type GoLiveDialogProps = {
  readonly head: Pick<PipelineView, 'name' | 'autonomy'>
  readonly note: string | undefined
  readonly onKeep: () => void
  readonly onGoLive: () => void
}

export function GoLiveDialog({ head, note, onKeep, onGoLive }: GoLiveDialogProps) {
  const { title, line, leave, confirm } = goLiveWords(isolated(head.name), head.autonomy)
  const paragraphs = note === undefined ? [line] : [note, line]
  return (
    <Question
      {...{ title, paragraphs, confirm, onKeep }}
      keep={leave}
      variant="primary"
      onConfirm={onGoLive}
    />
  )
}

type StopTrialDialogProps = {
  readonly format: PipelineFormat
  readonly onKeep: () => void
  readonly onStop: () => void
}

export function StopTrialDialog({ format, onKeep, onStop }: StopTrialDialogProps) {
  const { title, body, keep, stop } = stopTrialWords(format)
  return (
    <Question
      {...{ title, keep, onKeep }}
      paragraphs={[body]}
      confirm={stop}
      variant="danger"
      onConfirm={onStop}
    />
  )
}

type QuestionProps = {
  readonly title: string
  readonly paragraphs: readonly string[]
  readonly keep: string
  readonly confirm: string
  readonly variant: 'primary' | 'danger'
  readonly onKeep: () => void
  readonly onConfirm: () => void
}

function Question({
  title,
  paragraphs: [first, ...rest],
  keep,
  confirm,
  variant,
  onKeep,
  onConfirm,
}: QuestionProps) {
  const keepButton = useRef<HTMLButtonElement>(null)
  return (
    <Dialog
      title={title}
      text={first}
      initialFocus={keepButton}
      onClose={onKeep}
      foot={
        <>
          <Button ref={keepButton} onClick={onKeep}>
            {keep}
          </Button>
          <Button variant={variant} onClick={onConfirm}>
            {confirm}
          </Button>
        </>
      }
    >
      {rest.length > 0 &&
        rest.map(text => (
          <p key={text} className="vl-muted">
            {text}
          </p>
        ))}
    </Dialog>
  )
}
