import type { RouterWorld } from '@vellora/records/addons/routing/router-candidates.ts'
import { type LackingTools, lackingTools } from '@vellora/records/addons/routing/stand-in-making.ts'

export type ComputerLacksDeps = {
  readonly world: () => Promise<RouterWorld | undefined>
  readonly refreshCatalogue: () => Promise<unknown>
  readonly log: (line: string) => void
}

/**
 * Returns the function that finds which tools cannot be used here now. It never rejects: after a failure none
 * counts.
 */
export function computerLacks({
  world,
  refreshCatalogue,
  log,
}: ComputerLacksDeps): () => Promise<LackingTools> {
  return async () => {
    await refreshCatalogue().catch(() => {})
    try {
      const now = await world()
      return now ? lackingTools(now) : {}
    } catch (error) {
      const reason = (error instanceof Error && error.message) || 'it did not say why'
      log(`What this Computer lacks could not be worked out, so no Stand-in is used: ${reason}`)
      return {}
    }
  }
}
