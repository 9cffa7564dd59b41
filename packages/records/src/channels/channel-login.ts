import { joinedWithAnd } from '../core/joined-words.ts'
import { isOneOf, isRecord, isString } from '../core/parsed.ts'
import { oneOf, type Read, readerOf, wholeList, wholeListOf } from '../core/shape.ts'
import { t } from '../core/words.ts'
import { type ChannelState, PLATFORMS, type Platform, platformName } from './channel.ts'

const SKIP_REASONS = ['login_expired'] as const
const PUBLISH_NOW_REFUSALS = ['wrong_state', 'nothing_skipped', 'login_dead'] as const

/** Why a Post passed a Channel over. */
export type SkipReason = (typeof SKIP_REASONS)[number]
export type PublishNowRefusal = (typeof PUBLISH_NOW_REFUSALS)[number]

const readChannelRef = readerOf({ channelId: isString, platform: oneOf(PLATFORMS) })
export type ChannelRef = Read<typeof readChannelRef>

export const readPublishedNow = readerOf({
  id: isString,
  state: oneOf(['publishing']),
  publishing: wholeListOf(readChannelRef),
  stillSkipped: wholeListOf(readChannelRef),
})

export type PublishNowRefused = {
  readonly refusal: PublishNowRefusal
  /** The Channels whose login has to be mended first. */
  readonly stillDead: readonly ChannelRef[]
}

export function loginWorks(state: ChannelState): boolean {
  return state === 'connected'
}

/** Whether a Post was to go out on a Channel and did not, because the Channel's login had ended. */
export function skippedForLogin(channel: {
  readonly included: boolean
  readonly state: string
  readonly skipReason?: SkipReason | null
}): boolean {
  return channel.included && channel.state === 'skipped' && channel.skipReason === 'login_expired'
}

export function readSkipReason(value: unknown): SkipReason | undefined {
  return isOneOf(SKIP_REASONS, value) ? value : undefined
}

export function readChannelRefs(value: unknown): readonly ChannelRef[] | undefined {
  return wholeList(value, readChannelRef)
}

/** Platforms as a sentence lists them, each once. */
export function platformsNamed(platforms: readonly Platform[]): string {
  return joinedWithAnd([...new Set(platforms)].map(platformName))
}

export function publishNowRefusalText(
  refusal: PublishNowRefusal,
  stillDead: readonly ChannelRef[] = [],
  mayConnect = false,
): string {
  switch (refusal) {
    case 'wrong_state':
      return t('Publish now is for a Post that skipped a Channel because its login ended.')
    case 'nothing_skipped':
      return t('No Channel of this Post is waiting for its login any more.')
    case 'login_dead': {
      if (stillDead.length === 0) return t('Connect the Channel again first.')
      const named = { platformsNamed: platformsNamed(stillDead.map(ref => ref.platform)) }
      return mayConnect
        ? t('Connect {platformsNamed} again first. Then Publish now posts it.', named)
        : t(
            'Connect {platformsNamed} again first. A Manager does that on Connections, and then Publish now posts it.',
            named,
          )
    }
  }
}

export function readPublishNowRefused(body: unknown): PublishNowRefused | undefined {
  if (!isRecord(body) || !isOneOf(PUBLISH_NOW_REFUSALS, body.error)) return undefined
  const stillDead = readChannelRefs(body.stillDead)
  return stillDead && { refusal: body.error, stillDead }
}
