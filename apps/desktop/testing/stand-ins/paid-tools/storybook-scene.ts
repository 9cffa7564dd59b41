/** What the played painter understands of a place. The played director reads the same, and so knows where things are. */

export type Spot = { readonly x: number; readonly y: number }

export type Scene = {
  readonly hour: (typeof HOURS)[number]
  readonly season: (typeof SEASONS)[number]
  readonly hasLake: boolean
  readonly hasMountains: boolean
  readonly hasPath: boolean
  /** Where each thing stands on the ground, in shares of the frame. */
  readonly things: Readonly<Partial<Record<Thing, Spot>>>
}

export type Thing = keyof typeof GROUND_OF

const HOURS = ['dawn', 'morning', 'dusk', 'night'] as const
const SEASONS = ['autumn', 'winter', 'spring', 'summer'] as const
const GROUND_OF = { cottage: 0.69, tree: 0.75, sapling: 0.79, lantern: 0.8 }
const ACROSS = { left: 0.23, right: 0.77 }

export const LAKE = { x: 0.08, y: 0.585, w: 0.84, h: 0.075 }
/** From where its thing stands, in shares of the frame. */
export const CHIMNEY = { x: 0.075, y: -0.148 }
export const FLAME = { x: 0, y: -0.215 }

/** Things are placed by words such as "a cottage on the left". */
export function sceneOf(place: string): Scene {
  const mentions = (word: string) => new RegExp(`\\b${word}`, 'i').test(place)
  const things = Object.entries(GROUND_OF).flatMap(([thing, y]) => {
    const side = new RegExp(`${thing} on the (left|right)`, 'i').exec(place)?.[1]
    return side ? [[thing, { x: side === 'left' ? ACROSS.left : ACROSS.right, y }]] : []
  })
  return {
    hour: HOURS.find(mentions) ?? 'morning',
    season: SEASONS.find(mentions) ?? 'summer',
    hasLake: mentions('lake'),
    hasMountains: mentions('mountain'),
    hasPath: mentions('path'),
    things: Object.fromEntries(things),
  }
}
