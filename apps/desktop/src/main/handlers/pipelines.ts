import { isCalendarDay } from '@vellora/records/core/calendar-days.ts'
import { fieldsOf, isString } from '@vellora/records/core/parsed.ts'
import { isRecordId } from '@vellora/records/core/record-id.ts'
import { readLinksToSave } from '@vellora/records/library/pipeline-assets.ts'
import {
  cadenceSaveProblemText,
  checkCadenceSaveBody,
} from '@vellora/records/pipelines/cadence/cadence-save.ts'
import { endDateProblemText } from '@vellora/records/pipelines/end-date.ts'
import { checkPipelineName, pipelineNameProblemText } from '@vellora/records/pipelines/pipeline.ts'
import { checkIdea, ideaMoveText, ideaProblemText } from '@vellora/records/pipelines/pipeline-ideas.ts'
import { checkSettingsChange } from '@vellora/records/pipelines/pipeline-settings.ts'
import { checkRecipeSaveBody, recipeSaveProblemText } from '@vellora/records/pipelines/recipe/recipe-save.ts'
import { isPipelineFormat, testPostName } from '@vellora/records/posts/pipeline-format.ts'
import { readScheduleAt } from '@vellora/records/posts/schedule-time.ts'
import type { PipelineSettingsSource } from '../../pipelines/pipeline-settings-source.ts'
import type { PipelinesSource } from '../../pipelines/pipelines-source.ts'
import { PIPELINE_SETTINGS_CHANNELS, PIPELINES_CHANNELS } from '../../pipelines/window-calls.ts'
import { argument, checked, pageIdOf, pipelineIdOf, postIdOf, refuse } from '../window-calls/arguments.ts'
import { handlersOf, type WindowHandlers } from '../window-calls/handlers-of.ts'
import { answeringFrom } from '../window-calls/reading.ts'
import type { WindowLink } from '../window-calls/window-calls.ts'

const NOT_AN_IDEA = "That is not an idea of Vellora's."
const NOT_LINKS = 'That is not a list of Folders and Assets the Library has.'

const ideaIdOf = argument(isRecordId, NOT_AN_IDEA)

/** Discards what this Computer holds for a Pipeline that was deleted. */
type WhenDeleted = (pipelineId: string) => Promise<void>

export function servePipelines(
  link: WindowLink,
  source: PipelinesSource | undefined,
  whenDeleted?: WhenDeleted,
): void {
  link.handleWindowCalls(pipelinesHandlers(source, whenDeleted))
}

export function servePipelineSettings(link: WindowLink, source: PipelineSettingsSource | undefined): void {
  link.handleWindowCalls(pipelineSettingsHandlers(source))
}

export function pipelinesHandlers(
  source: PipelinesSource | undefined,
  whenDeleted?: WhenDeleted,
): WindowHandlers {
  const online = onPipeline(source)
  const onPage = answeringFrom(source)
  return handlersOf(PIPELINES_CHANNELS, {
    list: onPage('read the Pipelines', (pipelines, page) => pipelines.list(pageIdOf(page))),
    recipe: online('read the Recipe', (pipelines, ids) => pipelines.recipe(...ids)),
    saveRecipe: online('save the Recipe', (pipelines, ids, edit) =>
      pipelines.saveRecipe(...ids, recipeSaveOf(edit)),
    ),
    ideas: online('read the Idea list', (pipelines, ids) => pipelines.ideas(...ids)),
    addIdea: online('add the idea', (pipelines, ids, text) =>
      pipelines.addIdea(...ids, checked(checkIdea({ text }, 0), ideaProblemText).text),
    ),
    removeIdea: online('remove the idea', async (pipelines, ids, idea) => {
      await pipelines.removeIdea(...ids, ideaIdOf(idea))
      return null
    }),
    restoreIdea: online('put the idea back', (pipelines, ids, idea) =>
      pipelines.restoreIdea(...ids, ideaIdOf(idea)),
    ),
    moveIdea: online('move the idea', (pipelines, ids, idea, after) => {
      if (after === idea) refuse(ideaMoveText('itself'))
      return pipelines.moveIdea(...ids, ideaIdOf(idea), after === null ? null : ideaIdOf(after))
    }),
    saveLinked: online('save what the Pipeline links', async (pipelines, ids, linked) => {
      await pipelines.saveLinked(...ids, readLinksToSave(linked) ?? refuse(NOT_LINKS))
      return null
    }),
    saveCadence: online('save the Cadence', (pipelines, ids, edit) =>
      pipelines.saveCadence(...ids, checked(checkCadenceSaveBody(fieldsOf(edit)), cadenceSaveProblemText)),
    ),
    setEndDate: online('change the end date', (pipelines, ids, day) =>
      pipelines.setEndDate(...ids, day === null ? null : endDateOf(day)),
    ),
    restart: online('restart the Pipeline', (pipelines, ids, day) =>
      pipelines.restart(...ids, endDateOf(day)),
    ),
    pause: online('pause the Pipeline', (pipelines, ids) => pipelines.pause(...ids)),
    resume: online('resume the Pipeline', (pipelines, ids) => pipelines.resume(...ids)),
    deletePipeline: online('delete the Pipeline', async (pipelines, [pageId, pipelineId]) => {
      const answer = await pipelines.deletePipeline(pageId, pipelineId)
      // The Pipeline is gone whatever becomes of its leftovers.
      if ('deleted' in answer) await whenDeleted?.(pipelineId).catch(() => {})
      return answer
    }),
    trialPost: (page, pipeline, typed) => {
      const format = isPipelineFormat(typed) ? typed : undefined
      const read = online(`read the ${testPostName(format)}`, (pipelines, ids) =>
        pipelines.trialPost(...ids, format),
      )
      return read(page, pipeline)
    },
    goLive: online('make the Pipeline live', (pipelines, ids) => pipelines.goLive(...ids)),
    copy: online('copy the Pipeline', (pipelines, ids) => pipelines.copy(...ids)),
    rename: online('rename the Pipeline', (pipelines, ids, name) => pipelines.rename(...ids, nameOf(name))),
    suggestionNotNow: online('put the suggestion away', (pipelines, ids) =>
      pipelines.suggestionNotNow(...ids),
    ),
    makeNewPost: onPage('make a new Post', (pipelines, page, post, at) =>
      pipelines.makeNewPost(pageIdOf(page), postIdOf(post), at === undefined ? undefined : timeAheadOf(at)),
    ),
  })
}

export function pipelineSettingsHandlers(source: PipelineSettingsSource | undefined): WindowHandlers {
  const online = onPipeline(source)
  return handlersOf(PIPELINE_SETTINGS_CHANNELS, {
    read: online("read the Pipeline's settings", (settings, ids) => settings.read(...ids)),
    change: online("change the Pipeline's settings", (settings, ids, change) =>
      settings.change(...ids, checked(checkSettingsChange(change), String)),
    ),
  })
}

/** `answeringFrom` for the calls whose first two arguments name a Page and one of its Pipelines. */
export function onPipeline<Source extends Record<keyof Source, (...args: never[]) => unknown>>(
  source: Source | undefined,
) {
  const online = answeringFrom(source)
  return <Value>(
    what: string,
    work: (
      source: Source,
      ids: [pageId: string, pipelineId: string],
      ...args: readonly unknown[]
    ) => Value | Promise<Value>,
  ) =>
    online(what, (from, page, pipeline, ...args) =>
      work(from, [pageIdOf(page), pipelineIdOf(pipeline)], ...args),
    )
}

/** Leaves `start` out: an edit cannot choose how its version says it was made. */
function recipeSaveOf(edit: unknown) {
  const { basedOn, steps, blueprint, tools, alsoApplyTo } = fieldsOf(edit)
  return checked(
    checkRecipeSaveBody({ basedOn, steps, blueprint, tools, alsoApplyTo }),
    recipeSaveProblemText,
  )
}

function endDateOf(typed: unknown): string {
  if (typed === undefined || typed === null || typed === '') refuse(endDateProblemText('required'))
  const day = isString(typed) ? typed.trim() : typed
  return isCalendarDay(day) ? day : refuse(endDateProblemText('not_a_day'))
}

function nameOf(typed: unknown): string {
  const name = checkPipelineName(typed)
  return name.ok ? name.value : refuse(pipelineNameProblemText(name.rule))
}

function timeAheadOf(typed: unknown): string {
  return checked(readScheduleAt(typed, Date.now()), String)
}
