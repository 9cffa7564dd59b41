import { isWholeBetween, isWholePositive } from '@vellora/records/core/parsed.ts'
import { POST_SHEET_CHANNELS } from '../../post-sheet/channels.ts'
import type { CoverSource } from '../../post-sheet/cover-source.ts'
import { argument, pageIdOf, postIdOf } from '../window-calls/arguments.ts'
import { handlersOf, type WindowHandlers } from '../window-calls/handlers-of.ts'
import { answeringFrom } from '../window-calls/reading.ts'
import type { WindowLink } from '../window-calls/window-calls.ts'

const MOST_FRAMES = 9

const versionOf = argument(isWholePositive, 'That is not a Version of the Post.')
const frameOf = argument(
  (value): value is number => isWholeBetween(value, 1, MOST_FRAMES),
  "That is not a frame of the Post's video.",
)

export function servePostSheet(link: WindowLink, source: CoverSource | undefined): void {
  link.handleWindowCalls(postSheetHandlers(source))
}

export function postSheetHandlers(source: CoverSource | undefined): WindowHandlers {
  const online = answeringFrom(source)
  return handlersOf(POST_SHEET_CHANNELS, {
    readCover: online("read the Post's cover", (covers, page, post, version, frame) =>
      covers.readCover(
        pageIdOf(page),
        postIdOf(post),
        versionOf(version),
        frame === undefined ? undefined : frameOf(frame),
      ),
    ),
  })
}
