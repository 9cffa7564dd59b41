import { t } from '@vellora/records/core/words.ts'
import type { PostSheet } from '@vellora/records/post-sheet/post-sheet.ts'
import type { PostVersion } from '@vellora/records/post-sheet/post-version.ts'
import type { SheetCover } from '@vellora/records/posts/cover/post-cover.ts'
import { channelLabel, type PostChannel } from '@vellora/records/posts/post-channels.ts'
import { guideTarget } from '../guides/guide-targets.ts'
import { Button } from '../kit/controls/Button.tsx'
import { Chip } from '../kit/controls/Chip.tsx'
import { PlatformMark } from '../kit/display/PlatformMark.tsx'
import type { choiceLines } from '../logic/posts/choice-lines.ts'
import { type ChannelLine, type ChannelLines, copyCaptionOf } from '../logic/posts/post-channels.ts'
import { coverNotes, coverSourceLine } from '../logic/posts/post-pictures.ts'
import { Avatar } from '../shared/pictures/Avatar.tsx'
import { trialReelLine } from './tiktok/TrialReelToggle.tsx'

export function MakerLine({ post }: { readonly post: PostSheet }) {
  const maker = post.state === 'unclaimed' ? null : (post.making ?? post.versions.at(-1)?.madeBy)
  if (!maker) {
    return (
      <span className="ps-maker vl-muted">
        <span className="ps-nobody" aria-hidden="true">
          ?
        </span>
        {t('No Maker yet')}
      </span>
    )
  }
  const isElsewhere = maker === post.making && post.making.you && post.making.elsewhere
  return (
    <span className="ps-maker">
      <Avatar size={24} user={{ id: maker.id, displayName: maker.username, photo: maker.photo }} />
      <span className="vl-truncate">
        <span className="vl-muted">{t('Maker')}</span>{' '}
        <b>
          <bdi>{maker.username}</bdi>
        </b>
        {isElsewhere && <span className="vl-muted"> {t('on your other computer')}</span>}
      </span>
    </span>
  )
}

type StatusProps = {
  readonly status: ChannelLines
  readonly latest: PostVersion | undefined
  /** With what it goes out, a line for each choice. */
  readonly choices: ReturnType<typeof choiceLines>
  readonly onCopy: (caption: string) => void
}

export function ChannelStatusLines({ status: { lines, reason }, latest, choices, onCopy }: StatusProps) {
  const channels = lines.map(({ channel }) => channel)
  return (
    <div className="vl-rows" {...guideTarget('post-sheet.status')}>
      {lines.length === 0 && (
        <p className="ps-channel vl-small vl-muted">{t('This Post goes to no Channel yet.')}</p>
      )}
      {lines.map(line => {
        const { channel } = line
        const caption = copyCaptionOf(channel, latest)
        return (
          <div key={`${channel.channelId} ${channel.placement}`} className="ps-channel">
            <ChannelWords line={line} label={channelLabel(channel, channels)} />
            {caption && (
              <Button size="sm" onClick={() => onCopy(caption)}>
                {t('Copy caption')}
              </Button>
            )}
            {caption && (
              <p className="ps-under vl-small vl-muted">
                {t('It waits in the TikTok inbox. Post it from there, with this caption.')}
              </p>
            )}
            {channel.trialReel && channel.state === 'published' && (
              <p className="ps-under ps-line vl-small vl-muted">
                <Chip>{t('Trial reel')}</Chip>
                {trialReelLine()}
              </p>
            )}
            {line.reason && (
              <p className="ps-under vl-small vl-muted">
                <bdi>{line.reason}</bdi>
              </p>
            )}
          </div>
        )
      })}
      {choices.length > 0 && (
        <div className="ps-channel vl-small vl-muted">
          {choices.map(({ name, text }) => (
            <p key={name} className="ps-under">
              <bdi>{name}</bdi>: <bdi>{text}</bdi>
            </p>
          ))}
        </div>
      )}
      {reason && <p className="ps-channel vl-small vl-muted">{reason}</p>}
    </div>
  )
}

/** How a Channel's row begins: its mark, its label and where it stands. */
export function ChannelWords({
  line: { channel, text, tone, title },
  label,
}: {
  readonly line: ChannelLine
  readonly label: string
}) {
  return (
    <>
      <PlatformMark platform={channel.platform} decorative />
      <b className="ps-grows vl-truncate" title={channel.name}>
        {label}
      </b>
      <span className="ps-channel-state vl-small" data-tone={tone} title={title}>
        {text}
      </span>
    </>
  )
}

type CoverRowProps = {
  readonly cover: SheetCover
  readonly channels: readonly PostChannel[]
  readonly wide: boolean
  readonly busy: boolean
  readonly onChange: (() => void) | undefined
}

export function CoverRow({ cover, channels, wide, busy, onChange }: CoverRowProps) {
  return (
    <section className="ps-section" aria-label={t('Cover')}>
      <div className="ps-line">
        <h3 className="vl-title-3">{t('Cover')}</h3>
        {onChange && (
          <Button className="ps-end" size="sm" icon="image" disabled={busy} onClick={onChange}>
            {t('Change cover')}
          </Button>
        )}
      </div>
      <p className="vl-small vl-muted">{coverSourceLine(cover)}</p>
      {coverNotes(channels, cover, wide).map(({ platform, text }) => (
        <p key={platform} className="ps-line vl-small vl-muted">
          <PlatformMark platform={platform} size="sm" decorative />
          {text}
        </p>
      ))}
    </section>
  )
}
