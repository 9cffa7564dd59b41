import type { PageChange } from '@vellora/records/people/live-updates.ts'
import type { Remove } from '../../base/listeners.ts'
import { CALENDAR_CHANNELS } from '../../calendar/channels.ts'
import type { HomeKeeper } from '../../home/home-keeper.ts'
import type { WindowLink } from '../window-calls/window-calls.ts'

const RELAYED: readonly PageChange[] = ['posts', 'pipelines', 'channels', 'page']

export function relayCalendarChanges(
  home: Pick<HomeKeeper, 'onPageChanged'>,
  tellEveryWindow: WindowLink['tellEveryWindow'],
): Remove {
  return home.onPageChanged(changed => {
    if (RELAYED.includes(changed.change)) tellEveryWindow(CALENDAR_CHANNELS.changed, changed)
  })
}
