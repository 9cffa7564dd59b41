import { readdir } from 'node:fs/promises'
import { expect, onTestFinished, test } from 'vitest'
import { memoryVault } from '../../../testing/stand-ins/memory-vault.ts'
import { type PaidTools, startPaidTools } from '../../../testing/stand-ins/paid-tools/paid-tools.ts'
import type { StepContext, StepExecutor } from '../../runner/run-types.ts'
import { picturePost } from '../media-steps/pictures/fixtures/test-pictures.ts'
import { type CanvaPicturesStepDeps, canvaPicturesStep } from './canva-pictures-step.ts'

type Setting = { readonly template?: string } & Partial<CanvaPicturesStepDeps>

/** A carousel of three pictures. */
async function canvaPost({ filler = false } = {}) {
  const shop = await startPaidTools({ filler })
  onTestFinished(shop.stop)
  const post = await picturePost('swipe')
  const free = post.step('pictures')
  const madeFree: unknown[] = []
  const freeWay: StepExecutor = async ({ kind, settings }, { output, recordNote }) => {
    // Lists the output folder as the free way finds it; a folder that is not there counts as
    // empty.
    madeFree.push({ kind, settings, leftOver: await readdir(output).catch(() => []) })
    await recordNote('Its own note.')
  }

  function run({ template = 'carousel', ...deps }: Setting = {}, context: Partial<StepContext> = {}) {
    const store = memoryVault(shop.secrets())
    const settings = { action: 'pictures', template, standIn: free.settings }
    const step = canvaPicturesStep({ store, account: shop.accounts.canva, freeWay, ...deps })
    return post.run(step, { ...free, kind: 'tool', tool: 'canva', settings }, context)
  }

  return { shop, post, free, madeFree, run }
}

test("a template's pages become the Post's pictures", async () => {
  const { shop, post, madeFree, run } = await canvaPost()
  expect((await run({ template: 'BTMcarousel' })).note).toBeUndefined()
  expect(await post.json('pictures/pictures.json')).toMatchObject({
    pictures: [
      { file: 'picture-1.jpg', ratio: '4:5', says: 'Why your bread is dense' },
      { file: 'picture-2.jpg', says: 'The dough was cold Yeast wakes at room temperature.' },
      { file: 'picture-3.jpg', says: 'Save this for Sunday' },
    ],
  })
  // Uncommitted, all pages would still show the template's own words.
  const [first, last] = await Promise.all(
    [1, 3].map(page => post.grey(`pictures/picture-${page}.jpg`, 'scale=54:-1')),
  )
  expect(first).not.toEqual(last)
  // `BTMcarousel` is taken as an id, so no search by name may be made.
  expect([shop.calls.includes('search-brand-templates'), madeFree]).toEqual([false, []])
})

// A row gives the reason expected in the note and a set-up, which returns overrides for `run` or
// makes one of the shop's tools fail. The last row changes nothing: the filler pictures themselves
// are what the step turns down.
test.each([
  ['Vellora is not signed in to Canva', () => ({ store: memoryVault() })],
  ['Canva has no template called Menu', () => ({ template: 'Menu' })],
  ['the template has 1 page and the Post has 3 pictures', () => ({ template: 'Quote' })],
  ["Canva isn't letting Vellora in right now", shop => shop.fail('read-design', 'closed')],
  ['Canva said it could not do it', shop => shop.fail('edit-design', 'refused')],
  ['Canva did not answer', shop => shop.fail('export-design', 'lost')],
  ['Canva did not answer in time', () => ({ timeoutMs: 1 })],
  ['Picture 1 came out as something other than a JPEG and not 1080x1350', () => ({})],
] satisfies [string, (shop: PaidTools) => Setting | undefined][])(
  'the free way is taken when %s',
  async (why, setUp) => {
    const { shop, post, free, madeFree, run } = await canvaPost({ filler: true })
    await post.write('pictures/picture-9.jpg', 'left by an earlier try')
    expect((await run(setUp(shop))).note).toBe(
      `Canva could not make these pictures (${why}), so they were made the free Built-in way. Its own note.`,
    )
    // `leftOver` is empty although `picture-9.jpg` was written before the run, so the folder was
    // cleared before the free way began.
    expect(madeFree).toEqual([{ kind: 'built_in', settings: free.settings, leftOver: [] }])
  },
)

test('a stopped step is not made the free way', async () => {
  const { madeFree, run } = await canvaPost()
  // The signal is aborted before the step starts, which must end in a rejection and not in a fall
  // back.
  await expect(run({}, { signal: AbortSignal.abort() })).rejects.toThrow()
  expect(madeFree).toEqual([])
})
