/** Something that moves in a painting, such as smoke or birds, and where in it. */
export type ShotLife = { readonly kind: string; readonly where: string }

/** How many living details a shot has, and which its place calls for. */
export type LifeRules = {
  readonly least: number
  readonly most: number
  /** Tried in this order: a kind, and the words of a place that call for it. */
  readonly hints: readonly (readonly [kind: string, words: readonly string[]])[]
  /** Words that make a place indoors. */
  readonly indoor: readonly string[]
}

const OUTDOORS_ONLY = new Set(['birds', 'fireflies', 'snow', 'rain', 'leaves', 'petals', 'mist'])
const MORE_INDOORS =
  /(?<![\p{L}\p{N}])(?:corridor|ward|office|workshop|classroom|lobby|lobbie|studio|cafe|café|train carriage|railway carriage|compartment|cellar|basement|garage|stairwell|ceiling|indoor)(?:e?s)?(?![\p{L}\p{N}])/u

/** What every outdoor shot has. */
const ALWAYS_OUTDOORS: readonly ShotLife[] = [
  { kind: 'clouds', where: 'the whole sky' },
  { kind: 'light', where: 'over the land' },
  { kind: 'birds', where: 'across the sky' },
]

/** A shot's living details, with more that its place calls for. */
export function moreLife(life: readonly ShotLife[], place: string, rules: LifeRules): readonly ShotLife[] {
  const placeText = place.toLowerCase()
  const isIndoors = rules.indoor.some(word => placeText.includes(word)) || MORE_INDOORS.test(placeText)
  const details = [...life]
  const has = (kind: string) => details.some(detail => detail.kind === kind)
  const isWet = () => has('rain') || has('snow')
  for (const [kind, words] of rules.hints) {
    if (details.length >= rules.least) break
    const fits = words.some(word => placeText.includes(word)) && !(isIndoors && OUTDOORS_ONLY.has(kind))
    if (fits && !has(kind) && !(kind === 'fireflies' && isWet()))
      details.push({ kind, where: 'added to bring the painting alive' })
  }
  if (details.length < rules.least && !has('dust')) {
    details.push({ kind: 'dust', where: 'floating in the light' })
  }
  const sky = ALWAYS_OUTDOORS.filter(({ kind }) => !isIndoors && !has(kind) && !(kind === 'birds' && isWet()))
  return [...details.slice(0, rules.most), ...sky]
}
