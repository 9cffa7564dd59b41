import { t } from '@vellora/records/core/words.ts'
import type { PipelineSuggestion, RecentPost } from '@vellora/records/pipelines/pipeline-suggestion.ts'
import { useEffect, useEffectEvent, useId, useRef, useState } from 'react'
import { Button } from '../../kit/controls/Button.tsx'
import { Icon } from '../../kit/display/Icon.tsx'
import { IconTile } from '../../kit/display/IconTile.tsx'
import { Row } from '../../kit/display/Row.tsx'
import { SideSheet } from '../../kit/layers/SideSheet.tsx'
import { afterAnimations } from '../../kit/motion/motion-timing.ts'
import { Presence } from '../../kit/motion/Presence.tsx'
import { suggestionWords } from '../../logic/agent/ideas-and-lessons.ts'
import { lastPostLine } from './pipelines-list.ts'
import './SuggestionCard.css'

type SuggestionCardProps = {
  readonly suggestion: PipelineSuggestion
  readonly pipelineName: string
  readonly timeZone: string
  /** It is folding away. */
  readonly going: boolean
  /** A Viewer has nothing to press but the list of Posts. */
  readonly editable: boolean
  readonly onAct: () => void
  readonly onNotNow: () => void
  readonly onFolded: () => void
  readonly onOpenPost: (postId: string, from: HTMLElement) => void
}

export function SuggestionCard({
  suggestion,
  pipelineName,
  timeZone,
  going,
  editable,
  onAct,
  onNotNow,
  onFolded,
  onOpenPost,
}: SuggestionCardProps) {
  const titleId = useId()
  const card = useRef<HTMLElement>(null)
  const [showsPosts, setShowsPosts] = useState(false)
  const words = suggestionWords(suggestion)
  const folded = useEffectEvent(onFolded)

  useEffect(() => {
    if (!going) return
    let stop = () => {}
    const frame = requestAnimationFrame(() => {
      stop = afterAnimations(card.current ? [card.current] : [], () => folded(), { subtree: false })
    })
    return () => {
      cancelAnimationFrame(frame)
      stop()
    }
  }, [going])

  return (
    <section
      ref={card}
      className="suggestion-card vl-card vl-card-padded"
      aria-labelledby={titleId}
      data-going={going ? '' : undefined}
      inert={going}
    >
      {words.tone === 'ready' ? (
        <IconTile icon="bolt" tone="published" />
      ) : (
        <IconTile icon="hand" tone="approval" />
      )}
      <div className="suggestion-card-words">
        <h2 id={titleId} className="vl-title-3">
          {words.title}
        </h2>
        <p className="vl-small vl-muted">{words.text}</p>
      </div>
      {editable && (
        <Button size="sm" onClick={onAct}>
          {words.act}
        </Button>
      )}
      {suggestion.kind === 'autopilot' ? (
        editable && (
          <Button size="sm" variant="ghost" onClick={onNotNow}>
            {words.other}
          </Button>
        )
      ) : (
        <Button
          size="sm"
          variant="ghost"
          aria-haspopup="dialog"
          aria-expanded={showsPosts}
          onClick={() => setShowsPosts(true)}
        >
          {words.other}
        </Button>
      )}
      <Presence>
        {showsPosts && suggestion.kind === 'keeps_needing_you' && (
          <SideSheet
            title={t('The last {count} Posts', { count: suggestion.posts.length })}
            lead={<bdi>{pipelineName}</bdi>}
            onClose={() => setShowsPosts(false)}
          >
            <p>
              <b>{words.title}.</b> {words.text}
            </p>
            <div className="vl-rows">
              {suggestion.posts.map(post => (
                <LastPostRow key={post.id} post={post} timeZone={timeZone} onOpenPost={onOpenPost} />
              ))}
            </div>
          </SideSheet>
        )}
      </Presence>
    </section>
  )
}

function LastPostRow({
  post,
  timeZone,
  onOpenPost,
}: Pick<SuggestionCardProps, 'timeZone' | 'onOpenPost'> & { readonly post: RecentPost }) {
  const [when, ...rest] = lastPostLine(post, Date.now(), timeZone).split(' · ')
  const needed = post.topic !== null
  return (
    <Row
      as="button"
      className="last-post"
      data-needed={needed ? '' : undefined}
      mark={<Icon name={needed ? 'hand' : 'check'} />}
      title={when}
      note={rest.join(' · ')}
      onClick={event => onOpenPost(post.id, event.currentTarget)}
    >
      <Icon name="chevronRight" />
    </Row>
  )
}
