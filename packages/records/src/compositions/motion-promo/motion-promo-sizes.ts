import { jsonText } from '../../core/parsed.ts'
import { sumOf } from '../../core/sums.ts'
import { writtenWords } from '../../core/text-words.ts'
import type { PromoScene, SceneKind } from './motion-promo-plan.ts'

/** How headlines are set. */
export type HeadlineMeasure = {
  /** How much wider than Vellora's own the letters are. */
  readonly width: number
  readonly scale: number
  /** What the look adds to a line, in em. */
  readonly extraEm: number
  readonly capitals: boolean
}

/** Headlines in Vellora's own face and look. */
export const OWN_HEADLINE: HeadlineMeasure = { width: 1, scale: 1, extraEm: 0, capitals: false }

/** The sizes that a kind of text may have, in pixels, and the most lines that it may take. */
type TextSizes = { readonly sizes: readonly number[]; readonly lines: number }

type SceneSizes = { readonly headlineSize: number; readonly detailSize?: number }

const HEADLINE: TextSizes = { sizes: [140, 120, 100, 88, 76], lines: 3 }
const FIGURE: TextSizes = { sizes: [360, 300, 240, 200, 160, 130], lines: 1 }
const DETAIL: TextSizes = { sizes: [60, 52, 46], lines: 3 }
const BUTTON: TextSizes = { sizes: [56, 48, 40], lines: 1 }
export const BUTTON_PADDING = 48

const DETAIL_NAMES: Readonly<Record<SceneKind, string>> = {
  hook: 'the detail',
  feature: 'the detail',
  stat: 'the label',
  cta: 'the button text',
}

const LOWER_EM = 0.6
const NARROW_EM = 0.3
const WIDE_EM = 0.74
const LOWER = /^\p{Ll}$/u
const NARROW = /^[\s.,'’!?:;\-–"]$/u

const MAX_PROBLEMS = 6

/** The sizes of a scene's texts across a width. A text that fits at no size is noted, and its size is 0. */
export function sceneSizes(
  { kind, headline, detail }: Pick<PromoScene, 'kind' | 'headline' | 'detail'>,
  place: number,
  width: number,
  problems: string[],
  measure = OWN_HEADLINE,
): SceneSizes {
  const sized = (what: string, text: string, size: number | undefined) => {
    if (size === undefined) {
      problems.push(
        `Scene ${place} has ${what} ${jsonText(text)}, which does not fit the safe area at the smallest size: use shorter words.`,
      )
    }
    return size ?? 0
  }
  const title = measure.capitals ? headline.toUpperCase() : headline
  const own = kind === 'stat' ? FIGURE : HEADLINE
  const headlineSize = sized(
    kind === 'stat' ? 'the figure' : 'the headline',
    title,
    fitSize(
      title,
      width / measure.width,
      { ...own, sizes: scaledSizes(own.sizes, measure.scale) },
      measure.extraEm,
    ),
  )
  if (detail === undefined) return { headlineSize }
  const fitted =
    kind === 'cta' ? fitSize(detail, width - 2 * BUTTON_PADDING, BUTTON) : fitSize(detail, width, DETAIL)
  return { headlineSize, detailSize: sized(DETAIL_NAMES[kind], detail, fitted) }
}

/** Which texts of a plan cannot be set across a width, even in Vellora's own face. */
export function scenePlanFitProblems(scenes: readonly PromoScene[], width: number): readonly string[] {
  const problems: string[] = []
  for (const [index, scene] of scenes.entries()) sceneSizes(scene, index + 1, width, problems)
  return problems.slice(0, MAX_PROBLEMS)
}

/** The sizes of a style that sets type larger or smaller; larger ones may fall back on the usual sizes. */
function scaledSizes(sizes: readonly number[], scale: number): readonly number[] {
  const scaled = sizes.map(size => Math.round(size * scale))
  return scale > 1 ? [...new Set([...scaled, ...sizes])].toSorted((one, other) => other - one) : scaled
}

/** The first size at which a text fits. */
function fitSize(text: string, width: number, { sizes, lines }: TextSizes, extraEm = 0): number | undefined {
  const words = writtenWords(text).map(emWidth)
  return sizes.find(size => linesNeeded(words, width / size - extraEm) <= lines)
}

function linesNeeded(words: readonly number[], room: number): number {
  if (words.some(word => word > room)) return Number.POSITIVE_INFINITY
  let lines = 0
  let line = Number.POSITIVE_INFINITY
  for (const word of words) {
    const joined = line + NARROW_EM + word
    if (joined <= room) line = joined
    else {
      lines += 1
      line = word
    }
  }
  return lines
}

function emWidth(word: string): number {
  return sumOf(Array.from(word, characterEm))
}

function characterEm(character: string): number {
  if (LOWER.test(character)) return LOWER_EM
  return NARROW.test(character) ? NARROW_EM : WIDE_EM
}
