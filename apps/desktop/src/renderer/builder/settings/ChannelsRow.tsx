import { PLATFORM_NAMES, PLATFORMS } from '@vellora/records/channels/channel.ts'
import { t } from '@vellora/records/core/words.ts'
import {
  FORMAT_LEAVES_OUT,
  FORMAT_NAMES,
  formatAllowsPlatform,
  type PipelineFormat,
} from '@vellora/records/posts/pipeline-format.ts'
import { useId, useState } from 'react'
import { guideTarget } from '../../guides/guide-targets.ts'
import { classNames } from '../../kit/class-names.ts'
import { Button } from '../../kit/controls/Button.tsx'
import { RowList } from '../../kit/display/Card.tsx'
import { Icon } from '../../kit/display/Icon.tsx'
import { Notice } from '../../kit/display/Notice.tsx'
import { PlatformMark } from '../../kit/display/PlatformMark.tsx'
import { LoadingLine } from '../../kit/display/StateBoxes.tsx'
import { SummaryRow } from '../../kit/display/SummaryRow.tsx'
import { SideSheet } from '../../kit/layers/SideSheet.tsx'
import { Presence } from '../../kit/motion/Presence.tsx'
import type { Builder } from '../builder.ts'
import { ReadFailed } from '../TabPieces.tsx'
import { useOnceSaved } from '../use-once-saved.ts'
import './ChannelsRow.css'

type Editor = Builder['channels']
type Tile = Editor['tiles'][number]
type ChannelsProps = {
  readonly editor: Editor
  readonly mayEdit: boolean
  readonly ended: boolean
  /** Goes to where the Page's Channels are connected. */
  readonly onConnect?: (() => void) | undefined
}

export function ChannelsRow(props: ChannelsProps) {
  const [open, setOpen] = useState(false)
  useOnceSaved(props.editor, open, () => setOpen(false))
  const ticked = props.editor.tiles.filter(tile => tile.ticked)
  const signedOut = new Set(ticked.filter(tile => !tile.connected).map(platformOf))
  const marks = (
    <span className="channels-row-marks">
      {ticked.map(({ id, platform }) => (
        <PlatformMark key={id} platform={platform} size="lg" decorative />
      ))}
    </span>
  )
  return (
    <RowList>
      <SummaryRow
        icon="radio"
        mark={ticked.length > 0 ? marks : undefined}
        title={t('Posts to')}
        summary={summaryOf(props.editor, ticked)}
        problem={
          signedOut.size > 0 ? t('Sign-in needed: {names}', { names: [...signedOut].join(', ') }) : null
        }
        onOpen={() => setOpen(true)}
        {...guideTarget('builder.channels')}
      />
      <Presence>
        {open && (
          <SideSheet
            title={t('Channels')}
            subtitle={countOf(props.editor, ticked)}
            lead={t(
              "Which of the Page's Channels this Pipeline posts to. One Post goes to all of them, with a caption written per platform.",
            )}
            onClose={() => setOpen(false)}
          >
            <ChannelTiles {...props} />
          </SideSheet>
        )}
      </Presence>
    </RowList>
  )
}

/** The sheet's head carries the heading, the count and the lead. */
export function ChannelTiles({ editor, mayEdit, ended, onConnect }: ChannelsProps) {
  const { format, reading, tiles } = editor
  const reasonId = useId()
  return (
    <>
      <FormatStrip format={format} reasonId={reasonId} />
      {reading.phase === 'loading' && <LoadingLine>{t('Opening the Channels…')}</LoadingLine>}
      {reading.phase === 'failed' && <ReadFailed title={t('The Channels did not open')} read={reading} />}
      {reading.phase === 'ready' && tiles.length === 0 && (
        <>
          <p className="vl-well vl-muted">
            {t('The Page has no Channels yet. A Manager connects them on Connections.')}
          </p>
          {onConnect && <Button onClick={onConnect}>{t('Open Connections')}</Button>}
        </>
      )}
      {tiles.length > 0 && (
        <ul className="channel-picks" aria-label={t("The Page's Channels")}>
          {tiles.map(tile => (
            <li key={tile.id}>
              <ChannelPick
                tile={tile}
                format={format}
                reasonId={reasonId}
                disabled={!mayEdit || ended}
                onToggle={() => editor.toggle(tile.id)}
              />
            </li>
          ))}
        </ul>
      )}
      {tiles.map(
        tile =>
          tile.coverNote && (
            <Notice key={tile.id} role="status" lead={`${platformOf(tile)} ${tile.name}`}>
              {t(tile.coverNote)}
            </Notice>
          ),
      )}
    </>
  )
}

type ChannelPickProps = {
  readonly tile: Tile
  readonly format: PipelineFormat
  readonly reasonId: string
  readonly disabled: boolean
  readonly onToggle: () => void
}

function ChannelPick({ tile, format, reasonId, disabled, onToggle }: ChannelPickProps) {
  const offReason = (!tile.ticked && tile.formatReason) || undefined
  const needsSignIn = !tile.connected && !offReason
  const login = tile.connected ? t('Connected') : t('Sign-in needed')
  return (
    <button
      type="button"
      className="channel-pick"
      aria-pressed={tile.ticked}
      aria-disabled={offReason ? true : undefined}
      aria-describedby={offReason && reasonId}
      title={offReason}
      disabled={disabled}
      onClick={onToggle}
    >
      <PlatformMark platform={tile.platform} size="xl" needsAttention={needsSignIn} decorative />
      <span className="vl-row-words">
        <span className="vl-truncate">
          <b>{platformOf(tile)}</b> <bdi title={tile.name}>{tile.name}</bdi>
        </span>{' '}
        <span className={classNames('vl-row-note', needsSignIn && 'is-expired')}>
          {offReason ? t('Not for {format} Pipelines', { format: t(FORMAT_NAMES[format]) }) : login}
        </span>
      </span>
      {tile.ticked && <Icon name="check" />}
    </button>
  )
}

function FormatStrip({ format, reasonId }: { readonly format: PipelineFormat; readonly reasonId: string }) {
  const leftOut = FORMAT_LEAVES_OUT[format]
  if (!leftOut) return null
  const taken = PLATFORMS.filter(platform => formatAllowsPlatform(format, platform))
  return (
    <fieldset
      className="format-strip vl-well"
      aria-label={t('Where a {format} Pipeline posts', { format: t(FORMAT_NAMES[format]) })}
    >
      <div className="vl-chips">
        {taken.map(platform => (
          <PlatformMark key={platform} platform={platform} size="lg" />
        ))}
        {PLATFORMS.filter(platform => !taken.includes(platform)).map(platform => (
          <PlatformMark
            key={platform}
            className="is-left-out"
            platform={platform}
            size="lg"
            label={t('{platform}, not for this Format', { platform: PLATFORM_NAMES[platform] })}
            title={t(leftOut)}
          />
        ))}
      </div>
      <p id={reasonId} className="vl-small vl-muted">
        {t(leftOut)}
      </p>
    </fieldset>
  )
}

function summaryOf({ reading, tiles }: Editor, ticked: readonly Tile[]): string {
  if (reading.phase === 'loading') return t('Opening the Channels…')
  if (reading.phase === 'failed') return t('The Channels did not open')
  if (tiles.length === 0) return t('The Page has no Channels yet')
  if (ticked.length === 0) return t('None ticked yet')
  const names = ticked.map(platformOf).join(', ')
  if (tiles.length === 1) return names
  return t('{names} · {ticked} of {total} Channels', { names, ticked: ticked.length, total: tiles.length })
}

function countOf({ tiles }: Editor, ticked: readonly Tile[]): string | undefined {
  if (tiles.length === 0) return undefined
  return ticked.length === 0
    ? t('None ticked')
    : t('{ticked} of {length}', { ticked: ticked.length, length: tiles.length })
}

function platformOf({ platform }: Tile): string {
  return PLATFORM_NAMES[platform]
}
