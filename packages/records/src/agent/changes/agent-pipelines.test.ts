import { expect, test } from 'vitest'
import type { PipelineSettings } from '../../pipelines/pipeline-settings.ts'
import type { PipelineEntry } from '../../pipelines/pipelines-list.ts'
import { FORMAT, listOf } from '../fixtures/pipelines-list.ts'
import {
  type PipelineChangeShown,
  type PipelineStep,
  pipelineChangeAgentAnswer,
  readPipelineChangeShown,
  readPipelinePutBack,
  settingsStillAsLeft,
} from './agent-pipeline-shown.ts'
import {
  type IdeaAsked,
  ideaMoveAfter,
  prepareCadence,
  prepareIdeaChange,
  preparePipelineState,
  prepareSettings,
  readPipelineChangeAsked,
} from './agent-pipelines.ts'

const NOW = Date.parse('2025-03-01T12:00:00Z')
const CHANNEL = { id: 'c', platform: 'x', name: '@cats', state: 'disconnected' } as const

function postsOf(count: number): PipelineEntry['posts'] {
  return Array.from({ length: count }, (_, place) => ({
    id: `post${place}`,
    state: 'unclaimed',
    slotAt: new Date(NOW + (place + 1) * 3_600_000).toISOString(),
  }))
}

const SETTINGS: PipelineSettings = {
  ...FORMAT,
  pageId: 'page',
  pipelineId: 'p',
  autonomy: 'autopilot',
  creditCaps: { higgsfield: 80, heygen: 10 },
  fixCap: 'small',
  ai: { claude: { model: 'a', effort: 'high' }, codex: { model: 'b', effort: 'high' } },
  bestTime: true,
}

type Prepared = ReturnType<typeof prepareSettings>

/** A prepared card and its put-back, as they are read after they were stored. */
function stored(prepared: Prepared, done: Partial<PipelineStep> = {}) {
  if (!prepared.ok) throw new Error(prepared.agent)
  const card = readPipelineChangeShown(JSON.parse(JSON.stringify({ id: 'card', ...prepared.card })))
  if (!card) throw new Error('The card does not read back.')
  const { action, pageId } = card
  const steps = [{ ...prepared.step, ...done }]
  return {
    card,
    putBack: readPipelinePutBack(JSON.parse(JSON.stringify({ action, pageId, steps })), card, 1),
  }
}

test('a pause names the first of the Posts that it takes away', () => {
  const list = listOf({ posts: postsOf(70) })
  const { card, putBack } = stored(
    preparePipelineState({ action: 'pause_pipeline', pipeline: 'p' }, list, 'page'),
  )
  expect(pipelineChangeAgentAnswer(card, { outcome: 'done' })).toContain(
    'paused the Pipeline ⟦Cats⟧, and took away its 50 Posts nobody picked up yet',
  )
  expect(putBack?.steps).toEqual([{ pipelineId: 'p' }])
})

test.each([
  ['whose Channels are all disconnected', [CHANNEL], false],
  ['without a Channel', [], true],
])('a Pipeline %s resumes: %s', (_, channels, resumes) => {
  const list = listOf({ state: 'paused', channels })
  expect(preparePipelineState({ action: 'resume_pipeline', pipeline: 'p' }, list, 'page').ok).toBe(resumes)
})

test('a new Cadence takes away the Posts whose Slot goes', () => {
  const asked = { action: 'save_cadence', pipeline: 'p' } as const
  const list = listOf({ posts: postsOf(3) })
  const earlier = [{ period: 'day', time: '14:00' }]
  const savedAt = new Date(NOW).toISOString()
  const { card, putBack } = stored(prepareCadence({ ...asked, cadence: earlier }, list, 'page', NOW), {
    savedAt,
  })
  expect(putBack?.steps[0]?.savedAt).toBe(savedAt)
  expect(card.removes?.map(({ id }) => id)).toEqual(['post0', 'post2'])
  // Its third Post was moved off the Cadence by hand before.
  const begun = listOf({
    posts: postsOf(3).map(post => ({ ...post, state: 'scheduled' as const })),
    cadence: ['13:00', '14:00'].map(time => ({ period: 'day', time, channelTimes: [] })),
  })
  expect(prepareCadence({ ...asked, cadence: earlier }, begun, 'page', NOW)).toMatchObject({
    card: { removes: [], keeps: 1, keepsScheduled: 1 },
  })
  expect(putBack?.steps[0]?.cadence?.from).toEqual(list.pipelines[0]?.cadence)
  expect(
    prepareCadence({ ...asked, cadence: list.pipelines[0]?.cadence ?? [] }, list, 'page', NOW),
  ).toMatchObject({ ok: false })
  const foreign = [{ ...earlier[0], channelTimes: [{ channelId: 'other', time: '10:00' }] }]
  for (const cadence of [foreign, [...earlier, ...earlier]]) {
    expect(prepareCadence({ ...asked, cadence }, list, 'page', NOW)).toMatchObject({ ok: false })
  }
})

test('Undo never switches Autopilot on again', () => {
  const asked = {
    action: 'change_pipeline_settings',
    pipeline: 'p',
    settings: { autonomy: 'manual' },
  } as const
  const { card, putBack } = stored(prepareSettings(asked, SETTINGS, { name: 'Cats', posts: [] }, 'page'))
  expect(card.settings).toEqual({ from: { autonomy: 'autopilot' }, to: { autonomy: 'manual' } })
  expect(putBack?.steps).toEqual([{ pipelineId: 'p', settings: {} }])
  const again = readPipelineChangeAsked('change_pipeline_settings', {
    pipeline: 'p',
    set: { autonomy: 'autopilot' },
  })
  expect(again).toMatchObject({ ok: false, problems: [expect.stringContaining('switch_autopilot_on')] })
})

test("Undo leaves another Member's later settings alone", () => {
  const asked = {
    action: 'change_pipeline_settings',
    pipeline: 'p',
    settings: { format: 'story', creditCaps: { heygen: 5 } },
  } as const
  const prepared = prepareSettings(asked, SETTINGS, { name: 'Cats', posts: [] }, 'page')
  const { card } = stored(prepared)
  expect(prepared.ok && Object.keys(prepared.step.settings ?? {})).toEqual([
    'creditCaps',
    'bestTime',
    'format',
  ])
  const after = { ...SETTINGS, format: 'story', bestTime: false } as const
  const caps = { heygen: 5, higgsfield: 80 }
  expect(settingsStillAsLeft(card, { ...after, creditCaps: caps, fixCap: 'free' })).toBe(true)
  expect(settingsStillAsLeft(card, { ...after, creditCaps: { ...caps, higgsfield: 2 } })).toBe(false)
})

const IDEAS = {
  pageId: 'page',
  pipelineId: 'p',
  ideas: ['a', 'b', 'c'].map(id => ({ id, text: `Idea ${id}` })),
}
const move = (idea: string, place: number): IdeaAsked => ({ action: 'move_idea', pipeline: 'p', idea, place })

test('an idea moves to a place counted from 1, and back after the one that it followed', () => {
  const { card, putBack } = stored(prepareIdeaChange(move('b', 99), IDEAS, 'Cats', 'page'))
  expect(card.idea).toEqual({ id: 'b', text: 'Idea b', place: 2, count: 3 })
  expect(ideaMoveAfter(IDEAS, 'b', 2)).toBe('c')
  expect(putBack?.steps).toEqual([{ pipelineId: 'p', ideaId: 'b', after: 'a' }])
  const last = prepareIdeaChange(move('c', 99), IDEAS, 'Cats', 'page')
  expect(last).toMatchObject({ agent: expect.stringContaining('at position 3 already') })
})

test('a full list takes no idea', () => {
  const full = {
    ...IDEAS,
    ideas: Array.from({ length: 100 }, (_, place) => ({ id: `i${place}`, text: 'Idea' })),
  }
  const asked = { action: 'add_idea', pipeline: 'p', text: 'Another' } as const
  expect(prepareIdeaChange(asked, full, 'Cats', 'page')).toMatchObject({
    agent: expect.stringContaining('100 ideas are already waiting'),
  })
  // The idea has no id to put back until it was added.
  const prepared = prepareIdeaChange(asked, IDEAS, 'Cats', 'page')
  expect([stored(prepared).putBack, stored(prepared, { ideaId: 'i' }).putBack?.steps.length]).toEqual([
    undefined,
    1,
  ])
})

test('a stored move without a sound place is still told', () => {
  const idea = { id: 'b', text: 'Idea b', place: 1001, count: 3 }
  const card = { id: 'card', action: 'move_idea', pageId: 'page', pipeline: { id: 'p', name: 'Cats' }, idea }
  const read: PipelineChangeShown | undefined = readPipelineChangeShown(card)
  expect(read?.idea).toEqual({ id: 'b', text: 'Idea b' })
  expect(read && pipelineChangeAgentAnswer(read, { outcome: 'done' })).toContain(
    'to another place of the Idea list',
  )
})
