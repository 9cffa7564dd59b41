import type { FirstRun } from '@vellora/records/people/first-run.ts'
import { expect, test } from 'vitest'
import {
  type FirstRunEvent,
  firstRunFor,
  firstRunRail,
  joinInvitationRows,
  needsFirstRun,
  nextFirstRunStep,
} from './first-run.ts'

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

const at = (step: FirstRun['step'], more: Partial<FirstRun> = {}): FirstRun => ({ ...own, step, ...more })
const everything = { aiConnected: true, channelsConnected: 1 }

test.each<[string, FirstRun, FirstRunEvent, FirstRun, typeof nothing?]>([
  ['an unfulfilled step does not continue', own, { kind: 'continue' }, own],
  ['a Page cannot be skipped', at('page'), { kind: 'skip' }, at('page')],
  ['a step is marked skipped once', at('ai'), { kind: 'skip' }, at('page')],
  [
    'skips keep their order',
    at('ai', { skipped: ['channels'] }),
    { kind: 'skip' },
    at('page', { skipped: ['ai', 'channels'] }),
  ],
  ['a fulfilled step is not marked', own, { kind: 'skip' }, at('pipeline'), everything],
  ['nothing lies before the first step', at('ai'), { kind: 'back' }, at('ai')],
  ['no jump forward', at('ai'), { kind: 'go_to', step: 'pipeline' }, at('ai')],
  [
    'a joined Page ends it',
    at('page', { route: 'joined' }),
    { kind: 'continue' },
    at('done', { route: 'joined' }),
  ],
  [
    'a new Page forgets the Pipeline',
    at('page', { pipelineId: 'old' }),
    { kind: 'page_made', id: 'new' },
    at('channels', { pageId: 'new' }),
  ],
  [
    'joining keeps only the AI skip',
    at('page', { skipped: ['ai', 'channels'] }),
    { kind: 'page_joined', id: 'page' },
    at('done', { route: 'joined' }),
  ],
  ['a Pipeline counts only at its step', own, { kind: 'pipeline_made', id: 'p' }, own],
  ['the end is the end', at('done'), { kind: 'back' }, at('done')],
])('%s', (_, run, event, next, facts = nothing) => {
  expect(nextFirstRunStep(run, event, facts)).toEqual(next)
})

test('the wizard is for who manages no Page yet, and forgets a Page that is gone', () => {
  const joined = { id: 'theirs', access: 'editor' } as const
  const managed = { id: 'page', access: 'manager' } as const
  expect([[], [joined], [joined, managed]].map(pages => needsFirstRun(undefined, pages))).toEqual([
    true,
    true,
    false,
  ])
  expect([own, at('done')].map(run => needsFirstRun(run, [managed]))).toEqual([true, false])

  expect(firstRunFor(undefined, [joined])).toEqual({
    step: 'ai',
    route: 'joined',
    skipped: [],
    pageId: 'theirs',
  })
  expect(firstRunFor(own, [joined, managed])).toBe(own)
  expect(firstRunFor(at('pipeline', { pipelineId: 'p' }), [])).toEqual({
    step: 'page',
    route: 'own',
    skipped: ['ai'],
  })
})

test('only Invitations that can still be accepted are offered, the oldest first', () => {
  const invitation = (id: string, sent: number, expires: number) => ({
    id,
    page: { id, name: id, colour: '#5b3fd9', logo: null },
    access: 'editor' as const,
    invitedBy: null,
    sentAt: new Date(sent).toISOString(),
    expiresAt: new Date(expires).toISOString(),
  })
  const all = [
    invitation('new', 2, 11),
    invitation('old', 1, 11),
    invitation('ended', 0, 10),
    invitation('mine', 0, 11),
  ]
  expect(joinInvitationRows(all, 10, [{ id: 'mine' }]).map(({ title }) => title)).toEqual([
    'Join old',
    'Join new',
  ])
})
