import { QUOTED_NOTE, quoted } from '../core/agent-quoted.ts'
import { counted } from '../core/counted.ts'
import { firstCharacters } from '../core/cut-text.ts'
import { joinedWithAnd } from '../core/joined-words.ts'
import { oneLine } from '../core/line-fitting.ts'
import { fieldsOf, isOneOf, isTime, isWholeBetween, typedText } from '../core/parsed.ts'
import { isRecordId } from '../core/record-id.ts'
import { sumOf } from '../core/sums.ts'
import { spokenIn } from '../core/words.ts'
import { ASSET_TYPES, type AssetType } from '../library/library.ts'
import { CHAT_FILE_KIND_WORDS } from './chat-files.ts'

/** The most items of a Library pick that are named one by one. */
export const AGENT_PICKED_ITEMS_MAX = 100
export const PICKED_KINDS = [...ASSET_TYPES, 'folder'] as const
type PickedKind = (typeof PICKED_KINDS)[number]

const PICKS_MAX = 4
const ITEMS_READ_MAX = 10_000
const COUNT_MAX = 1_000_000
const PICKED_WORDS_MAX = 80
const CONTROLS = /\p{Cc}+/gu

const KIND_WORDS: Readonly<Record<PickedKind, string>> = { ...CHAT_FILE_KIND_WORDS, folder: 'Folder' }

/** The Post that is open while a Member writes to the agent. */
export type PostPick = {
  readonly kind: 'post'
  readonly pageId: string
  readonly postId: string
  readonly title: string
  /** The Slot as the Member reads it. */
  readonly when?: string
  readonly slotAt?: string
}

export type PickedItem =
  | { readonly kind: 'folder'; readonly id: string; readonly name: string }
  | { readonly kind: 'asset'; readonly id: string; readonly name: string; readonly type: AssetType }

type PickedCounts = Readonly<Partial<Record<PickedKind, number>>>

/** What is picked in the Library while a Member writes to the agent. */
export type LibraryPick = {
  readonly kind: 'library'
  readonly pageId: string
  /** The first of them. */
  readonly items: readonly PickedItem[]
  /** How many there are in all. */
  readonly counts: PickedCounts
}

/** What "this" and "these" mean in a Member's message. */
export type AgentPick = PostPick | LibraryPick

/** The picks of a message: at most one Post and one choice in the Library. */
export function parseAgentPicks(value: unknown): readonly AgentPick[] {
  if (!Array.isArray(value)) return []
  const picks = value.slice(0, PICKS_MAX).flatMap(row => readPick(row) ?? [])
  return picks.filter(({ kind }, place) => picks.findIndex(earlier => earlier.kind === kind) === place)
}

/** What a choice in the Library holds, as the agent reads it: "2 videos and 1 Folder". */
export function agentPickLabelInEnglish({ counts }: Pick<LibraryPick, 'counts'>): string {
  const words = PICKED_KINDS.flatMap(kind => {
    const count = counts[kind] ?? 0
    return count > 0 ? [counted(count, KIND_WORDS[kind])] : []
  })
  return spokenIn('en', () => joinedWithAnd(words))
}

/** Tells the agent what goes with the message that it answers. */
export function agentPicksLines(picks: readonly AgentPick[]): string {
  if (picks.length === 0) return ''
  return [
    `What the Member picked on the screen goes with this message, so "this", "these" and "it" mean it. ${QUOTED_NOTE}`,
    ...picks.flatMap(pickLines),
  ].join('\n')
}

/** Tells the agent what went with an earlier message. */
export function agentPicksHistoryNote(picks: readonly AgentPick[]): string {
  if (picks.length === 0) return ''
  const notes = picks.map(pick =>
    pick.kind === 'post'
      ? `the Post ${pick.postId} (${quoted(pick.title)})`
      : `${agentPickLabelInEnglish(pick)} in the Library`,
  )
  return `(Sent with: ${notes.join('; ')}.)`
}

function readPick(row: unknown): AgentPick | undefined {
  const { kind, pageId, postId, title, when, slotAt, items, counts } = fieldsOf(row)
  if (!isRecordId(pageId)) return undefined
  if (kind === 'library') return readLibraryPick(pageId, items, counts)
  const name = cleaned(title)
  if (kind !== 'post' || !isRecordId(postId) || name === '') return undefined
  const slot = cleaned(when)
  return {
    kind,
    pageId,
    postId,
    title: name,
    ...(slot !== '' && { when: slot }),
    ...(isTime(slotAt) && { slotAt: new Date(slotAt).toISOString() }),
  }
}

function readLibraryPick(pageId: string, rows: unknown, counts: unknown): LibraryPick | undefined {
  if (!Array.isArray(rows)) return undefined
  const items = new Map<string, PickedItem>()
  for (const item of rows.slice(0, ITEMS_READ_MAX).flatMap(row => readItem(row) ?? [])) {
    const key = `${item.kind} ${item.id}`
    if (!items.has(key)) items.set(key, item)
  }
  if (items.size === 0) return undefined
  const all = [...items.values()]
  return {
    kind: 'library',
    pageId,
    items: all.slice(0, AGENT_PICKED_ITEMS_MAX),
    counts: countsOf(all, fieldsOf(counts)),
  }
}

function readItem(row: unknown): PickedItem | undefined {
  const { kind, id, name: given, type } = fieldsOf(row)
  const name = cleaned(given)
  if (!isRecordId(id) || name === '') return undefined
  if (kind === 'folder') return { kind, id, name }
  return kind === 'asset' && isOneOf(ASSET_TYPES, type) ? { kind, id, name, type } : undefined
}

/** The window may send fewer items than are picked, and say how many there are; never of a kind it sent none of. */
function countsOf(
  items: readonly PickedItem[],
  statedCounts: Readonly<Record<string, unknown>>,
): PickedCounts {
  const counts: Partial<Record<PickedKind, number>> = {}
  for (const item of items) {
    const kind = kindOf(item)
    counts[kind] = (counts[kind] ?? 0) + 1
  }
  for (const kind of PICKED_KINDS) {
    const [count, sent] = [statedCounts[kind], counts[kind]]
    if (sent !== undefined && isWholeBetween(count, 1, COUNT_MAX)) counts[kind] = Math.max(sent, count)
  }
  return counts
}

function kindOf(item: PickedItem): PickedKind {
  return item.kind === 'folder' ? item.kind : item.type
}

function pickLines(pick: AgentPick): readonly string[] {
  return pick.kind === 'post' ? [postLine(pick)] : libraryLines(pick)
}

function postLine({ pageId, postId, title, slotAt }: PostPick): string {
  const slot = slotAt === undefined ? 'it has no Slot (a test Post)' : `its Slot is ${slotAt}`
  return `- The Post open in the sheet: Post id ${postId} on the Page with id ${pageId}, titled ${quoted(title)}; ${slot}. The posts tool's read_post reads this Post, with its own numbers once it went out, so answer a question such as "how did this one do?" from read_post and not from the Page's Stats.`
}

function libraryLines(pick: LibraryPick): readonly string[] {
  const { pageId, items, counts } = pick
  const total = sumOf(Object.values(counts))
  const first = total > items.length ? ` (the first ${items.length} of ${total} are listed)` : ''
  return [
    `- Picked in the Library of the Page with id ${pageId}: ${agentPickLabelInEnglish(pick)}${first}. The library tool's read_library reads them.`,
    ...items.map(item => {
      const kind = item.kind === 'folder' ? 'Folder' : `Asset (${KIND_WORDS[item.type]})`
      return `  - ${kind} id ${item.id}: ${quoted(item.name)}`
    }),
  ]
}

function cleaned(value: unknown): string {
  const line = oneLine(typedText(value).replace(CONTROLS, ' '))
  return firstCharacters(line, PICKED_WORDS_MAX).trimEnd()
}
