import type { ComponentType } from 'react'
import type { PanelProps } from './builder.ts'
import type { BuilderTabId } from './builder-tab-list.ts'
import { CadencePanel } from './cadence/CadencePanel.tsx'
import { IdeasAndAssetsTab } from './ideas/IdeasAndAssetsTab.tsx'
import { OverviewPanel } from './OverviewPanel.tsx'
import { RecipePanel } from './recipe/RecipePanel.tsx'
import { SettingsPanel } from './settings/SettingsPanel.tsx'

/** Each tab's panel. */
export const BUILDER_PANELS: Readonly<Record<BuilderTabId, ComponentType<PanelProps>>> = {
  overview: OverviewPanel,
  recipe: RecipePanel,
  cadence: CadencePanel,
  settings: SettingsPanel,
  ideas: IdeasAndAssetsTab,
}
