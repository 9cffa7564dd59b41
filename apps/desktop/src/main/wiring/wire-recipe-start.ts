import { askClaude } from '../../agent-chat/claude-turn.ts'
import { onlinePipelines } from '../../pipelines/pipelines-source.ts'
import { loadExampleRecipe as exampleRecipes } from '../../recipe-start/example-maker.ts'
import { recipeChanger } from '../../recipe-start/recipe-change.ts'
import { onlineRecipeStart } from '../../recipe-start/recipe-start-source.ts'
import { type ToolDesigner, toolDesigner } from '../../recipe-start/tool-designer.ts'
import { serveRecipeStart } from '../handlers/recipe-start.ts'
import type { WiringContext } from './context.ts'
import type { WiredAccounts } from './wire-accounts.ts'
import type { WiredAddons } from './wire-addons.ts'

/** Returns the tool designer, for whatever else starts a Recipe. */
export function wireRecipeStart(
  { link, fromOnline, dataPath, language, log }: WiringContext,
  { programs, aiAccounts }: WiredAccounts,
  { world, offers }: WiredAddons,
): ToolDesigner {
  const designTools = toolDesigner({
    ask: { claude: askClaude({ workFolder: dataPath('agent-work'), programs, language }) },
    defaults: aiAccounts.defaults,
    world,
    logger: log('session'),
  })
  const source = fromOnline(online => onlineRecipeStart({ ...online, exampleRecipes, designTools }))
  const changer = fromOnline(online =>
    recipeChanger({
      pipelines: onlinePipelines(online),
      exampleRecipes,
      designTools,
      world,
      offers: () => offers,
      language,
    }),
  )
  serveRecipeStart(link, source, changer)
  return designTools
}
