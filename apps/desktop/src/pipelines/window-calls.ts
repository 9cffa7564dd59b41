/*
 * Names the channels for the window's calls about Pipelines, their settings, Channels, rules and
 * look, text style and Lessons. Most tables come from `callsTo`, typed by the source whose methods
 * they mirror. `restart` and `saveRecipe` are taken out of that type with `Omit` and spelled out
 * with `tryCall`, which states their arguments and answers in place. The Lessons' `keep` and
 * `cameBack` are omitted too, and have no channel here.
 */
import type { StepTool } from '@vellora/records/addons/routing/step-tools.ts'
import type { Blueprint } from '@vellora/records/blueprint/blueprint.ts'
import type { EndDateRule } from '@vellora/records/pipelines/end-date.ts'
import type { Changed, Refused } from '@vellora/records/pipelines/pipeline-answers.ts'
import type { RecipeRefusal } from '@vellora/records/pipelines/recipe/recipe-save.ts'
import type { SavedRecipe } from '@vellora/records/pipelines/recipe/recipe-versions.ts'
import type { Recipe } from '@vellora/records/recipes/recipe.ts'
import { callsTo, tryCall } from '@vellora/records/window/window-call.ts'
import type { ChannelPickerSource } from './channel-picker-source.ts'
import type { LessonsSource } from './lessons-source.ts'
import type { PipelineSettingsSource } from './pipeline-settings-source.ts'
import type { PipelinesSource } from './pipelines-source.ts'
import type { RulesLookSource } from './rules-look-source.ts'
import type { TextStyleSource } from './text-style-source.ts'

/**
 * Goes as one object after the two ids in `saveRecipe`. The answer is either `saved` or a
 * `Refused` with a `RecipeRefusal`, so a caller has to look at which of the two came back.
 */
type RecipeEdit = {
  /**
   * A number, where the `basedOn` of whole settings repeats the settings themselves. It is
   * required here, so an edit cannot leave out what it started from.
   */
  readonly basedOn: number
  readonly steps: Recipe['steps']
  /**
   * May be missing or null, and these are two different values. Code that passes an edit on must
   * not turn one into the other.
   */
  readonly blueprint?: Blueprint | null
  readonly tools?: readonly StepTool[]
  readonly alsoApplyTo?: readonly string[]
}

/** The window's calls about a Page's Pipelines. */
export const PIPELINES_CHANNELS = {
  ...callsTo<Omit<PipelinesSource, 'restart' | 'saveRecipe'>>({
    list: 'pipelines:list',
    recipe: 'pipelines:recipe',
    ideas: 'pipelines:ideas',
    addIdea: 'pipelines:add-idea',
    removeIdea: 'pipelines:remove-idea',
    restoreIdea: 'pipelines:restore-idea',
    moveIdea: 'pipelines:move-idea',
    saveLinked: 'pipelines:save-linked',
    saveCadence: 'pipelines:save-cadence',
    setEndDate: 'pipelines:set-end-date',
    pause: 'pipelines:pause',
    resume: 'pipelines:resume',
    deletePipeline: 'pipelines:delete',
    trialPost: 'pipelines:trial-post',
    goLive: 'pipelines:go-live',
    copy: 'pipelines:copy',
    rename: 'pipelines:rename',
    suggestionNotNow: 'pipelines:suggestion-not-now',
    makeNewPost: 'pipelines:make-new-post',
  }),
  /** Without a day it is refused. */
  restart: tryCall<[pageId: string, pipelineId: string, endsOn: string | null], Changed<EndDateRule>>(
    'pipelines:restart',
  ),
  saveRecipe: tryCall<
    [pageId: string, pipelineId: string, edit: RecipeEdit],
    { readonly saved: SavedRecipe } | Refused<RecipeRefusal>
  >('pipelines:save-recipe'),
}

/** The window's calls about a Pipeline's settings. */
export const PIPELINE_SETTINGS_CHANNELS = callsTo<PipelineSettingsSource>({
  read: 'pipeline-settings:read',
  change: 'pipeline-settings:change',
})

/** The window's calls about the Channels that a Pipeline posts to. */
export const CHANNEL_PICKER_CHANNELS = callsTo<ChannelPickerSource>({
  pageChannels: 'channel-picker:page-channels',
  save: 'channel-picker:save',
})

/** The window's calls about a Pipeline's rules and look. */
export const RULES_LOOK_CHANNELS = callsTo<RulesLookSource>({
  read: 'rules-look:read',
  save: 'rules-look:save',
})

/** The window's calls about the fonts and animations of a Pipeline's Posts. */
export const TEXT_STYLE_CHANNELS = callsTo<TextStyleSource>({
  read: 'text-style:read',
  save: 'text-style:save',
})

/** The window's calls about a Pipeline's Lessons. */
export const LESSONS_CHANNELS = callsTo<Omit<LessonsSource, 'keep' | 'cameBack'>>({
  read: 'lessons:read',
  add: 'lessons:add',
  reword: 'lessons:reword',
  remove: 'lessons:remove',
  restore: 'lessons:restore',
  check: 'lessons:check',
})
