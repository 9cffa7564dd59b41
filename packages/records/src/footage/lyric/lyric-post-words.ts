import { areStrings, isNotBlank, isText, jsonText, type ReadResult } from '../../core/parsed.ts'
import { type AddProblem, readFields, unwrap } from '../../core/read-fields.ts'
import { type AgentCaptions, readAgentCaptions } from '../../posts/captions/agent-captions.ts'

/** The words that go out with a lyric motion Post, as its plan holds them. */
export type LyricPostWords = {
  readonly title: string
  readonly caption: string
  /** Without their "#". */
  readonly hashtags: readonly string[]
  readonly youtube_description?: string
  readonly captions?: AgentCaptions
}

export const TITLE_MOST = 100
export const CAPTION_MOST = 2200
export const HASHTAGS_MOST = 10
export const DESCRIPTION_MOST = 5000

/** Reads the words that an AI wrote for a Post. Each step that asks for them words a wrong description in its own way. */
export function readLyricPostWords(
  answer: Readonly<Record<string, unknown>>,
  descriptionProblem: (description: unknown) => string | undefined,
): ReadResult<LyricPostWords> {
  const { youtube_description: description } = answer
  return readFields(addProblem => {
    const title = shortText('title', answer.title, TITLE_MOST, addProblem)
    const caption = shortText('caption', answer.caption, CAPTION_MOST, addProblem)
    const problem = description === undefined ? undefined : descriptionProblem(description)
    if (problem !== undefined) addProblem(problem)
    const captions = unwrap(readAgentCaptions(answer.captions), addProblem)
    return {
      title,
      caption,
      hashtags: readHashtags(answer.hashtags, addProblem),
      ...(isNotBlank(description) && { youtube_description: description.trim() }),
      ...withCaptions(captions),
    }
  })
}

/** The captions of single platforms, left out when there are none. */
export function withCaptions(captions: AgentCaptions = {}): Pick<LyricPostWords, 'captions'> {
  return Object.keys(captions).length > 0 ? { captions } : {}
}

function shortText(name: string, value: unknown, most: number, addProblem: AddProblem): string | undefined {
  if (!isNotBlank(value)) return addProblem(`The ${name} is missing.`)
  const text = value.trim()
  return text.length > most ? addProblem(`The ${name} is ${text.length} characters; at most ${most}.`) : text
}

function readHashtags(value: unknown, addProblem: AddProblem): readonly string[] | undefined {
  if (!areStrings(value) || value.length > HASHTAGS_MOST) {
    return addProblem(`The hashtags are not a list of at most ${HASHTAGS_MOST}.`)
  }
  const hashtags = value.map(tag => {
    const word = tag.trim().replace(/^#+/, '')
    return isText(word) && !/\s/.test(word)
      ? word
      : addProblem(`The hashtag ${jsonText(tag)} is empty or has a space in it.`)
  })
  return [...new Set(hashtags.filter(word => word !== undefined))]
}
