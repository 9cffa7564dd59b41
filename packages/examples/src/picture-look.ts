import { platformName } from '@vellora/records/channels/channel.ts'
import type { JudgedPoints, LookPoints } from '@vellora/records/checks/look/look-settings.ts'
import { oneLine } from '@vellora/records/core/line-fitting.ts'
import {
  AGENT_CAPTION_PLATFORMS,
  type AgentCaptions,
} from '@vellora/records/posts/captions/agent-captions.ts'
import { xAgentCaption } from '@vellora/records/posts/captions/x-caption.ts'
import { MEMBER_WORDS_RULE, pipelineAboutLine } from './about-line.ts'
import type { PipelineAbout } from './example-project.ts'
import { formatLikePython } from './prompt-filling.ts'

/** What the agent is shown and told of a Post's pictures. */
export type PictureLookInput = {
  /** How many pictures the Post has. */
  readonly count: number
  /** What it reads, and what each file shows. */
  readonly files: readonly { readonly path: string; readonly shows: string }[]
  /** The words on each picture, in order. */
  readonly says: readonly string[]
  readonly title: string
  readonly caption: string
  readonly hashtags: readonly string[]
  readonly captions?: AgentCaptions
  /** What earlier rounds of fixes asked for; may be empty. */
  readonly history: string
}

const UNDESCRIBED =
  'Nobody has said yet what this Pipeline is for: judge the pictures as pictures that a Page about living well could post.'

/** What the Pipeline is for, with its braces doubled, since the prompt around it has places that are filled. */
export function pictureBrief(about?: PipelineAbout): string {
  return pipelineAboutLine(
    about && { name: withDoubledBraces(about.name), goal: withDoubledBraces(about.goal) },
    UNDESCRIBED,
  )
}

/** Asks the agent to judge a Post's pictures. `fillPictureLook` fills its places when the Checks run. */
export function pictureLookPrompt(about?: PipelineAbout): string {
  return `You are looking at the finished pictures of a Post before a person is asked to approve it. A Page posts them to Instagram, Facebook, TikTok and X. Judge the pictures themselves, as a person scrolling would see them.

${pictureBrief(about)}

${MEMBER_WORDS_RULE}

The Post has {count}. Read every file below with the Read tool: they are pictures.
{files}

What the Post says besides:
Words on the pictures:
{says}
Title: {title}
Caption: {caption}
Hashtags: {hashtags}
Captions for each platform:
{captions}
{history}
Judge every point. A point passes when the Post keeps to it, and a point that cannot be judged from the pictures passes. A fail says where (the picture's number), what is wrong, the change that fixes it, and whose job it is: "script" when the words or the order of the pictures must change (the agent that chose them is asked again), "director" when how the pictures are drawn is wrong. Your job is to stop broken Posts, not to polish good ones: fail a point only when a viewer would clearly see something wrong (garbled or misspelt words, text cut off or unreadable, a picture that says something false or contradicts another), and never for something the pictures do not claim. A small fail that a viewer scrolling past would barely notice (one word alone on a line, a wording that could be a little more exact) gets "minor": true; it is told to the Maker and does not fail the Post. When in doubt, pass the point.

About the pictures:
{picture}

About the words, the caption and the order:
{script}`
}

/** Fills the prompt of a Checks step that has the agent look at pictures. */
export function fillPictureLook(
  prompt: string,
  { picture, script }: Pick<JudgedPoints, 'picture' | 'script'>,
  { count, files, says, title, caption, hashtags, captions = {}, history }: PictureLookInput,
): string {
  return formatLikePython(prompt, {
    count: count === 1 ? '1 picture' : `${count} pictures, which people swipe through in this order`,
    files: files.map(({ path, shows }) => `${path}  (${shows})`).join('\n'),
    says: says.map((words, index) => `Picture ${index + 1}: ${words.trim() || '(no words)'}`).join('\n'),
    title,
    caption: caption || '(none)',
    hashtags: hashtagLine(hashtags) || '(none)',
    captions: captionLines(captions) || '(none: the caption above goes everywhere)',
    history,
    picture: pointLines(picture),
    script: pointLines(script),
  })
}

export function hashtagLine(hashtags: readonly string[]): string {
  return hashtags.map(hashtag => `#${hashtag}`).join(' ')
}

/** The caption of each platform that has its own, as it goes out. */
export function captionLines(captions: AgentCaptions): string {
  return AGENT_CAPTION_PLATFORMS.flatMap(platform => {
    const written = captions[platform]
    if (!written) return []
    const post = [written.caption, hashtagLine(written.hashtags)].filter(text => text !== '').join(' ')
    return `${platformName(platform)}: ${platform === 'x' ? oneLine(xAgentCaption(written)) : post}`
  }).join('\n')
}

/** The points of a Look, a line each. */
export function pointLines(points: LookPoints): string {
  return Array.from(points, ([id, text]) => `${id}: ${text}`).join('\n')
}

function withDoubledBraces(text: string): string {
  return text.replace(/[{}]/g, '$&$&')
}
