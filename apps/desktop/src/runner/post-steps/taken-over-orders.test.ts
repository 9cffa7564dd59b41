import { mkdtemp, readFile, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { people } from '@vellora/online-service/domain/people/people.ts'
import { startSession, computers as storedComputers } from '@vellora/online-service/domain/people/sessions.ts'
import { addRecipeVersion } from '@vellora/online-service/domain/pipelines.ts'
import { livePipeline } from '@vellora/online-service/fixtures/test-pipelines.ts'
import { testService } from '@vellora/online-service/fixtures/test-service.ts'
import { HOUR_MS } from '@vellora/records/core/calendar-days.ts'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import { expect, onTestFinished, test, vi } from 'vitest'
import { memoryVault } from '../../../testing/stand-ins/memory-vault.ts'
import { startPaidTools } from '../../../testing/stand-ins/paid-tools/paid-tools.ts'
import { paidSteps } from '../../../testing/torture/paid-steps.ts'
import { remove } from '../../files/move-and-remove.ts'
import { onlineMaking } from '../../making/sources/making-source.ts'
import { onlineService } from '../../session/online-service.ts'
import { testStep } from '../fixtures/test-recipe.ts'
import { runRecipe } from '../run-recipe.ts'
import type { RunRecipeOptions, StepExecutor } from '../run-types.ts'
import { stepResultsWatcher } from '../step-results.ts'
import { carryOnFromOnline } from './carry-on.ts'
import { onlinePostSteps } from './post-steps-source.ts'
import { onlineStepFiles } from './step-files-source.ts'

const WRITING = { prompt: 'Write.', settings: { schema: { type: 'object' } } }
const SPEECH = { action: 'text_to_speech', voice_id: 'StandInVoice00000001', model_id: 'stand_in' }
/**
 * The number of plates stands behind the counts below: three plates, one voice and one presenter
 * make five sales.
 */
const PLATES = ['one', 'two', 'three']
/** In the order of a Storybook: the plates come of a text that comes of the voice. */
const STEPS: readonly Step[] = [
  testStep('script', 'ai', { ...WRITING, writes: 'script/script.json' }),
  testStep('voice', 'tool', { tool: 'elevenlabs', settings: SPEECH, reads: ['script/script.json'] }),
  testStep('timings', 'built_in', { reads: ['voice/out.txt'] }),
  testStep('visual', 'ai', {
    ...WRITING,
    reads: ['script/script.json', 'timings/out.txt'],
    writes: 'visual/visual.json',
  }),
  testStep('plates', 'tool', {
    tool: 'higgsfield',
    settings: { action: 'plates', model: 'flux_2' },
    reads: ['visual/visual.json'],
    writes: 'plates',
  }),
  testStep('presenter', 'tool', {
    tool: 'heygen',
    settings: { action: 'video', avatar_id: 'stand_in' },
    reads: ['script/script.json'],
  }),
  testStep('render', 'built_in', { reads: ['plates', 'voice/out.txt', 'presenter/out.txt'] }),
]

/**
 * Faults of the file storage alone. `makeOn` passes them beside a `service` that has its own
 * `fetch`, so orders and step results still reach the online service.
 */
const BROKEN = {
  'lost the files': async () => new Response(null, { status: 500 }),
  'takes no files': async () => new Response(null, { status: 503 }),
  'never answers': async (_, request) => {
    // Only uploads hang. Other requests are refused at once.
    if (request?.method !== 'PUT') return new Response(null, { status: 503 })
    // Holds on until the sender gives up, which `partTimeoutMs` brings about after 300 ms, and
    // then fails with the signal's reason as a real `fetch` does.
    await vi.waitUntil(() => request.signal?.aborted, { timeout: 60_000 })
    throw request.signal?.reason
  },
} satisfies Readonly<Record<string, typeof fetch>>

// The desk buys everything but can keep no file online. The laptop goes off early, so the studio
// has to finish from what two computers left behind.
test.each(['takes no files', 'never answers'] as const)(
  'what a computer bought before it went off is collected on the next one, also when the file storage %s',
  async fault => {
    const { shop, makeOn, passTime } = await computers()
    const storage = BROKEN[fault]
    const desk = await makeOn('desk', { goesOffAt: 'render', storage })
    const bought = shop.sales()
    expect(bought).toHaveLength(PLATES.length + 2)
    passTime(HOUR_MS)
    await makeOn('laptop', { goesOffAt: 'timings', storage })
    passTime(HOUR_MS)
    // Each written text holds a random id, so an equal `visual` means that the desk's text was
    // carried over and not written again.
    expect(await makeOn('studio')).toMatchObject({ ended: { ok: true }, visual: desk.visual })
    expect(shop.sales()).toEqual(bought)
  },
)

// Going off at `timings` leaves the plates to the studio, while going off at `render` lets the
// laptop order them. The sales must come out the same.
test.each(['timings', 'render'])(
  'a presenter that does not come of a lost voice is bought once, also when the next computer goes off at the %s',
  async goesOffAt => {
    const { shop, makeOn, passTime } = await computers()
    const storage = BROKEN['takes no files']
    await makeOn('desk', { goesOffAt: 'render', storage })
    passTime(HOUR_MS)
    // From here the voice ordered by the desk cannot be collected, which makes it the lost one.
    shop.fail('creative_get_flow_run_status', 'refused')
    await makeOn('laptop', { goesOffAt, storage })
    passTime(HOUR_MS)
    expect(await makeOn('studio')).toMatchObject({ ended: { ok: true } })
    const sold = shop.sales().map(({ tool }) => tool)
    // Skips the five sales of the desk and leaves what the later computers bought.
    const again = sold.slice(PLATES.length + 2)
    // The plates follow the voice through `timings` and `visual`, so they are bought again with
    // it. The presenter reads only the script, so no second `heygen` may show up.
    expect(again).toEqual(['elevenlabs', ...PLATES.map(() => 'higgsfield')])
  },
)

test('what another computer made is not made anew because its files cannot be had for now', async () => {
  const { shop, makeOn, passTime } = await computers()
  const desk = await makeOn('desk', { goesOffAt: 'render' })
  const bought = shop.sales()
  passTime(HOUR_MS)
  const storage = BROKEN['takes no files']
  // The laptop must fail here rather than go on without the files, as going on would lead to the
  // paid steps.
  await expect(makeOn('laptop', { goesOffAt: 'timings', storage })).rejects.toThrow()
  passTime(HOUR_MS)
  expect(await makeOn('studio')).toMatchObject({ ended: { ok: true }, visual: desk.visual })
  expect(shop.sales()).toEqual(bought)
})

test('what another computer made is made anew where its files are gone for good', async () => {
  const { shop, makeOn, passTime } = await computers()
  const desk = await makeOn('desk', { goesOffAt: 'render' })
  const bought = shop.sales()
  passTime(HOUR_MS)
  // Goes off after the voice and before the plates, so exactly one new sale is expected.
  await makeOn('laptop', { goesOffAt: 'visual', storage: BROKEN['lost the files'] })
  expect(shop.sales().slice(bought.length)).toMatchObject([{ tool: 'elevenlabs' }])
  passTime(HOUR_MS)
  // Nothing that came of the first words stands beside the new ones.
  expect((await makeOn('studio')).visual).not.toBe(desk.visual)
})

/** The computers of one person, and the tools that they buy from. */
async function computers() {
  const { service, address, passTime, join: signUp, makePage } = await testService()
  const shop = await startPaidTools({ filler: true })
  onTestFinished(shop.stop)
  const noa = signUp('noa')
  const pageId = await makePage(noa, 'Hollow Bakery')
  const { pipeline, posts } = livePipeline(service, pageId)
  addRecipeVersion(service, { pipelineId: pipeline.id, example: 'storybook', steps: STEPS })
  const postId = posts[1]?.id ?? ''

  /** Makes the Post on another of her computers, until that goes off at a step. */
  async function makeOn(
    name: string,
    { goesOffAt, storage }: { readonly goesOffAt?: string; readonly storage?: typeof fetch } = {},
  ) {
    // A session is started for a person and a computer, so the computer is stored first under the
    // name that the test gave it.
    const person = service.store.find(people, { id: noa.id })
    if (!person) throw new Error('Noa has signed up.')
    service.store.insert(storedComputers, { id: name, personId: noa.id, name, lastSeenAt: null })
    const token = startSession(service, person, { computerId: name })
    const off = Promise.withResolvers<undefined>()
    let isOff = false
    const parts = {
      service: onlineService({
        baseUrl: address,
        timeoutMs: 5000,
        // Once off, a call neither answers nor fails. A rejection would let the runner handle the
        // loss and tell somebody, which a computer without power cannot do.
        fetch: (...call) => (isOff ? new Promise(() => {}) : fetch(...call)),
      }),
      vault: { get: async () => token },
      allowLoopback: address,
      partTimeoutMs: 300,
      ...(storage && { fetch: storage }),
    }
    const [making, steps, files] = [onlineMaking(parts), onlinePostSteps(parts), onlineStepFiles(parts)]
    // The first computer of a test has to be called `desk`, since every other name takes over a
    // Post that somebody already has. The tests let an hour pass before each takeover.
    if (name === 'desk') await making.pickUp(pageId, postId)
    else await making.takeOver(pageId, postId, 'carry_on')

    // A new folder for each computer, so that work can reach the next one only through the online
    // service.
    const postFolder = await mkdtemp(join(tmpdir(), 'vellora-post-'))
    onTestFinished(() => remove(postFolder))
    const { signal } = new AbortController()
    const clock = {
      now: Date.now,
      // A hundred times shorter: a wait of 5000 ms takes 50. `now` stays real.
      wait: (ms: number) => new Promise<void>(done => setTimeout(done, ms / 100)),
    }
    const work = { postId, version: 1, steps: STEPS, postFolder, signal }
    // Has to come before the run, which finds in the folder what this puts there.
    const carried = await carryOnFromOnline(work, { steps, files, clock, log: () => {} })
    const write: StepExecutor = async ({ id }, { output }) => {
      if (id === goesOffAt) {
        // Set before the race is settled, so no later call of this computer gets out. The step
        // itself then never ends.
        isOff = true
        off.resolve(undefined)
        await new Promise(() => {})
      }
      // New on each run, and part of each plate's prompt, so rewritten words also make for
      // different orders.
      const title = `${id} ${crypto.randomUUID()}`
      const plates = PLATES.map(plate => ({ name: plate, prompt: `${plate} for ${title}` }))
      await writeFile(output, JSON.stringify({ title, narration: title, plates }))
    }
    const options: RunRecipeOptions = {
      executors: { ai: write, tool: paidSteps(shop.address, memoryVault(shop.secrets())), built_in: write },
      clock,
      costApproval: {
        approved: { elevenlabs: 1000, heygen: 1000, higgsfield: 1000 },
        creditCaps: { higgsfield: 1000 },
      },
      watcher: stepResultsWatcher({
        steps,
        postId,
        version: 1,
        files: { service: files, steps: STEPS },
        startsEmpty: carried?.length === 0,
        clock,
      }),
    }
    // The run of a computer that went off never settles, so `off` ends the race with undefined,
    // and `ended` is undefined too.
    const make = (more?: Partial<RunRecipeOptions>) =>
      Promise.race([runRecipe({ steps: STEPS }, postFolder, { ...options, ...more }), off.promise])
    const first = await make()
    // Retry step orders a lost voice again.
    const ended = first?.failed ? await make({ orderAgain: { step: 'voice', retry: 1 } }) : first
    return { ended, visual: await readFile(join(postFolder, 'visual/visual.json'), 'utf8').catch(() => '') }
  }

  return { shop, makeOn, passTime }
}
