import { entryWords } from '../actions/action-list.ts'
import { t, tn } from '../core/words.ts'
import { accessAtLeast, CONNECT_CHANNELS_ACCESS } from '../people/page.ts'
import { channelsToReconnect, failedChannels, type PostChannel } from '../posts/post-channels.ts'
import { checkPullBack, type PullBackWay } from './changes/post-pull-back.ts'
import { failureActions } from './failure-actions.ts'
import type { FootFacts } from './foot-facts.ts'
import {
  failedChannelsButton,
  footButton,
  type PostSheetButton,
  type PostSheetFoot,
  primaryButton,
  publishNowOffer,
} from './post-sheet-buttons.ts'

export function scheduledFoot(facts: FootFacts): PostSheetFoot {
  const { approvable, goesOut, reached } = facts
  const canPostNow = approvable && !goesOut?.come && reached > 0
  return {
    buttons: [
      ...(canPostNow ? [footButton('post_now', entryWords('post_now').button, { icon: 'send' })] : []),
      ...(canPullBack('pull_back', facts)
        ? [footButton('pull_back', entryWords('pull_back_post').button)]
        : []),
      ...(canPullBack('delete', facts) ? [deleteButton()] : []),
    ],
    note: scheduledNote(facts),
  }
}

/** The foot of a Post that failed in making or on some of its Channels. */
export function failedFoot(facts: FootFacts): PostSheetFoot {
  const { buttons, note } = facts.failure ? failureActions(facts.failure, facts.now) : publishingFoot(facts)
  if (!canPullBack('delete', facts)) return { buttons, note }
  const last: PostSheetButton = {
    ...deleteButton(),
    primary: buttons.length === 0,
    ...(buttons.length > 1 && { more: true }),
  }
  return { buttons: [...buttons, last], note }
}

/** What can be done about the Channels on which a Post did not go out. */
export function publishingFoot({ channels, access }: FootFacts): PostSheetFoot {
  const failed = failedChannels(channels)
  const mayConnect = accessAtLeast(access, CONNECT_CHANNELS_ACCESS)
  const toReconnect = mayConnect ? withoutTheirStories(channelsToReconnect(channels)) : []
  const publishNow = publishNowOffer(channels, mayConnect)
  const buttons: PostSheetButton[] = []
  const notes: string[] = []
  if (failed.length > 0) {
    const { label, title } = failedChannelsButton('Retry', failed, channels)
    buttons.push(primaryButton('retry', label, { icon: 'redo', title }))
    notes.push(
      t('Retry publishes only the Channel{ending} that failed.', { ending: failed.length === 1 ? '' : 's' }),
    )
  }
  if (toReconnect.length > 0) {
    const { label, title } = failedChannelsButton('Reconnect', toReconnect, channels)
    buttons.push(footButton('reconnect', label, { title }))
  }
  if (publishNow) {
    buttons.push({ ...publishNow.button, primary: failed.length === 0 })
    notes.push(publishNow.note)
  }
  return { buttons, note: notes.join(' ') || null }
}

/** On how many Channels a Post goes out, in words. */
export function includedWords(included: number): string {
  return tn(included, '{count} Channel', '{count} Channels')
}

function scheduledNote({ goesOut, reached, ownTimes }: FootFacts): string | null {
  if (goesOut === null || reached === 0) return null
  const plural = includedWords(reached)
  if (goesOut.come) return t('Posting now on {plural}…', { plural })
  if (!ownTimes) return t('Publishes {label} on {plural}.', { label: goesOut.label, plural })
  return t('Publishes {postTime} on {plural}, {others}.', { ...ownTimes, plural })
}

/** A Channel and its Story have one login. */
function withoutTheirStories(rows: readonly PostChannel[]): readonly PostChannel[] {
  const own = new Set(rows.flatMap(({ channelId, placement }) => (placement ? [] : channelId)))
  return rows.filter(({ channelId, placement }) => !placement || !own.has(channelId))
}

function canPullBack(way: PullBackWay, { approvable, state, manual, channels }: FootFacts): boolean {
  return approvable && checkPullBack(way, { state, manual: manual !== undefined, channels }).ok
}

function deleteButton(): PostSheetButton {
  return footButton('delete', entryWords('delete_post').button)
}
