import type { ComponentType } from 'react'
import type { PanelProps } from './builder.ts'
import type { BuilderTabId } from './builder-tab-list.ts'
import { OverviewTab } from './OverviewTab.tsx'
import { RecipePanel } from './recipe/RecipePanel.tsx'

/** Each tab's panel. */
export const BUILDER_PANELS: Readonly<Partial<Record<BuilderTabId, ComponentType<PanelProps>>>> = {
  overview: OverviewTab,
  recipe: RecipePanel,
}
