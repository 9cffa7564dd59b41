import { t } from '@vellora/records/core/words.ts'
import type { TrialPost } from '@vellora/records/pipelines/trial-post.ts'
import { useState } from 'react'
import { Button } from '../../kit/controls/Button.tsx'
import { Presence } from '../../kit/motion/Presence.tsx'
import { answered } from '../../kit/state/reader.ts'
import type { MakingWords } from '../../logic/pipelines/go-live.ts'
import { usePostSheetOpener } from '../../shared/posts/post-sheet-opener.ts'
import { useOneAtATime } from '../../shared/use-one-at-a-time.ts'
import type { PanelProps } from '../builder.ts'
import { StopTrialDialog } from './GoLiveRow.tsx'
import { TrialMakingSteps } from './TrialTile.tsx'

type TrialMakingProps = PanelProps & {
  readonly post: TrialPost
  readonly words: MakingWords
  readonly onStopped: () => void
}

/** A test Post on its way, with how to look at it and how to stop it. */
export function TrialMaking({ builder: { list, head, toast }, post, words, onStopped }: TrialMakingProps) {
  const { open } = usePostSheetOpener()
  const [isAsking, setAsking] = useState(false)
  const { running, run } = useOneAtATime<'stop'>()

  async function stop() {
    setAsking(false)
    const answer = await answered(() => window.vellora.making.stopTrial(list.pageId, head.id, head.format))
    if (!answer.ok) toast(answer.message)
    onStopped()
  }

  return (
    <>
      <div role="status">
        <b className="vl-strong">{words.title}</b>
        <p className="vl-small vl-muted">{words.detail}</p>
      </div>
      <TrialMakingSteps post={post} pageId={list.pageId} pipelineId={head.id} />
      {words.way && (
        <div className="trial-row">
          <Button size="sm" onClick={() => open(list.pageId, post.id)}>
            {words.way}
          </Button>
          {words.stop && (
            <Button
              size="sm"
              variant="ghost"
              disabled={running !== undefined}
              onClick={() => setAsking(true)}
            >
              {running ? t('Stopping…') : words.stop}
            </Button>
          )}
        </div>
      )}
      <Presence>
        {isAsking && (
          <StopTrialDialog
            format={head.format}
            onKeep={() => setAsking(false)}
            onStop={() => void run('stop', stop)}
          />
        )}
      </Presence>
    </>
  )
}
