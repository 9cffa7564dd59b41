import { POST_STATE_NAMES } from '@vellora/records/calendar/calendar.ts'
import { joinedWithAnd } from '@vellora/records/core/joined-words.ts'
import { t } from '@vellora/records/core/words.ts'
import type { MyPage } from '@vellora/records/people/my-pages.ts'
import type { PipelineSuggestion } from '@vellora/records/pipelines/pipeline-suggestion.ts'
import { BEING_MADE_STATES } from '@vellora/records/posts/post-states.ts'
import { type MouseEvent, memo, useRef } from 'react'
import type { BuilderTabId } from '../builder/builder-tab-list.ts'
import { guideTarget } from '../guides/guide-targets.ts'
import { Badge } from '../kit/controls/Chip.tsx'
import { Icon } from '../kit/display/Icon.tsx'
import { isRightToLeft } from '../kit/focus/presses.ts'
import { suggestionWords } from '../logic/agent/ideas-and-lessons.ts'
import type { CardSlot } from '../logic/pipelines/pipeline-card-body.ts'
import type { PipelineListCard } from '../logic/pipelines/pipelines.ts'
import { MakingRing, MakingRingLine } from '../making/MakingRing.tsx'
import { useMakingRing } from '../making/use-making-ring.ts'
import { AutonomyChip, ChannelMarks, PipelineStateChip } from '../shared/pipelines/PipelineFacts.tsx'
import { PostThumbnail } from '../shared/posts/PostThumbnail.tsx'
import { CardSlotsBody } from './CardSlotsBody.tsx'
import './PipelineCard.css'

const MENU_INSET_PX = 12

export type Point = { readonly x: number; readonly y: number }

type PipelineCardProps = {
  readonly card: PipelineListCard
  readonly page: MyPage
  readonly mayChange: boolean
  /** The first ones carry the guide's targets. */
  readonly isFirst: boolean
  readonly isFirstWithSlots: boolean
  readonly isMenuOpen: boolean
  readonly suggestion: PipelineSuggestion | undefined
  readonly onOpen: (pipelineId: string, tab?: BuilderTabId) => void
  readonly onMakeNew: (pipelineId: string, postId: string) => Promise<void>
  readonly onMenu: (pipelineId: string, at: Point) => void
}

export const PipelineCard = memo((props: PipelineCardProps) => {
  const { card, page, mayChange, isFirst, isMenuOpen, suggestion, onMenu } = props
  const name = useRef<HTMLButtonElement>(null)
  const { body } = card
  const needs = card.needs?.length
    ? t('Needs {platforms}', { platforms: joinedWithAnd(card.needs) })
    : undefined
  const words = suggestion && suggestionWords(suggestion)
  const open = () => props.onOpen(card.id)

  function openMenu(event: MouseEvent) {
    event.preventDefault()
    const byKeyboard = event.clientX === 0 && event.clientY === 0
    onMenu(
      card.id,
      byKeyboard && name.current ? pointUnder(name.current) : { x: event.clientX, y: event.clientY },
    )
  }

  return (
    <article
      className="pipeline-card vl-card vl-card-padded"
      aria-labelledby={titleIdOf(card.id)}
      data-state={card.state}
      data-menu={isMenuOpen ? '' : undefined}
      onContextMenu={openMenu}
    >
      <div className="pipeline-card-title" {...(isFirst && guideTarget('pipelines.card'))}>
        <h2 id={titleIdOf(card.id)} className="vl-title-3">
          <button
            ref={name}
            type="button"
            className="vl-truncate"
            dir="auto"
            title={card.name}
            onClick={open}
          >
            {card.name}
          </button>
        </h2>
        <PipelineStateChip of={card} />
      </div>
      <div className="pipeline-card-facts">
        <AutonomyChip of={card} {...(isFirst && guideTarget('pipelines.autonomy'))} />
        <ChannelMarks channels={card.channels} />
        <span className="pipeline-card-flags">
          {needs && (
            <Badge tone="failed" title={needs}>
              <span className="vl-truncate">{needs}</span>
            </Badge>
          )}
          {words && (
            <b className="pipeline-card-suggestion vl-small">
              <Icon name={words.tone === 'ready' ? 'bolt' : 'hand'} size={14} />
              {words.chip}
            </b>
          )}
        </span>
      </div>
      <p className="vl-small vl-muted vl-truncate" title={card.cadenceLine}>
        {card.cadenceLine}
      </p>
      {body.kind === 'ended' ? (
        <div className="pipeline-card-notice vl-well">
          <Icon name="flag" />
          <b>{body.title}</b>
          <span className="vl-small">{body.note}</span>
        </div>
      ) : (
        <CardSlotsBody
          {...{ card, body, page }}
          guided={props.isFirstWithSlots}
          onOpen={open}
          onNext={tab => props.onOpen(card.id, tab)}
          onSetCadence={mayChange ? () => props.onOpen(card.id, 'cadence') : undefined}
          onMakeNew={mayChange ? postId => props.onMakeNew(card.id, postId) : undefined}
          making={body.slots.map(
            slot =>
              slot.kind === 'post' &&
              BEING_MADE_STATES.includes(slot.post.state) && (
                <MakingNowCard key={slot.post.id} slot={slot} card={card} page={page} />
              ),
          )}
        />
      )}
    </article>
  )
})

type MakingNowCardProps = Pick<PipelineCardProps, 'card' | 'page'> & {
  readonly slot: CardSlot & { readonly kind: 'post' }
}

/** Drawn only while this Computer makes the Post; its progress repaints nothing else. */
export function MakingNowCard({ slot: { post, label: slotLabel }, card, page }: MakingNowCardProps) {
  const ring = useMakingRing({ id: post.id, pageId: page.id, pipelineId: card.id, state: post.state })
  if (!ring) return null
  const title = t('Making the Post for {slotLabel}', { slotLabel })
  return (
    <fieldset className="making-now vl-well vl-small" aria-label={t('Making now')}>
      <MakingRing ring={ring} size="thumb">
        <PostThumbnail
          size="small"
          post={{ ...post, pageId: page.id, format: card.format }}
          page={page}
          label={card.name}
        />
      </MakingRing>
      <div>
        <b className="vl-truncate" title={title}>
          {title}
        </b>
        <span className="vl-muted">{t(POST_STATE_NAMES[post.state])}</span>
        <MakingRingLine line={ring.line} />
      </div>
    </fieldset>
  )
}

export function cardElementOf(pipelineId: string): HTMLElement | null {
  return document.querySelector(`[aria-labelledby="${titleIdOf(pipelineId)}"]`)
}

function titleIdOf(pipelineId: string): string {
  return `pipeline-${pipelineId}`
}

function pointUnder(element: HTMLElement): Point {
  const { left, right, bottom } = element.getBoundingClientRect()
  return { x: isRightToLeft() ? right - MENU_INSET_PX : left + MENU_INSET_PX, y: bottom }
}
