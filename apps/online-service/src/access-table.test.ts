import { once } from 'node:events'
import { fieldsOf } from '@vellora/records/core/parsed.ts'
import { expect, test } from 'vitest'
import { WebSocket } from 'ws'
import { ACCESS_TABLE, type Caller } from './access-table.ts'
import { AREAS } from './areas.ts'
import { type Places, testAccess } from './fixtures/test-access.ts'

type World = Awaited<ReturnType<typeof testAccess>>
type Who = keyof World['people'] | 'stranger'
type Rights = { readonly admitted?: Who; readonly refused: readonly (readonly [Who, number])[] }

const PLACE = /\{(\w+)\}/g

/** The errors that refuse the caller, rather than what was asked. */
const CALLER_REFUSALS: readonly unknown[] = ['not_signed_in', 'forbidden', 'not_maker', 'not_a_computer']

const STRANGER = ['stranger', 401] as const
const OUTSIDER = ['outsider', 403] as const
const VIEWER = ['viewer', 403] as const
const EDITOR = ['editor', 403] as const

/** For each kind of caller: the least entitled person who gets in, and those who must not, with their status. */
const RIGHTS: Readonly<Record<Caller, Rights>> = {
  open: { admitted: 'stranger', refused: [] },
  signed_link: {
    refused: [
      ['stranger', 403],
      ['manager', 403],
    ],
  },
  person: { admitted: 'outsider', refused: [STRANGER] },
  computer: { admitted: 'outsider', refused: [STRANGER, ['onPhone', 409]] },
  operator: { admitted: 'manager', refused: [STRANGER, OUTSIDER] },
  owner: { admitted: 'manager', refused: [STRANGER, ['editor', 404]] },
  viewer: { admitted: 'viewer', refused: [STRANGER, OUTSIDER] },
  editor: { admitted: 'editor', refused: [STRANGER, OUTSIDER, VIEWER] },
  manager: { admitted: 'manager', refused: [STRANGER, OUTSIDER, VIEWER, EDITOR] },
  maker: { admitted: 'manager', refused: [STRANGER, OUTSIDER, VIEWER, EDITOR] },
}

test('the table has a row for every route, and no others', () => {
  const routes = AREAS.flatMap(area => area.routes).map(({ method, path }) => `${method} ${path}`)
  expect(
    routes.filter(route => !Object.hasOwn(ACCESS_TABLE, route)),
    'routes without a row',
  ).toEqual([])
  expect(
    Object.keys(ACCESS_TABLE).filter(row => !routes.includes(row)),
    'rows without a route',
  ).toEqual([])
})

test.each(Object.entries(ACCESS_TABLE))('%s is for: %s', async (route, row) => {
  const world = await testAccess()
  const { admitted, refused } = RIGHTS[typeof row === 'string' ? row : row[0]]

  for (const [who, status] of refused) {
    expect(await call(world, route, who), `called by ${who}`).toMatchObject({ status })
  }
  // The Manager is on both Pages, so only a check of what belongs where can refuse these.
  for (const swapped of idsOfOtherPage(world, route)) {
    const reply = await call(world, route, 'manager', swapped)
    expect(reply, `with another Page's ${Object.keys(swapped).join(', ')}`).toMatchObject({ status: 404 })
  }
  // Last, since it may delete what the path names.
  if (admitted) {
    const { status, error } = await call(world, route, admitted)
    expect(CALLER_REFUSALS, `called by ${admitted}`).not.toContain(error)
    expect(status, `called by ${admitted}`).toBeLessThan(500)
  }
})

test("a Page's live socket is refused to somebody who is not on it", async () => {
  const { address, people, places } = await testAccess()
  const socket = new WebSocket(`${address.replace('http', 'ws')}/pages/${places.pageId}/live`, {
    headers: { authorization: `Bearer ${people.outsider.token}` },
  })
  await expect(once(socket, 'open')).rejects.toThrow('403')
})

/** For `/pages/A/pipelines/B/ideas/C`: another Page's Pipeline with its idea, and its idea alone. */
function idsOfOtherPage({ otherPage }: World, route: string): readonly Places[] {
  const [first, ...inner] = Array.from(route.matchAll(PLACE), ([, name = '']) => name)
  if (first !== 'pageId') return []
  const ids = inner.flatMap(name => Object.entries(otherPage).filter(([place]) => place === name))
  return ids.map((_, from) => Object.fromEntries(ids.slice(from)))
}

async function call(world: World, route: string, who: Who, swapped: Places = {}) {
  const places = { ...world.places, ...swapped }
  const [method = '', pattern = ''] = route.split(' ')
  const path = pattern.replace(PLACE, (_, name: string) => {
    const value = places[name]
    if (!value) throw new Error(`fixtures/test-access.ts has nothing to put for {${name}}.`)
    return value
  })
  const token = who === 'stranger' ? undefined : world.people[who].token
  // The plates routes name their Post in the body, and a change of access reads its body first.
  const json = method === 'GET' ? undefined : { post: places.postId, access: 'editor' }
  const { status, body } = await world.ask(method, path, { token, json })
  return { status, error: fieldsOf(body).error }
}
