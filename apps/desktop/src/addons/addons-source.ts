/*
 * Asks the online service for the Add-ons and turns the body of its answer into a checked
 * catalogue. Each `read` sends one request and hands the body to `readAddonCatalogue`; a body that
 * does not pass is thrown as a `LibraryCacheError`, with a sentence for the person and the first
 * problem as detail. Nothing is kept between calls.
 */
import { type AddonCatalogue, readAddonCatalogue } from '@vellora/records/addons/addon-entry.ts'
import { isRecord } from '@vellora/records/core/parsed.ts'
import { LibraryCacheError } from '../session/library-cache-error.ts'
import type { SourceDependencies } from '../session/online-asker.ts'
import { onlineCalls } from '../session/online-calls.ts'

export type AddonsSource = { readonly read: () => Promise<AddonCatalogue> }

export const READ_ADDONS = 'read the Add-ons'

const OTHER_FORMAT =
  'The online service sent the Add-ons in a way this version of Vellora cannot read. Update Vellora; if it is up to date, the online service is at fault.'
const SOMETHING_ELSE =
  'The online service sent something that is not the Add-ons. If this computer is on a Wi-Fi that wants a sign-in, finish that, then try again.'

export function onlineAddons(deps: SourceDependencies): AddonsSource {
  const online = onlineCalls(deps)
  return {
    async read() {
      const { body } = await online.send({
        method: 'GET',
        path: '/addons',
        what: READ_ADDONS,
        forbidden: 'This computer is not allowed to read the Add-ons',
      })
      const read = readAddonCatalogue(body)
      if (read.ok) return read.value
      const extras = { detail: read.problems[0] ?? '' }
      // A record is taken for a catalogue in another format. Anything else, such as the text of a
      // Wi-Fi sign-in page, is taken for an answer from somewhere else, so only that sentence
      // advises trying again.
      throw isRecord(body)
        ? new LibraryCacheError(OTHER_FORMAT, false, extras)
        : new LibraryCacheError(SOMETHING_ELSE, true, extras)
    },
  }
}
