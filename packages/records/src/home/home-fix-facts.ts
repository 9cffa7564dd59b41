import { by, optional, orElse, type Read, readerOf, wholeListOf } from '../core/shape.ts'
import { readMadeRepairs } from '../post-sheet/post-version.ts'
import { type StuckCard, stuckCard } from '../post-sheet/stuck-card.ts'
import { readCheck } from '../post-sheet/version-checks.ts'
import { readFix } from '../post-sheet/version-next-steps.ts'
import type { PostState } from '../posts/post-states.ts'

/**
 * What Home knows of the Checks of a Post that needs approval, and of the fix that waits. What does not read is taken
 * as not there, so that the Post keeps its card.
 */
export const readHomeFixFacts = readerOf({
  checks: orElse(wholeListOf(readCheck), null),
  fix: orElse(by(readFix), null),
  repairs: optional(by(readMadeRepairs)),
})
export type HomeFixFacts = Read<typeof readHomeFixFacts>

/** The card of what is left for a person. */
export function homeStuck(state: PostState, facts: HomeFixFacts | undefined): StuckCard | null {
  return facts ? stuckCard({ state, checks: facts.checks, fix: facts.fix }) : null
}
