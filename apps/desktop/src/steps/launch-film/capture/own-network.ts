import { lookup } from 'node:dns/promises'
import type { Page } from 'playwright-core'
import { PermanentStepFailure } from '../../../base/permanent-step-failure.ts'
import { isPublic } from '../../tool-steps/open-page.ts'

/** Whether a page's host is this computer or on its own network. One that cannot be found counts as neither. */
export async function isOnOwnNetwork(address: string): Promise<boolean> {
  const host = new URL(address).hostname.replace(/^\[(.*)\]$/, '$1')
  const found = await lookup(host, { all: true }).catch(() => [])
  return !found.every(isPublic)
}

/**
 * Watches where a product leads on to: its screens are shown to others, who can't see this computer's network.
 * Returns the check to end with.
 */
export function watchOwnNetwork(page: Page, allowedHosts: readonly string[]): () => Promise<void> {
  const allowed = allowedHosts.map(nameOf)
  const seen = new Map<string, Promise<boolean>>()
  page.on('framenavigated', frame => {
    const host = URL.parse(frame.url())?.host
    if (host && !allowed.includes(nameOf(host)) && !seen.has(host)) {
      seen.set(host, isOnOwnNetwork(frame.url()))
    }
  })
  return async () => {
    for (const [host, isOwn] of seen) {
      if (!(await isOwn)) continue
      throw new PermanentStepFailure(
        `The product leads on to ${host}, which is on this computer or its own network, so Vellora shows nothing of it. Check the web address on the Screens step.`,
      )
    }
  }
}

/** A product on this computer may use several ports. */
function nameOf(host: string): string {
  return new URL(`http://${host}`).hostname
}
