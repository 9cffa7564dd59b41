import { isCount } from '@vellora/records/core/parsed.ts'
import { table } from '../base/database.ts'
import type { Service } from '../base/service-context.ts'
import { assets } from './library.ts'

const libraryChanges = table('libraryChanges', { n: 'number', assetId: 'text', pageId: 'text' })

const ofPost = (row: 'NEW' | 'OLD') => `SELECT id, pageId FROM assets WHERE savedFromPost = ${row}.postId`

const NOTED = 'SELECT * FROM libraryChanges WHERE n > ? AND pageId = ?'
const CHANGED_ASSETS = `SELECT * FROM assets
  WHERE fileId IS NOT NULL AND id IN (SELECT assetId FROM libraryChanges WHERE n > ? AND pageId = ?)
  ORDER BY addedAt, rowid`

/** Whatever changes what a Library shows of its Assets, and which Assets those are. */
const CHANGES = [
  ['INSERT ON assets', 'SELECT NEW.id, NEW.pageId'],
  ['UPDATE ON assets', 'SELECT NEW.id, NEW.pageId'],
  ['DELETE ON assets', 'SELECT OLD.id, OLD.pageId'],
  ['INSERT ON postVersions', ofPost('NEW')],
  ['UPDATE OF cover ON postVersions', ofPost('NEW')],
  ['DELETE ON postVersions', ofPost('OLD')],
  ['UPDATE OF username ON people', 'SELECT id, pageId FROM assets WHERE addedBy = NEW.id'],
  ['DELETE ON people', 'SELECT id, pageId FROM assets WHERE addedBy = OLD.id'],
] as const

/** Notes each Asset's last change since the service was started. SQL does it, so that no change can be left out. */
export const LIBRARY_CHANGES = [
  `CREATE TEMP TABLE libraryChanges (
    n INTEGER PRIMARY KEY AUTOINCREMENT, assetId TEXT NOT NULL UNIQUE, pageId TEXT NOT NULL
  ) STRICT;`,
  ...CHANGES.map(
    ([change, which], n) => `CREATE TEMP TRIGGER libraryChange${n} AFTER ${change} BEGIN
      REPLACE INTO libraryChanges (assetId, pageId) ${which};
    END;`,
  ),
].join('\n')

export const ASSETS_OF_POSTS_INDEX =
  'CREATE INDEX assetsOfPost ON assets (savedFromPost) WHERE savedFromPost IS NOT NULL;'

/** What a Library is read as of, for `assetsChangedSince`. */
export function libraryAsOf({ store, run }: Service): string {
  const [last] = store.list(libraryChanges, {}, 'n DESC LIMIT 1')
  return `${run}/${last?.n ?? 0}`
}

/** The Assets that changed since a Library was read, and the ids of those that are gone; `undefined` if that isn't known. */
export function assetsChangedSince({ store, run }: Service, pageId: string, asOf: string) {
  const [ofRun, last] = asOf.split('/')
  const n = Number(last)
  // Another run may have had other data: a backup that was put back since.
  if (ofRun !== run || !isCount(n)) return undefined
  const ids = store.select(libraryChanges, NOTED, n, pageId).map(({ assetId }) => assetId)
  const changed = store.select(assets, CHANGED_ASSETS, n, pageId)
  const there = new Set(changed.map(({ id }) => id))
  return { changed, gone: ids.filter(id => !there.has(id)) }
}
