import { readdir, readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { bundledExampleRecipes } from '@vellora/examples/bundled-recipes.ts'
import { people } from '@vellora/online-service/domain/people/people.ts'
import { pipelines } from '@vellora/online-service/domain/pipelines.ts'
import { posts } from '@vellora/online-service/domain/posts/posts.ts'
import { COST_TOOLS } from '@vellora/records/costs/cost-tools.ts'
import { costMoney } from '@vellora/records/costs/cost-words.ts'
import { spentOnTool } from '@vellora/records/making/paid/cost-approval.ts'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import { expect, test } from 'vitest'
import { readJournal } from '../../src/runner/journal-file.ts'
import { planPost } from '../examples/plan-post.ts'
import type { ExamplePipeline } from '../examples/set-up.ts'
import { PLATE_CREDITS } from '../stand-ins/paid-tools/higgsfield.ts'
import { answerSignIn } from '../stand-ins/paid-tools/paid-tools.ts'
import { SECRET_PREFIX } from '../stand-ins/paid-tools/sign-in-server.ts'
import { NO_PROCESS_LIST } from '../system-gaps.ts'
import { descendantsOf, runningProcesses } from '../torture/process-list.ts'
import { openFromCalendar } from './calendar-post.ts'
import { launchVellora } from './journey.ts'
import { until } from './launcher/until.ts'
import { SCRIPT_STEP, VOICE_STEP } from './unattended.ts'

const ABOUT = { name: 'Spoken quotes', goal: 'A sentence about good bread that is worth a second look.' }
const PLATES = ['rye', 'wheat', 'spelt'].map(name => ({ name, prompt: `A field of ${name}.` }))

const BUYING_STEPS: readonly Step[] = [
  SCRIPT_STEP,
  VOICE_STEP,
  {
    id: 'presenter',
    name: 'Presenter',
    kind: 'tool',
    tool: 'heygen',
    settings: { action: 'video', avatar_id: 'anna' },
    reads: [SCRIPT_STEP.writes],
    writes: 'presenter/presenter.mp4',
  },
  {
    id: 'list',
    name: 'Plate list',
    kind: 'built_in',
    settings: { action: 'write_text', text: JSON.stringify({ plates: PLATES }) },
    reads: [],
    writes: 'list/list.json',
  },
  {
    id: 'plates',
    name: 'Plates',
    kind: 'tool',
    tool: 'higgsfield',
    settings: { action: 'plates', model: 'flux_2' },
    reads: ['list/list.json'],
    writes: 'plates',
  },
]

/** The quote picture, made in Canva, after a voice, a presenter and plates are bought. */
function paidPipeline(): ExamplePipeline {
  const steps = bundledExampleRecipes('quote_picture', ABOUT).steps.map(
    (step): Step =>
      step.id === 'picture'
        ? {
            ...step,
            kind: 'tool',
            tool: 'canva',
            settings: { action: 'pictures', template: 'Quote', standIn: step.settings },
          }
        : step,
  )
  return {
    example: 'quote_picture',
    pipeline: { ...ABOUT, format: 'picture', picturesFrom: 1, picturesTo: 1 },
    recipe: { steps: [...BUYING_STEPS, ...steps] },
  }
}

async function filesWithSecrets(...folders: readonly string[]): Promise<readonly string[]> {
  const found: string[] = []
  for (const folder of folders) {
    for (const entry of await readdir(folder, { recursive: true, withFileTypes: true })) {
      const file = join(entry.parentPath, entry.name)
      const bytes = entry.isFile() ? await readFile(file).catch(() => undefined) : undefined
      if (bytes?.includes(SECRET_PREFIX) || bytes?.includes(SECRET_PREFIX, 0, 'utf16le')) found.push(file)
    }
  }
  return found
}

test('a Post above its Credit cap gets its OK, runs out of money half-way, pays for nothing twice and says what it cost', async () => {
  const vellora = await launchVellora({ as: 'noa' })
  const { page, paidTools } = vellora
  const service = vellora.service.inside()
  const { store } = service
  const press = (name: string | RegExp, within = page.getByRole('dialog').last()) =>
    within.getByRole('button', { name, exact: true }).click()
  async function openTool(name: string) {
    await page.locator('[data-section=connections]').click()
    await press(new RegExp(`^${name}`), page.locator('.paid-tools'))
    return page.getByRole('dialog', { name, exact: true })
  }

  const higgsfield = await openTool('Higgsfield')
  await press('Sign in', higgsfield)
  await answerSignIn(await vellora.openedAddress(), 'deny')
  await higgsfield.getByText(/^You did not allow the sign-in/).waitFor()
  await press('Sign in', higgsfield)
  await higgsfield.getByText('Waiting for your browser').waitFor()
  await answerSignIn(await vellora.openedAddress())
  await higgsfield.getByText('500 credits').waitFor()

  const heygen = await openTool('HeyGen')
  await press('Add your HeyGen key', heygen)
  const key = page.getByLabel('HeyGen key', { exact: true })
  await key.fill(paidTools.heygenKey({ scopes: ['videos:write'] }))
  await key.press('Enter')
  await page.getByText(/^This key does not allow avatars:read/).waitFor()
  await key.fill(paidTools.heygenKey())
  await press('Check and keep key')
  await page.getByText('This key does not expire.').waitFor()
  await press('Done')
  await vellora.connectTool('canva')

  const pageId = store.find(pipelines, { name: 'Words to share' })?.pageId ?? ''
  const id = planPost(service, pageId, store.find(people, { username: 'noa' })?.id ?? '', paidPipeline())
  const untilIt = (state: string) => until(state, () => store.find(posts, { id })?.state === state, 300_000)
  const openPost = () => openFromCalendar(page, /^Open Spoken quotes/, store.find(posts, { id })?.slotAt)
  await page.evaluate(() => window.vellora.home.refresh())
  store.change(pipelines, { name: ABOUT.name }, { creditCaps: { higgsfield: PLATE_CREDITS, heygen: 0 } })
  const costOk = page.locator('.cost-ok')
  await openPost()
  await press(/^Pick/)
  await costOk.getByText(/^Vellora is not signed in to ElevenLabs/).waitFor()
  await press('Sign in', costOk)
  await press('Sign in', page.getByRole('dialog', { name: 'ElevenLabs', exact: true }))
  await answerSignIn(await vellora.openedAddress())
  await openPost()
  await press(/^Pick/)
  await costOk.getByText('balance $25').waitFor()
  await costOk.getByText(/This Post needs about \$4\.83 at HeyGen, and the cap is \$0\./).waitFor()
  await costOk.getByText(/This Post needs up to 37\.5 credits at Higgsfield, and the cap is 1\.5\./).waitFor()
  paidTools.setBalance('heygen', 0)
  paidTools.setBalance('higgsfield', 2 * PLATE_CREDITS)
  await press(/^OK/, costOk)
  await untilIt('waiting_for_tool_credits')
  expect(paidTools.sales().map(({ tool }) => tool)).toEqual(['elevenlabs'])

  paidTools.setBalance('heygen', 10)
  await openPost()
  await press('Retry')
  await until('the order', () => paidTools.sales().length >= 2)
  const started = NO_PROCESS_LIST ? [] : descendantsOf(vellora.pid, runningProcesses())
  expect(started.filter(({ line }) => line.includes(SECRET_PREFIX))).toEqual([])
  await until('two of the three plates', () => paidTools.sales().length === 4, 300_000)
  await untilIt('waiting_for_tool_credits')

  paidTools.setBalance('higgsfield', 100)
  await press('Retry')
  await untilIt('needs_approval')

  const journal = await readJournal(join(vellora.dataFolder, 'Posts', id))
  const [voice, presenter, ...plates] = paidTools.sales().map(({ credits }) => credits)
  expect([COST_TOOLS.map(tool => spentOnTool(journal, tool)), plates.length]).toEqual([
    [3 * PLATE_CREDITS, voice, presenter],
    3,
  ])
  const cost = `4.5 Higgsfield credits, ${voice} ElevenLabs credits and ${costMoney(presenter ?? 0)} at HeyGen`
  await page.locator('.ps-version').getByText(cost).waitFor()
  expect([paidTools.calls.includes('export-design'), journal.steps.picture?.note]).toEqual([true, undefined])
  expect(await page.content()).not.toContain(SECRET_PREFIX)

  // With a sign-in still open in the browser.
  void page.evaluate(() => window.vellora.toolAccounts.signIn('fal')).catch(() => {})
  await vellora.openedAddress()
  await vellora.quit()
  expect(await filesWithSecrets(vellora.dataFolder, vellora.service.dataFolder)).toEqual([])
})
