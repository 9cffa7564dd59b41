import type { Platform } from '@vellora/records/channels/channel.ts'
import {
  type ConnectablePlatform,
  parseConnectablePlatform,
} from '@vellora/records/channels/connectable-platforms.ts'
import { t } from '@vellora/records/core/words.ts'
import type { PostChannel } from '@vellora/records/posts/post-channels.ts'
import type { WindowCallAnswer } from '@vellora/records/window/window-call.ts'
import { answered } from '../../kit/state/reader.ts'
import { notConnectableWords, reconnectingWords } from '../../logic/channels.ts'
import type { ScreenToast } from '../../shared/use-screen-toast.tsx'

type Connect = (pageId: string, platform: ConnectablePlatform) => Promise<WindowCallAnswer<unknown>>
type NamedChannel = Pick<PostChannel, 'platform' | 'name'>

/** Opens one login for each platform, and stops at the first that does not open. */
export async function reconnectChannels(
  connect: Connect,
  pageId: string,
  channels: readonly NamedChannel[],
): Promise<ScreenToast> {
  const title = t('Vellora did not open the login')
  const opened: NamedChannel[] = []
  const notConnectable = new Set<Platform>()
  for (const channel of channels) {
    const platform = parseConnectablePlatform(channel.platform)
    if (!platform) notConnectable.add(channel.platform)
    if (!platform || opened.some(before => before.platform === platform)) continue
    const answer = await answered(
      () => connect(pageId, platform),
      () => t('Try again, or connect it on Connections.'),
    )
    if (!answer.ok) return { tone: 'error', title, text: answer.message }
    opened.push(channel)
  }
  const words = reconnectingWords(opened, [...notConnectable])
  return words
    ? { tone: 'success', ...words }
    : { tone: 'error', title, text: [...notConnectable].map(notConnectableWords).join(' ') }
}
