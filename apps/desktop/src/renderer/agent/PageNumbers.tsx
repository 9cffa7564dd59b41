import type { BestPost, PageNumbersBlock, ShownNumber } from '@vellora/records/agent/chat/agent-shown.ts'
import { platformName } from '@vellora/records/channels/channel.ts'
import { t } from '@vellora/records/core/words.ts'
import { formatHeadlineValue } from '@vellora/records/stats/stats-headline.ts'
import { useFrame } from '../shared/frame/frame-context.ts'
import { PostThumbnail } from '../shared/posts/PostThumbnail.tsx'

type FigureProps = {
  readonly label: string
  readonly number: ShownNumber
  readonly format: 'count' | 'rate'
  readonly days: number
}

const SIGNS = { up: '+', down: '−', flat: '' }

/** The Page's numbers as Stats has them, whatever the agent says of them. */
export function PageNumbers({ block }: { readonly block: PageNumbersBlock }) {
  const { pageId, days, posts, views, engagement, best } = block
  const { openScreen } = useFrame()
  return (
    <>
      <fieldset className="shown-numbers chat-card" aria-label={t("How the Page's Posts did, from Stats")}>
        <div className="shown-figures">
          <p>
            <span className="vl-small vl-muted">{t('Posts')}</span>
            <b className="vl-title-2 vl-tabular">{formatHeadlineValue('count', posts)}</b>
            <span className="vl-small vl-muted">{t('published')}</span>
          </p>
          {views && <Figure label={t('Views')} number={views} format="count" days={days} />}
          {engagement && <Figure label={t('Engagement')} number={engagement} format="rate" days={days} />}
        </div>
        {best && <Best best={best} pageId={pageId} />}
      </fieldset>
      <p className="shown-source vl-small vl-muted">
        {t('From Stats')}
        {' · '}
        <button
          type="button"
          className="chat-link"
          onClick={() => openScreen('stats', { pageId, period: days })}
        >
          {days === 7 ? t('Open last week in Stats') : t('Open the last {days} days in Stats', { days })}
        </button>
      </p>
    </>
  )
}

function Figure({ label, number: { value, change }, format, days }: FigureProps) {
  const size = Math.abs(change?.value ?? 0)
  return (
    <p>
      <span className="vl-small vl-muted">{label}</span>
      <b className="vl-title-2 vl-tabular">{formatHeadlineValue(format, value)}</b>
      {change && (
        <span
          className="shown-change vl-small"
          data-direction={change.direction}
          title={t('Compared with the {days} days before', { days })}
        >
          <bdi dir="ltr">{SIGNS[change.direction] + (format === 'rate' ? size.toFixed(1) : `${size}%`)}</bdi>
          {format === 'rate' && ` ${t('points')}`}
        </span>
      )}
    </p>
  )
}

function Best({ best, pageId }: { readonly best: BestPost; readonly pageId: string }) {
  const { postId, title, platforms, views, cover, pictures, format } = best
  const { pages } = useFrame()
  const page = pages.phase === 'ready' ? pages.value.find(({ id }) => id === pageId) : undefined
  return (
    <div className="shown-best">
      <PostThumbnail
        size="small"
        post={{ id: postId, pageId, state: 'published', cover, pictures, format }}
        page={page}
        label={title}
      />
      <p>
        <span className="vl-small vl-muted">{t('Best Post')}</span>
        <b className="vl-truncate" title={title} dir="auto">
          {title}
        </b>
        <span className="vl-small vl-muted">
          <bdi>{platforms.map(platformName).join(', ')}</bdi>
          {views !== null && ` · ${t('{views} views', { views: formatHeadlineValue('count', views) })}`}
        </span>
      </p>
    </div>
  )
}
