import { Notice } from '../kit/display/Notice.tsx'
import type { Banner } from '../logic/posts/post-banners.ts'

export function PostBanner({
  banner: { tone, icon, title, points = [], body },
}: {
  readonly banner: Banner
}) {
  return (
    <Notice className={`ps-banner ps-banner-${tone}`} tone={tone} icon={icon}>
      <b>{title}</b>
      {points.length > 0 && (
        <ul>
          {[...new Set(points)].map(point => (
            <li key={point}>
              <bdi>{point}</bdi>
            </li>
          ))}
        </ul>
      )}
      {body && (
        <p>
          <bdi>{body}</bdi>
        </p>
      )}
    </Notice>
  )
}
