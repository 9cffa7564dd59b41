import { type AgentChat, proposalsOf } from '@vellora/records/agent/chat/agent-chat.ts'
import type { AgentWriting } from '@vellora/records/agent/chat/agent-chat-state.ts'
import { t } from '@vellora/records/core/words.ts'
import { PIPELINE_STATE_NAMES } from '@vellora/records/pipelines/pipelines-list.ts'
import type { ProposalCard } from '@vellora/records/planning/proposal-card.ts'
import { Button } from '../../kit/controls/Button.tsx'
import { Icon } from '../../kit/display/Icon.tsx'
import { Spinner } from '../../kit/display/Progress.tsx'
import { buildStageLine, useBuildStage } from '../../shared/pipelines/build-stage.ts'
import { PipelineStateChip } from '../../shared/pipelines/PipelineFacts.tsx'
import { FadingWords } from '../MessageChips.tsx'
import { usePipelineNow } from './use-pipeline-now.ts'

type CardStage = NonNullable<AgentWriting['card']>
type OpenPipeline = (pageId: string, pipelineId: string) => void

/** Names the Pipeline that is being built from this chat. */
export function PipelineStrip({
  chat,
  onOpen,
}: {
  readonly chat: AgentChat | undefined
  readonly onOpen?: OpenPipeline
}) {
  if (!chat?.planning) return null
  const { pageId } = chat.planning
  const built = chat.messages
    .flatMap(proposalsOf)
    .flatMap(card =>
      card.decision?.kind === 'accepted' && card.decision.costOk
        ? [{ card, id: card.decision.pipelineId }]
        : [],
    )
    .at(-1)
  return (
    built && (
      <Strip key={built.id} {...built} pageId={pageId} onOpen={onOpen && (() => onOpen(pageId, built.id))} />
    )
  )
}

function Strip({
  card,
  id,
  pageId,
  onOpen,
}: {
  readonly card: ProposalCard
  readonly id: string
  readonly pageId: string
  readonly onOpen: (() => void) | undefined
}) {
  const stage = useBuildStage(id)
  const pipeline = usePipelineNow(pageId, id)
  const words = buildStageLine(stage, card.name, card.format)
  if (!words || pipeline === null) return null
  return (
    <div className="pipeline-strip vl-small" role="status">
      <Icon name="pipeline" />
      <FadingWords className="vl-strong" words={words} />
      {pipeline && (
        <PipelineStateChip
          of={{ state: pipeline.state, stateName: t(PIPELINE_STATE_NAMES[pipeline.state]) }}
        />
      )}
      {onOpen && (
        <Button variant="ghost" size="sm" onClick={onOpen}>
          {t('Open')}
        </Button>
      )}
    </div>
  )
}

/** Stands where a Pipeline card is about to come. */
export function PipelineWaitCard({ stage }: { readonly stage: CardStage }) {
  return (
    <div className="pcard pcard-wait chat-card" data-stage={stage}>
      <div className="pcard-head" aria-hidden="true">
        <span className="vl-skeleton" />
        <div className="pcard-words">
          <span className="vl-skeleton" />
          <span className="vl-skeleton" />
        </div>
      </div>
      <p key={stage} className="chat-row words-in vl-small vl-muted">
        <Spinner />
        {cardStageWords(stage)}
      </p>
    </div>
  )
}

export function cardStageWords(stage: CardStage): string {
  return stage === 'plan' ? t('Planning the Pipeline…') : t('Working out its Recipe…')
}
