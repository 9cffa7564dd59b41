import { fieldsOf, isNumber, isRecord, isText } from '@vellora/records/core/parsed.ts'
import { readable } from '@vellora/records/core/shape.ts'
import { type PlayedPart, readPlayedPart } from '@vellora/records/timings/shots/played-footage.ts'
import { pipelineRecord } from './pipeline-record.ts'

export const LYRIC_ROTATION_FOLDER = 'Lyric rotation'
/** How many earlier Posts' footage counts as shown. */
export const FOOTAGE_POSTS_REMEMBERED = 30

/** Lines of a song that another Post took. */
export type UsedLines = { readonly from: number; readonly to: number; readonly title?: string }

/** What the Posts of a Pipeline were made from on this Computer, so that the next one brings something else. */
export type LyricRotation = {
  /** The song of this Post: its own when it has one already, else the one that was used longest ago. */
  readonly songFor: (
    songIds: readonly string[],
    lyricsIds?: readonly (string | undefined)[],
  ) => Promise<string | undefined>
  /** Notes that the song's lyrics are too short; whether later Posts are made from other songs. */
  readonly cannotClip: () => Promise<boolean>
  readonly memory: (songId?: string) => Promise<{ readonly used: readonly UsedLines[] }>
  readonly planned: (from: number, to: number, title?: string, lines?: string) => Promise<void>
  /** The Member's own lines of other Posts, the newest first. */
  readonly earlierLines: () => Promise<readonly string[]>
  readonly footage: {
    /** What each of the last Posts showed, the newest first. */
    readonly earlier: () => Promise<readonly (readonly PlayedPart[])[]>
    readonly played: (stretches: readonly PlayedPart[]) => Promise<void>
  }
}

export type LyricRotationDeps = {
  readonly folder: string
  readonly pageId: string
  readonly pipelineId: string
  readonly postId: string
  readonly now?: () => number
}

/** What is known of a Post; the fields beside these two are looked at where they are used. */
type Entry = Readonly<Record<string, unknown>> & { readonly songId: string; readonly at: string }
type Entries = ReadonlyMap<string, Entry>

export function lyricRotation({
  folder,
  pageId,
  pipelineId,
  postId,
  now = Date.now,
}: LyricRotationDeps): LyricRotation {
  const record = pipelineRecord(folder, pageId, pipelineId)
  const entries = async () => readEntries(await record.read())

  async function others(): Promise<readonly Entry[]> {
    const known = await entries().catch(() => new Map<string, Entry>())
    return entriesOfOthers(known, postId)
  }

  async function add(change: Readonly<Record<string, unknown>>): Promise<Entry | undefined> {
    const known = await entries()
    const own = known.get(postId)
    if (own) await write(known, { ...own, ...change })
    return own
  }

  async function write(known: Entries, own: Entry): Promise<void> {
    await record.write({ posts: Object.fromEntries([...known, [postId, own]]) })
  }

  return {
    async songFor(songIds, lyricsIds = []) {
      const known = await entries()
      const own = known.get(postId)
      if (own && songIds.includes(own.songId)) return own.songId
      const songId = nextSong(known, postId, songIds, lyricsIds)
      if (songId === undefined) return undefined
      const lyricsId = lyricsIds[songIds.indexOf(songId)]
      const at = new Date(now()).toISOString()
      await write(known, { songId, at, songs: songIds.length, ...(lyricsId !== undefined && { lyricsId }) })
      return songId
    },

    async cannotClip() {
      const own = await add({ tooShort: true })
      const { lyricsId, songs } = fieldsOf(own)
      return isText(lyricsId) && isNumber(songs) && songs > 1
    },

    async memory(songId) {
      const taken = (await others()).filter(entry => songId === undefined || entry.songId === songId)
      const used = taken.flatMap(({ from, to, title }) =>
        isNumber(from) && isNumber(to) ? [{ from, to, ...(isText(title) && { title }) }] : [],
      )
      return { used: used.toSorted((one, other) => one.from - other.from) }
    },

    async planned(from, to, title, lines) {
      // What is undefined is left out of the file.
      await add({ from, to, title, ...(lines !== undefined && { lines }) })
    },

    async earlierLines() {
      return newestFirst(await others()).flatMap(({ lines }) => (isText(lines) ? [lines] : []))
    },

    footage: {
      async earlier() {
        const shown = newestFirst(await others()).flatMap(({ footage }) =>
          Array.isArray(footage) && footage.length > 0 ? [readable(footage, readPlayedPart)] : [],
        )
        return shown.slice(0, FOOTAGE_POSTS_REMEMBERED)
      },
      async played(stretches) {
        await add({ footage: stretches })
      },
    },
  }
}

/** The song whose last use by another Post is the longest ago, without those whose lyrics are too short. */
function nextSong(
  known: Entries,
  postId: string,
  songIds: readonly string[],
  lyricsIds: readonly (string | undefined)[],
): string | undefined {
  const tooShort = new Set(
    [...known.values()]
      .filter(entry => entry.tooShort === true && isText(entry.lyricsId))
      .filter(({ songId, lyricsId }) => lyricsIds[songIds.indexOf(songId)] === lyricsId)
      .map(({ songId }) => songId),
  )
  const long = songIds.filter(id => !tooShort.has(id))
  const uses = newestFirst(entriesOfOthers(known, postId))
  const lastUse = (songId: string) => uses.find(use => use.songId === songId)?.at ?? ''
  // Ties keep the order in which the songs are offered.
  return (long.length > 0 ? long : songIds).toSorted((one, other) => compare(lastUse(one), lastUse(other)))[0]
}

function entriesOfOthers(known: Entries, postId: string): readonly Entry[] {
  return [...known].flatMap(([id, entry]) => (id === postId ? [] : [entry]))
}

function newestFirst(entries: readonly Entry[]): readonly Entry[] {
  return entries.toSorted((one, other) => compare(other.at, one.at))
}

/** Times are written so that their texts sort as they do. */
function compare(one: string, other: string): number {
  return one === other ? 0 : one < other ? -1 : 1
}

function readEntries(value: unknown): Entries {
  const { posts } = fieldsOf(value)
  const entries = isRecord(posts) ? Object.entries(posts) : []
  return new Map(entries.flatMap(([id, entry]) => (isEntry(entry) ? [[id, entry]] : [])))
}

function isEntry(value: unknown): value is Entry {
  return isRecord(value) && typeof value.songId === 'string' && typeof value.at === 'string'
}
