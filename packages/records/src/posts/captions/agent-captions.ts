import { PLATFORMS, type Platform, platformName } from '../../channels/channel.ts'
import { areStrings, isRecord, type ReadResult, unreadable } from '../../core/parsed.ts'
import { fitHashtagList, plainHashtags } from './hashtags.ts'

/** The platforms that have a caption of their own; YouTube has a title and a description. */
export const AGENT_CAPTION_PLATFORMS = PLATFORMS.filter(platform => platform !== 'youtube')
export type AgentCaptionPlatform = Exclude<Platform, 'youtube'>

/** A platform's caption; the hashtags are written without their "#". */
export type AgentCaption = { readonly caption: string; readonly hashtags: readonly string[] }
export type AgentCaptions = { readonly [Name in AgentCaptionPlatform]?: AgentCaption }

/** The captions that an AI wrote for single platforms. */
export function readAgentCaptions(value: unknown): ReadResult<AgentCaptions> {
  if (value === undefined) return { ok: true, value: {} }
  if (!isRecord(value)) return unreadable("The Post's captions are not a caption for each platform.")
  const captions: { [Name in AgentCaptionPlatform]?: AgentCaption } = {}
  const problems: string[] = []
  for (const platform of AGENT_CAPTION_PLATFORMS) {
    if (value[platform] === undefined) continue
    const read = readCaption(value[platform], platform)
    if (!read.ok) problems.push(...read.problems)
    else if (read.value.caption !== '' || read.value.hashtags.length > 0) captions[platform] = read.value
  }
  return problems.length > 0 ? { ok: false, problems } : { ok: true, value: captions }
}

/** The captions of single platforms, one after the other; none when they do not read. */
export function agentCaptionList(value: unknown): readonly AgentCaption[] {
  const captions = readAgentCaptions(value)
  return AGENT_CAPTION_PLATFORMS.flatMap(platform => (captions.ok ? (captions.value[platform] ?? []) : []))
}

function readCaption(value: unknown, platform: Platform): ReadResult<AgentCaption> {
  const name = platformName(platform)
  if (!isRecord(value) || typeof value.caption !== 'string') {
    return unreadable(`The ${name} caption is not a caption with hashtags.`)
  }
  const hashtags = value.hashtags ?? []
  if (!areStrings(hashtags)) {
    return unreadable(`The ${name} hashtags are not a list of text.`)
  }
  return {
    ok: true,
    value: {
      caption: value.caption.trim(),
      hashtags: fitHashtagList(platform, plainHashtags(hashtags)),
    },
  }
}
