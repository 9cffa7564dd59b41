import {
  CHANGED_MEANWHILE,
  CHANGED_SINCE,
  notShown,
} from '@vellora/records/agent/changes/agent-change-frame.ts'
import {
  type AutopilotShown,
  type PipelineChangeShown,
  type PipelineStep,
  readPipelinePutBack,
  settingsStillAsLeft,
} from '@vellora/records/agent/changes/agent-pipeline-shown.ts'
import {
  type IdeaAsked,
  ideaMoveAfter,
  type PipelineChangeAsked,
  type PipelineStateAsked,
  prepareCadence,
  prepareIdeaChange,
  preparePipelineState,
  prepareSettings,
  type SettingsAsked,
} from '@vellora/records/agent/changes/agent-pipelines.ts'
import { clamp } from '@vellora/records/core/clamp.ts'
import { sameJson } from '@vellora/records/core/same-json.ts'
import { COST_TOOL_NAMES, isCapTool } from '@vellora/records/costs/cost-tools.ts'
import { cappedToolsOf, toolPaidBy } from '@vellora/records/costs/paid-steps.ts'
import type { CadenceSave, SavedCadence } from '@vellora/records/pipelines/cadence/cadence-save.ts'
import { type PausedPosts, pausedPosts } from '@vellora/records/pipelines/paused-posts.ts'
import type { Recipe } from '@vellora/records/recipes/recipe.ts'
import { type PicturesMade, picturesMade } from '@vellora/records/steps/pictures-made.ts'
import type { WindowCall } from '@vellora/records/window/window-call.ts'
import { BUILD_CHANNELS, BUILD_RESULT_CHANNELS } from '../build/window-calls.ts'
import { PIPELINE_SETTINGS_CHANNELS, PIPELINES_CHANNELS } from '../pipelines/window-calls.ts'
import { SESSION_CHANNELS } from '../session/window-calls.ts'
import {
  answerValue,
  type ChangePreparer,
  couldNotRead,
  type PrepareContext,
  type PreparedChange,
  type PutBack,
  readFirst,
  stepAt,
  undoable,
  unlessRefused,
} from './prepared-change.ts'

export const NO_SUCH_PIPELINE = notShown(
  'There is no Pipeline with that id on this Page: read_pipelines gives them and their ids.',
)

const FORMAT_OF_BUILD = notShown(
  "That Pipeline is being built on this computer, or what was built waits for the Member's answer on its Overview. Its Format can be changed after that.",
)

type Ids = [pageId: string, pipelineId: string]
type PipelinesList = Awaited<ReturnType<typeof pipelinesOf>>

export const preparePipeline: ChangePreparer<PipelineChangeAsked> = async (asked, context) => {
  const list = await readFirst('the Pipelines', pipelinesOf(context))
  if (!list.ok) return list
  const name = list.value.pipelines.find(({ id }) => id === asked.pipeline)?.name
  if (name === undefined) return NO_SUCH_PIPELINE
  return prepareListed(asked, list.value, name, context).catch((error: unknown) =>
    couldNotRead('that Pipeline', error),
  )
}

export function pipelinesOf({ page, call }: PrepareContext) {
  return answerValue(call(PIPELINES_CHANNELS.list, page.id))
}

export const pipelinePutBack: PutBack<PipelineChangeShown> = (putBack, card, call) => async (index, tell) => {
  const step = stepAt(readPipelinePutBack(putBack, card, 1), index)
  const { ideaId = '', after = null, cadence, settings = {} } = step
  const ids: Ids = [card.pageId, step.pipelineId]
  switch (card.action) {
    case 'pause_pipeline':
      return unlessRefused(call(PIPELINES_CHANNELS.resume, ...ids))
    case 'resume_pipeline':
      return unlessRefused(call(PIPELINES_CHANNELS.pause, ...ids))
    case 'save_cadence': {
      if (!cadence) return undefined
      const back = { basedOn: cadence.to, cadence: cadence.from, undoes: step.savedAt }
      const { takenBack, stay = [], spent } = await saveCadence(call, ids, back, CHANGED_SINCE)
      if (takenBack !== undefined) tell({ takenBack, stay: stay.map(({ slotAt }) => slotAt), spent })
      return undefined
    }
    case 'change_pipeline_settings': {
      if (Object.keys(settings).length === 0) return undefined
      const now = await answerValue(call(PIPELINE_SETTINGS_CHANNELS.read, ...ids))
      if (!settingsStillAsLeft(card, now)) throw new Error(CHANGED_SINCE)
      return answerValue(call(PIPELINE_SETTINGS_CHANNELS.change, ...ids, settings))
    }
    case 'add_idea':
      return answerValue(call(PIPELINES_CHANNELS.removeIdea, ...ids, ideaId))
    case 'move_idea':
      return answerValue(call(PIPELINES_CHANNELS.moveIdea, ...ids, ideaId, after))
    case 'remove_idea':
      return answerValue(call(PIPELINES_CHANNELS.restoreIdea, ...ids, ideaId))
  }
}

async function prepareListed(
  asked: PipelineChangeAsked,
  list: PipelinesList,
  name: string,
  context: PrepareContext,
): Promise<PreparedChange> {
  const { page, call } = context
  const ids: Ids = [page.id, asked.pipeline]
  switch (asked.action) {
    case 'pause_pipeline':
      return preparePause(asked, list, context)
    case 'resume_pipeline': {
      const autopilot = await autopilotNow(call, ids)
      return withWork(preparePipelineState(asked, list, page.id, autopilot), async () => {
        await requireSameAutopilot(call, ids, autopilot)
        await unlessRefused(call(PIPELINES_CHANNELS.resume, ...ids))
      })
    }
    case 'save_cadence': {
      const autopilot = await autopilotNow(call, ids)
      return withWork(prepareCadence(asked, list, page.id, Date.now(), autopilot), async step => {
        if (!step.cadence) return undefined
        await requireSameAutopilot(call, ids, autopilot)
        const { from: basedOn, to: cadence } = step.cadence
        const { savedAt } = await saveCadence(call, ids, { basedOn, cadence }, CHANGED_MEANWHILE)
        return { savedAt }
      })
    }
    case 'change_pipeline_settings': {
      const now = await answerValue(call(PIPELINE_SETTINGS_CHANNELS.read, ...ids))
      const { current } = await answerValue(call(PIPELINES_CHANNELS.recipe, ...ids))
      // With another Format comes another Recipe, in which no Build's result can be kept.
      const keepsRecipe = (asked.settings.format ?? now.format) === now.format
      if (!keepsRecipe && (await hasOpenBuild(call, asked.pipeline))) return FORMAT_OF_BUILD
      const refused = current && keepsRecipe && refusedByRecipe(asked.settings, current)
      if (refused) return refused
      const entry = { name, posts: list.pipelines.find(({ id }) => id === asked.pipeline)?.posts ?? [] }
      return withWork(prepareSettings(asked, now, entry, page.id), async () => {
        await answerValue(call(PIPELINE_SETTINGS_CHANNELS.change, ...ids, asked.settings))
      })
    }
    default:
      return prepareOnIdeas(asked, name, ids, call)
  }
}

/** What Autopilot or the evening pick-up may spend on each Post, and who pays it. */
async function autopilotNow(call: WindowCall, ids: Ids): Promise<AutopilotShown> {
  const settings = await answerValue(call(PIPELINE_SETTINGS_CHANNELS.read, ...ids))
  const { autonomy, autopilotOn, eveningPickUp } = settings
  const evening = autonomy === 'approve_first' && !eveningPickUp?.rests ? eveningPickUp : undefined
  const standing = autonomy === 'autopilot' ? autopilotOn : evening
  if (!standing) return autonomy === 'autopilot' ? { autopilot: {} } : {}
  const { ok: autopilot, maker } = standing
  const session = await call(SESSION_CHANNELS.state)
  const isOwn = session.phase === 'signed_in' && session.user.id === maker.id
  return {
    autopilot,
    ...(!isOwn && { autopilotMaker: maker.username }),
    ...(evening && { evening: true }),
  }
}

/** A card that did not say what Autopilot spends, and whose money, does not let it. */
async function requireSameAutopilot(call: WindowCall, ids: Ids, shown: AutopilotShown) {
  const now = await autopilotNow(call, ids)
  if (now.autopilot && !sameJson(now, shown)) throw new Error(CHANGED_MEANWHILE)
}

/** What is being made goes on while the card waits, so it says at its end how things stand then. */
async function preparePause(
  asked: PipelineStateAsked,
  list: PipelinesList,
  context: PrepareContext,
): Promise<PreparedChange> {
  const { page, call } = context
  const ids: Ids = [page.id, asked.pipeline]
  let stays: PausedPosts | undefined
  const autopilot = await autopilotNow(call, ids)
  const prepared = withWork(preparePipelineState(asked, list, page.id, autopilot), async () => {
    await unlessRefused(call(PIPELINES_CHANNELS.pause, ...ids))
    const now = await pipelinesOf(context).catch(() => undefined)
    const posts = now?.pipelines.find(({ id }) => id === asked.pipeline)?.posts
    if (posts) stays = pausedPosts(posts)
  })
  if (!prepared.ok) return prepared
  const { card } = prepared
  const ended = () => (card.action === 'pause_pipeline' && stays ? { ...card, stays } : card)
  return { ...prepared, ended }
}

async function hasOpenBuild(call: WindowCall, pipelineId: string): Promise<boolean> {
  const builds = await call(BUILD_CHANNELS.current)
  if (builds.some(build => build.pipelineId === pipelineId && !build.ended)) return true
  const result = await call(BUILD_RESULT_CHANNELS.read, pipelineId)
  return result !== null && result.accepted === undefined
}

/** What the builder leaves out too, since no Post of the Recipe would show it. */
function refusedByRecipe(
  { picturesFrom, picturesTo, storyKind, creditCaps = {}, fixCap }: SettingsAsked['settings'],
  recipe: Recipe,
) {
  if (storyKind !== undefined) {
    return notShown(
      'The Recipe of that Pipeline was started for Stories of one kind: a new Pipeline can have the other.',
    )
  }
  const { steps } = recipe
  const made = picturesMade(recipe)
  const counts = [picturesFrom, picturesTo].filter(count => count !== undefined)
  if (counts.some(count => count !== clamp(count, made.min, made.max))) return countRefused(made)
  const unpaid = Object.keys(creditCaps)
    .filter(isCapTool)
    .find(tool => !cappedToolsOf(steps).includes(tool))
  if (unpaid) {
    return notShown(
      `The Recipe of that Pipeline pays nothing to ${COST_TOOL_NAMES[unpaid]}, so it has no Credit cap there.`,
    )
  }
  return fixCap !== undefined && !steps.some(toolPaidBy)
    ? notShown('The Recipe of that Pipeline uses no paid tool, so its fixes cost nothing.')
    : undefined
}

function countRefused({ min, max }: PicturesMade) {
  return notShown(
    max === 1
      ? 'The Recipe of that Pipeline always makes one picture: only one made from the Example swipe_pictures can make more.'
      : `The Recipe of that Pipeline makes ${min === max ? min : `${min} to ${max}`} pictures.`,
  )
}

async function prepareOnIdeas(asked: IdeaAsked, name: string, ids: Ids, call: WindowCall) {
  const ideas = await answerValue(call(PIPELINES_CHANNELS.ideas, ...ids))
  return withWork(prepareIdeaChange(asked, ideas, name, ids[0]), async () => {
    switch (asked.action) {
      case 'add_idea': {
        const { id } = await answerValue(call(PIPELINES_CHANNELS.addIdea, ...ids, asked.text))
        return { ideaId: id }
      }
      case 'move_idea': {
        const after = ideaMoveAfter(ideas, asked.idea, asked.place - 1)
        await answerValue(call(PIPELINES_CHANNELS.moveIdea, ...ids, asked.idea, after))
        return undefined
      }
      case 'remove_idea':
        await answerValue(call(PIPELINES_CHANNELS.removeIdea, ...ids, asked.idea))
        return undefined
    }
  })
}

/** `work` returns what only it can tell of the step that is to be put back. */
function withWork(
  prepared: ReturnType<typeof preparePipelineState>,
  work: (step: PipelineStep) => Promise<Pick<PipelineStep, 'ideaId' | 'savedAt'> | undefined>,
): PreparedChange {
  if (!prepared.ok) return prepared
  const { card, step } = prepared
  return undoable(card, step, async () => ({ ...step, ...(await work(step)) }))
}

/** The save names the Cadence that it replaces, so the online service refuses it after somebody else's. */
async function saveCadence(
  call: WindowCall,
  ids: Ids,
  save: CadenceSave,
  ifChanged: string,
): Promise<SavedCadence> {
  const answer = await answerValue(call(PIPELINES_CHANNELS.saveCadence, ...ids, save))
  // The refusal's own text speaks of an edit that could be discarded.
  if ('refused' in answer) throw new Error(answer.refused === 'stale' ? ifChanged : answer.text)
  return answer.saved
}
