import {
  type PageEdit,
  type PageSettings,
  readPageSettings,
  readSavedPage,
  type SavedPage,
} from '@vellora/records/people/page-settings.ts'
import type { SourceDependencies } from '../session/online-asker.ts'
import { onlineCalls, PAGE_GONE_REFUSALS } from '../session/online-calls.ts'

export type PageSettingsSource = {
  readonly read: (pageId: string) => Promise<PageSettings>
  readonly change: (pageId: string, edit: PageEdit) => Promise<SavedPage>
  /** A Page that is already gone counts as deleted. */
  readonly delete: (pageId: string, typedName: string) => Promise<void>
}

export function onlinePageSettings(deps: SourceDependencies): PageSettingsSource {
  const online = onlineCalls(deps)
  return {
    read: pageId =>
      online.read(
        {
          method: 'GET',
          path: `/pages/${pageId}/settings`,
          what: "read the Page's settings",
          forbidden: 'Only a Manager of the Page can open its settings',
          refusals: PAGE_GONE_REFUSALS,
        },
        body => readPageSettings(body, pageId),
        "the Page's settings",
      ),
    change: (pageId, edit) =>
      online.read(
        {
          method: 'POST',
          path: `/pages/${pageId}/settings`,
          json: edit,
          what: 'save the Page',
          forbidden: 'Only a Manager of the Page can change it',
          refusals: PAGE_GONE_REFUSALS,
        },
        body => readSavedPage(body, pageId),
        'the Page',
      ),
    async delete(pageId, name) {
      await online.send({
        method: 'DELETE',
        path: `/pages/${pageId}`,
        json: { name },
        success: [204],
        what: 'delete the Page',
        forbidden: 'Only a Manager of the Page can delete it',
        reads: ['404 not_found'],
        refusals: {
          '400 name_does_not_match':
            "The Page's name is not the one that was typed: it was renamed since this window read it. Look at its name again and type the new one.",
        },
      })
    },
  }
}
