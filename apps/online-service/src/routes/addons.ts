import { DAY_ONE_ADDONS } from '@vellora/records/addons/catalogue/addon-catalogue-seed.ts'
import { ADDON_TABLES, listedAddons } from '../domain/addons.ts'
import { type Answer, ok } from '../http/answer.ts'
import type { Area, PersonCall } from '../http/route.ts'

/** The Add-ons catalogue: its first content, with later listings laid over it. */
export const addonsArea: Area = {
  routes: [{ method: 'GET', path: '/addons', access: 'person', answer: catalogue }],
  migrations: { area: 'addons', scripts: [ADDON_TABLES] },
}

function catalogue({ service: { store } }: PersonCall): Answer {
  const listings = [
    ...DAY_ONE_ADDONS.map(entry => ({ id: entry.id, entry, changedAt: entry.listedAt })),
    ...store.list(listedAddons, {}, 'changedAt, id'),
  ]
  const entries = new Map(listings.map(({ id, entry }) => [id, entry]))
  const times = listings.map(({ changedAt }) => changedAt)
  return ok({ entries: [...entries.values()], updatedAt: times.sort().at(-1) })
}
