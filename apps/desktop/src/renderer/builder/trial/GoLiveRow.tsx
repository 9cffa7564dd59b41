import type { PipelineFormat } from '@vellora/records/posts/pipeline-format.ts'
import { useState } from 'react'
import { guideTarget } from '../../guides/guide-targets.ts'
import { Button } from '../../kit/controls/Button.tsx'
import { Presence } from '../../kit/motion/Presence.tsx'
import { isolated } from '../../logic/members.ts'
import type { GoLiveView } from '../../logic/pipelines/go-live.ts'
import type { PipelineView } from '../../logic/pipelines/pipelines.ts'
import { goLiveWords, othersBuildStays, stopTrialWords } from '../../logic/pipelines/trial-words.ts'
import type { PipelineActions } from '../../shared/pipelines/pipeline-actions.ts'
import { Question } from './Question.tsx'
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
            data-turns-on=""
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
  readonly head: Pick<PipelineView, 'name' | 'autonomy' | 'format'> & {
    readonly entry: Pick<PipelineView['entry'], 'test'>
  }
  readonly note: string | undefined
  readonly onKeep: () => void
  readonly onGoLive: () => void
}

export function GoLiveDialog({ head, note, onKeep, onGoLive }: GoLiveDialogProps) {
  const { title, line, leave, confirm } = goLiveWords(isolated(head.name), head.autonomy)
  const { test } = head.entry
  const paragraphs = [note, line, test && othersBuildStays(test, head.format)].filter(
    text => text !== undefined,
  )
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
