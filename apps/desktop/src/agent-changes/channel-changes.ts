import {
  CONNECT_DID_NOT_FINISH,
  CONNECT_STOPPED,
  type ConnectAsked,
  type DisconnectAsked,
  prepareConnect,
  prepareDisconnect,
} from '@vellora/records/agent/changes/agent-channels.ts'
import { connectedSince } from '@vellora/records/channels/channels-screen.ts'
import {
  type ConnectablePlatform,
  parseConnectablePlatform,
} from '@vellora/records/channels/connectable-platforms.ts'
import type { WindowCall } from '@vellora/records/window/window-call.ts'
import { systemClock } from '../base/clock.ts'
import { FIRST_RUN_CHANNELS } from '../home/window-calls.ts'
import { CHANNELS_SCREEN_CHANNELS } from '../page-settings/window-calls.ts'
import type { ChangeSteps } from './change-keeper.ts'
import { answerValue, type ChangePreparer, deleting, readFirst } from './prepared-change.ts'

const CHANNEL_WAIT = { pollMs: 3000, giveUpMs: 10 * 60_000 }
const CONNECT_CANCELLED = 'The wait for the sign-in was cancelled.'

export const prepareChannelChange: ChangePreparer<ConnectAsked | DisconnectAsked> = async (
  asked,
  context,
) => {
  const { page, call, ways } = context
  const verb = asked.action === 'connect_channel' ? 'connected' : 'disconnected'
  const view = await readFirst('the Channels', channelsOf(page.id, call), verb)
  if (!view.ok) return view

  if (asked.action === 'disconnect_channel') {
    const isConnectable = (platform: string) => parseConnectablePlatform(platform) !== undefined
    const prepared = prepareDisconnect(asked, view.value, page.id, isConnectable)
    const steps = deleting(() => call(CHANNELS_SCREEN_CHANNELS.disconnect, page.id, asked.channel))
    return prepared.ok ? { ...prepared, steps } : prepared
  }
  const platform = parseConnectablePlatform(asked.platform)
  const prepared = prepareConnect(asked, view.value, page.id, platform !== undefined)
  if (!prepared.ok) return prepared
  if (!platform) throw new Error(`A card was prepared for ${asked.platform}, which cannot be connected.`)
  return { ...prepared, steps: connecting(platform, page.id, call, { signal: ways.signal }) }
}

/** Opens the platform's login in the browser and waits until the Channel shows. `signal` is the message's. */
export function connecting(
  platform: ConnectablePlatform,
  pageId: string,
  call: WindowCall,
  { signal, wait = CHANNEL_WAIT }: { readonly signal?: AbortSignal; readonly wait?: typeof CHANNEL_WAIT },
): ChangeSteps {
  const cancelled = new AbortController()
  const ended = signal ? AbortSignal.any([signal, cancelled.signal]) : cancelled.signal
  return {
    total: 1,
    async step() {
      const before = await channelsOf(pageId, call)
      await answerValue(call(FIRST_RUN_CHANNELS.connectChannel, pageId, platform))
      for (let waited = 0; waited < wait.giveUpMs; waited += wait.pollMs) {
        await systemClock.wait(wait.pollMs, ended)
        if (signal?.aborted) throw new Error(CONNECT_STOPPED)
        if (cancelled.signal.aborted) throw new Error(CONNECT_CANCELLED)
        const now = await channelsOf(pageId, call).catch(() => before)
        if (connectedSince(before.channels, now.channels, platform).length > 0) return
      }
      throw new Error(CONNECT_DID_NOT_FINISH)
    },
    stop: () => cancelled.abort(),
  }
}

function channelsOf(pageId: string, call: WindowCall) {
  return answerValue(call(CHANNELS_SCREEN_CHANNELS.read, pageId))
}
