import { joinedWithAnd } from '../core/joined-words.ts'
import { oneOf, onlyIf, optional, type Read, readerOf, wholeListOf } from '../core/shape.ts'
import { t } from '../core/words.ts'
import { COST_TOOL_NAMES, COST_TOOLS, type CostTool, isCostTool } from '../costs/cost-tools.ts'
import { costQuantity } from '../costs/cost-words.ts'
import { creditCapName, type OverCap, readOverCap } from '../costs/credit-caps.ts'
import { priceInWords, readPrice } from '../costs/price.ts'
import { type SpentByTool, spentOn } from '../costs/spent-by-tool.ts'
import { isSheetMaker, type SheetMaker } from '../posts/maker-words.ts'

/**
 * Where a Post would be made again if its reader asked for that now. On the computer that asks when the one that made it
 * is off; `here_anew` when none of what that one made is online.
 */
const REMAKE_PLACES = ['here', 'here_anew', 'elsewhere', 'elsewhere_off'] as const
export type RemakePlace = (typeof REMAKE_PLACES)[number]
export const isRemakePlace = oneOf(REMAKE_PLACES)

/** What a person reads before a Post is made again, and after. */
export const readRemakeFacts = readerOf({
  at: isRemakePlace,
  maker: isSheetMaker,
  /** The tools that its Versions were paid at. */
  paidAt: optional(wholeListOf(onlyIf(isCostTool))),
  /** The most that a Redo pays for. */
  price: optional(wholeListOf(readPrice)),
  /** The Credit caps that it may pass with that and what was spent before. */
  overCaps: optional(wholeListOf(readOverCap)),
})
export type RemakeFacts = Read<typeof readRemakeFacts>

type RemadePost = {
  readonly remadeAt?: RemakePlace
  readonly maker?: SheetMaker
  readonly redoPrice?: RemakeFacts['price']
  readonly overCaps?: RemakeFacts['overCaps']
  readonly versions: readonly { readonly spent?: SpentByTool }[]
}

export function remakeFactsOf(post: RemadePost): RemakeFacts {
  const { remadeAt, maker = 'other', versions, redoPrice, overCaps } = post
  const paidAt = COST_TOOLS.filter(tool => versions.some(({ spent }) => spentOn(spent, tool) > 0))
  return {
    at: remadeAt ?? (maker === 'you' ? 'here' : 'elsewhere'),
    maker,
    ...(paidAt.length > 0 && { paidAt }),
    ...(redoPrice && { price: redoPrice }),
    ...(overCaps && { overCaps }),
  }
}

export function remakeLines({ at, maker, paidAt = [], price, overCaps }: RemakeFacts): readonly string[] {
  const isPaidByReader = (maker === 'you' || at === 'here') && at !== 'here_anew'
  const costs = isPaidByReader ? [...costLines(paidAt, price), ...overCapLines(overCaps)] : []
  return [remakePlaceLine(at, maker), ...costs]
}

/** Making a Post again asks nobody at its Credit caps, so they are told before. */
export function overCapLines(overCaps: readonly OverCap[] = []): readonly string[] {
  return overCaps.map(({ tool, cap }) =>
    t('This can take the Post past its {creditCapName} of {cap}.', {
      creditCapName: creditCapName(tool),
      cap: costQuantity(tool, cap),
    }),
  )
}

/** Nobody knows which steps a note changes before the Redo is begun. */
export function costLines(paidAt: readonly CostTool[], price: RemakeFacts['price']): readonly string[] {
  if (price && price.length > 0) {
    const most = priceInWords(price.map(each => ({ ...each, kind: 'up_to' })))
    return price.every(({ fixes }) => fixes)
      ? [t('It pays only if a Check fails, with your accounts: {price}.', { price: most })]
      : [t('It pays for what the note changes, with your accounts: {price}.', { price: most })]
  }
  const tools = joinedWithAnd(paidAt.map(tool => COST_TOOL_NAMES[tool]))
  return paidAt.length > 0 ? [t('It may use your {tools} credits.', { tools })] : []
}

export function remakePlaceLine(place: RemakePlace, maker: SheetMaker): string {
  const isYours = maker === 'you'
  switch (place) {
    case 'here':
      return isYours
        ? t('The new version is made on this computer.')
        : t("Its Maker's computer is off, so the new version is made on this computer, with your accounts.")
    case 'here_anew':
      return t(
        'The new version is made on this computer from the first step, as the computer that made this one is off. Vellora asks you before it pays for anything again.',
      )
    case 'elsewhere':
      return isYours
        ? t('The new version is made on another of your computers, which made this one.')
        : t("The new version is made on its Maker's computer.")
    case 'elsewhere_off':
      return isYours
        ? t(
            'Another of your computers made this one, and it is off. The new version is made there once it is on.',
          )
        : t("Its Maker's computer is off. The new version is made there once it is on.")
  }
}
