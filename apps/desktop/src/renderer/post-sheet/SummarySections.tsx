import { t } from '@vellora/records/core/words.ts'
import { channelLabel } from '@vellora/records/posts/post-channels.ts'
import type { PostSheet } from '@vellora/records/posts/sheet/post-sheet.ts'
import type { PostVersion } from '@vellora/records/posts/sheet/post-version.ts'
import { guideTarget } from '../guides/guide-targets.ts'
import { Button } from '../kit/Button.tsx'
import { copyText } from '../kit/copy-text.ts'
import { PlatformMark } from '../kit/PlatformMark.tsx'
import { type ChannelLines, copyCaptionOf } from '../logic/posts/post-channels.ts'
import { Avatar } from '../shared/Avatar.tsx'

export function MakerLine({ post }: { readonly post: PostSheet }) {
  const madeBy = post.versions.at(-1)?.madeBy
  const maker = post.making ?? madeBy
  if (!maker) return <span className="ps-maker vl-muted">{t('No Maker yet')}</span>
  const photo = maker.id === madeBy?.id ? madeBy.photo : undefined
  return (
    <span className="ps-maker">
      <Avatar size={24} user={{ id: maker.id, displayName: maker.username, photo }} />
      <span className="vl-muted">{t('Maker')}</span>
      <b className="vl-truncate">{maker.username}</b>
    </span>
  )
}

export function ChannelStatusLines({
  status: { lines, reason },
  latest,
}: {
  readonly status: ChannelLines
  readonly latest: PostVersion | undefined
}) {
  const channels = lines.map(({ channel }) => channel)
  return (
    <div className="vl-rows" {...guideTarget('post-sheet.status')}>
      {lines.length === 0 && <p className="vl-small vl-muted">{t('This Post goes to no Channel yet.')}</p>}
      {lines.map(({ channel, text, tone, title, reason: own }) => {
        const caption = copyCaptionOf(channel, latest)
        return (
          <div key={`${channel.channelId} ${channel.placement}`} className="ps-channel">
            <PlatformMark platform={channel.platform} decorative />
            <b className="ps-channel-name vl-truncate" title={channel.name}>
              {channelLabel(channel, channels)}
            </b>
            {caption && (
              <Button size="sm" onClick={() => copyText(caption)}>
                {t('Copy caption')}
              </Button>
            )}
            <span className="ps-channel-state vl-small" data-tone={tone} title={title}>
              {text}
            </span>
            {own && <p className="ps-channel-reason vl-small vl-muted">{own}</p>}
          </div>
        )
      })}
      {reason && <p className="ps-channel vl-small vl-muted">{reason}</p>}
    </div>
  )
}
