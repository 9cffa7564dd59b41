import type { Platform } from '@vellora/records/channels/channel.ts'
import { joinedWithAnd } from '@vellora/records/core/joined-words.ts'
import { t, tn } from '@vellora/records/core/words.ts'
import { formatChannelsRefusal, type PipelineFormat } from '@vellora/records/posts/pipeline-format.ts'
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

/** Of the Posts that somebody picked up before the Cadence changed. */
export function keepingOldTimesWords(count: number): string {
  return tn(
    count,
    '1 Post already picked up keeps its old time, beside the new Slots.',
    '{count} Posts already picked up keep their old times, beside the new Slots.',
  )
}

type CadenceEffects = {
  readonly removed: number
  readonly keeping: number
  /** How the rows were trimmed to the X limit. */
  readonly fit?: string | undefined
}

export function cadenceBarWords({ removed: removedPosts, keeping, fit }: CadenceEffects): string {
  const effect =
    removedPosts === 0
      ? t('New Slots follow this Cadence once it is saved.')
      : tn(
          removedPosts,
          'Saving removes 1 Post that nobody picked up.',
          'Saving removes {count} Posts that nobody picked up.',
        )
  return [fit, effect, keeping > 0 && keepingOldTimesWords(keeping)].filter(Boolean).join(' ')
}

export function channelsSummaryWords(labels: readonly string[]): string {
  if (labels.length === 0) return t('With no Channels, it has nowhere to post.')
  return t('New Posts will go to {channels}.', { channels: joinedWithAnd(labels) })
}

export function channelsSavedWords(name: string, labels: readonly string[]): string {
  if (labels.length === 0) return t('{name} has no Channels now.', { name })
  return t('{name} now posts to {channels}.', { name, channels: joinedWithAnd(labels) })
}

/** Why a Format cannot post to a platform. */
export function formatReasonFor(format: PipelineFormat, platform: Platform): string | undefined {
  return formatChannelsRefusal(format, [{ id: platform, platform }])?.text
}
