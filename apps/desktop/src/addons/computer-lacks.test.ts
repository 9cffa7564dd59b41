/*
 * Tests `computerLacks` on a world built from stub sources. `lacks` takes the sources that a case
 * wants different and lets the catalogue refresh reject every time, so each case also shows that a
 * failed refresh does not prevent an answer.
 */
import { DAY_ONE_ADDONS } from '@vellora/records/addons/catalogue/addon-catalogue-seed.ts'
import { expect, test } from 'vitest'
import { computerLacks } from './computer-lacks.ts'
import { type RouterWorldSources, routerWorld } from './router-world.ts'

function lacks(more: Partial<RouterWorldSources>) {
  const sources: RouterWorldSources = {
    catalogue: async () => ({ entries: DAY_ONE_ADDONS }),
    toolAccounts: async () => ({
      phase: 'ready',
      statuses: { higgsfield: { state: 'connected' } },
      signingIn: [],
    }),
    installs: async () => undefined,
    graphicsCard: () => undefined,
    vulkan: async () => undefined,
    ...more,
  }
  const refreshCatalogue = () => Promise.reject(new Error('Offline.'))
  return computerLacks({ world: () => routerWorld(sources), refreshCatalogue, log: () => {} })()
}

test('a tool that is not signed in to is lacking, also while the catalogue cannot be refreshed', async () => {
  const lacking = await lacks({})
  // Higgsfield is connected and so is missing from the result. Canva has no status at all, which
  // counts as not signed in because the accounts are in the phase `ready`.
  expect([lacking.higgsfield, lacking.canva]).toEqual([undefined, { kind: 'not_signed_in' }])
})

test.each<Partial<RouterWorldSources>>([
  { catalogue: async () => ({ entries: [] }) },
  { installs: () => Promise.reject(new Error('No registry.')) },
])('what cannot be known makes no tool lacking (%#)', async sources => {
  expect(await lacks(sources)).toEqual({})
})
