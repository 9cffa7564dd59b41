import { readdir, stat } from 'node:fs/promises'
import { join } from 'node:path'
import { DAY_MS } from '@vellora/records/core/calendar-days.ts'
import { fieldsOf, isRecord } from '@vellora/records/core/parsed.ts'
import { isRecordId } from '@vellora/records/core/record-id.ts'
import { jsonFile } from '../files/json-file.ts'
import { discard } from '../files/move-and-remove.ts'
import { writeWhole } from '../files/write-atomically.ts'

/** How long a copy stays whose Asset left the Library, and a download that nobody carried on. */
export const CLEAR_AFTER_MS = 7 * DAY_MS

const PARTIAL_ENDING = /\.part(?:\.at)?$/

export type CopiesInUse = {
  /** The Page's folder; its notes lie beside it. */
  readonly folder: string
  /** The names of the copies that were just used. */
  readonly used: readonly string[]
  /** The names of the copies of all that the Library lists. */
  readonly listed: ReadonlySet<string>
  /** Whether a copy is being downloaded or waits to be put in its place. */
  readonly isBusy: (name: string) => boolean
  readonly now: number
}

/** Copies by name, each with a time. */
type Times = ReadonlyMap<string, string>

/** Notes which copies were used, and clears away those that nobody will need again. */
export async function noteAndClear({ folder, used, listed, isBusy, now }: CopiesInUse): Promise<void> {
  const notes = `${folder}.last-use.json`
  const before = fieldsOf(await jsonFile(notes).read())
  const at = new Date(now).toISOString()
  // For whoever looks into the folder: nothing is cleared by it.
  const uses = new Map([...readTimes(before.uses), ...used.map(name => [name, at] as const)])
  const unlisted = new Map(readTimes(before.unlisted))

  for (const entry of await readdir(folder)) {
    const name = entry.replace(PARTIAL_ENDING, '')
    if (!isRecordId(entry.split('.')[0]) || isBusy(name)) continue
    if (!listed.has(name) && !unlisted.has(name)) unlisted.set(name, at)
    const path = join(folder, entry)
    const since = listed.has(name) ? await leftSince(path) : Date.parse(unlisted.get(name) ?? at)
    if (since !== undefined && now - since >= CLEAR_AFTER_MS) await discard(path)
  }

  const there = new Set((await readdir(folder)).map(entry => entry.replace(PARTIAL_ENDING, '')))
  const after = {
    uses: [...uses].filter(([name]) => there.has(name)),
    unlisted: [...unlisted].filter(([name]) => there.has(name) && !listed.has(name)),
  }
  const written = { uses: Object.fromEntries(after.uses), unlisted: Object.fromEntries(after.unlisted) }
  await writeWhole(notes, JSON.stringify(written))
}

/** Since when a part of a download lies there; `undefined` for a whole copy, which stays. */
async function leftSince(path: string): Promise<number | undefined> {
  if (!PARTIAL_ENDING.test(path)) return undefined
  return (await stat(path).catch(() => undefined))?.mtimeMs
}

function readTimes(value: unknown): Times {
  const entries = isRecord(value) ? Object.entries(value) : []
  return new Map(entries.flatMap(([name, at]) => (typeof at === 'string' ? [[name, at]] : [])))
}
