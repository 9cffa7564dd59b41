import type { Platform } from '@vellora/records/channels/channel.ts'
import { joinedWithAnd } from '@vellora/records/core/joined-words.ts'
import { t, tn } from '@vellora/records/core/words.ts'
import type { KeptTimes } from '@vellora/records/pipelines/cadence/cadence-posts.ts'
import type { PipelinePost } from '@vellora/records/pipelines/pipelines-list.ts'
import { formatChannelsRefusal, type PipelineFormat } from '@vellora/records/posts/pipeline-format.ts'
import { BEING_MADE_STATES } from '@vellora/records/posts/post-states.ts'
import type { EndDateAction } from './pipeline-state.ts'

export function newNameToast(name: string): string {
  return t('Renamed to {name}.', { name })
}

/** `ends` is the new end date in words. */
export function endDateToast(action: EndDateAction, name: string, ends: string | null): string {
  if (ends === null) return t('{name} has no end date now.', { name })
  return action === 'restart'
    ? t('{name} is live again, until {ends}.', { name, ends })
    : t('{name} ends {ends}.', { name, ends })
}

export function cadenceSavedWords(name: string, removedPosts: number): string {
  const saved = t('Cadence saved for {name}.', { name })
  if (removedPosts === 0) return saved
  return `${saved} ${tn(removedPosts, '1 Post that nobody picked up was removed.', '{count} Posts that nobody picked up were removed.')}`
}

/** Of the Posts that were picked up before the Cadence changed, and whether those go out too. */
export function keepingOldTimesWords(kept: Partial<KeptTimes>, isAutopilot: boolean): readonly string[] {
  const { keepsOnChannels = 0 } = kept
  const onChannels =
    keepsOnChannels > 0 &&
    tn(
      keepsOnChannels,
      "1 Post already picked up keeps its Channels' old times.",
      "{count} Posts already picked up keep their Channels' old times.",
    )
  return [besideNewSlotsWords(kept, isAutopilot), onChannels].filter(words => words !== false)
}

function besideNewSlotsWords(
  { keeps = 0, keepsScheduled = 0 }: Partial<KeptTimes>,
  isAutopilot: boolean,
): string | false {
  if (keeps === 0) return false
  const keep = tn(
    keeps,
    '1 Post already picked up keeps its old time, beside the new Slots.',
    '{count} Posts already picked up keep their old times, beside the new Slots.',
  )
  if (isAutopilot) {
    const goOut = tn(
      keeps,
      'Autopilot publishes it as well, so a day may get an extra Post.',
      'Autopilot publishes them as well, so a day may get an extra Post.',
    )
    return `${keep} ${goOut}`
  }
  if (keepsScheduled === 0) return keep
  const goOut =
    keepsScheduled === keeps
      ? tn(
          keeps,
          'It is Scheduled and goes out as well, so a day may get an extra Post.',
          'They are Scheduled and go out as well, so a day may get an extra Post.',
        )
      : tn(
          keepsScheduled,
          '1 of them is Scheduled and goes out as well, so a day may get an extra Post.',
          '{count} of them are Scheduled and go out as well, so a day may get an extra Post.',
        )
  return `${keep} ${goOut}`
}

type CadenceEffects = {
  readonly removed: number
  readonly kept: KeptTimes
  readonly isAutopilot: boolean
  /** How the rows were trimmed to the X limit. */
  readonly fit?: string | undefined
}

export function cadenceBarWords({ removed, kept, isAutopilot, fit }: CadenceEffects): string {
  const removes =
    removed > 0 &&
    tn(
      removed,
      'Saving removes 1 Post that nobody picked up.',
      'Saving removes {count} Posts that nobody picked up.',
    )
  const effects = [removes, ...keepingOldTimesWords(kept, isAutopilot)].filter(Boolean)
  const follow = effects.length === 0 && t('New Slots follow this Cadence once it is saved.')
  return [fit, follow, ...effects].filter(Boolean).join(' ')
}

/** `made` are the Posts that keep Channels which were taken out, and those Channels. */
export function channelsSummaryWords(labels: readonly string[], made: PostsKeepingChannels): string {
  const next =
    labels.length === 0
      ? t('With no Channels, it has nowhere to post.')
      : t('Posts not begun go to {channels}.', { channels: joinedWithAnd(labels) })
  return [next, stillGoWords(made)].filter(Boolean).join(' ')
}

export function channelsSavedWords(
  name: string,
  labels: readonly string[],
  made: PostsKeepingChannels,
): string {
  const now =
    labels.length === 0
      ? t('{name} has no Channels now.', { name })
      : t('{name} now posts to {channels}.', { name, channels: joinedWithAnd(labels) })
  return [now, stillGoWords(made)].filter(Boolean).join(' ')
}

type PostsKeepingChannels = { readonly posts: number; readonly labels: readonly string[] }

/** The Posts that are begun or finished and go to Channels that were taken out. */
export function postsKeepingChannels(
  posts: readonly Pick<PipelinePost, 'state' | 'notBegun' | 'deleted' | 'channelIds'>[],
  takenOut: readonly { readonly id: string; readonly label: string }[],
): PostsKeepingChannels {
  const isMade = ({ state, notBegun }: (typeof posts)[number]) =>
    state === 'scheduled' ||
    state === 'needs_approval' ||
    (BEING_MADE_STATES.includes(state) && notBegun !== true)
  const channelsOf = ({ channelIds = [] }: (typeof posts)[number]) =>
    takenOut.filter(({ id }) => channelIds.includes(id))
  const keeping = posts.filter(post => !post.deleted && isMade(post) && channelsOf(post).length > 0)
  const kept = takenOut.filter(channel => keeping.some(post => channelsOf(post).includes(channel)))
  return { posts: keeping.length, labels: kept.map(({ label }) => label) }
}

function stillGoWords({ posts, labels }: PostsKeepingChannels): string {
  if (posts === 0) return ''
  const channels = joinedWithAnd(labels)
  return tn(
    posts,
    '1 Post already made still goes to {channels}.',
    '{count} Posts already made still go to {channels}.',
    { channels },
  )
}

/** Why a Format cannot post to a platform. */
export function formatReasonFor(format: PipelineFormat, platform: Platform): string | undefined {
  return formatChannelsRefusal(format, [{ id: platform, platform }])?.text
}
