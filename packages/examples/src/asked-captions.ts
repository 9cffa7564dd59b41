import { platformName } from '@vellora/records/channels/channel.ts'
import { fieldsOf } from '@vellora/records/core/parsed.ts'
import {
  AGENT_CAPTION_PLATFORMS,
  type AgentCaptionPlatform,
} from '@vellora/records/posts/captions/agent-captions.ts'
import { platformHashtagsMax } from '@vellora/records/posts/captions/hashtags.ts'
import { X_CAPTION_LIMIT, X_WORDS_MAX } from '@vellora/records/posts/captions/x-caption.ts'
import type { StepSchema } from '@vellora/records/recipes/answer-schema.ts'

/** The fewest and the most hashtags that we would like, before the platform's own limit. */
const HASHTAGS_ASKED: Readonly<Record<AgentCaptionPlatform, readonly [fewest: number, most: number]>> = {
  instagram: [4, 6],
  facebook: [3, 5],
  tiktok: [3, 5],
  x: [1, 2],
}

/** What each platform's caption is like. */
const GUIDE: Readonly<Record<AgentCaptionPlatform, string>> = {
  instagram: 'one or two sentences, with a line that gives the viewer a reason to save or share it',
  facebook: 'two or three warm, plain sentences that read well to someone who has never seen the Page',
  tiktok: 'one short line, under 100 characters, that makes people stop or, for a video, stay to the end',
  x: `one or two short, plain sentences of at most ${X_WORDS_MAX} characters, not counting the hashtags (X takes ${X_CAPTION_LIMIT} for the words and the hashtags together, and counts an emoji as 2)`,
}

const CAPTION_SHAPE = '{"caption": "...", "hashtags": ["..."]}'

/** What a prompt says of its answer's `captions`, straight after the field's name. */
export const AGENT_CAPTIONS_RULE = `the post text of each platform: an object with ${platformList()}, each one ${CAPTION_SHAPE}.
Nobody edits a caption on a platform after the Post is made, so each one must be ready to publish as it is, without a remark or a place left to fill in: written for that platform's viewers, in the language and voice of the rest of the Post, and in its own words, not a copy of another platform's caption or of the Post's own.
${AGENT_CAPTION_PLATFORMS.map(askedLine).join('\n')}
A caption has no hashtags and no links in it. Its hashtags go in the list, lower case and without the #, and are added under it. Every platform needs at least one hashtag.`

/** The `captions` of an example answer. */
export const AGENT_CAPTIONS_EXAMPLE = `"captions": {${AGENT_CAPTION_PLATFORMS.map(platform => `"${platform}": ${CAPTION_SHAPE}`).join(', ')}}`

const CAPTION_SCHEMA: StepSchema = {
  type: 'object',
  properties: {
    caption: { type: 'string', minLength: 1, maxLength: 1000 },
    hashtags: {
      type: 'array',
      maxItems: 10,
      items: { type: 'string', minLength: 1, maxLength: 50 },
    },
  },
  required: ['caption', 'hashtags'],
}

export const AGENT_CAPTIONS_SCHEMA: StepSchema = {
  type: 'object',
  properties: Object.fromEntries(AGENT_CAPTION_PLATFORMS.map(platform => [platform, CAPTION_SCHEMA])),
  required: AGENT_CAPTION_PLATFORMS,
}

/** Adds the captions of the platforms to what a step has to answer. */
export function withAgentCaptions(schema: StepSchema): StepSchema {
  const required = Array.isArray(schema.required) ? schema.required : []
  return {
    ...schema,
    properties: { ...fieldsOf(schema.properties), captions: AGENT_CAPTIONS_SCHEMA },
    required: [...new Set([...required, 'captions'])],
  }
}

function askedLine(platform: AgentCaptionPlatform): string {
  // A link makes an X post dear.
  const noLink = platform === 'x' ? ' Never put a link or a web address in it.' : ''
  return `  - ${platform}: ${GUIDE[platform]}; ${hashtagsAsked(platform)}${noLink}`
}

function hashtagsAsked(platform: AgentCaptionPlatform): string {
  const [fewest, most] = HASHTAGS_ASKED[platform]
  const limit = platformHashtagsMax(platform)
  const top = Math.min(most, limit ?? most)
  const bottom = Math.min(fewest, top)
  const count = bottom === top ? `${top}` : `${bottom} to ${top}`
  return limit === undefined
    ? `${count} hashtags.`
    : `${count} hashtags (${platformName(platform)} takes up to ${limit} hashtags, so never more).`
}

function platformList(): string {
  const last = AGENT_CAPTION_PLATFORMS.at(-1)
  return `${AGENT_CAPTION_PLATFORMS.slice(0, -1).join(', ')} and ${last}`
}
