/*
 * Checks how installed Add-ons and running jobs merge into one standing for each id, including
 * when an id is in both.
 */
import { expect, test } from 'vitest'
import { standingsFromInstalls } from './install-standings.ts'

test('an Add-on stands ready while it is updated, and working while it comes or goes', () => {
  // 'constructor' is also a name that every plain object inherits, so a lookup that is not limited
  // to own keys would find a job or fault for it.
  const installed = ['updated', 'removed', 'broken', 'constructor'].map(id => ({ id, version: '1.0' }))
  const standings = standingsFromInstalls({
    installed,
    working: {
      updated: { label: 'Updating', fraction: 0.5, update: true },
      removed: { label: 'Removing', fraction: null },
      queued: { label: 'Waiting', fraction: null },
    },
    cannotStart: { broken: 'a file is missing' },
  })
  expect(standings).toEqual({
    updated: { state: 'ready', version: '1.0', updating: { label: 'Updating', fraction: 0.5 } },
    removed: { state: 'working', label: 'Removing', fraction: null },
    broken: { state: 'ready', version: '1.0', cannotStart: true },
    constructor: { state: 'ready', version: '1.0' },
    queued: { state: 'working', label: 'Waiting', fraction: null },
  })
})
