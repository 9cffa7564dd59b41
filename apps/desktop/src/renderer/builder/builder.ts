import type { ToolAccount } from '@vellora/records/accounts/tool-accounts.ts'
import type { CapTool } from '@vellora/records/costs/cost-tools.ts'
import type { MyPage } from '@vellora/records/people/my-pages.ts'
import type { PipelinesList } from '@vellora/records/pipelines/pipelines-list.ts'
import type { MaterialsCheck } from '@vellora/records/pipelines/recipe/materials-check.ts'
import type { NeedsList } from '../logic/pipelines/pipeline-setup.ts'
import type { PipelineListCard, PipelineView } from '../logic/pipelines/pipelines.ts'
import type { PipelineActions, PipelineCopy } from '../shared/pipelines/pipeline-actions.ts'
import type { PipelineSuggestions } from '../shared/pipelines/pipelines-state.ts'
import type { BuilderTabId } from './builder-tab-list.ts'
import type { CadenceEditor } from './use-cadence-editor.ts'
import type { ChannelPicker } from './use-channel-picker.ts'
import type { PipelineBuild } from './use-pipeline-build.ts'
import type { SettingsReader } from './use-pipeline-settings.ts'
import type { RecipeReader } from './use-recipe.ts'
import type { TrialReader } from './use-trial-post.ts'

/** What the builder shares with its tabs. */
export type Builder = {
  /** Has the Page's id, name and time zone, and the person's access. */
  readonly list: PipelinesList
  readonly page: MyPage
  readonly head: PipelineView
  readonly card: PipelineListCard
  readonly now: number
  /** The signed-in person's user name. */
  readonly viewer: string
  readonly editable: boolean
  readonly recipe: RecipeReader
  readonly settings: SettingsReader
  readonly build: PipelineBuild
  readonly trial: TrialReader
  readonly cadence: CadenceEditor
  readonly channels: ChannelPicker
  readonly actions: PipelineActions
  readonly copy: PipelineCopy
  readonly suggestions: PipelineSuggestions
  /** The tools with a Credit cap that the Recipe pays. */
  readonly capTools: readonly CapTool[]
  readonly materials: MaterialsCheck | undefined
  readonly needs: NeedsList
  /** The unsaved edits of all tabs, in words. */
  readonly unsaved: string | null
  /** The builder's own dock for save bars. */
  readonly barHost: HTMLElement | null
  readonly toast: (
    text: string,
    undo?: () => void,
    more?: { readonly isError?: boolean; readonly onGone?: () => void },
  ) => void
  readonly tab: BuilderTabId
  readonly openTab: (tab: BuilderTabId) => void
  /** Opens the Ideas and assets tab on its link picker: `askLink` is set until `onLinkShown`. */
  readonly linkNeeds: () => void
  readonly askLink: boolean
  readonly onLinkShown: () => void
  /** Opens the Recipe tab on its Lessons; `lessonsAsked` counts how often. */
  readonly openLessons: () => void
  readonly lessonsAsked: number
  /** Opens the end date dialog, which restarts an Ended Pipeline. */
  readonly changeEndDate: () => void
  /** Opens the cost OK that switches Autopilot on. */
  readonly switchOnAutopilot: () => void
  /** Reads the Pipelines list again. */
  readonly onChanged: () => void
  readonly onSignIn: (tool: ToolAccount) => void
}

export type PanelProps = { readonly builder: Builder }
