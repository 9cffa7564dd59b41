/**
 * The header with which the application and its online service say their number to each other, each time. The Phone page
 * (`phone-script.js`) takes an answer without it for another server's.
 */
export const VERSION_HEADER = 'vellora-version'

/**
 * Raise it with every change after which either side could no longer do its work with the other as it was before: a
 * field that is now needed or gone, a route that is called for what it did not do. Posts are made and paid for only
 * where both say the same number.
 */
export const ONLINE_VERSION = 4

export type OlderSide = 'service' | 'application'

/** The side to update, if the service's number is another than this application's. */
export function olderSide(serviceVersion: number): OlderSide | undefined {
  if (serviceVersion === ONLINE_VERSION) return undefined
  return serviceVersion > ONLINE_VERSION ? 'application' : 'service'
}

/** What a person reads, and does, about it. */
export const OLDER_SIDE_TEXTS: Readonly<Record<OlderSide, string>> = {
  service:
    'The online service is older than this Vellora, and could not take what is made here. On the computer that runs it, run "git pull" and start Vellora again. Posts wait until then.',
  application:
    'This Vellora is older than the online service, which could not take what is made here. Run "git pull" on this computer and start Vellora again. Posts wait until then.',
}
