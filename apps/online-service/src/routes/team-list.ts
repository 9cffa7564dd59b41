import { randomUUID } from 'node:crypto'
import { type Fields, fieldsOf, isNotBlankUpTo, isOneOf } from '@vellora/records/core/parsed.ts'
import { isRecordId } from '@vellora/records/core/record-id.ts'
import { readUnmetAsk, UNMET_WANTED_MAX } from '@vellora/records/planning/unmet-ask.ts'
import { helpUnmetOf, MADE_STARTS } from '@vellora/records/planning/unmet-requests.ts'
import { isExampleId } from '@vellora/records/recipes/examples.ts'
import { invalid } from '../base/refusal.ts'
import type { Service } from '../base/service-context.ts'
import { buildOutcomes, TEAM_LIST_TABLES, unmetRequests } from '../domain/people/team-list.ts'
import { pipelineOn } from '../domain/pipelines.ts'
import { type Answer, done } from '../http/answer.ts'
import type { Area, PageCall, PersonCall } from '../http/route.ts'

const REQUEST_KINDS = ['closest', 'left_out', 'out_of_tries'] as const

/** What the application reports so that Vellora's team knows what to build next. */
export const teamListArea: Area = {
  routes: [
    { method: 'POST', path: '/unmet-requests', access: 'person', answer: saveQuestion },
    { method: 'POST', path: '/pages/{pageId}/unmet-requests', access: 'editor', answer: saveRequest },
    { method: 'POST', path: '/pages/{pageId}/build-outcomes', access: 'editor', answer: saveOutcome },
  ],
  migrations: { area: 'team-list', scripts: [TEAM_LIST_TABLES] },
}

function saveQuestion({ service, body }: PersonCall): Answer {
  const { kind, question } = fieldsOf(body)
  const asked = kind === 'help' && typeof question === 'string' ? helpUnmetOf(question) : undefined
  if (asked?.kind !== 'help') refuseField('question')
  const unused = { wanted: null, topic: null, start: null, example: null }
  service.store.insert(unmetRequests, { ...stamp(service), ...unused, kind: 'help', summary: asked.question })
  return done()
}

function saveRequest({ service, body }: PageCall): Answer {
  const asked = readUnmetAsk(body) ?? refuseField('wanted')
  service.store.insert(unmetRequests, { ...stamp(service), ...asked, ...whatWasMade(fieldsOf(body)) })
  return done()
}

function saveOutcome({ service, page, body }: PageCall): Answer {
  const { pipelineId, wanted, start, goodFirstTime } = fieldsOf(body)
  if (!isRecordId(pipelineId)) refuseField('pipelineId')
  pipelineOn(service.store, page.id, pipelineId)
  if (!isNotBlankUpTo(wanted, UNMET_WANTED_MAX)) refuseField('wanted')
  if (!isOneOf(MADE_STARTS, start)) refuseField('start')
  if (typeof goodFirstTime !== 'boolean') refuseField('goodFirstTime')
  service.store.insert(buildOutcomes, { ...stamp(service), pipelineId, wanted, start, goodFirstTime })
  return done()
}

/** A request without a kind is a plan that fell back to an Example. */
function whatWasMade({ kind, fellBackTo, start, example }: Fields) {
  if (kind === undefined) {
    return isExampleId(fellBackTo)
      ? { kind: 'fell_back', start: null, example: fellBackTo }
      : refuseField('fellBackTo')
  }
  if (!isOneOf(REQUEST_KINDS, kind)) refuseField('kind')
  if (!isOneOf(MADE_STARTS, start)) refuseField('start')
  if (example !== undefined && !isExampleId(example)) refuseField('example')
  return { kind, start, example: example ?? null }
}

function stamp({ now }: Service) {
  return { id: randomUUID(), at: new Date(now()).toISOString() }
}

function refuseField(field: string): never {
  invalid([{ field, rule: 'invalid' }])
}
