import { type Platform, platformName } from '../channels/channel.ts'
import { QUOTED_NOTE, quoted } from '../core/agent-quoted.ts'
import { dayInZone, dayWords } from '../core/calendar-days.ts'
import { counted } from '../core/counted.ts'
import { ASSET_TYPES, type LibraryAsset, type LibraryFolder } from '../library/library.ts'
import { type FolderTreeRow, folderAndInside, folderTreeRows } from '../library/library-tree.ts'
import { cadenceLine } from '../pipelines/cadence/cadence-words.ts'
import { MADE_FROM_NAMES } from '../pipelines/new-pipeline.ts'
import {
  AUTONOMY_NAMES,
  PIPELINE_STATE_NAMES,
  type PipelineEntry,
  type PipelinesList,
} from '../pipelines/pipelines-list.ts'
import { FORMAT_NAMES } from '../posts/pipeline-format.ts'
import { type ExampleId, exampleName } from '../recipes/examples.ts'
import { CHAT_FILE_KIND_WORDS } from './chat-files.ts'

/** How long a Page's facts are used before the Page is read again. */
export const PLANNING_FACTS_MAX_AGE_MS = 5 * 60 * 1000

const FACTS_PIPELINES_MAX = 30
const FACTS_FOLDERS_MAX = 60

export type ChannelFact = {
  readonly id: string
  readonly platform: Platform
  readonly name: string
  readonly connected: boolean
}

/** What was asked for, and the Posts of a Recipe go without: a few words for each thing, and a sentence. */
export type PostsLack = { readonly leftOut?: readonly string[]; readonly unmet?: string }

/** A Pipeline in the words that the agent is told it in. */
export type PipelineFact = PostsLack & {
  readonly id: string
  readonly name: string
  readonly goal: string
  readonly state: string
  readonly format: string
  readonly autonomy: string
  readonly cadence: string
  readonly platforms: readonly string[]
  readonly endsOn: string | null
  /** The Example that its Recipe started from; null without a Recipe to copy. */
  readonly recipeExample: ExampleId | null
  readonly builtFresh?: true
  readonly madeFrom?: 'clips'
}

/** A Library Folder and what it holds, with all that is inside it. */
export type FolderFact = {
  readonly id: string
  readonly name: string
  /** How many Folders it is in. */
  readonly depth?: number
  readonly assets: number
  /** How many of them are in the Folders inside it. */
  readonly inside?: number
  readonly kinds: string
  readonly tracks?: number
}

/** What the planning agent is told of a Page. Proposals name Channels and Pipelines by their places here. */
export type PlanningFacts = {
  readonly pageId: string
  readonly pageName: string
  readonly timeZone: string
  /** As `#1a2b3c`. */
  readonly colour?: string
  /** The day that it is on the Page. */
  readonly today: string
  readonly channels: readonly ChannelFact[]
  readonly pipelines: readonly PipelineFact[]
  readonly folders: readonly FolderFact[]
  /** How many Folders are not told. */
  readonly moreFolders?: number
}

type FactsLibrary = {
  readonly folders: readonly LibraryFolder[]
  readonly assets: readonly Pick<LibraryAsset, 'folderId' | 'type'>[]
}

export function planningFactsFrom({
  list,
  colour,
  channels,
  library,
  now,
}: {
  readonly list: PipelinesList
  /** The Page's own. */
  readonly colour?: string
  readonly channels: readonly ChannelFact[]
  readonly library: FactsLibrary
  readonly now: number
}): PlanningFacts {
  const moreFolders = library.folders.length - FACTS_FOLDERS_MAX
  return {
    pageId: list.pageId,
    pageName: list.pageName,
    timeZone: list.pageTimeZone,
    ...(colour && { colour }),
    today: dayInZone(now, list.pageTimeZone),
    channels: channels.map(({ id, platform, name, connected }) => ({ id, platform, name, connected })),
    pipelines: list.pipelines.slice(0, FACTS_PIPELINES_MAX).map(pipelineFact),
    folders: libraryFolderFacts(library).slice(0, FACTS_FOLDERS_MAX),
    ...(moreFolders > 0 && { moreFolders }),
  }
}

export function libraryFolderFacts(library: FactsLibrary): readonly FolderFact[] {
  return folderTreeRows(library.folders).map(row => folderFact(row, library))
}

/** The facts as they open each message to the planning agent. */
export function planningFactsText(facts: PlanningFacts): string {
  const { pageId, pageName, timeZone, colour, today, channels, pipelines, folders, moreFolders } = facts
  return [
    'What Vellora knows about the Page (read just now; never ask the Member for any of it):',
    '',
    `Page: ${quoted(pageName)}.${colour ? ` Its colour: ${colour}.` : ''} Time zone: ${timeZone}. Today is ${dayWords(today).weekdayLong} ${today}.`,
    QUOTED_NOTE,
    '',
    'Channels (a proposal names them by these numbers):',
    ...(channels.length === 0
      ? ['- none yet, so no Pipeline can be proposed: tell the Member to connect a Channel to the Page first']
      : channels.map((channel, place) => `${place + 1}. ${channelWords(channel)}`)),
    '',
    'Pipelines the Page already has (a proposal may start its Recipe from one that has a Recipe, by these numbers):',
    ...(pipelines.length === 0
      ? ['- none yet']
      : pipelines.map((pipeline, place) => `${place + 1}. ${pipelineWords(pipeline)}`)),
    '',
    'Library Folders:',
    ...folderLines(folders),
    ...(moreFolders === undefined ? [] : [`- and ${counted(moreFolders, 'more Folder')} not listed here`]),
    '',
    `How the Posts did is not told here: when it matters, ask the stats tool for read_stats on the Page with id ${pageId}, and never guess.`,
  ].join('\n')
}

function pipelineFact(entry: PipelineEntry): PipelineFact {
  const { id, name, goal, endsOn, madeFrom, test } = entry
  // Until its test Post is kept, a Pipeline that another Computer builds has an Example's Recipe.
  const isBuiltElsewhere = entry.state === 'draft' && test !== undefined && test.stage !== 'making'
  return {
    id,
    name,
    goal,
    state: PIPELINE_STATE_NAMES[entry.state],
    format: FORMAT_NAMES[entry.format],
    autonomy: AUTONOMY_NAMES[entry.autonomy],
    cadence: cadenceLine(entry.cadence),
    platforms: [...new Set(entry.channels.map(({ platform }) => platformName(platform)))],
    endsOn,
    recipeExample: madeFrom || isBuiltElsewhere ? null : entry.recipeExample,
    ...(entry.builtFresh && { builtFresh: true }),
    ...(madeFrom && { madeFrom }),
  }
}

function folderFact({ folder, depth }: FolderTreeRow, { folders, assets }: FactsLibrary): FolderFact {
  const { id, name } = folder
  const ids = folderAndInside(folders, id)
  const inFolder = assets.filter(({ folderId }) => ids.has(folderId))
  const inside = inFolder.filter(({ folderId }) => folderId !== id).length
  const kinds = ASSET_TYPES.map(type => ({
    type,
    count: inFolder.filter(asset => asset.type === type).length,
  })).filter(({ count }) => count > 0)
  const tracks = kinds.find(({ type }) => type === 'audio')?.count
  return {
    id,
    name,
    ...(depth > 0 && { depth }),
    assets: inFolder.length,
    ...(inside > 0 && { inside }),
    kinds: kinds.map(({ type, count }) => counted(count, CHAT_FILE_KIND_WORDS[type])).join(', '),
    ...(tracks && { tracks }),
  }
}

function channelWords({ platform, name, connected }: ChannelFact): string {
  return `${platformName(platform)} ${quoted(name)} (${connected ? 'connected' : 'login needs attention'})`
}

function pipelineWords(pipeline: PipelineFact): string {
  const { name, goal, state, format, autonomy, cadence, platforms, endsOn } = pipeline
  const parts = [
    state,
    format,
    autonomy,
    cadence,
    platforms.join(', '),
    endsOn === null ? '' : `ends ${endsOn}`,
    recipeWords(pipeline),
    lackWords(pipeline),
    goal.trim() && `goal: ${quoted(goal)}`,
  ]
  return `${quoted(name)} (${parts.filter(part => part !== '').join('; ')})`
}

function recipeWords({ madeFrom, recipeExample, builtFresh }: PipelineFact): string {
  if (madeFrom) return `made from ${MADE_FROM_NAMES[madeFrom]}, so no Recipe to copy`
  if (builtFresh) return 'Recipe built fresh'
  return recipeExample === null ? 'no Recipe yet' : `Recipe from ${exampleName(recipeExample)}`
}

function lackWords({ leftOut = [], unmet }: PipelineFact): string {
  const lacks = [...leftOut, ...(unmet ? [unmet] : [])]
  if (lacks.length === 0) return ''
  return `what its Posts go without, though it was asked for: ${lacks.map(quoted).join(', ')}. So does a copy, whose card says it by itself: never promise it in "post" or "goal"`
}

function folderLines(folders: readonly FolderFact[]): readonly string[] {
  if (folders.length === 0) return ['- none']
  return [
    "(A Folder inside another is listed under it, indented. A Folder's count is everything in it and in the Folders inside it, and a Pipeline that links a Folder uses all of that.)",
    ...folders.map(
      folder => `${'  '.repeat(folder.depth ?? 0)}- ${quoted(folder.name)}: ${contentText(folder)}`,
    ),
  ]
}

function contentText({ assets, kinds, inside = 0 }: FolderFact): string {
  if (assets === 0) return 'empty'
  const content = `${counted(assets, 'Asset')} (${kinds})`
  if (inside === 0) return content
  return inside === assets
    ? `${content}, all in the Folders inside it`
    : `${content}, ${inside} of them in the Folders inside it`
}
