import { t } from '@vellora/records/core/words.ts'
import { homeGoesOutAt } from '@vellora/records/home/home-cards.ts'
import type { Home, HomePostRow } from '@vellora/records/home/home-rows.ts'
import { homeSlotLabel } from '@vellora/records/posts/slot-label.ts'
import { Button } from '../kit/controls/Button.tsx'
import { StateMark } from '../kit/controls/Chip.tsx'
import { Slides } from '../kit/display/Slides.tsx'
import { PageTile } from '../shared/pictures/PageTile.tsx'
import { PostListContext } from '../shared/posts/full-screen-context.ts'
import { postStateChip } from '../shared/posts/PostStateBadge.tsx'
import { PostThumbnail } from '../shared/posts/PostThumbnail.tsx'
import { nextSlotPosts } from './home-picks.ts'
import { SetupChecklist, type SetupStep } from './SetupChecklist.tsx'

type HomeSideProps = Home & {
  readonly showPages: boolean
  readonly now: number
  readonly timeZone: string
  readonly onNextStep: (step: SetupStep | undefined) => void
  readonly onOpenCalendar: () => void
  readonly onOpenPost: (post: HomePostRow) => void
}

export function HomeSide(props: HomeSideProps) {
  const { pages, posts, showPages, onNextStep } = props
  if (pages.length === 0) return null
  return (
    <div className="home-side">
      <SetupChecklist {...{ pages, showPages, onNextStep }} hasPosts={posts.length > 0} />
      <NextSlots {...props} />
    </div>
  )
}

function NextSlots({ pages, posts, showPages, now, timeZone, onOpenCalendar, onOpenPost }: HomeSideProps) {
  const next = nextSlotPosts(posts, now)
  const covered = next.flatMap(({ cover, ...post }) => (cover ? [{ ...post, cover }] : []))
  return (
    <Slides
      as="section"
      className="side-card vl-card"
      aria-label={t('Next Slots')}
      view={showPages || pages[0]?.id}
      othersChange
    >
      <div className="side-card-head">
        <h2 className="vl-label vl-muted">{t('Next Slots')}</h2>
        <Button variant="ghost" size="sm" onClick={onOpenCalendar}>
          {t('Calendar')}
        </Button>
      </div>
      {next.length === 0 && <p className="vl-muted">{t('Nothing is coming up.')}</p>}
      <PostListContext value={{ listId: 'next-slots', posts: covered }}>
        {next.map(post => {
          const page = pages.find(({ id }) => id === post.pageId)
          const when = homeSlotLabel(homeGoesOutAt(post), now, timeZone)
          const state = postStateChip(post)
          return (
            <div key={post.id} className="next-slot" data-slide={post.id}>
              <button
                type="button"
                className="next-slot-open"
                title={post.pipelineName}
                aria-label={t('Open {name}, {state}, {when}', {
                  name: post.pipelineName,
                  state: state.label,
                  when,
                })}
                onClick={() => onOpenPost(post)}
              />
              <PostThumbnail post={post} page={page} size="small" label={post.pipelineName} />
              {showPages && page && <PageTile name={page.name} colour={page.colour} page={page} />}
              <span className="next-slot-words">
                <bdi className="vl-strong vl-truncate" title={post.pipelineName}>
                  {post.pipelineName}
                </bdi>
                <span className="vl-small vl-muted vl-tabular">{when}</span>
              </span>
              <StateMark {...state} />
            </div>
          )
        })}
      </PostListContext>
    </Slides>
  )
}
