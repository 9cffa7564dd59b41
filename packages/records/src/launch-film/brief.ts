import { type PostText, TITLE_UNDER_CHARACTERS } from '../checks/pipeline-rules.ts'
import { fieldsOf, isRecord, type ReadResult, trimmedText, unreadable } from '../core/parsed.ts'
import { writtenWords } from '../core/text-words.ts'
import { t } from '../core/words.ts'
import { AGENT_CAPTION_PLATFORMS, readAgentCaptions } from '../posts/captions/agent-captions.ts'

/** How much a launch film's brief may hold. */
export const LAUNCH_FILM_BRIEF = {
  features: { min: 3, max: 7 },
  headingWords: { min: 2, max: 4 },
  swapWords: { min: 3, max: 4 },
  maxLineChars: 90,
  maxProductChars: 40,
} as const

/** What a launch film says and shows. */
export type LaunchFilmBrief = {
  readonly product: string
  readonly features: readonly LaunchFilmFeature[]
  /** The line that the film opens on. */
  readonly problem: string
  /** A line whose last word is swapped for one after the other. */
  readonly swapping: { readonly line: string; readonly words: readonly string[] }
  /** The line that the film ends on. */
  readonly slogan: string
  /** The address under the logo; empty where nobody told one. */
  readonly url: string
  /** For YouTube. */
  readonly title: string
  readonly caption: string
  readonly hashtags: readonly string[]
}

export type LaunchFilmFeature = {
  /** The words typed on the screen. */
  readonly heading: string
  readonly shows: string
}

const { features: FEATURES, headingWords: HEADING_WORDS, swapWords: SWAP_WORDS } = LAUNCH_FILM_BRIEF

/** The single texts of a brief, with the most characters of each. */
const TEXTS = [
  ['product', LAUNCH_FILM_BRIEF.maxProductChars],
  ['problem', LAUNCH_FILM_BRIEF.maxLineChars],
  ['slogan', LAUNCH_FILM_BRIEF.maxLineChars],
  ['url', 80],
  ['title', TITLE_UNDER_CHARACTERS - 1],
] as const

const ELLIPSIS = /…|\.\.\./
/** The finished page is held to `STAND_IN` in `self-check/page-findings.ts`, which lists others. */
const STAND_IN_WORDS = /\b(?:lorem|ipsum|kumquat|placeholder|tbd|foo)\b/i
/** Stand-ins, too, unless the product is called so. */
const OR_A_NAME = /\b(?:todo|bar|test)\b/g

/** Reads the Brief step's answer, or tells everything that is wrong with it. */
export function readLaunchFilmBrief(value: unknown): ReadResult<LaunchFilmBrief> {
  if (!isRecord(value)) return unreadable(t('The brief is not an object.'))
  const brief: LaunchFilmBrief = {
    product: trimmedText(value.product),
    features: listOf(value.features).map(readFeature),
    problem: trimmedText(value.problem),
    swapping: readSwapping(value.swapping),
    slogan: trimmedText(value.slogan),
    url: trimmedText(value.url),
    title: trimmedText(value.title),
    caption: trimmedText(value.caption),
    hashtags: filledTexts(listOf(value.hashtags).map(tag => trimmedText(tag).replace(/^#/, ''))),
  }
  const problems = [
    ...textProblems(brief),
    ...featureProblems(brief.features),
    ...swappingProblems(brief.swapping),
    ...wordsOnScreen(brief).flatMap(words => screenProblem(words, brief)),
  ]
  return problems.length > 0 ? { ok: false, problems: [...new Set(problems)] } : { ok: true, value: brief }
}

/** The words that the Pipeline's rules are held to, from what the brief's file holds. */
export function launchFilmPostText(value: unknown): ReadResult<PostText> {
  const brief = readLaunchFilmBrief(value)
  if (!brief.ok) return brief
  const { problem, swapping, features, slogan, title, caption, hashtags } = brief.value
  const captions = readAgentCaptions(fieldsOf(value).captions)
  const platforms = AGENT_CAPTION_PLATFORMS.flatMap(platform => {
    const own = captions.ok ? captions.value[platform] : undefined
    return own ? [{ platform, ...own }] : []
  })
  const spokenLines = [
    problem,
    swapping.line,
    ...swapping.words,
    ...features.map(({ heading }) => heading),
    slogan,
  ]
  return {
    ok: true,
    value: { quote: '', narration: spokenLines.join(' '), title, caption, hashtags, platforms },
  }
}

function readFeature(value: unknown): LaunchFilmFeature {
  const { heading, shows } = fieldsOf(value)
  return { heading: trimmedText(heading), shows: trimmedText(shows) }
}

function readSwapping(value: unknown): LaunchFilmBrief['swapping'] {
  const { line, words } = fieldsOf(value)
  return { line: trimmedText(line), words: filledTexts(listOf(words)) }
}

function textProblems(brief: LaunchFilmBrief): readonly string[] {
  return TEXTS.flatMap(([name, max]) => {
    if (brief[name] === '' && name !== 'url') return [t('The brief has no {name} as text.', { name })]
    return brief[name].length > max ? [t("The brief's {name} is over {max} characters.", { name, max })] : []
  })
}

function featureProblems(features: readonly LaunchFilmFeature[]): readonly string[] {
  const count = features.length
  return [
    ...(isWithin(count, FEATURES)
      ? []
      : [t('The brief has {count} features; a film has {min} to {max}.', { count, ...FEATURES })]),
    ...features.flatMap(({ heading, shows }, index) => {
      const number = index + 1
      const words = writtenWords(heading).length
      return [
        ...(isWithin(words, HEADING_WORDS)
          ? []
          : [
              t("Feature {number}'s heading has {count} words; a heading has {min} to {max}.", {
                number,
                count: words,
                ...HEADING_WORDS,
              }),
            ]),
        ...(shows === '' ? [t('Feature {number} does not say what the screen shows.', { number })] : []),
      ]
    }),
  ]
}

function swappingProblems({ line, words }: LaunchFilmBrief['swapping']): readonly string[] {
  const count = words.length
  return [
    ...(line === '' ? [t('The swapping line has no words before the word that swaps.')] : []),
    ...(isWithin(count, SWAP_WORDS)
      ? []
      : [
          t('The swapping line swaps through {count} words; it swaps through {min} to {max}.', {
            count,
            ...SWAP_WORDS,
          }),
        ]),
  ]
}

function wordsOnScreen(brief: LaunchFilmBrief): readonly string[] {
  const { product, problem, slogan, url, swapping, features } = brief
  const headings = features.map(({ heading }) => heading)
  return [product, problem, slogan, url, swapping.line, ...swapping.words, ...headings]
}

function screenProblem(words: string, { product, url }: LaunchFilmBrief): readonly string[] {
  if (ELLIPSIS.test(words))
    return [t('"{words}" has an ellipsis; no words on the screen have one.', { words })]
  const names = namesOrStandIns(`${product} ${url}`)
  return STAND_IN_WORDS.test(words) || namesOrStandIns(words).some(word => !names.includes(word))
    ? [t('"{words}" is a stand-in word; every word on the screen is a real one.', { words })]
    : []
}

function namesOrStandIns(words: string): readonly string[] {
  return words.toLowerCase().match(OR_A_NAME) ?? []
}

function isWithin(count: number, { min, max }: { readonly min: number; readonly max: number }): boolean {
  return count >= min && count <= max
}

function listOf(value: unknown): readonly unknown[] {
  return Array.isArray(value) ? Array.from(value) : []
}

function filledTexts(values: readonly unknown[]): readonly string[] {
  return values.map(trimmedText).filter(text => text !== '')
}
