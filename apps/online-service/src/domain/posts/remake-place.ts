import { bundledUploadedRecipe } from '@vellora/examples/bundled-recipes.ts'
import { stepsAsSaved } from '@vellora/examples/example-recipes.ts'
import {
  type CarriedStep,
  type CarryOnPlan,
  planCarryOn,
  stepsCarriedOn,
} from '@vellora/records/making/carry-on.ts'
import { laterSteps } from '@vellora/records/making/later-steps.ts'
import type { RemakePlace } from '@vellora/records/making/remake-place.ts'
import type { StepFile } from '@vellora/records/making/step-files.ts'
import { savedUploadedSteps, uploadedStepsToKeep } from '@vellora/records/making/uploaded-steps.ts'
import { parseRecipe } from '@vellora/records/steps/parse-recipe.ts'
import type { Store } from '../../base/database.ts'
import type { Service } from '../../base/service-context.ts'
import { lacksAi } from '../computer-reports.ts'
import { makingOff } from '../people/sessions.ts'
import { recipeInUse } from './clips.ts'
import { isOffline } from './makers.ts'
import { latestVersion, type Post, versionInMaking } from './posts.ts'
import { savedSteps, stepFilesOf } from './step-results.ts'

const UPLOADED_STEPS_KEPT = uploadedStepsToKeep(bundledUploadedRecipe({ page: '', pipeline: '' }, true).steps)

/** Where a Post would be made again if this Computer asked for that now. */
export function remakePlace(service: Service, post: Post, computerId: string | null): RemakePlace {
  if (post.computerId !== null && post.computerId === computerId) return 'here'
  if (!isOffline(service, post.computerId)) return 'elsewhere'
  const { store } = service
  const mayMake = computerId !== null && store.count(makingOff, { computerId, pageId: post.pageId }) === 0
  if (!mayMake) return 'elsewhere_off'
  // It would wait there for good, while the computer that made it is back on.
  if (post.computerId !== null && lacksAi(store, computerId)) return 'elsewhere_off'
  const made = latestVersion(store, post.id)?.number ?? 0
  if (keptSteps(service, post, made).available) return 'here'
  // Their video lies on the Computer that made them, and nowhere else.
  return post.clip || post.snap ? 'elsewhere_off' : 'here_anew'
}

/** What another Computer can take over of a Version. */
export function keptSteps({ store }: Service, post: Post, version: number): CarryOnPlan {
  const { steps, tools = [] } = recipeInUse(store, post.pipelineId) ?? {}
  const recipe = parseRecipe({ steps })
  const saved = savedSteps(store, post.id, version)
  const made = recipe.ok ? stepsAsSaved(recipe.value.steps, tools, saved) : []
  return planCarryOn(made, saved, onlineFilesOf(store, post, version))
}

/** The steps for which this person collects what they ordered when they go on from the first so many steps. */
export function stepsCollected(
  { store }: Service,
  post: Post,
  personId: string,
  first: number,
): readonly string[] {
  const { steps, tools = [] } = recipeInUse(store, post.pipelineId) ?? {}
  const version = versionInMaking(store, post.id)
  const recipe = parseRecipe({ steps })
  const saved = savedSteps(store, post.id, version, personId)
  const made = recipe.ok ? stepsAsSaved(recipe.value.steps, tools, saved) : []
  return Object.keys(laterSteps(made, first, saved, onlineFilesOf(store, post, version)).ordered)
}

/**
 * What another Computer can take over of a remake under way: the steps that it left as they are, and those made again.
 * None before the first of these, as only then anybody can tell where the remake began.
 */
export function stepsOfRemake(service: Service, post: Post): readonly CarriedStep[] {
  const version = versionInMaking(service.store, post.id)
  const steps = stepsCarriedOn(keptSteps(service, post, version))
  const before = savedSteps(service.store, post.id, version - 1)
  const isBegun = steps.some(
    ({ step, startedAt }) => !before.some(old => old.step === step.id && old.startedAt === startedAt),
  )
  return isBegun ? steps : []
}

/** The same of a video that its Maker uploaded in place of the Recipe's steps; undefined when there is none. */
export function keptUploadedSteps({ store }: Service, post: Post, version: number): CarryOnPlan | undefined {
  const saved = savedUploadedSteps(savedSteps(store, post.id, version))
  return saved.length === 0
    ? undefined
    : planCarryOn(UPLOADED_STEPS_KEPT, saved, onlineFilesOf(store, post, version))
}

function onlineFilesOf(store: Store, post: Post, version: number) {
  const online = stepFilesOf(store, post.id, version)
  return (step: string, { path, size }: StepFile) =>
    online.some(file => file.stepId === step && file.path === path && file.size === size)
}
