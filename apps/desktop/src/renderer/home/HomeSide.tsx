import { t } from '@vellora/records/core/words.ts'
import { homeGoesOutAt, homeSlotLabel } from '@vellora/records/posts/home/home-cards.ts'
import type { Home } from '@vellora/records/posts/home/home-rows.ts'
import { Button } from '../kit/Button.tsx'
import { StateDot } from '../kit/Chip.tsx'
import { PageTile } from '../shared/PageTile.tsx'
import { postStateChip } from '../shared/PostStateBadge.tsx'
import { PostThumbnail } from '../shared/PostThumbnail.tsx'
import { nextSlotPosts } from './home-picks.ts'

type HomeSideProps = Home & {
  readonly showPages: boolean
  readonly now: number
  readonly timeZone: string
  readonly onOpenCalendar: () => void
}

export function HomeSide({ pages, posts, showPages, now, timeZone, onOpenCalendar }: HomeSideProps) {
  if (pages.length === 0) return null
  const next = nextSlotPosts(posts, now)
  return (
    <section className="side-card vl-card" aria-label={t('Next Slots')}>
      <div className="side-card-head">
        <h2 className="vl-label vl-muted">{t('Next Slots')}</h2>
        <Button variant="ghost" size="sm" onClick={onOpenCalendar}>
          {t('Calendar')}
        </Button>
      </div>
      {next.length === 0 && <p className="vl-muted">{t('Nothing is coming up.')}</p>}
      {next.map(post => {
        const page = pages.find(({ id }) => id === post.pageId)
        return (
          <div key={post.id} className="next-slot">
            <PostThumbnail post={post} page={page} size="small" label={post.pipelineName} />
            {showPages && page && <PageTile name={page.name} colour={page.colour} page={page} />}
            <span className="next-slot-words">
              <bdi className="vl-strong vl-truncate" title={post.pipelineName}>
                {post.pipelineName}
              </bdi>
              <span className="vl-small vl-muted vl-tabular">
                {homeSlotLabel(homeGoesOutAt(post), now, timeZone)}
              </span>
            </span>
            <StateDot {...postStateChip(post.state)} />
          </div>
        )
      })}
    </section>
  )
}
