import { skippedForLogin } from '@vellora/records/channels/channel-login.ts'
import type { PostSheet } from '@vellora/records/post-sheet/post-sheet.ts'
import { platformChoiceLines } from '@vellora/records/posts/platform-choices.ts'
import { channelLabel, loginMended, type PostChannel } from '@vellora/records/posts/post-channels.ts'
import type { PostState } from '@vellora/records/posts/post-states.ts'
import { willBeSkipped } from './post-channels.ts'

/** A person can still change the choices, each in its place on the sheet. */
const CHOOSING: readonly PostState[] = ['needs_approval', 'scheduled']
const GOING_OUT: readonly PostState[] = ['publishing', 'published', 'failed']

/** With what a Post goes out or went out on its Channels, as far as the sheet says it nowhere else. */
export function choiceLines(
  post: PostSheet,
  channels: readonly PostChannel[],
): ReturnType<typeof platformChoiceLines> {
  const isChoosing = CHOOSING.includes(post.state)
  if (!(isChoosing || GOING_OUT.includes(post.state)) || post.versions.length === 0) return []
  const places = channels.flatMap(channel => {
    const { aiMadeLabel, madeForKids, tiktok, youtubePrivacy } = channel.choices ?? {}
    const choices = { aiMadeLabel, madeForKids, ...(!isChoosing && { tiktok, youtubePrivacy }) }
    const isPassedOver = channel.state === 'skipped' ? !waitsForPress(channel) : willBeSkipped(channel, post)
    return channel.included && !isPassedOver ? { label: channelLabel(channel, channels), choices } : []
  })
  return platformChoiceLines(places, Boolean(post.pictures))
}

/** It was skipped, and is connected again: "Publish now" posts it there. */
function waitsForPress(channel: PostChannel): boolean {
  return skippedForLogin(channel) && loginMended(channel)
}
