import type { FirstRun } from '@vellora/records/people/first-run.ts'
import { expect, test } from 'vitest'
import { firstRunRail } from './first-run.ts'

const own: FirstRun = { step: 'channels', route: 'own', skipped: ['ai'], pageId: 'page' }
const nothing = { aiConnected: false, channelsConnected: 0 }

test.each([
  ['before sign-up', undefined, nothing, 'now todo todo todo todo'],
  ['with a step skipped', own, nothing, 'done skip done now todo'],
  ['with the skipped step done since', own, { ...nothing, aiConnected: true }, 'done done done now todo'],
  [
    'on somebody else’s Page',
    { ...own, step: 'done', route: 'joined', skipped: [] } as const,
    nothing,
    'done done done off off',
  ],
])('the rail %s', (_, run, facts, states) => {
  expect(firstRunRail(run, facts).map(({ state }) => state)).toEqual(states.split(' '))
})
