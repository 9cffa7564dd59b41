import type { CalendarPage } from '@vellora/records/calendar/calendar.ts'
import { t } from '@vellora/records/core/words.ts'
import { ringLineText } from '../logic/posts/making-ring.ts'
import type { ThumbnailFacts } from '../logic/posts/post-kinds.ts'
import { MakingRing } from '../making/MakingRing.tsx'
import { type RingPost, useMakingRing } from '../making/use-making-ring.ts'
import { PostThumbnail } from '../shared/posts/PostThumbnail.tsx'

type Props = {
  readonly post: ThumbnailFacts & RingPost
  readonly page: CalendarPage | undefined
  readonly label: string
}

export function EntryThumbnail({ post, page, label }: Props) {
  const ring = useMakingRing(post)
  const words = ring && t('Making: {line}', { line: ringLineText(ring.line) })
  return (
    <span className="cal-thumbnail" title={words}>
      <MakingRing ring={ring} size="thumb">
        <PostThumbnail as="span" size="small" post={post} page={page} label={label} />
      </MakingRing>
      {words && <span className="vl-unseen">{words}</span>}
    </span>
  )
}
