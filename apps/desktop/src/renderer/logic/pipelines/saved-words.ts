import type { Platform } from '@vellora/records/channels/channel.ts'
import { joinedWithAnd } from '@vellora/records/core/joined-words.ts'
import { t, tn } from '@vellora/records/core/words.ts'
import type { KeptTimes } from '@vellora/records/pipelines/cadence/cadence-edit.ts'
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

/** Of the Posts that were picked up before the Cadence changed, and whether those go out too. */
export function keepingOldTimesWords(
  { keeps = 0, keepsScheduled = 0 }: Partial<KeptTimes>,
  isAutopilot: boolean,
): string {
  if (keeps === 0) return ''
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
  const effects = [removes, keepingOldTimesWords(kept, isAutopilot)].filter(Boolean)
  const follow = effects.length === 0 && t('New Slots follow this Cadence once it is saved.')
  return [fit, follow, ...effects].filter(Boolean).join(' ')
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
