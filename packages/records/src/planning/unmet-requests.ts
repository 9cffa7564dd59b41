import { fitLine } from '../core/line-fitting.ts'
import { plainWords } from '../core/text-words.ts'
import { VERSION_STARTS, type VersionStart } from '../pipelines/recipe/recipe-versions.ts'
import type { ExampleId } from '../recipes/examples.ts'
import type { FitStart } from './fit/fit-test.ts'
import { UNMET_SUMMARY_MAX, UNMET_WANTED_MAX, type UnmetAsk } from './unmet-ask.ts'

/** The starts with which a Post is made at all. */
export const MADE_STARTS = VERSION_STARTS

/** A text copies a Member when it has this many words in a row of theirs. */
export const COPIED_WORDS_RUN = 6

/** The fewest letters and digits of a video's name that are looked for without its extension. */
const VIDEO_STEM_LEAST = 6

const VIDEO_FILE = /[\p{L}\p{N})\]_-]\.(?:mp4|mov|m4v|webm|mkv|avi|wmv|mpe?g|3gp)(?![\p{L}\p{N}])/iu
const EXTENSION = /\.[^.\s]{1,5}$/
/** A Windows path, a path of two names or more, or a web address. */
const FILE_PLACE = /\\|[a-z]:\/|(?:^|[\s"'`“”‘’«([{<])~?\/[\w.~-]+\/[\w.~-]|https?:\/\/|www\./i

/** What those who make Vellora learn of something that a Member wanted and did not get. */
export type UnmetRequest =
  /** The plan fell back to another kind of Post. */
  | (UnmetAsk & { readonly kind?: undefined; readonly fellBackTo: ExampleId })
  | (UnmetAsk & {
      readonly kind: 'closest' | 'left_out' | 'out_of_tries'
      readonly start: VersionStart
      /** Missing for a Recipe that was built fresh. */
      readonly example?: ExampleId
    })
  | { readonly kind: 'help'; readonly question: string }

/** What a proposal card says of what it does without. */
export type CardUnmet = {
  readonly example: ExampleId
  /** What the whole request asked for, when the plan fell back. */
  readonly asked?: UnmetAsk
  readonly start?: FitStart
  readonly partDeclined?: 'yes' | 'waiting'
  readonly leftOut?: readonly { readonly point: boolean; readonly asked?: UnmetAsk }[]
}

type AskedRequest = Exclude<UnmetRequest, { readonly kind: 'help' }>

/** Whether a text has a run of words that a Member wrote. */
export function repeatsMemberWords(text: string, memberTexts: readonly string[]): boolean {
  const runs = new Set(runsOf(text))
  return runs.size > 0 && memberTexts.some(written => runsOf(written).some(run => runs.has(run)))
}

/** Whether a text names a file, a place of one, or a video of the chat. */
export function namesTheVideo(text: string, names: readonly string[]): boolean {
  if (VIDEO_FILE.test(text) || FILE_PLACE.test(text)) return true
  const words = ` ${plainWords(text).join(' ')} `
  return names.some(name => {
    const whole = plainWords(name)
    const stem = plainWords(name.replace(EXTENSION, ''))
    return (
      (whole.length > 0 && words.includes(` ${whole.join(' ')} `)) ||
      (stem.join('').length >= VIDEO_STEM_LEAST && words.includes(` ${stem.join(' ')} `))
    )
  })
}

/** The unmet requests of a chat's cards, each kind of Post once, and none that gives the Member away. */
export function unmetRequestsOf(
  proposals: readonly CardUnmet[],
  memberTexts: readonly string[],
  videos: readonly string[] = [],
): readonly AskedRequest[] {
  const kept = new Map<string, AskedRequest>()
  for (const request of proposals.flatMap(requestsOf)) {
    const key = `${request.kind ?? 'plan'}:${wantedKey(request.wanted)}`
    const texts = [request.summary, request.topic, request.wanted]
    const isRevealing = texts.some(
      text => repeatsMemberWords(text, memberTexts) || namesTheVideo(text, videos),
    )
    if (!kept.has(key) && !isRevealing) kept.set(key, request)
  }
  return [...kept.values()]
}

/** A question that Help had no answer to. It alone is in the Member's own words. */
export function helpUnmetOf(question: string): UnmetRequest | undefined {
  const asked = fitLine(question, UNMET_SUMMARY_MAX)
  return plainWords(asked).length > 0 ? { kind: 'help', question: asked } : undefined
}

/** A card's kind of Post, when it may be reported. */
export function postKindOf(postKind: string | undefined, memberTexts: readonly string[]): string | undefined {
  const kind = fitLine(postKind ?? '', UNMET_WANTED_MAX)
  return plainWords(kind).length > 0 && !repeatsMemberWords(kind, memberTexts) ? kind : undefined
}

function runsOf(text: string): readonly string[] {
  const words = plainWords(text)
  return words
    .slice(COPIED_WORDS_RUN - 1)
    .map((_, start) => words.slice(start, start + COPIED_WORDS_RUN).join(' '))
}

/** One key for "recipe video" and "Recipe videos". */
function wantedKey(wanted: string): string {
  const key = plainWords(wanted).join(' ')
  return /[^ ]{2}[^ s]s$/.test(key) ? key.slice(0, -1) : key
}

function requestsOf(card: CardUnmet): readonly AskedRequest[] {
  const { example, asked, start, partDeclined, leftOut = [] } = card
  if (start === undefined) return asked ? [{ ...askOf(asked), fellBackTo: example }] : []
  if (start === 'declined' || partDeclined === 'waiting') return []
  return leftOut.flatMap(part =>
    part.asked
      ? [
          {
            kind: part.point ? 'closest' : 'left_out',
            ...askOf(part.asked),
            start,
            ...(start !== 'built_fresh' && { example }),
          },
        ]
      : [],
  )
}

function askOf({ wanted, summary, topic }: UnmetAsk): UnmetAsk {
  return { wanted, summary, topic }
}
