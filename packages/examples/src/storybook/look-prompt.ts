import type { JudgedPoints } from '@vellora/records/checks/look/look-settings.ts'
import { textStart } from '@vellora/records/core/cut-text.ts'
import type { AgentCaptions } from '@vellora/records/posts/captions/agent-captions.ts'
import type { HeardWord } from '@vellora/records/timings/word-timings.ts'
import { captionLines, hashtagLine, pointLines } from '../picture-look.ts'
import { formatLikePython } from '../prompt-filling.ts'

/** What the publisher's look is told of a finished reel. */
export type LookFacts = {
  /** The paths of the sheets of frames. */
  readonly sheets: readonly string[]
  readonly words: readonly HeardWord[]
  readonly post: Readonly<Record<'quote' | 'author' | 'title' | 'caption', string>> & {
    readonly hashtags: readonly string[]
    readonly captions?: AgentCaptions
  }
  /** The shots of the visual script, as its file holds them. */
  readonly shots: readonly Readonly<Record<string, unknown>>[]
  /** What came of earlier rounds. */
  readonly history: string
  readonly grokReport?: string
  /** Why the plates are not painted ones. */
  readonly libraryPlates?: string
}

const SHOT_FIELDS = ['n', 'text', 'start', 'end', 'place', 'figures', 'life', 'camera', 'why']
const SHOTS_MOST = 12_000
const NO_SHOTS = '(no visual script: judge the pictures against the narration)'
const SENTENCE_END = /[.!?]["'”’)]*$/

export function lookPrompt(
  prompt: string,
  { picture, script }: Pick<JudgedPoints, 'picture' | 'script'>,
  { sheets, words, post: { captions, ...post }, shots, ...notes }: LookFacts,
): string {
  return formatLikePython(prompt, {
    ...post,
    sheets: sheets.join('\n'),
    lines: sentencesOf(words).map(lineOf).join('\n'),
    hashtags: [hashtagLine(post.hashtags), ...platformCaptions(captions)].join('\n'),
    shots: shots.length === 0 ? NO_SHOTS : shotsText(shots),
    report: '{}',
    history: historyOf(notes),
    picture: pointLines(picture),
    script: pointLines(script),
  })
}

/** They follow the hashtags, since the prompts that Recipes keep have no place for them. */
function platformCaptions(captions: AgentCaptions = {}): readonly string[] {
  const lines = captionLines(captions)
  return lines === '' ? [] : ['- Captions for each platform, in place of the one above:', lines]
}

/** The words of each sentence; what follows the last sentence end is one too. */
function sentencesOf(words: readonly HeardWord[]): readonly (readonly HeardWord[])[] {
  const sentences: HeardWord[][] = []
  for (const word of words) {
    const sentence = sentences.at(-1)
    if (sentence && !SENTENCE_END.test(sentence.at(-1)?.word ?? '')) sentence.push(word)
    else sentences.push([word])
  }
  return sentences
}

function lineOf(words: readonly HeardWord[]): string {
  const start = formatLikePython('{start:.1f}', { start: words[0]?.start })
  return `${start.padStart(5)}s  ${words.map(({ word }) => word).join(' ')}`
}

function shotsText(shots: LookFacts['shots']): string {
  const facts = shots.map(shot => Object.fromEntries(SHOT_FIELDS.map(field => [field, shot[field] ?? null])))
  return textStart(JSON.stringify(facts), SHOTS_MOST)
}

function historyOf({
  history,
  grokReport,
  libraryPlates,
}: Pick<LookFacts, 'history' | 'grokReport' | 'libraryPlates'>): string {
  const grok = grokReport
    ? `\nGrok painted this reel's plates and left this report on them:\n${grokReport}\n`
    : ''
  const library = libraryPlates
    ? `\n${libraryPlates} Pass every check about the painted look, the hero or other figures, and a picture showing its line; judge the captions, sound, words and everything else as usual.\n`
    : ''
  return grok + library + history
}
