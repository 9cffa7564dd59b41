import type { VersionWords } from '../checks/words/version-words.ts'
import { CLIP_KIND_NAMES, type Clip } from '../footage/clip/clip.ts'
import { creditLine, hasCreditLine, withCredit } from '../footage/clip/clip-credit.ts'
import {
  AGENT_CAPTION_PLATFORMS,
  type AgentCaption,
  type AgentCaptionPlatform,
} from '../posts/captions/agent-captions.ts'
import { fitXWordsOver, xAgentCaption } from '../posts/captions/x-caption.ts'

type Credit = Clip['credit']

/** What the AI that writes a Clip Post's words is told of the Clip. */
export function clipPromptDetails(clip: Pick<Clip, 'credit' | 'game' | 'kind' | 'reason' | 'hook'>): string {
  const { creator } = clip.credit
  const reason = clip.reason.trim()
  const hook = clip.hook.trim()
  return [
    `This video is a clip of ${creator}'s stream, cut out by Snipwell, a clip finder. The footage is not ours: ${creator} made it.`,
    `Game: ${clip.game}. Kind of moment: ${CLIP_KIND_NAMES[clip.kind]}.`,
    reason && `Why Snipwell picked it: ${JSON.stringify(reason)}.`,
    hook &&
      `Snipwell suggests this hook for the title: ${JSON.stringify(hook)}. It is a suggestion: make it better if you can, keep it if it is already right, and never let a title promise more than the clip shows.`,
    `Do not write a credit line, a link to ${creator}'s channel or a "via" in any caption: Vellora adds the credit under every caption itself, after you answer. You may name ${creator} in the words where it reads naturally.`,
  ]
    .filter(line => line !== '')
    .join('\n')
}

/** A caption with its credit for X, where it loses words from its end rather than the credit. */
export function creditedOnX({ caption, hashtags }: AgentCaption, credit: Credit): AgentCaption {
  if (hasCreditLine(caption, credit)) return { caption, hashtags }
  const line = creditLine(credit, 'x').normalize('NFC')
  const credited = (words: string) => ({ caption: words === '' ? line : `${words}\n\n${line}`, hashtags })
  let words = fitXWordsOver(caption.trim(), line, hashtags)
  while (words !== '' && !xAgentCaption(credited(words)).normalize('NFC').includes(line)) {
    words = words.slice(0, words.search(/(?<!\S)\S+$/)).trimEnd()
  }
  return credited(words)
}

/** A Post's words with the credit in every caption and in the YouTube description. */
export function creditedWords(words: VersionWords, credit: Credit): VersionWords {
  const captions: { [Name in AgentCaptionPlatform]?: AgentCaption } = {}
  for (const platform of AGENT_CAPTION_PLATFORMS) {
    const own = words.captions?.[platform]
    if (!own) continue
    captions[platform] =
      platform === 'x'
        ? creditedOnX(own, credit)
        : { ...own, caption: withCredit(own.caption, credit, platform) }
  }
  const description = words.description.trim()
  return {
    ...words,
    // X takes the general caption where it has none of its own.
    caption: creditedOnX(words, credit).caption,
    description: description && withCredit(description, credit, 'youtube'),
    ...(Object.keys(captions).length > 0 && { captions }),
  }
}
