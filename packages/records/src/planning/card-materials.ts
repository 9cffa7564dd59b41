import { RECIPE_SLOTS } from '../addons/routing/recipe-slots.ts'
import { linkedKindOf } from '../blueprint/blueprint.ts'
import type { LibraryContents } from '../library/library-cache.ts'
import { EXAMPLE_BLUEPRINTS } from '../pipelines/recipe/example-blueprints.ts'
import {
  checkMaterials,
  type GivenMaterials,
  givenMaterials,
  materialThatMeets,
} from '../pipelines/recipe/materials-check.ts'
import type { ProposalCard } from './proposal-card.ts'

/** A Library that wasn't read. */
export const NO_FILES: LibraryContents = { folders: [], assets: [] }

/** The kinds of the Member's own files that a card's Posts take. */
export function materialsTaken(card: ProposalCard): readonly (keyof GivenMaterials)[] {
  const { blueprint, example } = plannedMaking(card)
  const needed = checkMaterials({ blueprint, example, given: givenMaterials(NO_FILES, []) }).needs
  // A song of the Member's own is looked for outside the Music Folder, but for the one under a line.
  const playsMusic = blueprint.parts.some(
    part =>
      part.kind === 'sound' &&
      part.role === 'music' &&
      (linkedKindOf(part) !== 'song' || example === 'footage_line'),
  )
  const hasPictures = example !== null && RECIPE_SLOTS[example].some(({ step }) => step === 'pictures')
  return [
    ...needed.map(({ need }) => materialThatMeets(need)),
    // Pictures go out with music, too.
    ...(playsMusic || (card.format === 'picture' && !card.noMusic) ? (['music'] as const) : []),
    ...(hasPictures ? (['pictures'] as const) : []),
  ]
}

/** What a card's Posts are made by. A Recipe built fresh has nothing of the Example that it was planned near. */
export function plannedMaking({ example, start, blueprint }: ProposalCard) {
  const isFresh = start === 'built_fresh' && blueprint !== undefined
  return { blueprint: blueprint ?? EXAMPLE_BLUEPRINTS[example], example: isFresh ? null : example }
}
