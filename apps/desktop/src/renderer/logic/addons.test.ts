/*
 * Checks the Add-on page's groups, buttons and sentences against the day-one catalogue, with the
 * real router and nothing mocked. Small helpers build the three inputs: a computer with its
 * standings, a page view, and a single entry looked up by id. Since the expected ids, names and
 * sizes come from the catalogue, an edit there can change results here without any change in the
 * logic.
 */
import type { AddonEntry } from '@vellora/records/addons/addon-entry.ts'
import type { AddonStandings, ComputerFacts } from '@vellora/records/addons/addons-page.ts'
import { DAY_ONE_ADDONS } from '@vellora/records/addons/catalogue/addon-catalogue-seed.ts'
import { NO_LIMITS } from '@vellora/records/addons/install-limits.ts'
import { stepOptions } from '@vellora/records/addons/routing/router.ts'
import { UNKNOWN_COMPUTER } from '@vellora/records/addons/routing/router-candidates.ts'
import { lackingTools } from '@vellora/records/addons/routing/stand-in-making.ts'
import { expect, test } from 'vitest'
import {
  addonHelpsPipelines,
  addonStepChangeLine,
  addonSuggestion,
  type PipelineSteps,
} from './addon-suggestions.ts'
import {
  type AddonFilter,
  addonCardButton,
  addonsPageGroups,
  removeAddonAsk,
  strongerCardNote,
} from './addons.ts'

/**
 * Replaces the files of each seed that has a download, so that no test rests on the seed's own
 * file list. Seeds without a download keep none.
 */
const PINNED = [{ name: 'a', mb: 1, url: 'https://a.example/a', sha256: '0'.repeat(64) }]
const entries = DAY_ONE_ADDONS.map(seed => ({
  ...seed,
  download: seed.download && { ...seed.download, files: PINNED },
}))
const ids = (found: readonly AddonEntry[]) => found.map(({ id }) => id)
/**
 * Starts from no standings, an unknown computer and no limits; `facts` is spread last, so a test
 * names just what differs.
 */
const here = (standings: AddonStandings = {}, facts: Partial<ComputerFacts> = {}) => ({
  entries,
  standings,
  computer: { ...UNKNOWN_COMPUTER, limits: NO_LIMITS, ...facts },
})
/**
 * A fixed instant and zone, so that what counts as new today does not move with the clock.
 */
const view = (filter: AddonFilter = 'all', search = '') => ({
  filter,
  search,
  now: Date.parse('2026-11-10T08:00Z'),
  zone: 'Asia/Jerusalem',
})
const STORIES: PipelineSteps = {
  pipelineId: 'p',
  pipelineName: 'Stories',
  state: 'live',
  steps: [{ step: 'voice', by: 'elevenlabs' }],
}

/**
 * Throws with the id, so that an entry renamed in the catalogue fails by name and not as a
 * puzzling `undefined` later on.
 */
function entry(id: string): AddonEntry {
  const found = entries.find(seed => seed.id === id)
  if (!found) throw new Error(id)
  return found
}

test.each([
  ['all', 'hebrew NARRATION', ['elevenlabs', 'chatterbox'], ['flux', 'ltx']],
  ['here', 'clips', ['wan'], ['flux', 'ltx']],
  ['account', 'hebrew voice', ['elevenlabs'], []],
] as const)('the filter %s and the search "%s" choose the cards', (filter, search, cards, tooMuch) => {
  // The search narrows the cards alone. The list of what needs a stronger card ignores it but
  // follows the filter, which is why the account row expects none, and what is new today ignores
  // both.
  const groups = addonsPageGroups(
    here({}, { graphicsCard: { vendor: 'nvidia', memoryGb: 8 } }),
    view(filter, search),
  )
  expect([ids(groups.cards), ids(groups.needStrongerCard), ids(groups.newToday)]).toEqual([
    cards,
    tooMuch,
    ['lyric-timing'],
  ])
})

test('what the Member has is sorted by what there is to say of it', () => {
  const pulled = { ...entry('earshot'), status: { state: 'pulled', reason: 'Broken.' } } as const
  // Chatterbox is outdated and cannot start at the same time, and is expected under both headings:
  // the groups do not exclude one another.
  const world = here({
    chatterbox: { state: 'ready', version: '0.1.0', cannotStart: true },
    earshot: { state: 'ready', version: '0.1' },
    runway: { state: 'ready', blocked: ['video_clips'] },
  })
  expect(
    addonsPageGroups({ ...world, entries: [entry('chatterbox'), entry('runway'), pulled] }, view()),
  ).toMatchObject({
    cards: [],
    pulledHere: [{ id: 'earshot' }],
    limited: [{ words: expect.stringContaining('Video clips') }],
    updates: [{ entry: { id: 'chatterbox' }, from: '0.1.0' }],
    cannotStart: [{ entry: { id: 'chatterbox' } }],
  })
})

test('what cannot be had here is not ready, not advised, and lacking', () => {
  const world = here({}, { limits: { otherSystem: true, unpinned: [], builtIn: ['isnet'] } })
  const need = { step: 'voice', words: 'a voice', hebrew: true } as const
  expect(ids(addonsPageGroups(world, view()).ready)).not.toContain('isnet')
  // The same question is put to an unlimited computer first. Its `true` shows that Chatterbox is a
  // normal candidate, so the `false` comes from the limits.
  expect(
    [here(), world].map(one =>
      stepOptions(need, 'kokoro', one).others.some(({ tool }) => tool.id === 'chatterbox'),
    ),
  ).toEqual([true, false])
  expect(Object.keys(lackingTools(world))).toContain('chatterbox')
})

test('on another system every download Add-on says so, and none asks for a graphics card', () => {
  const world = here({}, { limits: { otherSystem: true, unpinned: [], builtIn: [] } })
  const groups = addonsPageGroups(world, view('all', 'clip'))
  expect([ids(groups.cards), groups.needStrongerCard]).toEqual([expect.arrayContaining(['wan']), []])
  // This filter keeps downloads that are not blocked for the system, and here that leaves nothing.
  expect(addonsPageGroups(world, view('here')).cards).toEqual([])
})

// A closed account offers its first action again under another label. An update under way, and an
// Add-on that is always on, leave no button at all.
test.each([
  ['fal', { state: 'none', closed: true }, 'Try again'],
  ['heygen', { state: 'ready' }, 'Manage account'],
  ['chatterbox', { state: 'ready' }, 'Remove'],
  ['chatterbox', { state: 'ready', updating: { label: '', fraction: null } }, undefined],
  ['ffmpeg', { state: 'ready' }, undefined],
] as const)('the button of %s standing %j is %s', (id, standing, label) => {
  expect(addonCardButton(entry(id), standing)?.label).toBe(label)
})

// An AMD card with 24 GB is not called weak although it has more memory than the 8 GB asked for:
// its maker is what rules it out. An unread card gets the same neutral words.
test.each([
  [{ vendor: 'amd', memoryGb: 24 }, 'needs an NVIDIA graphics card (Wan 2.2, 8 GB)'],
  [{ vendor: 'nvidia', memoryGb: 4 }, 'needs a stronger graphics card than this Computer has (Wan'],
  [null, 'needs an NVIDIA graphics card (Wan'],
] as const)('only a card that was read is called too weak: %j', (card, words) => {
  expect(strongerCardNote([entry('wan')], card)).toContain(words)
})

test('removing a Hebrew voice warns that what takes over speaks only English', () => {
  expect(removeAddonAsk(entry('chatterbox'), ['A', 'B'], entries).detail).toBe(
    '2 Pipelines use it (A, B). Until you install it again, they use Kokoro voice (English only).',
  )
})

test('a free voice is suggested in place of a paid one that is no better, until it is put away or on its way', () => {
  // ElevenLabs gets Chatterbox's own scores, so quality cannot decide and the price has to. That
  // is also why the reason says "close" and not "better".
  const asGood = { ...entry('elevenlabs'), steps: entry('chatterbox').steps }
  // The catalogue is cut down to these two, so that no other voice can be the one suggested.
  const paying = (more: AddonStandings = {}) => ({
    ...here({ elevenlabs: { state: 'ready' }, ...more }),
    entries: [asGood, entry('chatterbox')],
  })
  expect(addonSuggestion(paying(), [STORIES], [])).toMatchObject({
    reason: 'Stories uses ElevenLabs for its voice. Chatterbox is free and sounds close.',
    saves: 'Saves the ElevenLabs credits of every Post',
  })
  expect(addonSuggestion(paying(), [STORIES], ['chatterbox'])).toBeUndefined()
  expect(addonSuggestion(paying(), [{ ...STORIES, state: 'ended' }], [])).toBeUndefined()
  // An installation that has begun, even at a fraction of 0, already ends the suggestion.
  expect(
    addonSuggestion(paying({ chatterbox: { state: 'working', label: '', fraction: 0 } }), [STORIES], []),
  ).toBeUndefined()
})

// One row for each way the sentence can go: the tool in use, a paid one, a free one beside a free
// one, a free one that is good enough, and a free one that is weaker and also loses Hebrew.
test.each([
  ['kokoro', 'kokoro', 'Voice comes from Kokoro voice now.'],
  ['elevenlabs', 'kokoro', 'Voice could also come from ElevenLabs.'],
  ['chatterbox', 'kokoro', 'Voice could use Chatterbox as well, and it works in Hebrew.'],
  ['chatterbox', 'elevenlabs', 'Voice would be free and still sound good.'],
  [
    'kokoro',
    'elevenlabs',
    'Voice would be free, though not as good as ElevenLabs. Kokoro voice does not work in Hebrew.',
  ],
])('%s in place of %s: %s', (id, by, line) => {
  expect(addonStepChangeLine(entry(id), { step: 'voice', by }, entry(by))).toBe(line)
})

test('an Add-on that helps no step says what it would add', () => {
  expect(addonHelpsPipelines(entry('blender'), entries, 'Bakery', [STORIES])?.none).toBe(
    'No Pipeline of this Page has a step it helps yet. It would add a new kind of Post: A turning product.',
  )
})
