/*
 * Reads, changes and deletes a Page for the window through a source that may be undefined. Reading
 * and changing are rows of argument checks, while deleting is written out because it builds its
 * own answer.
 */
import { isNotBlank, isRecord } from '@vellora/records/core/parsed.ts'
import { checkPageEdit, pageEditProblemText } from '@vellora/records/people/page-settings.ts'
import type { PageSettingsSource } from '../../page-settings/page-settings-source.ts'
import { PAGE_SETTINGS_CHANNELS } from '../../page-settings/window-calls.ts'
import { argument, checked, NOT_A_PAGE, pageIdOf } from '../window-calls/arguments.ts'
import { handlersOf, type WindowHandlers } from '../window-calls/handlers-of.ts'
import { passingOnTo } from '../window-calls/passing-on.ts'
import { answeringFrom } from '../window-calls/reading.ts'
import type { WindowLink } from '../window-calls/window-calls.ts'

const recordOf = argument(isRecord, NOT_A_PAGE)
/**
 * Makes sure there is a record before its fields are checked, then turns a problem found in them
 * into words for the person.
 */
const editOf = (edit: unknown) => checked(checkPageEdit(recordOf(edit)), pageEditProblemText)
const typedNameOf = argument(isNotBlank, "Type the Page's name to delete it.")

export function servePageSettings(link: WindowLink, source: PageSettingsSource | undefined): void {
  link.handleWindowCalls(pageSettingsHandlers(source))
}

export function pageSettingsHandlers(source: PageSettingsSource | undefined): WindowHandlers {
  return handlersOf(PAGE_SETTINGS_CHANNELS, {
    ...passingOnTo(source)({
      read: ["read the Page's settings", pageIdOf],
      change: ['save the Page', pageIdOf, editOf],
    }),
    delete: answeringFrom(source)('delete the Page', async (settings, page, name) => {
      // Both arguments are checked before the source's `delete` is called. The check here is only
      // that a name was typed; whether it is the Page's present name is settled further on.
      await settings.delete(pageIdOf(page), typedNameOf(name))
      return { deleted: true as const }
    }),
  })
}
