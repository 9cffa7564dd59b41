import { t } from '@vellora/records/core/words.ts'
import type { MyPage } from '@vellora/records/people/my-pages.ts'
import type { PipelineFormat } from '@vellora/records/posts/pipeline-format.ts'
import { type ComponentProps, type MouseEvent, type ReactNode, useId } from 'react'
import { Button } from '../../kit/controls/Button.tsx'
import { Icon } from '../../kit/display/Icon.tsx'
import { Spinner } from '../../kit/display/Progress.tsx'
import type { CardSlot, SlotsBody } from '../../logic/pipelines/pipeline-card-body.ts'
import type { PipelineListCard } from '../../logic/pipelines/pipelines.ts'
import { PostListContext } from '../posts/full-screen-context.ts'
import { PostStateBadge, postStateChip } from '../posts/PostStateBadge.tsx'
import { PostThumbnail } from '../posts/PostThumbnail.tsx'
import { usePostSheetOpener } from '../posts/post-sheet-opener.ts'
import { useOneAtATime } from '../use-one-at-a-time.ts'
import './SlotTiles.css'

/** Makes a new Post in the Slot of a deleted one. */
export type MakeNew = (postId: string) => Promise<void>

export type SlotTilesProps = {
  readonly card: PipelineListCard
  readonly body: SlotsBody
  readonly page: MyPage
  readonly onOpen?: () => void
  readonly onMakeNew?: MakeNew
}

export function SlotTiles({ card, body, page, onOpen, onMakeNew }: SlotTilesProps) {
  const listId = useId()
  const { format } = card
  const posts = body.slots.flatMap(slot =>
    slot.kind === 'post' && slot.post.cover
      ? { id: slot.post.id, pageId: page.id, cover: slot.post.cover, format }
      : [],
  )
  return (
    <PostListContext value={{ listId, posts }}>
      {/* biome-ignore lint/a11y: the Pipeline's name opens it by keyboard, and a fieldset's content does not stretch */}
      <div
        role="group"
        className="slot-tiles"
        aria-label={body.kind === 'slots' ? t('Next Slots') : t('Planned Slots')}
        onClick={onOpen}
      >
        {body.slots.map((slot, place) => (
          <SlotTile
            key={keyOf(slot, place)}
            slot={slot}
            page={page}
            label={card.name}
            format={format}
            onMakeNew={onMakeNew}
          />
        ))}
      </div>
    </PostListContext>
  )
}

type SlotTileProps = {
  readonly slot: CardSlot
  readonly page: MyPage
  /** The Pipeline's name. */
  readonly label: string
  readonly format: PipelineFormat
  readonly onMakeNew?: MakeNew
}

export function SlotTile({ slot, onMakeNew, ...rest }: SlotTileProps) {
  switch (slot.kind) {
    case 'post':
      return <PostTile slot={slot} {...rest} />
    case 'deleted':
      return <DeletedSlotTile postId={slot.postId} label={slot.label} onMakeNew={onMakeNew} />
    case 'open':
      return <EmptyTile mark={<Icon name="plus" />} name={t('Open Slot')} label={slot.label} />
    case 'filling':
      return <EmptyTile role="status" mark={<Spinner />} name={t('Loading your Posts')} label={slot.label} />
    case 'planned':
      return <EmptyTile mark={<Icon name="clock" />} name={t('Planned Slot')} label={slot.label} />
    case 'none':
      return <EmptyTile mark={<Icon name="clockOff" />} name={t('No Slot')} />
  }
}

type DeletedSlotTileProps = { readonly postId: string; readonly label: string; readonly onMakeNew?: MakeNew }

export function DeletedSlotTile({ postId, label, onMakeNew }: DeletedSlotTileProps) {
  const { running, run } = useOneAtATime<'new'>()
  const button = onMakeNew && (
    <Button
      size="sm"
      disabled={running !== undefined}
      onClick={event => {
        event.stopPropagation()
        void run('new', () => onMakeNew(postId))
      }}
    >
      {t('Make a new Post')}
    </Button>
  )
  const mark = (
    <>
      <Icon name="trash" />
      {button}
    </>
  )
  return <EmptyTile data-deleted-slot="" mark={mark} name={t('Deleted')} label={label} />
}

function PostTile({
  slot,
  page,
  label,
  format,
}: SlotTileProps & { readonly slot: { readonly kind: 'post' } }) {
  const { open } = usePostSheetOpener()
  const { post } = slot
  function openPost(event: MouseEvent<HTMLElement>) {
    event.stopPropagation()
    open(page.id, post.id, { from: event.currentTarget })
  }
  return (
    // biome-ignore lint/a11y: the caption is a button, whose press bubbles up to here
    <div className="slot-tile" data-opens-post="" data-presses="" title={t('Open Post')} onClick={openPost}>
      <PostThumbnail
        className="slot-picture"
        size="small"
        post={{ ...post, pageId: page.id, format }}
        page={page}
        label={label}
      >
        <PostStateBadge state={post.state} outlook={post.outlook} small />
      </PostThumbnail>
      <button
        type="button"
        className="slot-caption"
        aria-description={`${t('Open Post')} · ${postStateChip(post).label}`}
      >
        <b>{slot.countdown}</b> <span>{slot.label}</span>
      </button>
    </div>
  )
}

type EmptyTileProps = ComponentProps<'div'> & {
  readonly mark: ReactNode
  readonly name: string
  readonly label?: string
}

/** A press on it opens its Pipeline. */
function EmptyTile({ mark, name, label, ...rest }: EmptyTileProps) {
  return (
    <div {...rest} className="slot-tile" data-presses="">
      <div className="slot-picture vl-dashed">{mark}</div>
      <div className="slot-caption vl-muted">
        <b title={name}>{name}</b> <span>{label}</span>
      </div>
    </div>
  )
}

function keyOf(slot: CardSlot, place: number): string {
  if (slot.kind === 'post') return slot.post.id
  return slot.kind === 'deleted' ? slot.postId : `${slot.kind} ${place}`
}
