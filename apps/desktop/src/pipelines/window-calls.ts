import type { StepTool } from '@vellora/records/addons/routing/step-tools.ts'
import type { Blueprint } from '@vellora/records/blueprint/blueprint.ts'
import type { Lesson } from '@vellora/records/lessons/lessons.ts'
import type { PipelineLink } from '@vellora/records/library/library-use.ts'
import type {
  CadenceRefusal,
  CadenceSave,
  SavedCadence,
} from '@vellora/records/pipelines/cadence/cadence-save.ts'
import type { EndDateRule } from '@vellora/records/pipelines/end-date.ts'
import type { Changed, Deleted, NamedPipeline, Refused } from '@vellora/records/pipelines/pipeline-answers.ts'
import type { PipelineChannelsRefusal } from '@vellora/records/pipelines/pipeline-channels.ts'
import type { Idea, IdeaList } from '@vellora/records/pipelines/pipeline-ideas.ts'
import type { PipelineRulesLook, RulesLook } from '@vellora/records/pipelines/pipeline-rules-look.ts'
import type {
  PipelineSettings,
  PipelineSettingsChange,
} from '@vellora/records/pipelines/pipeline-settings.ts'
import type { StateRule } from '@vellora/records/pipelines/pipeline-state.ts'
import type { PipelinesList } from '@vellora/records/pipelines/pipelines-list.ts'
import type { RecipeRefusal } from '@vellora/records/pipelines/recipe/recipe-save.ts'
import type { PipelineRecipe, SavedRecipe } from '@vellora/records/pipelines/recipe/recipe-versions.ts'
import type { TrialPostAnswer } from '@vellora/records/pipelines/trial-post.ts'
import type { PipelineFormat } from '@vellora/records/posts/pipeline-format.ts'
import type { Recipe } from '@vellora/records/recipes/recipe.ts'
import type { PipelineTextStyle, TextStyle } from '@vellora/records/text-style/text-style.ts'
import { callsTo, tryCall } from '@vellora/records/window/window-call.ts'
import type { ChannelPickerSource } from './channel-picker-source.ts'
import type { LessonsSource } from './lessons-source.ts'

type OnPipeline<Rest extends readonly unknown[] = []> = [pageId: string, pipelineId: string, ...Rest]

type RecipeEdit = {
  readonly basedOn: number
  readonly steps: Recipe['steps']
  readonly blueprint?: Blueprint | null
  readonly tools?: readonly StepTool[]
  readonly alsoApplyTo?: readonly string[]
}

export type ChannelsSaved =
  { readonly saved: { readonly channelIds: readonly string[] } } | Refused<PipelineChannelsRefusal>

export type LessonProblem = 'chart' | 'full' | 'same' | 'gone'

/** The Lessons as they stand after an edit, or why it was not done. */
export type LessonEdit =
  | { readonly done: true; readonly lessons: readonly Lesson[] }
  | { readonly done: false; readonly problem: LessonProblem }

export type LessonSwitch =
  | { readonly ok: true; readonly lessons: readonly Lesson[] }
  | { readonly ok: false; readonly problem: 'look_full' }

/** The window's calls about a Page's Pipelines. */
export const PIPELINES_CHANNELS = {
  list: tryCall<[pageId: string], PipelinesList>('pipelines:list'),
  recipe: tryCall<OnPipeline, PipelineRecipe>('pipelines:recipe'),
  saveRecipe: tryCall<
    OnPipeline<[edit: RecipeEdit]>,
    { readonly saved: SavedRecipe } | Refused<RecipeRefusal>
  >('pipelines:save-recipe'),
  ideas: tryCall<OnPipeline, IdeaList>('pipelines:ideas'),
  addIdea: tryCall<OnPipeline<[text: string]>, Idea>('pipelines:add-idea'),
  removeIdea: tryCall<OnPipeline<[ideaId: string]>, null>('pipelines:remove-idea'),
  restoreIdea: tryCall<OnPipeline<[ideaId: string]>, Idea>('pipelines:restore-idea'),
  moveIdea: tryCall<OnPipeline<[ideaId: string, after: string | null]>, IdeaList>('pipelines:move-idea'),
  saveLinked: tryCall<OnPipeline<[linked: readonly PipelineLink[]]>, null>('pipelines:save-linked'),
  saveCadence: tryCall<
    OnPipeline<[save: CadenceSave]>,
    { readonly saved: SavedCadence } | Refused<CadenceRefusal>
  >('pipelines:save-cadence'),
  setEndDate: tryCall<OnPipeline<[endsOn: string | null]>, Changed<EndDateRule>>('pipelines:set-end-date'),
  restart: tryCall<OnPipeline<[endsOn: string | null]>, Changed<EndDateRule>>('pipelines:restart'),
  pause: tryCall<OnPipeline, Changed<StateRule>>('pipelines:pause'),
  resume: tryCall<OnPipeline, Changed<StateRule>>('pipelines:resume'),
  deletePipeline: tryCall<OnPipeline, Deleted>('pipelines:delete'),
  trialPost: tryCall<OnPipeline<[format?: PipelineFormat]>, TrialPostAnswer>('pipelines:trial-post'),
  goLive: tryCall<OnPipeline, Changed<StateRule>>('pipelines:go-live'),
  copy: tryCall<OnPipeline, NamedPipeline>('pipelines:copy'),
  rename: tryCall<OnPipeline<[name: string]>, NamedPipeline>('pipelines:rename'),
  suggestionNotNow: tryCall<OnPipeline, void>('pipelines:suggestion-not-now'),
  makeNewPost: tryCall<[pageId: string, postId: string, at?: string], void>('pipelines:make-new-post'),
}

/** The window's calls about a Pipeline's settings. */
export const PIPELINE_SETTINGS_CHANNELS = {
  read: tryCall<OnPipeline, PipelineSettings>('pipeline-settings:read'),
  change: tryCall<OnPipeline<[change: PipelineSettingsChange]>, PipelineSettings>('pipeline-settings:change'),
}

/** The window's calls about the Channels that a Pipeline posts to. */
export const CHANNEL_PICKER_CHANNELS = callsTo<ChannelPickerSource>({
  pageChannels: 'channel-picker:page-channels',
  save: 'channel-picker:save',
})

/** The window's calls about a Pipeline's rules and look. */
export const RULES_LOOK_CHANNELS = {
  read: tryCall<OnPipeline, PipelineRulesLook>('rules-look:read'),
  save: tryCall<OnPipeline<[settings: RulesLook]>, PipelineRulesLook>('rules-look:save'),
}

/** The window's calls about the fonts and animations of a Pipeline's Posts. */
export const TEXT_STYLE_CHANNELS = {
  read: tryCall<OnPipeline, PipelineTextStyle>('text-style:read'),
  save: tryCall<OnPipeline<[style: TextStyle]>, PipelineTextStyle>('text-style:save'),
}

/** The window's calls about a Pipeline's Lessons. */
export const LESSONS_CHANNELS = callsTo<Omit<LessonsSource, 'keep' | 'cameBack'>>({
  read: 'lessons:read',
  add: 'lessons:add',
  reword: 'lessons:reword',
  remove: 'lessons:remove',
  restore: 'lessons:restore',
  check: 'lessons:check',
})
