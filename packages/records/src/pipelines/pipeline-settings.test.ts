import { expect, test } from 'vitest'
import { pipelineAiOf } from '../accounts/ai-accounts.ts'
import {
  checkSettingsChange,
  type PipelineSettings,
  readPipelineSettings,
  withSettingsChange,
} from './pipeline-settings.ts'

const AI = { claude: { model: 'opus', effort: 'high' }, codex: { model: 'gpt-5-codex', effort: 'low' } }
const BODY = {
  pageId: 'page',
  pipelineId: 'p1',
  autonomy: 'manual',
  creditCaps: { higgsfield: 12.5 },
  fixCap: 'free',
  ai: AI,
}

const SETTINGS: PipelineSettings = {
  pageId: 'page',
  pipelineId: 'p1',
  autonomy: 'manual',
  creditCaps: { higgsfield: 12.5, heygen: 10 },
  fixCap: 'free',
  ai: AI,
  bestTime: true,
  format: 'reel',
  picturesFrom: 1,
  picturesTo: 1,
  storyKind: 'picture',
  alsoStory: true,
}

test('settings read, also those from before there were Fixes and a cap for each tool', () => {
  const { bestTime: _, alsoStory: __, ...settings } = SETTINGS
  expect(readPipelineSettings(BODY, 'page', 'p1')).toEqual({
    ok: true,
    value: { ...settings, bestTime: false, alsoStory: false },
  })
  const old = { ...BODY, creditCaps: undefined, creditCap: 40, fixCap: undefined, elevenLabsTries: 3 }
  expect(readPipelineSettings(old, 'page', 'p1')).toMatchObject({
    ok: true,
    value: { creditCaps: { higgsfield: 40, heygen: 10 }, fixCap: 'one_post' },
  })
})

test('settings that do not read report all that is wrong', () => {
  const body = { ...BODY, creditCaps: { heygen: 5 }, ai: undefined, autopilot: { good: 9 }, fixCap: 'all' }
  expect(readPipelineSettings(body, 'page', 'other')).toEqual({
    ok: false,
    problems: [
      'The settings are about another Pipeline.',
      'The settings have a Higgsfield credit cap this app cannot show.',
      'The settings have Fixes this app does not know.',
      "The service's Claude Model and effort are not ones this app knows.",
      "The service's Codex Model and effort are not ones this app knows.",
      'The settings have an Autopilot count this app cannot show.',
    ],
  })
})

test('a change keeps only the settings that it names', () => {
  const change = {
    autonomy: 'approve_first',
    creditCaps: { heygen: 0.5 },
    ai: { codex: { effort: 'low' } },
    bestTime: true,
  }
  expect(checkSettingsChange({ ...change, elevenLabsTries: 2, format: 'film' })).toEqual({
    ok: true,
    value: { ...change, fixCap: 'one_post', format: 'film' },
  })
})

test.each([
  [{}, 'Name the settings to change.'],
  [JSON.parse('{"__proto__": 1}'), '"__proto__" is not a setting of a Pipeline.'],
  [
    { autonomy: 'autopilot' },
    'Autopilot is switched on from its card on the Autonomy tab, which shows what it will spend. Here a Pipeline is Approve first or Manual.',
  ],
  [
    { creditCaps: { elevenlabs: 1 } },
    '"elevenlabs" has no Credit cap. The tools with one are Higgsfield and HeyGen.',
  ],
  [
    { creditCaps: { heygen: 1000.5 } },
    'The HeyGen credit cap is an amount in dollars from 0 to 1000, in whole or half dollars.',
  ],
  [
    { fixCap: 'all', elevenLabsTries: 1 },
    'The Fixes are Free fixes only, Small paid fixes or Up to one more Post.',
  ],
  [{ ai: { claude: { model: 'none' } } }, 'That is not a Model Claude offers.'],
  [{ format: 'radio' }, "A Pipeline's Format is Reel, Story, Picture and Film."],
])('%j is refused', (typed, problem) => {
  expect(checkSettingsChange(typed)).toEqual({ ok: false, problems: [problem] })
})

test('a Pipeline that becomes a Story loses its Best time and its shared Stories', () => {
  expect(withSettingsChange(SETTINGS, { format: 'story', ai: { claude: { effort: 'low' } } })).toEqual({
    ...SETTINGS,
    format: 'story',
    alsoStory: false,
    bestTime: false,
    ai: { ...AI, claude: { model: 'opus', effort: 'low' } },
  })
})

test('a stored Model that is offered no more is replaced, its effort kept', () => {
  expect(pipelineAiOf({ claude: { model: 'gone', effort: 'low' } }).claude).toEqual({
    model: 'opus',
    effort: 'low',
  })
})
