import { json, table } from '../base/database.ts'

/** The entries of the Add-ons catalogue that were listed or changed after its first content. */
export const listedAddons = table('listedAddons', {
  id: 'text',
  entry: json<unknown>(),
  changedAt: 'text',
})

export const ADDON_TABLES = `
  CREATE TABLE listedAddons (
    id TEXT PRIMARY KEY,
    entry TEXT NOT NULL,
    changedAt TEXT NOT NULL
  ) STRICT;
`
