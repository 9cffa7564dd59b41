import { PLATFORMS, platformName } from '@vellora/records/channels/channel.ts'
import { PlatformMark } from '../kit/display/PlatformMark.tsx'
import './ChannelRowWords.css'

const BETWEEN = ' · '

/** Draws "Instagram · hollow.bakery" with its platform's mark. Any other text stays as it is. */
export function ChannelRowWords({ row }: { readonly row: string }) {
  const [first, ...rest] = row.split(BETWEEN)
  const platform = PLATFORMS.find(each => platformName(each) === first)
  if (!platform || rest.length === 0) return row
  const name = rest.join(BETWEEN)
  return (
    <span className="channel-row-words">
      <PlatformMark platform={platform} size="sm" decorative />
      <span className="vl-truncate">
        <b>{platformName(platform)}</b>
        {name && (
          <span className="vl-muted">
            {BETWEEN}
            <bdi>{name}</bdi>
          </span>
        )}
      </span>
    </span>
  )
}
