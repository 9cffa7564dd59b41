import type { Platform } from '../channels/channel.ts'
import { quoted } from '../core/agent-quoted.ts'
import { fieldsOf, isRecord, isText, isTextUpTo, parsedJson } from '../core/parsed.ts'

const POST_OWN_NAME_MAX = 80

/** The captions that can name a Post, the first to be tried first. */
const NAMED_BY_CAPTION = ['tiktok', 'instagram', 'facebook', 'x'] as const satisfies readonly Platform[]

/** What a Post can be named by. Captions are records by platform, or JSON texts of them. */
export type PostTitles = {
  readonly imported: string | null
  /** The YouTube title that a person wrote, and the one that the agent wrote. */
  readonly edited: string | null
  readonly agent: string | null
  readonly captions: { readonly edited: unknown; readonly agent: unknown }
  readonly pipelineName: string
}

/** A Post as the agent speaks of it. */
export type NamedPost = {
  readonly id: string
  readonly name: string
  /** The Pipeline's name, when the Post has one of its own. */
  readonly pipeline?: string
}

type SheetCaptions = { readonly youtube?: string }

/** What names a Post on its sheet. */
export type SheetToName = {
  readonly id: string
  readonly pipelineName: string
  readonly versions: readonly {
    readonly number: number
    readonly redo?: unknown
    readonly captions: SheetCaptions
    readonly editedCaptions: SheetCaptions
  }[]
}

/** The words that a Post is known by; its Pipeline's name when it has none. */
function postTitle({ imported, edited, agent, captions, pipelineName }: PostTitles): string {
  const title = [imported, edited, agent].map(text => text?.trim()).find(isText)
  return title ?? captionTitle(captionsOf(captions.edited), captionsOf(captions.agent)) ?? pipelineName
}

/** A Post's own name, short enough for a line. */
export function postOwnName(titles: PostTitles): string | undefined {
  const title = postTitle(titles)
  return title === titles.pipelineName ? undefined : cutAtWord(title)
}

/** The Post of a Post sheet, named by one of its Versions or by the last that is no Redo. */
export function postNamedOnSheet(sheet: SheetToName, versionNumber?: number): NamedPost {
  const { id, pipelineName, versions } = sheet
  const version =
    versions.find(({ number }) => number === versionNumber) ??
    versions.findLast(({ redo }) => !redo) ??
    versions.at(-1)
  const name =
    version &&
    postOwnName({
      imported: null,
      edited: version.editedCaptions.youtube ?? null,
      agent: version.captions.youtube ?? null,
      captions: { edited: version.editedCaptions, agent: version.captions },
      pipelineName,
    })
  return name === undefined ? { id, name: pipelineName } : { id, name, pipeline: pipelineName }
}

export function postForAgent({ name, pipeline }: NamedPost): string {
  return pipeline === undefined
    ? `the Post of the Pipeline ${quoted(name)}`
    : `the Post ${quoted(name)} of the Pipeline ${quoted(pipeline)}`
}

export function readNamedPost(value: unknown, nameMax: number): NamedPost | undefined {
  const { id, name, pipeline } = fieldsOf(value)
  const isName = (text: unknown): text is string => isTextUpTo(text, nameMax)
  if (!isText(id) || !isName(name)) return undefined
  return { id, name, ...(isName(pipeline) && { pipeline }) }
}

function captionTitle(
  edited: Readonly<Record<string, unknown>>,
  agent: Readonly<Record<string, unknown>>,
): string | undefined {
  return NAMED_BY_CAPTION.map(platform => firstLine(edited[platform] ?? agent[platform])).find(isText)
}

/** Without a closing full stop, as the name is set into sentences. */
function firstLine(caption: unknown): string | undefined {
  const line = typeof caption === 'string' ? /\S.*/.exec(caption)?.[0].trim() : undefined
  return line?.replace(/(?<=[^.])\.$/, '')
}

function captionsOf(value: unknown): Readonly<Record<string, unknown>> {
  return isRecord(value) ? value : fieldsOf(typeof value === 'string' ? parsedJson(value) : undefined)
}

function cutAtWord(name: string): string {
  const characters = [...name]
  if (characters.length <= POST_OWN_NAME_MAX) return name
  const start = characters.slice(0, POST_OWN_NAME_MAX + 1).join('')
  const lastSpace = start.search(/\s\S*$/)
  return (
    lastSpace > 0 ? start.slice(0, lastSpace) : characters.slice(0, POST_OWN_NAME_MAX).join('')
  ).trimEnd()
}
