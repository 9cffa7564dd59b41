import type { PageComputer } from '@vellora/records/accounts/computers.ts'
import type { GraphicsCard } from '@vellora/records/accounts/graphics-card.ts'
import { call, tryCall } from '@vellora/records/window/window-call.ts'

/** The window's calls about the computers that make a Page's Posts. */
export const COMPUTERS_CHANNELS = {
  read: tryCall<[pageId: string], readonly PageComputer[]>('computers:read'),
  /** "Make Posts on this computer". Answers the switch as the online service kept it. */
  setMaking: tryCall<[pageId: string, making: boolean], boolean>('computers:set-making'),
  /** Null off Windows, and while no reading has worked. */
  graphicsCard: call<[], GraphicsCard | null>('computers:graphics-card'),
}
