import { bundledExampleRecipes } from '@vellora/examples/bundled-recipes.ts'
import { defaultAiDefaults } from '@vellora/records/accounts/ai-accounts.ts'
import type { AddonStandings } from '@vellora/records/addons/addons-page.ts'
import { DAY_ONE_ADDONS } from '@vellora/records/addons/catalogue/addon-catalogue-seed.ts'
import { designTools } from '@vellora/records/addons/routing/recipe-tools.ts'
import { UNKNOWN_COMPUTER } from '@vellora/records/addons/routing/router-candidates.ts'
import { NOTHING_KNOWN_WORLD } from '@vellora/records/planning/card-tools.ts'
import { ADAPT_CLOSE, ADAPT_OPEN } from '@vellora/records/planning/compose/adapt-answer.ts'
import { expect, test } from 'vitest'
import { kindFor } from '../../testing/stand-ins/ai/answers/kinds.ts'
import type { AskClaude, TurnRequest } from '../agent-chat/claude-turn.ts'
import { NO_ANSWER } from './ask-account.ts'
import { exampleAdapter } from './example-adapter.ts'
import { postsOfFormat } from './example-posts.ts'
import { fitAsker } from './fit-asker.ts'
import { exampleWorkedCases, freshComposer } from './fresh-composer.ts'

type Turn = 'good' | 'nonsense' | 'throws' | 'hangs' | 'refuses'

const PROJECT = { name: 'Morning lines', goal: 'Short lines about bread.' }
const REQUEST = { says: 'Three lines on warm colours', files: [], parts: [] }

const LIMIT = 'Claude stopped: Your limit resets at 5pm'

/** An account that takes its turns as told; a good one is the AI stand-in's answer. */
function account(...turns: Turn[]) {
  const asked: TurnRequest[] = []
  const claude: AskClaude = async request => {
    const turn = turns[asked.push(request) - 1]
    if (turn === 'throws') throw new Error('No program.')
    if (turn === 'hangs') {
      await new Promise(resolve => request.signal.addEventListener('abort', resolve))
      return { kind: 'stopped', text: 'Half a' }
    }
    if (turn === 'refuses') return { kind: 'failed', failure: { words: LIMIT } }
    if (turn === 'nonsense') return { kind: 'reply', text: `Nonsense ${asked.length}` }
    const question = { prompt: request.prompt, system: request.system, schema: undefined }
    const choose = () => expect.unreachable()
    return {
      kind: 'reply',
      text: String(kindFor(question).answer({ ...question, cwd: '', failsCheck: false, choose })),
    }
  }
  const defaults = async () => ({ ...defaultAiDefaults(), account: 'codex' as const })
  return { asked, deps: { ask: { claude }, defaults, timeoutMs: 20 } }
}

test.each<[Turn[], object]>([
  [['good'], { ok: true, asked: 1 }],
  [['nonsense', 'good'], { ok: true, asked: 2 }],
  [['nonsense', 'nonsense'], { ok: false, asked: 2 }],
  [['nonsense', 'throws'], { problem: NO_ANSWER, asked: 2 }],
  [['hangs'], { unanswered: NO_ANSWER, asked: 1 }],
  [['refuses'], { unanswered: LIMIT, asked: 1 }],
])('a fresh Recipe after the turns %j is %j', async (turns, expected) => {
  const { asked, deps } = account(...turns)
  const workedCases = exampleWorkedCases(bundledExampleRecipes, PROJECT)

  expect(await freshComposer({ ...deps, workedCases })(REQUEST)).toMatchObject(expected)
  expect(asked.map(({ model }) => model)).toEqual(turns.map(() => 'opus'))
  expect(asked.at(-1)?.prompt.includes('Nonsense 1')).toBe(turns.length === 2)
})

test.each<[Turn[], object]>([
  [['nonsense', 'nonsense', 'good'], { ok: true, adapted: { edited: ['beats'] } }],
  [['nonsense', 'nonsense', 'nonsense'], { ok: false, problem: expect.stringContaining('block') }],
  [['nonsense', 'nonsense', 'hangs'], { problem: NO_ANSWER }],
])(
  'an Example is adapted in at most three asks, each with only the last reply: %j',
  async (turns, expected) => {
    const { asked, deps } = account(...turns)
    const fit = { example: 'kinetic', changes: [], parts: [] } as const

    expect(await exampleAdapter(deps)({ ...REQUEST, fit, project: PROJECT })).toMatchObject(expected)
    expect(asked.map(({ prompt }) => prompt.match(/Nonsense \d/g))).toEqual([
      null,
      ['Nonsense 1'],
      ['Nonsense 2'],
    ])
  },
)

test('an Example is adapted as it is made here, so that another of the free voices can read', async () => {
  const tools = designTools('motion_promo', {}, NOTHING_KNOWN_WORLD).map(({ tool }) => tool)
  const edit = [{ id: 'voice', fields: { settings: { voice: 'bm_george', speed: 0.85 } } }]
  const claude: AskClaude = async ({ system }) => {
    expect(system).toContain('bm_george (British man)')
    return { kind: 'reply', text: `${ADAPT_OPEN}${JSON.stringify({ edit })}${ADAPT_CLOSE}` }
  }
  const fit = { example: 'motion_promo', changes: [], parts: [] } as const
  const answer = await exampleAdapter({ ...account().deps, ask: { claude } })({
    ...REQUEST,
    fit,
    project: PROJECT,
    tools,
  })
  const steps = answer.ok ? answer.adapted.recipe.steps : []
  expect(steps.find(({ id }) => id === 'voice')?.settings).toEqual({
    action: 'kokoro_voice',
    voice: 'bm_george',
    speed: 0.85,
  })
})

test.each([
  ['Kinetic slogans', undefined, { start: 'as_it_is', example: 'kinetic' }],
  ['Kinetic slogans, but in rhyme', undefined, { start: 'adapted', example: 'kinetic' }],
  ['Three lines on warm colours', undefined, { start: 'built_fresh' }],
  ['Kinetic slogans', [{ id: 'talking' as const }], { start: 'built_fresh' }],
])('"%s" with the Examples %j starts %j', async (says, examples, fit) => {
  const ask = fitAsker({ ...account('good').deps, examples })
  expect(await ask({ says, files: [], offered: ['kinetic', 'talking'] })).toMatchObject({ fit })
})

test('a Fit test that cannot be read is not asked again, whatever the log does', async () => {
  const { asked, deps } = account('nonsense')
  const logger = { warn: () => expect.unreachable() }

  expect(await fitAsker({ ...deps, logger })(REQUEST)).toEqual({
    ok: false,
    problem: 'The reply holds no fit block.',
  })
  expect(asked).toHaveLength(1)
})

test('the planning agent is told where nothing paints', async () => {
  const told = (standings: AddonStandings) =>
    postsOfFormat('reel', { entries: DAY_ONE_ADDONS, standings, computer: UNKNOWN_COMPUTER })
  expect(await told({})).toMatch(/- storybook\. .*Never promise paintings/)
  expect(await told({ higgsfield: { state: 'ready' } })).not.toMatch('Never promise paintings')
})
