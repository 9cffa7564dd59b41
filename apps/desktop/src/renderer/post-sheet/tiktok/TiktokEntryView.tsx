/*
 * Draws one TikTok entry as a box with a head line, and below it either a note for a draft or the
 * form. The entry arrives with its choices in hand, the account's answer and the problem text
 * already worked out, so the view derives only labels and ticks from them. Edits leave through
 * `tiktok.set`, which is handed the complete choices, and `tiktok.drop`. The form asks about the
 * account when it mounts and again when its Channel changes.
 */
import { t } from '@vellora/records/core/words.ts'
import { channelLabel } from '@vellora/records/posts/post-channels.ts'
import type { PostSheet } from '@vellora/records/posts/sheet/post-sheet.ts'
import {
  isTiktokPrivacyLevel,
  TIKTOK_PRIVACY_LEVELS,
  type TiktokPrivacyLevel,
} from '@vellora/records/posts/tiktok-choices.ts'
import { useEffect, useRef } from 'react'
import { Button } from '../../kit/Button.tsx'
import { Chip } from '../../kit/Chip.tsx'
import { TickBox } from '../../kit/ChoiceRow.tsx'
import { PlatformMark } from '../../kit/PlatformMark.tsx'
import { Select } from '../../kit/Select.tsx'
import type { TiktokInHand } from '../../logic/posts/tiktok.ts'
import type { TiktokEdits, TiktokEntry } from './tiktok-choices.ts'

type EntryProps = {
  readonly post: PostSheet
  readonly entry: TiktokEntry
  readonly tiktok: TiktokEdits
  readonly busy: boolean
}

/**
 * The `Record` type makes the compiler demand a name for each privacy level. The names go through
 * `t` where they are shown, not here, because this object is built once when the module loads.
 */
const PRIVACY_NAMES: Readonly<Record<TiktokPrivacyLevel, string>> = {
  PUBLIC_TO_EVERYONE: 'Everyone',
  FOLLOWER_OF_CREATOR: 'Followers',
  MUTUAL_FOLLOW_FRIENDS: 'Friends',
  SELF_ONLY: 'Only me',
}

/**
 * `key` is the choice in hand and `off` is the account's flag that forbids it. `as const` keeps
 * both as literal types, so they can index `inHand` and `info` without casts.
 */
const INTERACTIONS = [
  { key: 'allowComment', off: 'commentDisabled', label: 'Comment' },
  { key: 'allowDuet', off: 'duetDisabled', label: 'Duet' },
  { key: 'allowStitch', off: 'stitchDisabled', label: 'Stitch' },
] as const

export function TiktokEntryView(props: EntryProps) {
  const { post, entry, tiktok, busy } = props
  const { channel, kind, inHand } = entry
  const label = channelLabel(channel, post.channels)
  // Both summary kinds show the chips, but only `summary` has the Change button. That button hands
  // the choices in hand to `tiktok.set` unaltered. A null privacy gives no chip.
  const isSummary = kind === 'summary' || kind === 'summary_readonly'
  return (
    <section className="ps-capbox" aria-label={label}>
      <div className="ps-cap-foot">
        <PlatformMark platform="tiktok" decorative />
        <b className="ps-channel-name vl-truncate">{label}</b>
        {isSummary && inHand.privacy && <Chip>{t(PRIVACY_NAMES[inHand.privacy])}</Chip>}
        {isSummary &&
          INTERACTIONS.filter(({ key }) => inHand[key]).map(({ key, label }) => (
            <Chip key={key}>{t(label)}</Chip>
          ))}
        {kind === 'summary' && (
          <Button
            variant="ghost"
            size="sm"
            icon="edit"
            disabled={busy}
            onClick={() => tiktok.set(channel.channelId, inHand)}
          >
            {t('Change')}
          </Button>
        )}
        {kind === 'form' && post.state !== 'needs_approval' && (
          <Button variant="ghost" size="sm" disabled={busy} onClick={() => tiktok.drop(channel.channelId)}>
            {t('Cancel')}
          </Button>
        )}
      </div>
      {kind === 'draft' && (
        <p className="vl-small vl-muted">{t("It goes to the account's TikTok inbox as a draft.")}</p>
      )}
      {kind === 'form' && <TiktokForm {...props} />}
    </section>
  )
}

/**
 * For a Post with pictures only the Comment tick is left. A tick the account forbids shows empty
 * and disabled, while the choice itself stays as it was: with `allowDuet` true and `duetDisabled`
 * true the box is unticked, yet `inHand.allowDuet` is still true.
 */
function TiktokForm({
  post,
  entry: {
    channel: { channelId },
    inHand,
    creator,
    problem,
  },
  tiktok,
  busy,
}: EntryProps) {
  // Keeps the `ask` of the first render, so the effect below can depend on the Channel alone. A
  // new `ask` function on a later render then does not start another request.
  const ask = useRef(tiktok.ask)
  // `void` makes the effect return undefined. React would otherwise take what `ask` returns for a
  // clean-up function.
  useEffect(() => void ask.current(channelId), [channelId])
  // Undefined until the account has answered. Until then the form offers every privacy level and
  // locks no interaction.
  const info = creator.kind === 'ready' ? creator.info : undefined
  // Lays one change over all the choices, because `tiktok.set` takes the whole. Picking
  // `SELF_ONLY` sends `privacy: 'SELF_ONLY'` with the ticks as they were. Toggling commercial
  // content also sends both of its kinds as false, so they are picked anew each time it is turned
  // on.
  const set = (change: Partial<TiktokInHand>) => tiktok.set(channelId, { ...inHand, ...change })
  // The empty, disabled option stands for "no privacy picked". It cannot be chosen again, and
  // `isTiktokPrivacyLevel` narrows the select's plain string before it is stored.
  return (
    <>
      <Select
        small
        label={t('Who can see it')}
        value={inHand.privacy ?? ''}
        disabled={busy}
        onChange={({ target: { value } }) => isTiktokPrivacyLevel(value) && set({ privacy: value })}
      >
        <option value="" disabled />
        {(info?.privacyOptions ?? TIKTOK_PRIVACY_LEVELS).map(level => (
          <option key={level} value={level}>
            {t(PRIVACY_NAMES[level])}
          </option>
        ))}
      </Select>
      <div className="ps-ticks">
        {INTERACTIONS.filter(({ key }) => !post.pictures || key === 'allowComment').map(
          ({ key, off, label }) => (
            <TickBox
              key={key}
              checked={inHand[key] && !info?.[off]}
              disabled={busy || info?.[off]}
              onChange={() => set({ [key]: !inHand[key] })}
            >
              {t(label)}
            </TickBox>
          ),
        )}
      </div>
      <div className="ps-ticks">
        <TickBox
          checked={inHand.commercialOn}
          disabled={busy}
          onChange={() =>
            set({ commercialOn: !inHand.commercialOn, yourBrand: false, brandedContent: false })
          }
        >
          {t('Commercial content')}
        </TickBox>
        {inHand.commercialOn && (
          <>
            <TickBox
              checked={inHand.yourBrand}
              disabled={busy}
              onChange={() => set({ yourBrand: !inHand.yourBrand })}
            >
              {t('Your brand')}
            </TickBox>
            <TickBox
              checked={inHand.brandedContent}
              disabled={busy}
              onChange={() => set({ brandedContent: !inHand.brandedContent })}
            >
              {t('Branded content')}
            </TickBox>
          </>
        )}
      </div>
      {post.tiktok?.aiMadeLabel && (
        <p className="vl-small vl-muted">{t('TikTok labels it as made with AI.')}</p>
      )}
      {creator.kind === 'unavailable' && (
        <p className="vl-small vl-muted">
          {creator.text}{' '}
          <Button variant="ghost" size="sm" onClick={() => tiktok.ask(channelId)}>
            {t('Try again')}
          </Button>
        </p>
      )}
      <p role="status" className="vl-small vl-muted">
        {problem}
      </p>
    </>
  )
}
