/*
 * Shows one TikTok Channel of a Post in a way picked by `kind`: a line of text for a draft, the
 * form, or a summary with pills for every other kind. The choices and the account's answer are
 * read from the shared `tiktok` state, and edits go back through its `change` and `close`, so
 * nothing is stored here. Showing the form also asks what the account allows.
 */
import { t } from '@vellora/records/core/words.ts'
import type { PostSheet } from '@vellora/records/post-sheet/post-sheet.ts'
import { channelLabel } from '@vellora/records/posts/post-channels.ts'
import { channelPublishingTime, publishingTime } from '@vellora/records/posts/publishing-time.ts'
import { useEffect } from 'react'
import { Button } from '../../kit/controls/Button.tsx'
import { Chip } from '../../kit/controls/Chip.tsx'
import { PlatformMark } from '../../kit/display/PlatformMark.tsx'
import { localTimeZone } from '../../logic/dates.ts'
import { dayAndTime } from '../../logic/posts/post-channels.ts'
import { type TiktokShown, tiktokProblem } from '../../logic/posts/tiktok.ts'
import { TiktokForm } from './TiktokForm.tsx'
import type { TiktokChoicesState } from './tiktok-choices.ts'
import { summaryPills } from './tiktok-words.ts'

type EntryProps = {
  readonly post: PostSheet
  readonly shown: TiktokShown
  readonly tiktok: TiktokChoicesState
  readonly busy: boolean
  readonly now: number
}

export function TiktokEntry({ post, shown: { entry, channel, kind }, tiktok, busy, now }: EntryProps) {
  const { channelId } = channel
  const { ask } = tiktok
  // Asks when the form appears or its Channel changes. `ask` is a dependency, so it has to keep
  // its identity between renders, which `useTiktokChoices` ensures by holding it in state. A new
  // function on each render would ask again each time.
  useEffect(() => {
    if (kind === 'form') void ask(channelId)
  }, [kind, channelId, ask])

  const label = channelLabel(channel, post.channels)
  const draft = tiktok.draftOf(entry)
  // Drafts and summaries do not ask from here, so for them this can still be the "asking" value.
  const creator = tiktok.creatorOf(channelId)
  const isPictures = Boolean(post.pictures)
  const approving = post.state === 'needs_approval'

  if (kind === 'draft') {
    const when = dayAndTime(channelPublishingTime(channel, publishingTime(post)), now, localTimeZone())
    return (
      <p className="ps-line vl-well vl-small">
        <PlatformMark platform="tiktok" decorative />
        {t('It goes to the inbox of {name} as a draft, {when}. You post it from TikTok.', {
          name: channel.name,
          when,
        })}
      </p>
    )
  }
  // Only `summary` gets a Change button. Calling `change` without changed fields stores the
  // present choices as an edit, and a Channel with an edit shows as a form.
  if (kind !== 'form') {
    return (
      <TiktokSummary
        label={label}
        pills={summaryPills(draft, creator, isPictures)}
        busy={busy}
        onChange={kind === 'summary' ? () => tiktok.change(entry) : undefined}
      />
    )
  }
  return (
    <TiktokForm
      {...{ label, draft, creator, isPictures, busy }}
      problem={tiktokProblem(draft, creator, tiktok.seconds, approving)}
      aiMadeLabel={post.tiktok?.aiMadeLabel ?? false}
      onChange={changed => tiktok.change(entry, changed)}
      onAskAgain={() => void ask(channelId)}
      onCancel={!approving && tiktok.isChanging(channelId) ? () => tiktok.close(channelId) : undefined}
    />
  )
}

type SummaryProps = {
  readonly label: string
  readonly pills: readonly string[]
  readonly busy: boolean
  /**
   * Undefined leaves the Change button out, which makes the summary read-only.
   */
  readonly onChange: (() => void) | undefined
}

function TiktokSummary({ label, pills, busy, onChange }: SummaryProps) {
  return (
    <section className="ps-line ps-wraps ps-tiktok vl-well" aria-label={label}>
      <PlatformMark platform="tiktok" decorative />
      <b>{label}</b>
      {pills.map(pill => (
        <Chip key={pill}>{pill}</Chip>
      ))}
      {onChange && (
        <Button className="ps-end" variant="ghost" size="sm" icon="edit" disabled={busy} onClick={onChange}>
          {t('Change')}
        </Button>
      )}
    </section>
  )
}
