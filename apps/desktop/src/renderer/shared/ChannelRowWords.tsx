import { placeName, readPlaceRow } from '@vellora/records/posts/post-places.ts'
import { PlatformMark } from '../kit/display/PlatformMark.tsx'
import './ChannelRowWords.css'

/** Draws "Instagram · hollow.bakery" with its platform's mark. Any other text stays as it is. */
export function ChannelRowWords({ row }: { readonly row: string }) {
  const place = readPlaceRow(row)
  if (!place) return row
  const { platform, name } = place
  return (
    <span className="channel-row-words">
      <PlatformMark platform={platform} size="sm" decorative />
      <span className="vl-truncate">
        <b>{placeName(place)}</b>
        {name && (
          <span className="vl-muted">
            {' · '}
            <bdi>{name}</bdi>
          </span>
        )}
      </span>
    </span>
  )
}
