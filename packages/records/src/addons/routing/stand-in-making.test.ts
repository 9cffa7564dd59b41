import { expect, test } from 'vitest'
import type { AddonStanding } from '../addons-page.ts'
import { DAY_ONE_ADDONS } from '../catalogue/addon-catalogue-seed.ts'
import { UNKNOWN_COMPUTER } from './router-candidates.ts'
import { lackingTools, pickUpStandInsOf, readPickUpStandIns, standInUses } from './stand-in-making.ts'
import type { StepTool } from './step-tools.ts'

const saved: StepTool = {
  stepId: 'voice',
  step: 'voice',
  need: { words: 'A voice', hebrew: false },
  tool: 'chatterbox',
  toolName: 'Chatterbox',
  cost: 'free',
  standIn: 'kokoro',
  standInName: 'Kokoro voice',
  reason: 'It is free.',
  by: 'vellora',
}
const step = { id: 'voice', name: 'Voice', kind: 'built_in' } as const
const missing = { kind: 'not_installed' } as const

test('what this Computer lacks is told by the first reason that holds', () => {
  // `wan` is ready yet still reported, because the card is checked before readiness.
  const standings: Readonly<Record<string, AddonStanding>> = {
    chatterbox: { state: 'ready', cannotStart: true },
    earshot: { state: 'ready' },
    wan: { state: 'ready' },
    fal: { state: 'none', closed: true },
  }
  const entries = DAY_ONE_ADDONS.map(entry =>
    entry.id === 'ltx' ? { ...entry, status: { state: 'pulled', reason: 'Broken' } as const } : entry,
  )
  const accounts = {
    higgsfield: { state: 'out_of_credits' },
    elevenlabs: { state: 'signed_out' },
    runway: { state: 'closed' },
  } as const
  // `toEqual` also proves absences: `earshot` is ready, and `higgsfield` is only out of credits,
  // which does not count as lacking.
  expect(lackingTools({ entries, standings, accounts, computer: UNKNOWN_COMPUTER })).toEqual({
    elevenlabs: { kind: 'not_signed_in' },
    chatterbox: { kind: 'cannot_start' },
    blender: missing,
    manimgx: missing,
    'ace-step': { kind: 'card_too_weak' },
    wan: { kind: 'card_too_weak' },
    flux: { kind: 'card_too_weak' },
    ltx: { kind: 'pulled' },
    fal: { kind: 'closed' },
    recraft: { kind: 'not_signed_in' },
    runway: { kind: 'closed' },
    canva: { kind: 'not_signed_in' },
    heygen: { kind: 'not_signed_in' },
    'lyric-timing': missing,
  })
})

test('a step whose tool is missing is made by its Stand-in, and stays so once that was accepted', () => {
  const uses = standInUses([step], [saved], { chatterbox: missing })
  expect(uses).toMatchObject([
    {
      tool: 'chatterbox',
      standIn: 'kokoro',
      line: 'This Computer has no Chatterbox. Here, Voice is made the free way, with Kokoro voice.',
    },
  ])
  // The JSON round trip stands for storage. Nothing is lacking in the next call, so the use can
  // come only from what was accepted.
  const kept = readPickUpStandIns(JSON.parse(JSON.stringify(pickUpStandInsOf(uses))))
  expect(standInUses([step], [saved], {}, kept)).toEqual(uses)
})

test('a tool step keeps the tool that it names', () => {
  const toolStep = { ...step, kind: 'tool', tool: 'elevenlabs' } as const
  expect(standInUses([toolStep], [saved], { chatterbox: missing })).toEqual([])
  // The step's own tool differs from the saved one, so its name comes from the cost tool names,
  // not from `saved.toolName`.
  expect(standInUses([toolStep], [saved], { elevenlabs: missing })).toMatchObject([
    { toolName: 'ElevenLabs' },
  ])
})

// Each change stops at a different check. `toString` would find an inherited function in a plain
// lookup, so only own keys of the lacking tools may count.
test.each([
  ['is the Stand-in itself', { tool: 'kokoro' }],
  ['was saved with another Stand-in', { standIn: 'ffmpeg' }],
  ['has a Stand-in that no making uses', { step: 'motion', standIn: 'hyperframes' }],
  ['lacks nothing', { tool: 'toString' }],
] as const)('a step that %s keeps its tool', (_, change) => {
  expect(standInUses([step], [{ ...saved, ...change }], { chatterbox: missing, kokoro: missing })).toEqual([])
})

test('the damaged parts of what was accepted are left out', () => {
  // An unknown kind and an id of 101 characters, one over the limit, are dropped singly while the
  // sound entry stays. A value that is no record gives `undefined`, not an empty record.
  const kept = { voice: missing, music: { kind: 'lost' }, ['a'.repeat(101)]: missing }
  expect(readPickUpStandIns(kept)).toEqual({ voice: missing })
  expect(readPickUpStandIns([missing])).toBeUndefined()
})
