export const PIPELINES_CHANNELS = {
  list: 'pipelines:list',
  recipe: 'pipelines:recipe',
  saveRecipe: 'pipelines:save-recipe',
  ideas: 'pipelines:ideas',
  addIdea: 'pipelines:add-idea',
  removeIdea: 'pipelines:remove-idea',
  restoreIdea: 'pipelines:restore-idea',
  moveIdea: 'pipelines:move-idea',
  saveLinked: 'pipelines:save-linked',
  saveCadence: 'pipelines:save-cadence',
  setEndDate: 'pipelines:set-end-date',
  restart: 'pipelines:restart',
  pause: 'pipelines:pause',
  resume: 'pipelines:resume',
  deletePipeline: 'pipelines:delete',
  trialPost: 'pipelines:trial-post',
  goLive: 'pipelines:go-live',
  copy: 'pipelines:copy',
  rename: 'pipelines:rename',
  suggestionNotNow: 'pipelines:suggestion-not-now',
  makeNewPost: 'pipelines:make-new-post',
} as const

export const PIPELINE_SETTINGS_CHANNELS = {
  read: 'pipeline-settings:read',
  change: 'pipeline-settings:change',
} as const
