import type { MyPage } from '@vellora/records/people/my-pages.ts'
import type { TrialPost } from '@vellora/records/pipelines/trial-post.ts'
import type { PipelineFormat } from '@vellora/records/posts/pipeline-format.ts'
import { Badge } from '../../kit/controls/Chip.tsx'
import { MakingStepsHead, MakingStepsRows } from '../../making/MakingStepsList.tsx'
import { postMakingLists } from '../../making/making-lists.ts'
import { usePostMakingPlan } from '../../making/making-plan.ts'
import { useMakingClock, useMakingEvent } from '../../making/making-progress-store.ts'
import { PostThumbnail } from '../../shared/posts/PostThumbnail.tsx'

type TrialTileProps = {
  readonly post: TrialPost
  readonly page: MyPage
  readonly format: PipelineFormat
  readonly badge: string
  readonly title: string
  readonly detail: string
  /** A button beside the tile does the same by keyboard. */
  readonly onOpen?: (from: HTMLElement) => void
}

export function TrialTile({ post, page, format, badge, title, detail, onOpen }: TrialTileProps) {
  return (
    // biome-ignore lint/a11y: the button beside it opens the Post by keyboard
    <div
      className="slot-tile trial-tile"
      data-opens-post={onOpen && ''}
      data-presses={onOpen && ''}
      onClick={event => onOpen?.(event.currentTarget)}
    >
      <PostThumbnail
        className="slot-picture"
        size="small"
        post={{ ...post, pageId: page.id, format }}
        page={page}
        label={title}
      >
        <Badge tone="scheduled" small>
          {badge}
        </Badge>
      </PostThumbnail>
      <div className="slot-caption">
        <b className="vl-truncate" dir="auto" title={title}>
          {title}
        </b>{' '}
        <span>{detail}</span>
      </div>
    </div>
  )
}

type TrialMakingStepsProps = {
  readonly post: TrialPost
  readonly pageId: string
  readonly pipelineId: string
}

/** Its own component, so that the ticking of a step repaints nothing else. */
export function TrialMakingSteps({
  post: { id, state, made, stopped, maker, progress },
  pageId,
  pipelineId,
}: TrialMakingStepsProps) {
  const event = useMakingEvent(id)
  const version = event?.version ?? (made?.number ?? 0) + 1
  const plan = usePostMakingPlan(
    { pageId, pipelineId, postId: id, version },
    `${state} ${event?.step.position ?? progress?.position}`,
  )
  const now = useMakingClock(event?.phase === 'started' || event?.phase === 'working')
  const pause = stopped?.kind === 'paused' ? stopped : null
  const making = { you: maker === undefined, username: maker ?? '', offline: false }
  const list = postMakingLists({ state, pause, progress, making }, plan, event, now)
  if (!list) return null
  return (
    <div className="making-steps" data-making={list.tone}>
      <MakingStepsHead list={list} />
      <MakingStepsRows list={list} />
    </div>
  )
}
