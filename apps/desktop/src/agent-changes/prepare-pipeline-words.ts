import {
  type KeptRecipe,
  type PipelineWordsAsked,
  type PipelineWordsShown,
  preparePipelineWords,
  type RecipeStep,
  type RecipeUndo,
  readPipelineWordsPutBack,
} from '@vellora/records/agent/changes/agent-pipeline-words.ts'
import type { WindowCall } from '@vellora/records/window/window-call.ts'
import { PIPELINES_CHANNELS } from '../pipelines/window-calls.ts'
import { RECIPE_START_CHANNELS } from '../recipe-start/window-calls.ts'
import { NO_SUCH_PIPELINE, pipelinesOf } from './prepare-pipeline.ts'
import {
  answerValue,
  type ChangePreparer,
  type PutBack,
  readFirst,
  stepAt,
  undoable,
  unlessRefused,
} from './prepared-change.ts'

const NOT_SAVED = 'The change was not saved, so there is nothing to put back.'

export const preparePipelineInWords: ChangePreparer<PipelineWordsAsked> = async (asked, context) => {
  const { page, call } = context
  const ids = [page.id, asked.pipeline] as const
  const reading = Promise.all([pipelinesOf(context), answerValue(call(PIPELINES_CHANNELS.recipe, ...ids))])
  const read = await readFirst("that Pipeline's Recipe", reading)
  if (!read.ok) return read
  const [{ pipelines }, recipe] = read.value
  const name = pipelines.find(({ id }) => id === asked.pipeline)?.name
  if (name === undefined) return NO_SUCH_PIPELINE
  const prepared = preparePipelineWords(asked, recipe, name, page.id)
  if (!prepared.ok) return prepared

  const { card, step, save } = prepared
  const { basedOn } = step
  return undoable<RecipeStep | RecipeUndo>(card, step, async () => {
    const { saved } =
      save.kind === 'choice'
        ? await saveRecipe(call, ids, basedOn, save.recipe)
        : await unlessRefused(call(RECIPE_START_CHANNELS.addPart, ...ids, { part: save.part, basedOn }))
    return { ...step, saved: saved.version }
  })
}

/** The Recipe from before becomes the next version; after somebody else's save the online service refuses it. */
export const putBackWords: PutBack<PipelineWordsShown> = (putBack, card, call) => async index => {
  const { pipelineId, saved, before } = stepAt(readPipelineWordsPutBack(putBack, card, 1), index, NOT_SAVED)
  await saveRecipe(call, [card.pageId, pipelineId], saved, before)
}

function saveRecipe(
  call: WindowCall,
  ids: readonly [pageId: string, pipelineId: string],
  basedOn: number,
  { steps, blueprint, tools }: KeptRecipe,
) {
  const edit = { basedOn, steps, blueprint: blueprint ?? null, tools, alsoApplyTo: [] }
  return unlessRefused(call(PIPELINES_CHANNELS.saveRecipe, ...ids, edit))
}
