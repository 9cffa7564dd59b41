import { TALKING_RENDER_ACTION } from '../footage/talking/talking.ts'

type SetOfParts = Readonly<Record<string, string>>

/** What a drawing's own settings decide of its Parts. No AI step is asked for it, so no note or Lesson changes it. */
const SET_BY_DRAWING: ReadonlyMap<unknown, SetOfParts> = new Map([
  [
    TALKING_RENDER_ACTION,
    {
      captions: 'font, colours, size, movement and place',
      pictures: 'style and movement',
    },
  ],
])

/** By the Parts' ids, of a Recipe whose steps have these actions. */
export function setInRecipe(actions: readonly unknown[]): SetOfParts {
  return actions.map(action => SET_BY_DRAWING.get(action)).find(set => set !== undefined) ?? {}
}
