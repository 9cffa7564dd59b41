import { joinedWithAnd } from '../core/joined-words.ts'
import { oneOf, onlyIf, optional, type Read, readerOf, wholeListOf } from '../core/shape.ts'
import { t } from '../core/words.ts'
import { COST_TOOL_NAMES, COST_TOOLS, isCostTool } from '../costs/cost-tools.ts'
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
})
export type RemakeFacts = Read<typeof readRemakeFacts>

type RemadePost = {
  readonly remadeAt?: RemakePlace
  readonly maker?: SheetMaker
  readonly versions: readonly { readonly spent?: SpentByTool }[]
}

export function remakeFactsOf({ remadeAt, maker = 'other', versions }: RemadePost): RemakeFacts {
  const paidAt = COST_TOOLS.filter(tool => versions.some(({ spent }) => spentOn(spent, tool) > 0))
  return {
    at: remadeAt ?? (maker === 'you' ? 'here' : 'elsewhere'),
    maker,
    ...(paidAt.length > 0 && { paidAt }),
  }
}

export function remakeLines({ at, maker, paidAt = [] }: RemakeFacts): readonly string[] {
  const isPaidByReader = paidAt.length > 0 && (maker === 'you' || at === 'here')
  const tools = joinedWithAnd(paidAt.map(tool => COST_TOOL_NAMES[tool]))
  return [
    remakePlaceLine(at, maker),
    ...(isPaidByReader && at !== 'here_anew' ? [t('It may use your {tools} credits.', { tools })] : []),
  ]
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
