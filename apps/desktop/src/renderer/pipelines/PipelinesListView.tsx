import { t } from '@vellora/records/core/words.ts'
import type { MyPage } from '@vellora/records/people/my-pages.ts'
import type { PipelinesList } from '@vellora/records/pipelines/pipelines-list.ts'
import { memo, useCallback, useEffect, useMemo, useState } from 'react'
import { guideTarget } from '../guides/guide-targets.ts'
import { Button } from '../kit/controls/Button.tsx'
import { Icon } from '../kit/display/Icon.tsx'
import { IconTile } from '../kit/display/IconTile.tsx'
import { PageHeader } from '../kit/display/PageHeader.tsx'
import { Slides } from '../kit/display/Slides.tsx'
import { EmptyBox } from '../kit/display/StateBoxes.tsx'
import { useNow } from '../kit/state/use-now.ts'
import { pageClockLine } from '../logic/dates.ts'
import { pipelineCardView, pipelinesLead } from '../logic/pipelines/pipelines.ts'
import { useFrame, useSignedInUser } from '../shared/frame/frame-context.ts'
import {
  type JustResumed,
  mayChangePipelines,
  pipelineCards,
  pipelinesViewerLine,
} from '../shared/pipelines/pipelines-list.ts'
import type { PipelineSuggestions } from '../shared/pipelines/pipelines-state.ts'
import { PipelineCard, type Point } from './PipelineCard.tsx'
import { PipelineMenu, type PipelineMenuEvents } from './PipelineMenu.tsx'
import './PipelinesListView.css'

type PipelinesListViewProps = PipelineMenuEvents & {
  readonly list: PipelinesList
  readonly page: MyPage
  readonly justResumed: JustResumed
  readonly suggestions: PipelineSuggestions
  readonly onMakeNew: (pipelineId: string, postId: string) => Promise<void>
}

/** Drawn again only for another list: a long one takes a while to draw and to measure. */
export const PipelinesListView = memo(function PipelinesListView({
  list,
  page,
  justResumed,
  suggestions,
  onMakeNew,
  ...events
}: PipelinesListViewProps) {
  const { planPipelines } = useFrame()
  const viewer = useSignedInUser().username
  const now = useNow()
  const [menu, setMenu] = useState<{ readonly pipelineId: string; readonly at?: Point }>()
  const mayChange = mayChangePipelines(list)
  const cards = useMemo(() => pipelineCards(list, now, justResumed, viewer), [list, now, justResumed, viewer])
  const firstWithSlots = cards.find(({ body }) => body.kind === 'slots')
  const menuHead = menu && pipelineCardView(list, menu.pipelineId, now)
  const order = cards.map(({ id }) => id).join()
  useEffect(() => keepFocusInView(), [order])
  const plan = () => planPipelines({ id: page.id, name: list.pageName })
  const openMenu = useCallback((pipelineId: string, at: Point) => setMenu({ pipelineId, at }), [])

  return (
    <>
      <PageHeader
        title={t('Pipelines')}
        lead={[pipelinesLead(list.pageName, list.pipelines), pageClockLine(list.pageTimeZone, now)]
          .filter(Boolean)
          .join(' ')}
      >
        {mayChange && (
          <Button variant="primary" size="lg" icon="plus" onClick={plan} {...guideTarget('pipelines.new')}>
            {t('New Pipeline')}
          </Button>
        )}
      </PageHeader>
      {!mayChange && (
        <p className="viewer-line pipelines-viewer-line">
          <Icon name="eye" />
          {pipelinesViewerLine(list.pageName)}
        </p>
      )}
      {cards.length === 0 ? (
        <EmptyBox
          icon="pipeline"
          title={t('No Pipelines yet')}
          text={
            mayChange
              ? t('A Pipeline makes Posts on its own Cadence. New Pipelines are planned with the agent.')
              : t('When an Editor makes one, it shows here.')
          }
        />
      ) : (
        <Slides className="pipelines-grid" othersChange>
          {cards.map((card, place) => (
            <PipelineCard
              key={card.id}
              card={card}
              page={page}
              mayChange={mayChange}
              isFirst={place === 0}
              isFirstWithSlots={card === firstWithSlots}
              isMenuOpen={menu?.pipelineId === card.id && menu.at !== undefined}
              suggestion={suggestions.shown(card.id, card.suggestion)}
              onOpen={events.onOpen}
              onMakeNew={onMakeNew}
              onMenu={openMenu}
            />
          ))}
          {mayChange && (
            <button type="button" className="new-pipeline-tile vl-dashed" onClick={plan}>
              <IconTile icon="sparkles" />
              <b className="vl-title-3">{t('New Pipeline')}</b>{' '}
              <span className="vl-muted">
                {t('Tell the agent your goal. It plans Pipelines with you in the chat.')}
              </span>
            </button>
          )}
        </Slides>
      )}
      {menuHead && (
        <PipelineMenu
          {...events}
          key={menuHead.id}
          list={list}
          head={menuHead}
          at={menu.at}
          onClose={() => setMenu({ pipelineId: menuHead.id })}
        />
      )}
    </>
  )
})

/** A Pipeline that is paused goes to another place in the list, and the keyboard goes with it. */
function keepFocusInView() {
  document
    .querySelector('.pipelines-grid :focus-visible')
    ?.closest('article')
    ?.scrollIntoView({ block: 'nearest' })
}
