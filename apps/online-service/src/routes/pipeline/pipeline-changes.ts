import { isDeepStrictEqual } from 'node:util'
import { stepsRenamed } from '@vellora/examples/own-subject.ts'
import { isCalendarDay } from '@vellora/records/core/calendar-days.ts'
import { textStart } from '@vellora/records/core/cut-text.ts'
import { fieldsOf, isAbsent } from '@vellora/records/core/parsed.ts'
import { checkCadenceSaveBody, SAVE_CADENCE_ACCESS } from '@vellora/records/pipelines/cadence/cadence-save.ts'
import { type EndDateRule, isPastEndDate } from '@vellora/records/pipelines/end-date.ts'
import { checkPipelineName, PIPELINE_NAME_MAX } from '@vellora/records/pipelines/pipeline.ts'
import { checkPipelineChannelsSaveBody } from '@vellora/records/pipelines/pipeline-channels.ts'
import {
  checkStateChange,
  STATE_CHANGE_ACCESS,
  type StateRule,
} from '@vellora/records/pipelines/pipeline-state.ts'
import { formatChannelsRefusal } from '@vellora/records/posts/pipeline-format.ts'
import { BEING_MADE_STATES } from '@vellora/records/posts/post-states.ts'
import type { Store } from '../../base/database.ts'
import { invalid, refuse, valid } from '../../base/refusal.ts'
import { channels } from '../../domain/channels.ts'
import { linksOf, setLinks } from '../../domain/library.ts'
import { notify } from '../../domain/notifications.ts'
import { looksOf, saveLooks } from '../../domain/pipeline-looks.ts'
import {
  addPipeline,
  addRecipeVersion,
  channelsOf,
  currentRecipe,
  eveningOkOf,
  FORMER_NAMES_MAX,
  type Pipeline,
  pipelines,
  pipelinesOf,
} from '../../domain/pipelines.ts'
import { mayGoLive } from '../../domain/posts/going-live.ts'
import { cancelPosts, takeBackPosts } from '../../domain/posts/post-cancel.ts'
import { syncSlots } from '../../domain/posts/post-slots.ts'
import { trialPostOf } from '../../domain/posts/posts.ts'
import { putSuggestionAway, SUGGESTION_TABLES } from '../../domain/posts/recent-posts.ts'
import { type Answer, created, done, ok } from '../../http/answer.ts'
import type { Area, PageCall } from '../../http/route.ts'
import { pipelineAsked } from './pipeline-asked.ts'

const PIPELINE = '/pages/{pageId}/pipelines/{pipelineId}'

/** What people do with a whole Pipeline. */
export const pipelineChangesArea: Area = {
  routes: [
    { method: 'DELETE', path: PIPELINE, access: 'editor', answer: remove },
    { method: 'POST', path: `${PIPELINE}/copy`, access: 'editor', answer: copy },
    { method: 'POST', path: `${PIPELINE}/rename`, access: 'editor', answer: rename },
    { method: 'POST', path: `${PIPELINE}/channels`, access: 'editor', answer: saveChannels },
    { method: 'POST', path: `${PIPELINE}/cadence`, access: SAVE_CADENCE_ACCESS, answer: saveCadence },
    { method: 'POST', path: `${PIPELINE}/end-date`, access: 'editor', answer: setEndDate },
    { method: 'POST', path: `${PIPELINE}/restart`, access: 'editor', answer: restart },
    { method: 'POST', path: `${PIPELINE}/pause`, access: STATE_CHANGE_ACCESS.pause, answer: pause },
    { method: 'POST', path: `${PIPELINE}/resume`, access: STATE_CHANGE_ACCESS.resume, answer: resume },
    { method: 'POST', path: `${PIPELINE}/go-live`, access: STATE_CHANGE_ACCESS.go_live, answer: goLive },
    { method: 'POST', path: `${PIPELINE}/suggestion/not-now`, access: 'editor', answer: suggestionNotNow },
  ],
  migrations: { area: 'pipelineChanges', scripts: [SUGGESTION_TABLES] },
}

/** Its Posts that have not gone out are cancelled; those that have stay, and with them its name. */
function remove(call: PageCall): Answer {
  const { service, person } = call
  const { store, now } = service
  const pipeline = pipelineAsked(call)
  const trial = trialPostOf(store, pipeline.id)
  if (pipeline.state === 'draft' && trial && BEING_MADE_STATES.includes(trial.state)) {
    refuseRule('draft_has_work')
  }
  store.transaction(() => {
    change(call, pipeline, {
      state: 'ended',
      deletedAt: new Date(now()).toISOString(),
      autonomy: pipeline.autonomy === 'autopilot' ? 'approve_first' : pipeline.autonomy,
      autopilotOn: null,
      eveningPickUp: null,
    })
    cancelPosts(service, pipeline.id, person.id)
  })
  return done()
}

/** A draft with the same set-up. What the Pipeline learned and the ideas that wait for it stay its own. */
function copy(call: PageCall): Answer {
  const { service, page, person } = call
  const { store } = service
  const pipeline = pipelineAsked(call)
  const { id: _, createdAt: __, ...setUp } = pipeline
  const recipe = currentRecipe(store, pipeline.id)
  const { id, name, state } = store.transaction(() => {
    const copied = addPipeline(service, {
      ...setUp,
      madeBy: person.id,
      name: copyName(store, pipeline),
      formerNames: [],
      state: 'draft',
      endsOn: pipeline.state === 'ended' ? null : pipeline.endsOn,
      autonomy: setUp.autonomy === 'autopilot' ? 'approve_first' : setUp.autonomy,
      autopilotOn: null,
      autopilotStop: null,
      eveningPickUp: null,
      pausedNoChannel: false,
      liveWhenTested: false,
    })
    if (recipe) {
      const { example, steps, tools, blueprint, start, version } = recipe
      const copiedFrom = { pipelineId: pipeline.id, pipelineName: pipeline.name, version }
      const given = { example, tools, blueprint, start, copiedFrom, savedBy: person.id }
      const own = stepsRenamed(steps, [pipeline.name], copied.name)
      addRecipeVersion(service, { pipelineId: copied.id, steps: own, ...given })
    }
    saveLooks(store, copied.id, looksOf(store, pipeline.id))
    setLinks(store, copied.id, linksOf(store, pipeline.id))
    return copied
  })
  service.live.changed(page.id, 'pipelines')
  return created({ pipeline: { id, pageId: page.id, name, state } })
}

function copyName(store: Store, { name, pageId }: Pipeline): string {
  const taken = new Set(pipelinesOf(store, pageId).map(other => other.name.toLowerCase()))
  for (let count = 1; ; count += 1) {
    const mark = count === 1 ? ' (copy)' : ` (copy ${count})`
    const candidate = textStart(name, PIPELINE_NAME_MAX - mark.length).trimEnd() + mark
    if (!taken.has(candidate.toLowerCase())) return candidate
  }
}

function rename(call: PageCall): Answer {
  const pipeline = pipelineAsked(call)
  const name = checkPipelineName(fieldsOf(call.body).name)
  if (!name.ok) invalid([{ field: 'name', rule: name.rule }])
  const others = pipeline.formerNames.filter(former => former !== pipeline.name)
  const formerNames = [...others, pipeline.name].slice(-FORMER_NAMES_MAX)
  const renamed = change(call, pipeline, { name: name.value, formerNames })
  // The bell and Home name it, too.
  for (const shown of ['notifications', 'posts'] as const) call.service.live.changed(pipeline.pageId, shown)
  return ok({ pipeline: { id: renamed.id, pageId: renamed.pageId, name: renamed.name } })
}

function saveChannels(call: PageCall): Answer {
  const pipeline = pipelineAsked(call)
  const ofPage = call.service.store.list(channels, { pageId: pipeline.pageId })
  const { basedOn, channelIds } = valid(
    checkPipelineChannelsSaveBody(
      call.body,
      ofPage.map(({ id }) => id),
    ),
  )
  const stored = new Set(channelsOf(call.service.store, pipeline).map(({ id }) => id))
  if (!isDeepStrictEqual(new Set(basedOn), stored)) refuse(409, 'stale')
  if (isDeepStrictEqual(new Set(channelIds), stored)) refuse(409, 'unchanged')
  const notAllowed = formatChannelsRefusal(
    pipeline.format,
    ofPage.filter(({ id }) => channelIds.includes(id)),
  )
  if (notAllowed) refuse(409, 'channels_not_allowed', notAllowed)
  // A Channel that goes takes its own times with it.
  const cadence = pipeline.cadence.map(row => ({
    ...row,
    channelTimes: row.channelTimes.filter(({ channelId }) => channelIds.includes(channelId)),
  }))
  change(call, pipeline, { channelIds, cadence })
  syncSlots(call.service, pipeline.id)
  return ok({ channelIds })
}

function saveCadence(call: PageCall): Answer {
  const { service, person } = call
  const pipeline = pipelineAsked(call)
  const { basedOn, cadence, undoes } = valid(checkCadenceSaveBody(fieldsOf(call.body), pipeline.channelIds))
  if (!isDeepStrictEqual(basedOn, pipeline.cadence)) refuse(409, 'stale')
  if (isDeepStrictEqual(cadence, pipeline.cadence)) refuse(409, 'unchanged')
  const savedAt = new Date(service.now()).toISOString()
  return service.store.transaction(() => {
    const changed = change(call, pipeline, { cadence })
    const removedPosts = syncSlots(service, pipeline.id, pipeline.cadence)
    const undone =
      undoes === undefined ? undefined : takeBackPosts(service, changed, pipeline, undoes, person.id)
    const stay = undone?.stay.map(({ id, slotAt }) => ({ id, slotAt }))
    return ok({ cadence, removedPosts, savedAt, ...undone, ...(stay && { stay }) })
  })
}

function setEndDate(call: PageCall): Answer {
  const pipeline = pipelineAsked(call)
  if (pipeline.state === 'ended') refuseRule('ended')
  const { endsOn: asked } = fieldsOf(call.body)
  const endsOn = asked === null ? null : lastDay(call, asked)
  const isLonger = pipeline.endsOn !== null && (endsOn === null || endsOn > pipeline.endsOn)
  if (isLonger && pipeline.state === 'live') tellMaker(call, pipeline)
  return move(call, pipeline, { endsOn })
}

function restart(call: PageCall): Answer {
  const pipeline = pipelineAsked(call)
  if (pipeline.state !== 'ended') refuseRule('not_ended')
  const { endsOn } = fieldsOf(call.body)
  if (isAbsent(endsOn) || endsOn === '') refuseRule('required')
  const day = lastDay(call, endsOn)
  tellMaker(call, pipeline)
  return move(call, pipeline, { state: 'live', endsOn: day })
}

function lastDay({ service, page }: PageCall, endsOn: unknown): string {
  if (!isCalendarDay(endsOn)) refuseRule('not_a_day')
  return isPastEndDate(endsOn, service.now(), page.timeZone) ? refuseRule('gone') : endsOn
}

function pause(call: PageCall): Answer {
  const pipeline = pipelineAsked(call)
  const allowed = checkStateChange('pause', pipeline.state)
  return allowed.ok ? move(call, pipeline, { state: 'paused' }) : refuseRule(allowed.rule)
}

function resume(call: PageCall): Answer {
  const pipeline = pipelineAsked(call)
  const { store, now } = call.service
  const logins = channelsOf(store, pipeline).map(({ state }) => state)
  const allowed = checkStateChange('resume', pipeline.state, logins)
  if (!allowed.ok) refuseRule(allowed.rule)
  if (isPastEndDate(pipeline.endsOn, now(), call.page.timeZone)) refuseRule('end_date_gone')
  tellMaker(call, pipeline)
  const { autopilotOn, pausedNoChannel } = pipeline
  const resumedAt = new Date(now()).toISOString()
  return move(call, pipeline, {
    state: 'live',
    pausedNoChannel: false,
    ...(autopilotOn && pausedNoChannel && { autopilotOn: { ...autopilotOn, resumedAt } }),
  })
}

function goLive(call: PageCall): Answer {
  const pipeline = pipelineAsked(call)
  const allowed = mayGoLive(call.service, pipeline)
  return allowed.ok ? move(call, pipeline, { state: 'live' }) : refuseRule(allowed.rule)
}

function suggestionNotNow(call: PageCall): Answer {
  const { store, live } = call.service
  const pipeline = pipelineAsked(call)
  store.transaction(() => putSuggestionAway(store, pipeline.id))
  live.changed(pipeline.pageId, 'pipelines')
  return ok()
}

/** Whoever pays for a Pipeline's Posts hears that somebody else lets it make more. */
export function tellMaker({ service, person }: PageCall, pipeline: Pipeline): void {
  const { id, name, pageId, autopilotOn } = pipeline
  const standing = autopilotOn ?? eveningOkOf(service.store, pipeline)
  if (!standing || standing.personId === person.id) return
  const news = { to: [standing.personId], pipeline: { id, name }, about: id, causedBy: person.id }
  notify(service, { event: 'autopilot_goes_on', pageId, ...news })
}

/** Changes what decides about a Pipeline's Slots, and brings its Posts in line with it. */
function move(
  call: PageCall,
  pipeline: Pipeline,
  changes: Partial<Pick<Pipeline, 'state' | 'endsOn' | 'pausedNoChannel' | 'autopilotOn'>>,
): Answer {
  const { endsOn, state } = change(call, pipeline, changes)
  syncSlots(call.service, pipeline.id)
  return ok({ endsOn, state })
}

function change({ service }: PageCall, pipeline: Pipeline, changes: Partial<Pipeline>): Pipeline {
  service.store.change(pipelines, { id: pipeline.id }, changes)
  service.live.changed(pipeline.pageId, 'pipelines')
  return { ...pipeline, ...changes }
}

function refuseRule(rule: StateRule | EndDateRule): never {
  refuse(409, 'invalid', { rule })
}
