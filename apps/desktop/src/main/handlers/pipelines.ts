/*
 * Answers the window's calls about Pipelines: their Recipe, ideas, Cadence, end date, state and
 * settings. Most calls are rows that `passingOnTo` turns into handlers, each with words for the
 * action and one check for each argument. Moving an idea and deleting a Pipeline are written out,
 * since one compares two arguments and the other has work to do afterwards. Checks either give
 * back the value to pass on or refuse, which ends the call before the source acts.
 */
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
import { readScheduleAt } from '@vellora/records/posts/schedule-time.ts'
import type { PipelineSettingsSource } from '../../pipelines/pipeline-settings-source.ts'
import type { PipelinesSource } from '../../pipelines/pipelines-source.ts'
import { PIPELINE_SETTINGS_CHANNELS, PIPELINES_CHANNELS } from '../../pipelines/window-calls.ts'
import {
  argument,
  argumentBy,
  checked,
  OF_PIPELINE,
  OF_TEST_POST,
  onTestPost,
  optional,
  orNull,
  pageIdOf,
  pipelineIdOf,
  postIdOf,
  refuse,
} from '../window-calls/arguments.ts'
import { handlersOf, type WindowHandlers } from '../window-calls/handlers-of.ts'
import { passingOnTo } from '../window-calls/passing-on.ts'
import { answeringFrom } from '../window-calls/reading.ts'
import type { WindowLink } from '../window-calls/window-calls.ts'

const ideaIdOf = argument(isRecordId, "That is not an idea of Vellora's.")
const settingsChangeOf = argumentBy(checkSettingsChange, String)
/**
 * `fieldsOf` lets a value that is no record, such as the text `daily`, reach the body check and
 * get that check's own refusal.
 */
const cadenceSaveOf = argumentBy(edit => checkCadenceSaveBody(fieldsOf(edit)), cadenceSaveProblemText)
/**
 * The clock is read inside the function, so a time is compared with the moment of the call and not
 * with the moment the app started.
 */
const timeAheadOf = argumentBy(at => readScheduleAt(at, Date.now()), String)
/**
 * Wraps the bare text in the record `checkIdea` takes, then unwraps it, so the source gets the
 * text as checked and not as typed.
 */
const ideaOf = (text: unknown) => checked(checkIdea({ text }, 0), ideaProblemText).text
/**
 * A null from the reader means the list could not be read; an empty list is not null and passes.
 */
const linksOf = (linked: unknown) =>
  readLinksToSave(linked) ?? refuse('That is not a list of Folders and Assets the Library has.')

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
  // Used for the two handlers that do not fit in a row.
  const online = answeringFrom(source)
  return handlersOf(PIPELINES_CHANNELS, {
    ...passingOnTo(source)({
      list: ['read the Pipelines', pageIdOf],
      recipe: ['read the Recipe', ...OF_PIPELINE],
      saveRecipe: ['save the Recipe', ...OF_PIPELINE, recipeSaveOf],
      ideas: ['read the Idea list', ...OF_PIPELINE],
      addIdea: ['add the idea', ...OF_PIPELINE, ideaOf],
      removeIdea: ['remove the idea', ...OF_PIPELINE, ideaIdOf],
      restoreIdea: ['put the idea back', ...OF_PIPELINE, ideaIdOf],
      saveLinked: ['save what the Pipeline links', ...OF_PIPELINE, linksOf],
      saveCadence: ['save the Cadence', ...OF_PIPELINE, cadenceSaveOf],
      setEndDate: ['change the end date', ...OF_PIPELINE, orNull(endDateOf)],
      restart: ['restart the Pipeline', ...OF_PIPELINE, endDateOf],
      pause: ['pause the Pipeline', ...OF_PIPELINE],
      resume: ['resume the Pipeline', ...OF_PIPELINE],
      goLive: ['make the Pipeline live', ...OF_PIPELINE],
      copy: ['copy the Pipeline', ...OF_PIPELINE],
      rename: ['rename the Pipeline', ...OF_PIPELINE, nameOf],
      suggestionNotNow: ['put the suggestion away', ...OF_PIPELINE],
      makeNewPost: ['make a new Post', pageIdOf, postIdOf, optional(timeAheadOf)],
      trialPost: [onTestPost('read the {test}'), ...OF_TEST_POST],
    }),
    moveIdea: online('move the idea', (pipelines, page, pipeline, idea, after) => {
      // The ids are checked first, so a bad Page or Pipeline is named before anything about the
      // ideas.
      const [pageId, pipelineId] = [pageIdOf(page), pipelineIdOf(pipeline)]
      // Has to come before the call below, since each id would pass its own check: `i` after `i`
      // is wrong only as a pair.
      if (after === idea) refuse(ideaMoveText('itself'))
      // Null is let through for `after`, but a missing value is refused as not being an idea.
      return pipelines.moveIdea(pageId, pipelineId, ideaIdOf(idea), orNull(ideaIdOf)(after))
    }),
    deletePipeline: online('delete the Pipeline', async (pipelines, page, pipeline) => {
      // Kept in constants because the clean-up needs the checked Pipeline id again after the
      // deletion.
      const [pageId, pipelineId] = [pageIdOf(page), pipelineIdOf(pipeline)]
      // The answer may also say that nothing was deleted, and then the clean-up must not run, as
      // the Pipeline still needs what this Computer holds. When it does run, the window's answer
      // waits for it.
      const answer = await pipelines.deletePipeline(pageId, pipelineId)
      // The Pipeline is gone whatever becomes of its leftovers.
      if ('deleted' in answer) await whenDeleted?.(pipelineId).catch(() => {})
      return answer
    }),
  })
}

/**
 * The change is a partial one: settings it does not name keep their values.
 */
export function pipelineSettingsHandlers(source: PipelineSettingsSource | undefined): WindowHandlers {
  return handlersOf(
    PIPELINE_SETTINGS_CHANNELS,
    passingOnTo(source)({
      read: ["read the Pipeline's settings", ...OF_PIPELINE],
      change: ["change the Pipeline's settings", ...OF_PIPELINE, settingsChangeOf],
    }),
  )
}

/** Leaves `start` out: an edit cannot choose how its version says it was made. */
function recipeSaveOf(edit: unknown) {
  // Fields are picked by name, so anything else the window sends is dropped here. A new field of
  // the Recipe's save has to be added both here and in the call below.
  const { basedOn, steps, blueprint, tools, alsoApplyTo } = fieldsOf(edit)
  return checked(
    checkRecipeSaveBody({ basedOn, steps, blueprint, tools, alsoApplyTo }),
    recipeSaveProblemText,
  )
}

function endDateOf(typed: unknown): string {
  // Nothing typed gets a different refusal from a wrong day. `setEndDate` wraps this function in
  // `orNull`, so there a null does not get this far.
  if (typed === undefined || typed === null || typed === '') refuse(endDateProblemText('required'))
  // Only text can be trimmed; any other value goes on as it is and fails the day check. `
  // 2031-02-28 ` becomes `2031-02-28` and passes, while `2031-02-30` is refused as no day of the
  // calendar.
  const day = isString(typed) ? typed.trim() : typed
  return isCalendarDay(day) ? day : refuse(endDateProblemText('not_a_day'))
}

function nameOf(typed: unknown): string {
  // The checked value is what gets passed on, and a failed check gives the rule that was broken,
  // from which the refusal is worded.
  const name = checkPipelineName(typed)
  return name.ok ? name.value : refuse(() => pipelineNameProblemText(name.rule))
}
