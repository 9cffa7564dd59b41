import { t } from '@vellora/records/core/words.ts'
import { BUILD_AGAIN_WORDS, type BuildAgainOffer } from '@vellora/records/planning/build-again.ts'
import { testPostName } from '@vellora/records/posts/pipeline-format.ts'
import { Button } from '../../kit/controls/Button.tsx'
import { useBuildStage } from '../../shared/pipelines/build-stage.ts'
import { BUILD_AGAIN_INDEX } from '../agent-chat-control.ts'
import { cardProblemAt, useCardScope } from '../card-scope.ts'
import { BuildTermsList, CardDone, CardProblem } from './PipelineCardFoot.tsx'

export function BuildAgainCard({
  messageId,
  offer,
}: {
  readonly messageId: string
  readonly offer: BuildAgainOffer
}) {
  const { name, change, terms, format, pipelineId, startedAt } = offer
  const scope = useCardScope()
  const { pageId, actions, openPipeline } = scope
  const isKept = useBuildStage(pipelineId) === 'kept'
  return (
    <article className="pcard pcard-again chat-card" aria-label={name}>
      <header className="pcard-words">
        <h3 dir="auto">{name}</h3>
        {change && (
          <p>
            <b>{t(BUILD_AGAIN_WORDS.change)}:</b> <bdi>{change}</bdi>
          </p>
        )}
      </header>
      {startedAt && (
        <CardDone
          words={t('Vellora started on a new {name}.', { name: testPostName(format) })}
          onOpen={pageId ? () => openPipeline(pageId, pipelineId) : undefined}
        />
      )}
      {!startedAt && isKept && (
        <p className="pcard-state vl-small vl-muted" role="status">
          {t(BUILD_AGAIN_WORDS.gone)}
        </p>
      )}
      {!startedAt && !isKept && (
        <>
          <BuildTermsList terms={terms} />
          <div className="pcard-foot">
            <Button
              className="pcard-build-go"
              variant="primary"
              size="lg"
              icon="redo"
              disabled={scope.busy || scope.deciding !== undefined}
              onClick={() => actions.buildAgain(messageId)}
            >
              {t(change ? BUILD_AGAIN_WORDS.withChange : BUILD_AGAIN_WORDS.again)}
            </Button>
          </div>
        </>
      )}
      <CardProblem problem={cardProblemAt(scope, { messageId, index: BUILD_AGAIN_INDEX })} />
    </article>
  )
}
