import { expect, test } from 'vitest'
import type { AddonStandings } from '../addons-page.ts'
import { DAY_ONE_ADDONS } from '../catalogue/addon-catalogue-seed.ts'
import { standingsFromToolAccounts } from '../tool-account-standings.ts'
import { type RouterWorld, UNKNOWN_COMPUTER } from './router-candidates.ts'
import { adviceFor, isOfferKey } from './step-advice.ts'
import { stepCostWords } from './step-costs.ts'
import { changedStepTool, checkToolChange, stepSheetOptions } from './step-sheet.ts'
import { readOneStepTool, type StepTool } from './step-tools.ts'

const ready = { state: 'ready' } as const
const voice: StepTool = {
  stepId: 'voice',
  step: 'voice',
  need: { words: 'A clear voice', hebrew: false },
  tool: 'elevenlabs',
  toolName: 'ElevenLabs',
  cost: 'paid',
  standIn: 'kokoro',
  standInName: 'Kokoro voice',
  reason: 'It is clear.',
  by: 'vellora',
}

function worldOf(standings: AddonStandings): RouterWorld {
  return { entries: DAY_ONE_ADDONS, standings, computer: UNKNOWN_COMPUTER }
}

test('the step sheet compares the tool in use with the next ones', () => {
  const { score, costWords, others } = stepSheetOptions('storybook', voice, worldOf({ elevenlabs: ready }))
  expect([score, costWords]).toEqual([5, 'about $0.18 a Post on your ElevenLabs plan'])
  expect(others).toMatchObject([
    {
      tool: { id: 'chatterbox' },
      label: 'Install',
      size: '3.68 GB',
      note: 'A little rougher than ElevenLabs, and free, so each Post costs less. Not on this Computer yet.',
      costWords: 'Free',
    },
    {
      tool: { id: 'kokoro' },
      note: 'Vellora makes it itself, on any Computer. A little rougher than ElevenLabs, and free, so each Post costs less.',
    },
  ])
})

test.each([
  ['music', 'elevenlabs', 'about $0.28 a Post on your ElevenLabs plan'],
  ['plates', 'higgsfield', 'about 37.5 credits a Post on your Higgsfield plan'],
  ['plates', 'recraft', 'Paid per use'],
])('the %s of %s cost: %s', (stepId, tool, words) => {
  expect(stepCostWords('storybook', { stepId, tool, cost: 'paid' }, 'Paid per use')).toBe(words)
})

test('a change of tool is checked, and says who made it', () => {
  const change = { stepId: 'voice', toolId: 'chatterbox', basedOn: 3 }
  expect(checkToolChange(change)).toEqual({ ok: true, value: change })
  expect(checkToolChange({ ...change, basedOn: 2.5 })).toEqual({
    ok: false,
    problems: ['Say which version of the Recipe you were looking at.'],
  })
  expect(checkToolChange({ ...change, toolId: 'a'.repeat(81) }).ok).toBe(false)
  const longName = { ...voice, toolName: 'a'.repeat(300) }
  const changed = changedStepTool(longName, { id: 'chatterbox', name: 'Chatterbox', cost: 'free' })
  expect(changed).toMatchObject({ tool: 'chatterbox', by: 'member', need: voice.need })
  expect(readOneStepTool(changed).ok).toBe(true)
})

test('a better tool that is not set up here is named under the step', () => {
  const kokoro = { ...voice, tool: 'kokoro', toolName: 'Kokoro voice', cost: 'free' } as const
  expect(adviceFor('storybook', [kokoro], worldOf({}))).toEqual([
    {
      stepId: 'voice',
      wouldDo: {
        addonId: 'elevenlabs',
        name: 'ElevenLabs',
        words: ' would do this better',
        install: null,
        needs: 'Needs a sign-in first.',
      },
      offer: null,
    },
  ])
})

test('a better tool that was installed is offered until that is answered', () => {
  const entries = DAY_ONE_ADDONS.map(entry =>
    entry.id === 'chatterbox' ? { ...entry, steps: [{ step: 'voice', quality: 5, fit: 5 } as const] } : entry,
  )
  const world = { ...worldOf({ chatterbox: ready }), entries }
  expect(adviceFor('storybook', [voice], world)).toMatchObject([
    {
      offer: {
        key: 'voice/chatterbox',
        head: 'Chatterbox is installed. Switch Voice to it?',
        body: "It sounds as natural and it's free, so each Post saves about $0.18.",
        kept: "Voice stays ElevenLabs. Vellora won't ask again.",
      },
    },
  ])
  expect(adviceFor('storybook', [voice], world, ['voice/chatterbox'])).toEqual([])
})

test('a better tool that was signed in to is offered, with its price, unless a Member chose another', () => {
  const kokoro = { ...voice, tool: 'kokoro', toolName: 'Kokoro voice', cost: 'free' } as const
  const world = worldOf({ elevenlabs: ready })
  expect(adviceFor('storybook', [kokoro], world)).toMatchObject([
    {
      wouldDo: null,
      offer: {
        key: 'voice/elevenlabs',
        head: 'ElevenLabs is ready. Switch Voice to it?',
        body: 'It sounds better, but each Post costs about $0.18 more.',
      },
    },
  ])
  expect(adviceFor('storybook', [{ ...kokoro, by: 'member' }], world)).toEqual([])
})

test.each([
  ['voice/chatterbox', true],
  ['voice/', false],
  [`voice/${'a'.repeat(95)}`, false],
])('%s is the key of an offer: %s', (key, isKey) => {
  expect(isOfferKey(key)).toBe(isKey)
})

test('the Tool Accounts stand by their sign-in, their plan and what is under way', () => {
  const standings = standingsFromToolAccounts(
    {
      higgsfield: { state: 'out_of_credits' },
      elevenlabs: { state: 'signed_out' },
      runway: { state: 'connected', plan: 'free' },
      canva: { state: 'signed_out' },
      heygen: { state: 'closed' },
    },
    ['runway', 'canva'],
  )
  expect(standings).toEqual({
    higgsfield: ready,
    runway: { ...ready, blocked: ['voice', 'music_and_sound', 'video_clips', 'editing'] },
    canva: { state: 'working', label: 'Waiting for Canva in your browser', fraction: null },
    heygen: { state: 'none', closed: true },
  })
})
