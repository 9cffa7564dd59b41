/*
 * Routes needs through `routeStep`, `routeRecipe` and `stepOptions` and checks the picked tool,
 * its reason and the choices around it. `needOf` turns words into a need through the real reader,
 * and `worldOf` sets the day-one catalogue beside standings that each test supplies. Many
 * expectations therefore rest on the catalogue's own scores, so a changed score there can change a
 * pick here. The last test leaves routing aside and checks the reader alone.
 */
import { expect, test } from 'vitest'
import type { AddonStep } from '../addon-entry.ts'
import type { AddonStandings } from '../addons-page.ts'
import { DAY_ONE_ADDONS } from '../catalogue/addon-catalogue-seed.ts'
import { routeRecipe, routeStep, stepOptions } from './router.ts'
import { type RouterWorld, UNKNOWN_COMPUTER } from './router-candidates.ts'
import { readStepNeed, type StepNeed } from './step-need.ts'

const ready = { state: 'ready' } as const
const clearVoice = needOf('voice', 'A clear voice')

/**
 * Throws on a refused need, so a badly worded fixture fails with the reader's own problems instead
 * of as a wrong route.
 */
function needOf(step: AddonStep, words: string): StepNeed {
  const read = readStepNeed({ step, words })
  if (!read.ok) throw new Error(read.problems.join(' '))
  return read.value
}

/**
 * `more` is spread last, so it can replace the catalogue, the computer and even `standings`.
 * Without `accounts` no plan is known, and so none rules a tool out.
 */
function worldOf(standings: AddonStandings, more: Partial<RouterWorld> = {}): RouterWorld {
  return { entries: DAY_ONE_ADDONS, standings, computer: UNKNOWN_COMPUTER, ...more }
}

/** A route in short: the pick, the reason, the next choices and what would do better. */
function shortRoute(need: StepNeed, world: RouterWorld) {
  const { tool, why, reason, others, wouldDo } = routeStep(need, world)
  const next = others.map(({ tool: other, quality, action }) =>
    [other.id, quality, action ?? 'ready'].join(' '),
  )
  return [tool.id, why, reason, next.join(', '), wouldDo?.line]
}

test('a paid tool is picked when it is a point better than the best free one', () => {
  // Quality compares whole scores with the pick's: 4 against 5 is one less, hence "A bit rougher".
  // Nothing would do better, because the best tool of all is the pick itself.
  expect(shortRoute(clearVoice, worldOf({ elevenlabs: ready }))).toEqual([
    'elevenlabs',
    'paid_clearly_better',
    'ElevenLabs scores 5 of 5 for a clear voice, a point or more above the best free tool, Kokoro voice.',
    'chatterbox A bit rougher install, kokoro A bit rougher ready',
    undefined,
  ])
  const withChatterbox = worldOf({ elevenlabs: ready, chatterbox: ready })
  expect(routeStep(clearVoice, withChatterbox).tool.id).toBe('elevenlabs')
})

test('without a usable tool the step is made the free way, and a better tool is named', () => {
  expect(shortRoute(clearVoice, worldOf({}))).toEqual([
    'kokoro',
    'stand_in',
    'Nothing else here does a clear voice, so it is made the free way, with Kokoro voice.',
    'elevenlabs Better sign_in, chatterbox As good install',
    'ElevenLabs would do this better',
  ])
})

test('a Hebrew need that nothing here meets falls to the Stand-in, which says so', () => {
  const need = needOf('voice', 'A warm voice in hebrew')
  // Kokoro is not among the candidates for a Hebrew need and is reached only as the fallback. As
  // it misses the need, ElevenLabs is named without having to lead by a point.
  const route = routeStep(need, worldOf({}))
  expect([route.tool.id, route.meetsNeed, route.why]).toEqual(['kokoro', false, 'no_match'])
  expect(route.reason).toBe(
    'Nothing here does a warm voice in hebrew yet, so Kokoro voice stands in, and it does not work in Hebrew.',
  )
  expect(route.wouldDo?.tool.id).toBe('elevenlabs')
})

test('a tool that is not a point better than a free one loses on cost', () => {
  // Quality 5 and fit 4 give a mean of 4.5, which beats a free tool only when that one's mean is
  // 3.5 or less.
  const entries = DAY_ONE_ADDONS.map(entry =>
    entry.id === 'elevenlabs' ? { ...entry, steps: [{ step: 'voice', quality: 5, fit: 4 } as const] } : entry,
  )
  const world = worldOf({ elevenlabs: ready, chatterbox: ready }, { entries })
  expect(routeStep(clearVoice, world).reason).toBe(
    'Chatterbox is free and close to ElevenLabs for a clear voice, so it wins on cost.',
  )
})

test('equal scores go to the quicker tool, then to the first id', () => {
  const route = routeStep(needOf('motion', 'The motion'), worldOf({}))
  expect([route.tool.id, route.why]).toEqual(['hyperframes', 'best_score'])
  // By id, `dotlottie` would come before `gsap-skills`, so the id is not what orders these two.
  expect(route.others.map(({ tool }) => tool.id)).toEqual(['gsap-skills', 'dotlottie'])
})

test('the steps of a Recipe share a Credit cap, which may be reached but not passed', () => {
  const need = needOf('pictures', 'A picture for each scene')
  // Two steps take 37.5 + 37.5 = 75, which is not above the cap. A third would make 112.5, so
  // Higgsfield is over the cap there and drops out of the next choices too.
  const world = worldOf(
    { higgsfield: ready },
    { entries: DAY_ONE_ADDONS.filter(({ id }) => id === 'higgsfield'), creditCaps: { higgsfield: 75 } },
  )
  const routes = routeRecipe([need, need, need], world)
  expect(routes.map(({ tool, spend }) => [tool.id, spend?.amount])).toEqual([
    ['higgsfield', 37.5],
    ['higgsfield', 37.5],
    ['stand-in:library-pictures', undefined],
  ])
  expect(routes[2]).toMatchObject({
    reason:
      "Higgsfield would be the pick for a picture for each scene, but it would pass this Pipeline's Higgsfield credit cap, so Library pictures does it.",
    others: [],
  })
})

test.each<[string, AddonStep, Partial<RouterWorld>, boolean]>([
  ['real-esrgan', 'pictures', {}, false],
  ['wan', 'video_clips', {}, false],
  [
    'wan',
    'video_clips',
    { computer: { ...UNKNOWN_COMPUTER, graphicsCard: { vendor: 'nvidia', memoryGb: 8 } } },
    true,
  ],
  ['runway', 'video_clips', { accounts: { runway: { state: 'signed_out' } } }, true],
  ['runway', 'video_clips', { accounts: { runway: { state: 'connected' } } }, false],
  ['runway', 'video_clips', { accounts: { runway: { state: 'connected', plan: 'paid' } } }, true],
  ['heygen', 'voice', { accounts: { heygen: { state: 'connected' } } }, true],
  ['heygen', 'voice', { standings: { heygen: { state: 'none', closed: true } } }, false],
  ['canva', 'pictures', { standings: { canva: { state: 'ready', blocked: ['pictures'] } } }, false],
])('%s is weighed for %s only where it can do it: %#', (id, step, more, isWeighed) => {
  // With a single entry left, the limit of two next choices cannot hide the tool under test.
  const entries = DAY_ONE_ADDONS.filter(entry => entry.id === id)
  const { others } = routeStep(needOf(step, 'It'), worldOf({}, { entries, ...more }))
  expect(others.map(({ tool }) => tool.id).includes(id)).toBe(isWeighed)
})

test('a saved tool that was pulled is weighed no more, and the best tool here is among the choices', () => {
  const entries = DAY_ONE_ADDONS.map(entry =>
    entry.id === 'chatterbox' ? { ...entry, status: { state: 'pulled', reason: 'Broken' } as const } : entry,
  )
  // The pulled tool is no candidate, so quality is measured against the best usable one,
  // ElevenLabs. It stays in the list and is "As good" as itself, because only the saved id is left
  // out.
  const options = stepOptions(clearVoice, 'chatterbox', worldOf({ elevenlabs: ready }, { entries }))
  expect(options.current).toBeNull()
  expect(options.others.map(({ tool, quality }) => [tool.id, quality])).toEqual([
    ['elevenlabs', 'As good'],
    ['kokoro', 'A bit rougher'],
  ])
})

// 81 characters is one too many, and a missing `hebrew` is no problem. The last row shows that
// reading goes on after the first fault and gathers all three.
test.each([
  [{ step: 'voice', words: ' A\n voice ', hebrew: false }, []],
  [{ step: 'voice', words: 'a'.repeat(81) }, ["A step's need has no words of 1 to 80 characters."]],
  [
    { step: 'smell', words: '', hebrew: 'yes' },
    [
      'A step\'s need names the step "smell", which is not one of voice, music_and_sound, captions, video_clips, pictures, editing, motion, three_d, ideas.',
      "A step's need has no words of 1 to 80 characters.",
      "A step's need says Hebrew with something that is not yes or no.",
    ],
  ],
])('a need is read with all that is wrong with it: %#', (value, problems) => {
  const read = readStepNeed(value)
  expect(read.ok ? [] : read.problems).toEqual(problems)
})
