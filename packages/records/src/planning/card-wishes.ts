import { areStrings, type Fields, isWholeBetween } from '../core/parsed.ts'
import { RULES_LOOK_LIMITS } from '../pipelines/pipeline-rules-look.ts'
import { isTextColour } from '../text-style/text-look.ts'

const SECONDS_MOST = 600

/** What the Member wants of the Posts that no AI has to make: the new Pipeline is set to it. */
export type CardWishes = {
  /** How long each Post is to be. */
  readonly seconds?: number
  /** As `#1a2b3c`, the ground first. */
  readonly colours?: readonly string[]
  readonly noMusic?: true
}

/** Reads them as the agent writes them, and as a chat keeps them. */
export function readCardWishes({ seconds, colours, noMusic }: Fields): CardWishes {
  const written = areStrings(colours) ? colours.map(colour => colour.trim().toLowerCase()) : []
  const own = [...new Set(written)].filter(isTextColour).slice(0, RULES_LOOK_LIMITS.colours)
  return {
    ...(isWholeBetween(seconds, 1, SECONDS_MOST) && { seconds }),
    ...(own.length > 0 && { colours: own }),
    ...(noMusic === true && { noMusic }),
  }
}
