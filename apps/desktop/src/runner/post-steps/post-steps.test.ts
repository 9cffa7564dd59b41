/*
 * Runs the sources for step results, step files and past times against a test online service, with
 * two members of a Page standing for two computers. In the longer tests one of them picks up a
 * Post and saves results, time is moved on, and the other takes the Post over and sees what was
 * kept. Other tests use small servers or stubs to bring about what the service would not do on
 * demand, such as a broken download, a full disk or a report that hangs. The helpers at the end
 * build one person's sources from an address and a token, and fill temporary folders that are
 * removed after the test.
 */
import { mkdir, mkdtemp, readdir, readFile, rm, symlink, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { dirname, join } from 'node:path'
import { members } from '@vellora/online-service/domain/pages.ts'
import { addRecipeVersion } from '@vellora/online-service/domain/pipelines.ts'
import { letGoAll } from '@vellora/online-service/domain/posts/makers.ts'
import { addVersion } from '@vellora/online-service/domain/posts/post-versions.ts'
import { postOn, posts } from '@vellora/online-service/domain/posts/posts.ts'
import { livePipeline, TEST_STEPS, TEST_VERSION } from '@vellora/online-service/fixtures/test-pipelines.ts'
import { testService } from '@vellora/online-service/fixtures/test-service.ts'
import { DAY_MS } from '@vellora/records/core/calendar-days.ts'
import type { MakingProgress } from '@vellora/records/making/making-progress.ts'
import type { StepBoundary } from '@vellora/records/making/step-boundary.ts'
import type { StepResult } from '@vellora/records/making/step-results.ts'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import { parseRecipe } from '@vellora/records/steps/parse-recipe.ts'
import { expect, onTestFinished, test } from 'vitest'
import { onlineMaking } from '../../making/sources/making-source.ts'
import { onlineManualMaking } from '../../manual-making/manual-making-source.ts'
import { startTestService } from '../../session/fixtures/test-service.ts'
import { LibraryCacheError } from '../../session/library-cache-error.ts'
import { onlineService } from '../../session/online-service.ts'
import { readJournal } from '../journal-file.ts'
import { byHandOnline } from './by-hand-online.ts'
import { carryOnFromOnline } from './carry-on.ts'
import { onlinePastStepTimes } from './past-step-times.ts'
import { onlinePostSteps } from './post-steps-source.ts'
import { stepBoundaries } from './step-boundaries.ts'
import { onlineStepFiles } from './step-files-source.ts'
import { isNotOursToMake } from './step-route.ts'
import { uploadedPostSteps } from './uploaded-steps.ts'

/**
 * A finished step that cost nothing, at the first place. Tests spread it and change only what
 * matters to them; its 40,000 ms come back when the past step times are read.
 */
const DONE: StepResult = {
  state: 'done',
  position: 0,
  attempts: 1,
  creditsUsed: 0,
  error: null,
  text: { line: 'Good bread takes time.' },
  assets: [],
  files: [],
  activeMs: 40_000,
}

/**
 * A blank to spread from; a test fills in the fields it needs.
 */
const STEP: Step = { id: '', name: '', kind: 'built_in', settings: {}, reads: [], writes: '' }
const { signal } = new AbortController()
/**
 * Waiting ends at once, so the pauses between tries take no real time.
 */
const clock = { wait: async () => {}, now: Date.now }
const log = () => {}

// Follows one Post through its whole way: saved and sent by her, taken over and restored by him,
// then forgotten step by step.
test('what the steps of a Post made is carried on by another Computer', async () => {
  const online = await testService()
  const [noa, amir] = [online.join('noa'), online.join('amir')]
  const pageId = await online.makePage(noa, 'Hollow Bakery')
  online.service.store.insert(members, { pageId, personId: amir.id, access: 'editor', joinedAt: '' })
  const { pipeline, posts } = livePipeline(online.service, pageId)
  const postId = posts[1]?.id ?? ''
  const hers = sourcesOf(online.address, noa.token)
  // Picking the Post up makes her its Maker, without which the service refuses her results, as it
  // refuses his further down.
  await hers.making.pickUp(pageId, postId)

  const folder = await postFolderWith({ 'video/video.mp4': 'a video', 'video/frames/1.jpg': 'a frame' })
  // The sizes must be the true ones, as a file counts as online only when its stored size is the
  // same: "a video" and "a frame" are 7 bytes each.
  const files = [
    { path: 'video/frames/1.jpg', size: 7 },
    { path: 'video/video.mp4', size: 7 },
  ]
  const video = { ...DONE, position: 1, creditsUsed: 2.5, text: null, files }
  await hers.steps.save(postId, 1, 'words', DONE)
  // The result names files that were not sent yet, so it is refused as one to try again. The same
  // save goes through below, after both files are there.
  await expect(hers.steps.save(postId, 1, 'video', video)).rejects.toMatchObject({ retryable: true })
  const sending = { postId, version: 1, stepId: 'video', postFolder: folder }
  await hers.files.send({ ...sending, files: files.slice(0, 1) })
  await hers.files.send({ ...sending, files: files.slice(1), asVersionVideo: true })
  // As after a finish whose answer was lost.
  const sent = countPuts()
  // The source is made anew, so what the first one may remember can't be the reason that nothing
  // is uploaded twice.
  const again = onlineStepFiles({ ...hers.parts, fetch: sent.fetch })
  await again.send({ ...sending, files: files.slice(1), asVersionVideo: true })
  expect(sent.puts).toEqual([])
  await hers.steps.save(postId, 1, 'video', video)
  expect(await hers.steps.read(postId, 1)).toMatchObject([
    { ...DONE, step: 'words' },
    { ...video, step: 'video' },
  ])

  const his = sourcesOf(online.address, amir.token)
  await expect(his.steps.save(postId, 1, 'words', DONE)).rejects.toThrow(/^Only the Maker of a Post keeps/)
  // The service's clock is moved on by a day before he looks at the Post and takes it over.
  online.passTime(DAY_MS)
  expect(await his.making.carryOnPreview(pageId, postId)).toMatchObject({
    steps: [{ step: { id: 'words' } }, { step: { id: 'video', tool: 'higgsfield' }, creditsUsed: 2.5 }],
  })
  await his.making.takeOver(pageId, postId, 'carry_on')
  const elsewhere = await postFolderWith({})
  const recipe = parseRecipe({ steps: TEST_STEPS })
  // Nobody has made this step. It reads the frames of the one before it, and must not turn up
  // among the steps carried on.
  const later: Step = { ...STEP, id: 'later', reads: ['video/frames'], writes: 'later/a.txt' }
  const steps = recipe.ok ? [...recipe.value.steps, later] : []
  await carryOnFromOnline(
    { postId, version: 1, steps, postFolder: elsewhere, signal },
    { ...his, clock, log },
  )
  // The saved result told only a sum of 2.5 credits. The journal gets it back as a job of the
  // video step and as the amount spent with that step's tool.
  expect(await readJournal(elsewhere)).toMatchObject({
    steps: { words: { state: 'done' }, video: { jobs: [{ credits: 2.5 }] } },
    carriedOn: { steps: ['words', 'video'], spent: { higgsfield: 2.5 } },
  })
  // The words were saved as text and not as a file, so this file was written from the result.
  expect(await readFile(join(elsewhere, 'words/words.json'), 'utf8')).toBe(JSON.stringify(DONE.text))
  expect(await readFile(join(elsewhere, 'video/video.mp4'), 'utf8')).toBe('a video')
  // The whole list is compared, so a leftover of a download would show too.
  expect(await readdir(join(elsewhere, 'video'))).toEqual(['frames', 'video.mp4'])

  // The words are at place 0 and the video at 1, so forgetting from 1 keeps the words and takes
  // the video's result together with its files.
  await his.steps.forgetFrom(postId, 1, 1)
  expect(await his.steps.read(postId, 1)).toMatchObject([{ step: 'words' }])
  expect(await his.files.list(postId, 1)).toEqual([])
  // A step that was cut off before it told its result.
  await his.files.send({ ...sending, files })
  // The files have no result beside them now, yet they still go by their step's place: forgetting
  // from 2 leaves both, forgetting from 1 removes them.
  await his.steps.forgetFrom(postId, 1, 2)
  expect(await his.files.list(postId, 1)).toHaveLength(2)
  await his.steps.forgetFrom(postId, 1, 1)
  expect(await his.files.list(postId, 1)).toEqual([])
  addVersion(online.service, postOn(online.service.store, pageId, postId), TEST_VERSION, {
    cover: null,
    reel: null,
  })
  // This Post is the only one with times, so leaving it out empties the list. The video is missing
  // from the second answer because its result was forgotten above.
  expect(await his.past.read(pageId, pipeline.id, postId)).toEqual([])
  expect(await his.past.read(pageId, pipeline.id)).toEqual([
    { postId, steps: [{ step: 'words', activeMs: 40_000 }] },
  ])
})

// An open order is known in full only to the person who placed it. The test goes through its
// states and looks at each with the eyes of both.
test('only who placed a paid order takes it along to another Computer', async () => {
  const online = await testService()
  const [noa, amir] = [online.join('noa'), online.join('amir')]
  const pageId = await online.makePage(noa, 'Hollow Bakery')
  online.service.store.insert(members, { pageId, personId: amir.id, access: 'editor', joinedAt: '' })
  const postId = livePipeline(online.service, pageId).posts[1]?.id ?? ''
  const [hers, his] = [sourcesOf(online.address, noa.token), sourcesOf(online.address, amir.token)]
  await hers.making.pickUp(pageId, postId)
  const orders = { jobs: [{ tool: 'higgsfield', ids: { id: 'a' }, credits: 2 }] }
  // A step stopped after its order was placed: failed, but with a job that may still bring what
  // was paid for.
  const cutOff = { ...DONE, state: 'failed', position: 1, error: 'Stopped.', text: null, orders } as const
  await hers.steps.save(postId, 1, 'words', { ...cutOff, position: 0 })
  // No step is finished, but her own order is reason enough to carry on. He can't collect it, so
  // for him there is nothing to carry on.
  expect(await hers.making.carryOnPreview(pageId, postId)).toMatchObject({ available: true, steps: [] })
  expect(await his.making.carryOnPreview(pageId, postId)).toMatchObject({ available: false })
  await hers.steps.save(postId, 1, 'words', DONE)
  await hers.steps.save(postId, 1, 'video', cutOff)

  // Gives what one person sees of the video step in two places: the orders in the saved result,
  // and the list of ordered steps in the preview.
  const seenBy = async ({ steps, making }: typeof hers) => {
    const [, video] = await steps.read(postId, 1)
    return [video?.orders, (await making.carryOnPreview(pageId, postId)).ordered]
  }
  expect(await seenBy(hers)).toEqual([orders, [{ name: 'Video', yours: true, credits: 2 }]])
  // He learns that something was ordered, but neither the job nor its credits.
  expect(await seenBy(his)).toEqual([undefined, [{ name: 'Video', yours: false }]])
  // A job marked as failed has nothing more to bring, so the preview drops it for both, while she
  // can still read it in the result.
  const failed = { jobs: orders.jobs.map(job => ({ ...job, failed: true as const })) }
  await hers.steps.save(postId, 1, 'video', { ...cutOff, orders: failed })
  expect([await seenBy(hers), await seenBy(his)]).toEqual([
    [failed, undefined],
    [undefined, undefined],
  ])
  // The order is open again for what follows.
  await hers.steps.save(postId, 1, 'video', cutOff)

  // He takes it over and orders too; his computer goes off as well.
  online.passTime(DAY_MS)
  await his.making.takeOver(pageId, postId, 'carry_on')
  // This clears his view of the video step, but her order outlives it, as the next read shows.
  await his.steps.forgetFrom(postId, 1, 1)
  expect(await hers.steps.read(postId, 1)).toMatchObject([{}, { orders }])
  const ordersAgain = { jobs: [{ tool: 'higgsfield', ids: { id: 'b' }, credits: 2 }] }
  await his.steps.save(postId, 1, 'video', { ...cutOff, orders: ordersAgain })
  // Both orders now stand at the same step, and each person sees their own as the one to collect.
  expect(await seenBy(hers)).toEqual([orders, [{ name: 'Video', yours: true, credits: 2 }]])
  expect(await seenBy(his)).toEqual([ordersAgain, [{ name: 'Video', yours: true, credits: 2 }]])

  // Words with a start time of now count as made again, so her order for the later step is hidden.
  // Saving them without that time brings it back, which shows that it was kept meanwhile.
  await his.steps.save(postId, 1, 'words', { ...DONE, startedAt: new Date().toISOString() })
  expect(await seenBy(hers)).toEqual([undefined, undefined])
  await his.steps.save(postId, 1, 'words', DONE)
  expect(await seenBy(hers)).toEqual([orders, [{ name: 'Video', yours: true, credits: 2 }]])
  // Once the video is done, the orders for it are settled: forgetting that result afterwards does
  // not bring hers back.
  await his.steps.save(postId, 1, 'video', { ...DONE, position: 1, text: null })
  await his.steps.forgetFrom(postId, 1, 1)
  expect(await seenBy(hers)).toEqual([undefined, undefined])

  // The last results came from his computer, so she is told that the Post was made elsewhere.
  // After a save of her own the next pick up no longer says so.
  letGoAll(online.service, pageId, amir.id)
  expect(await hers.making.pickUp(pageId, postId)).toMatchObject({ madeElsewhere: true })
  await hers.steps.save(postId, 1, 'words', DONE)
  letGoAll(online.service, pageId, noa.id)
  expect(await hers.making.pickUp(pageId, postId)).not.toHaveProperty('madeElsewhere')
})

// Two reports of one order can cross: the answer with its jobs, and a repeated save that still
// knows only the mark.
test("an order's late answer stays when the other Computer still says that it has none", async () => {
  const online = await testService()
  const noa = online.join('noa')
  const pageId = await online.makePage(noa, 'Hollow Bakery')
  const postId = livePipeline(online.service, pageId).posts[1]?.id ?? ''
  const { steps, making } = sourcesOf(online.address, noa.token)
  await making.pickUp(pageId, postId)
  // The same time stands in the order's mark and in the late answer, and so joins the two.
  const at = '2031-03-10T12:00:00.000Z'
  const ordering = { tool: 'higgsfield', at } as const
  const open = { ...DONE, state: 'failed', error: 'Stopped.', text: null, orders: { ordering } } as const
  await steps.save(postId, 1, 'words', open)
  const jobs = [{ tool: 'higgsfield', ids: { id: 'a' }, credits: 2 }] as const
  await steps.answer?.(postId, 1, 'words', { at, jobs })
  // This is the outdated save. It says 0 credits and has no jobs, but the read below must still
  // give the 2 credits and the job of the answer.
  await steps.save(postId, 1, 'words', open)
  expect(await steps.read(postId, 1)).toMatchObject([{ creditsUsed: 2, orders: { jobs } }])

  const step = { id: 'words', name: 'Words' }
  // The computer reports that it may have been charged. As the service already knows what became
  // of the order, it records a plain failed step instead.
  const failure = { kind: 'may_have_charged', step, why: 'No answer came.', cap: null } as const
  await making.fail({ pageId, postId }, { ...failure, tool: 'higgsfield' })
  expect(postOn(online.service.store, pageId, postId).failure).toMatchObject({ kind: 'step_failed', step })
})

// Whether a test Post goes on depends on who starts it again and on whether the Recipe is still
// the one its results were made with.
test('a stopped test Post goes on from what is made of it, unless its Recipe was changed since', async () => {
  const online = await testService()
  const { service } = online
  const [noa, amir] = [online.join('noa'), online.join('amir')]
  const pageId = await online.makePage(noa, 'Hollow Bakery')
  service.store.insert(members, { pageId, personId: amir.id, access: 'editor', joinedAt: '' })
  const { id } = livePipeline(service, pageId, { state: 'draft' }).pipeline
  const { making, steps } = sourcesOf(online.address, noa.token)
  const { postId } = await making.makeTrial(pageId, id)
  await steps.save(postId, 1, 'words', DONE)
  await making.stopTrial(pageId, id)
  expect(await making.carryOnPreview(pageId, postId)).toMatchObject({ steps: [{ step: { id: 'words' } }] })
  // The same person starts again with the same Recipe, so her computer may go on from what it has.
  expect(await making.makeTrial(pageId, id)).not.toHaveProperty('startOver')
  await making.stopTrial(pageId, id)

  // What lies on his computer is older than what she left online.
  const his = sourcesOf(online.address, amir.token)
  expect(await his.making.makeTrial(pageId, id)).toMatchObject({ startOver: true })
  // Starting over on his computer leaves the results online alone, so the words can still be
  // carried on from there.
  expect(await his.steps.read(postId, 1)).toMatchObject([{ step: 'words' }])
  await his.making.stopTrial(pageId, id)

  // The new Recipe version gets a later time than the results saved before it.
  online.passTime(1000)
  addRecipeVersion(service, { pipelineId: id, example: 'storybook', steps: TEST_STEPS })
  expect(await making.carryOnPreview(pageId, postId)).toMatchObject({ reason: 'nothing_made' })
  expect(await making.makeTrial(pageId, id)).toMatchObject({ startOver: true })
  // Unlike the start by another person above, a changed Recipe does away with the results online.
  expect(await steps.read(postId, 1)).toEqual([])
})

// Losing the right to edit while a Post is being made must be told apart from an ordinary failed
// save.
test('the computer of a Maker who only looks on now learns that the Post is not theirs to make', async () => {
  const online = await testService()
  const noa = online.join('noa')
  const pageId = await online.makePage(noa, 'Hollow Bakery')
  const postId = livePipeline(online.service, pageId).posts[1]?.id ?? ''
  const { making, steps } = sourcesOf(online.address, noa.token)
  await making.pickUp(pageId, postId)
  online.service.store.change(members, { pageId, personId: noa.id }, { access: 'viewer' })
  // If the save went through, `refused` would be undefined, and the empty text that takes its
  // place would fail the check below.
  const refused = await steps.save(postId, 1, 'words', DONE).catch((error: Error) => error.message)
  expect(isNotOursToMake(refused ?? '')).toBe(true)
})

// The steps' own results and the upload are kept side by side. The upload goes first while it is
// there, and the steps count again once it is forgotten.
test('of a Post made by hand, the video that its Maker uploaded is carried on in place of the steps', async () => {
  const online = await testService()
  const [noa, amir] = [online.join('noa'), online.join('amir')]
  const pageId = await online.makePage(noa, 'Hollow Bakery')
  const { store } = online.service
  store.insert(members, { pageId, personId: amir.id, access: 'editor', joinedAt: '' })
  const id = livePipeline(online.service, pageId).posts[1]?.id ?? ''
  const [hers, his] = [noa, amir].map(({ token }) => sourcesOf(online.address, token))
  // Destructuring a mapped array gives values that may be undefined, so this narrows both for the
  // type checker.
  if (!hers || !his) throw new Error('Two people make Posts here.')
  await hers.making.pickUp(pageId, id)
  // Set directly in the store, as the test Pipeline's Posts are not made by hand to begin with.
  store.change(posts, { id }, { autonomy: 'manual' })
  await hers.steps.save(id, 1, 'words', DONE)

  const names = ['clip.json', 'cover.jpg', 'final.mp4', 'sheet.jpg']
  // Each file is written as a single dot, which is where the size of 1 comes from.
  const files = names.map(name => ({ path: `clip/${name}`, size: 1 }))
  const postFolder = await postFolderWith(Object.fromEntries(files.map(({ path }) => [path, '.'])))
  await hers.files.send({ postId: id, version: 1, stepId: 'clip', postFolder, files })
  // The upload is saved through a wrapper around the same source, which keeps it apart from the
  // words saved above.
  await uploadedPostSteps(hers.steps).save(id, 1, 'clip', { ...DONE, text: null, files })

  online.passTime(DAY_MS)
  expect(await his.making.carryOnPreview(pageId, id)).toMatchObject({ steps: [{ step: { id: 'clip' } }] })
  await his.making.takeOver(pageId, id, 'carry_on')
  expect(await onlineManualMaking(his.parts).read(id)).toMatchObject({ uploaded: true })
  await byHandOnline(his.steps).forgetUpload({ postId: id, version: 1 })
  // Only the upload was forgotten, so the words saved at the start are offered again.
  expect(await his.making.carryOnPreview(pageId, id)).toMatchObject({ steps: [{ step: { id: 'words' } }] })
})

// Each row holds a name, the error of the read, and the pauses expected before giving up. A
// retryable error is tried three times in all, with pauses of 5 and 30 seconds. A refusal gets no
// second try, and in the last row the read succeeds but the step's path is refused.
test.each([
  ['cannot be read for now', new LibraryCacheError('Away.', true), [5000, 30_000]],
  ['are not for this Computer', new LibraryCacheError('Refused.', false), []],
  ['lead out of the folder', undefined, []],
])('results that %s leave the Post to be made from its start', async (_, failure, expected) => {
  const waits: number[] = []
  const lines: string[] = []
  const postFolder = await postFolderWith({})
  const saved = { ...DONE, step: 'one', savedAt: '' }
  // The path points above the Post's folder, which only matters in the row where the read
  // succeeds.
  const one: Step = { ...STEP, kind: 'ai', id: 'one', name: 'One', writes: '../escape.txt' }
  // In the first row the last look for paid steps fails too and counts as none. That is why the
  // call gives undefined here and does not throw.
  const carried = await carryOnFromOnline(
    { postId: 'a', version: 1, steps: [one], postFolder, signal },
    {
      steps: { read: () => (failure ? Promise.reject(failure) : Promise.resolve([saved])) },
      clock: { ...clock, wait: async ms => void waits.push(ms) },
      log: line => lines.push(line),
    },
  )
  // The folder must still be empty, so that the Post can be made from its start in it.
  expect([carried, waits, await readdir(postFolder)]).toEqual([undefined, expected, []])
  expect(lines).toEqual([expect.stringMatching(/^Post a, Version 1: Vellora could not carry on/)])
})

// Covers a body that ends properly but is too small, and one whose connection is cut.
test('a download that comes short or breaks off leaves what was there', async () => {
  const { address } = await startTestService(({ route }, response) => {
    // Both answers send the 4 bytes of "half". The short one announces 4 and ends, so only the
    // listed size of 900 gives it away; the other announces 900 and is cut off after 20 ms.
    response.writeHead(200, { 'content-length': route.endsWith('short') ? 4 : 900 })
    response.write('half')
    if (route.endsWith('short')) response.end()
    else setTimeout(() => response.destroy(), 20)
    // The answer was already written by hand above, so there is none to return.
    return undefined
  })
  const folder = await postFolderWith({ 'video.mp4': 'the old one' })
  const { files } = sourcesOf(address, 'abc')
  const listed = { step: 'video', path: 'video.mp4', size: 900, expiresAt: '' }
  const to = join(folder, 'video.mp4')
  for (const [path, sentence] of [
    ['short', "video.mp4 came from the online service's storage as 4 bytes, not the 900 it should be."],
    [
      'broken',
      "Vellora could not download video.mp4 from the online service's storage. The download broke off. Try again.",
    ],
  ]) {
    const download = files.download({ ...listed, url: `${address}/${path}` }, to)
    await expect(download).rejects.toMatchObject({ message: sentence, retryable: true })
  }
  // A plain http address away from this computer is refused, and trying again would not change
  // that.
  const unsafe = files.download({ ...listed, url: 'http://storage.example/video.mp4' }, to)
  await expect(unsafe).rejects.toMatchObject({ retryable: false })
  // Just the old file is left, with no partial one beside it.
  expect(await readdir(folder)).toEqual(['video.mp4'])
  expect(await readFile(to, 'utf8')).toBe('the old one')
})

// Linux has a device that answers each write with "no space left", which stands in for a full
// disk.
test.runIf(process.platform === 'linux')(
  'a full disk is told as one, and leaves nothing behind',
  async () => {
    const { address } = await startTestService(() => ({ status: 200, json: 'a long video' }))
    const folder = await postFolderWith({})
    const to = join(folder, 'video.mp4')
    // The download is written to the name with `.part` first, so a link under that name leads its
    // bytes to the full device.
    await symlink('/dev/full', `${to}.part`)
    // As JSON, "a long video" has 12 characters and two quotes, so 14 is the right size and the
    // disk is the only thing to fail.
    const listed = { step: 'video', path: 'video.mp4', size: 14, url: `${address}/file`, expiresAt: '' }
    await expect(sourcesOf(address, 'abc').files.download(listed, to)).rejects.toMatchObject({
      message:
        "There is no room left on this computer's disk for video.mp4. Free some space, then try again.",
      tryAgainHelps: true,
    })
    // The link at the partial file's name is removed as well.
    expect(await readdir(folder)).toEqual([])
  },
)

// Reports are sent one at a time, and a newer event takes the place of the one that waits.
test('while one report is on its way only the last event waits, and trouble is logged once', async () => {
  const reports: StepBoundary[] = []
  const lines: string[] = []
  // Set anew by each report, so calling it ends the one that is on its way just then.
  let letGo = () => {}
  const listen = stepBoundaries({
    sendReport: async (_, report) => {
      reports.push(report)
      await new Promise<void>(resolve => {
        letGo = resolve
      })
      // Each report fails once it is let go, so two failures must lead to a single log line.
      throw new Error('no route')
    },
    past: { read: async () => [] },
    log: line => lines.push(line),
  })({ pageId: 'p', pipelineId: 'l', postId: 'a', version: 1 }, STEPS)
  // "one" is sent at once and hangs. "two" waits and is replaced by "three", and the events below
  // replace that in turn, so the second report is again about "two".
  for (const id of ['one', 'two', 'three']) listen(startOf(id))
  await expect.poll(() => reports.length).toBe(1)
  listen({ ...startOf('one'), phase: 'working' })
  for (const id of ['one', 'two']) listen(startOf(id))
  letGo()
  await expect.poll(() => reports.length).toBe(2)
  letGo()
  await expect.poll(() => lines.length).toBe(1)
  expect(reports.map(({ step }) => step.id)).toEqual(['one', 'two'])
})

/**
 * Stands below the test that uses it, which works because vitest runs a test's body only after the
 * whole module was evaluated.
 */
const STEPS = ['one', 'two', 'three'].map(id => ({ id, kind: 'ai', settings: {} }))

/**
 * The place is looked up in the list above: "two" gives position 1 of 3.
 */
function startOf(id: string): MakingProgress {
  const at = new Date().toISOString()
  const position = STEPS.findIndex(step => step.id === id)
  const step = { id, name: id, position, of: STEPS.length }
  return { postId: 'a', version: 1, step, phase: 'started', at, startedAt: at, activeMs: 0 }
}

/**
 * Everything one person's computer would use, signed in with that person's token. `parts` is
 * handed out too, so a test can build another source with the same session, for example with its
 * own `fetch`.
 */
function sourcesOf(baseUrl: string, token: string) {
  const parts = {
    service: onlineService({ baseUrl, timeoutMs: 5000 }),
    vault: { get: async () => token },
    allowLoopback: baseUrl,
  }
  return {
    parts,
    making: onlineMaking(parts),
    steps: onlinePostSteps(parts),
    past: onlinePastStepTimes(parts),
    files: onlineStepFiles(parts),
  }
}

/**
 * Notes the address of each PUT and then passes the request on, so the uploads still really
 * happen.
 */
function countPuts() {
  const puts: string[] = []
  const counted: typeof fetch = (url, request) => {
    if (request?.method === 'PUT') puts.push(String(url))
    return fetch(url, request)
  }
  return { puts, fetch: counted }
}

async function postFolderWith(files: Readonly<Record<string, string>>): Promise<string> {
  const folder = await mkdtemp(join(tmpdir(), 'vellora-post-'))
  // Registered before the files are written, so the folder is also removed when writing one of
  // them fails. It needs a running test, so the helper can't be called at module level.
  onTestFinished(() => rm(folder, { recursive: true, force: true }))
  for (const [path, text] of Object.entries(files)) {
    // The keys may hold folders, such as `video/frames/1.jpg`, which must exist before the file is
    // written.
    await mkdir(dirname(join(folder, path)), { recursive: true })
    await writeFile(join(folder, path), text)
  }
  return folder
}
