import { fieldsOf } from '@vellora/records/core/parsed.ts'
import { rebasedEdit, replacesOthers } from '@vellora/records/core/rebased-edit.ts'
import { checkRulesLook } from '@vellora/records/pipelines/pipeline-rules-look.ts'
import { checkTextStyle } from '@vellora/records/text-style/text-style.ts'
import { refuse, valid } from '../../base/refusal.ts'
import { APPROVED_PLATFORM_RULES, LOOK_TABLES, looksOf, saveLooks } from '../../domain/pipeline-looks.ts'
import type { Pipeline } from '../../domain/pipelines.ts'
import { type Answer, ok } from '../../http/answer.ts'
import type { Area, PageCall } from '../../http/route.ts'
import { pipelineAsked } from './pipeline-asked.ts'

const PIPELINE = '/pages/{pageId}/pipelines/{pipelineId}'

/** What the Posts of a Pipeline keep to and how they look. */
export const pipelineLooksArea: Area = {
  routes: [
    { method: 'GET', path: `${PIPELINE}/rules-look`, access: 'viewer', answer: showRules },
    { method: 'POST', path: `${PIPELINE}/rules-look`, access: 'editor', answer: saveRules },
    { method: 'GET', path: `${PIPELINE}/text-style`, access: 'viewer', answer: showStyle },
    { method: 'POST', path: `${PIPELINE}/text-style`, access: 'editor', answer: saveStyle },
  ],
  migrations: { area: 'pipelineLooks', scripts: [LOOK_TABLES, APPROVED_PLATFORM_RULES] },
}

function showRules(call: PageCall): Answer {
  const pipeline = pipelineAsked(call)
  const { id: pipelineId, pageId, format, alsoStory } = pipeline
  const { rulesLook } = looksOf(call.service.store, pipelineId)
  const isStoryToo = format === 'reel' && alsoStory
  return ok({ pageId, pipelineId, ...rulesLook, ...(isStoryToo && { alsoStory: true }) })
}

function saveRules(call: PageCall): Answer {
  const pipeline = pipelineAsked(call)
  const { rulesLook } = looksOf(call.service.store, pipeline.id)
  save(call, pipeline, { rulesLook: onTopOf(rulesLook, call, checkRulesLook) })
  return showRules(call)
}

function showStyle(call: PageCall): Answer {
  const { id: pipelineId, pageId } = pipelineAsked(call)
  return ok({ pageId, pipelineId, ...looksOf(call.service.store, pipelineId).textStyle })
}

function saveStyle(call: PageCall): Answer {
  const pipeline = pipelineAsked(call)
  const { textStyle } = looksOf(call.service.store, pipeline.id)
  save(call, pipeline, { textStyle: onTopOf(textStyle, call, checkTextStyle) })
  return showStyle(call)
}

/** What a person saves, with what others saved since it was read. What both changed is theirs to decide. */
function onTopOf<Value extends object>(
  saved: Value,
  { body }: PageCall,
  check: (value: unknown) => Parameters<typeof valid<Value>>[0],
): Value {
  const { basedOn, ...given } = fieldsOf(body)
  const edited = valid(check(given))
  // Older applications don't say.
  if (basedOn === undefined) return edited
  const before = valid(check(basedOn))
  if (replacesOthers(before, edited, saved)) refuse(409, 'changed')
  return valid(check(rebasedEdit(before, edited, saved)))
}

function save(call: PageCall, { id, pageId }: Pipeline, looks: Parameters<typeof saveLooks>[2]): void {
  const { store, live } = call.service
  store.transaction(() => saveLooks(store, id, looks))
  live.changed(pageId, 'pipelines')
}
