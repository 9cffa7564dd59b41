import { execFile } from 'node:child_process'
import { lutimes, mkdir, open, readdir, rm, symlink, utimes, writeFile } from 'node:fs/promises'
import { basename, join } from 'node:path'
import { promisify } from 'node:util'
import { addChannel } from '@vellora/online-service/domain/channels.ts'
import { notifications } from '@vellora/online-service/domain/notifications.ts'
import { pages } from '@vellora/online-service/domain/pages.ts'
import { addPipeline } from '@vellora/online-service/domain/pipelines.ts'
import { nextFreeSlot } from '@vellora/online-service/domain/posts/post-slots.ts'
import { latestVersion, posts } from '@vellora/online-service/domain/posts/posts.ts'
import { clockInZone, HOUR_MS } from '@vellora/records/core/calendar-days.ts'
import { expect, test } from 'vitest'
import { clipJson } from '../../src/handoff/fixtures/test-clips.ts'
import { argv } from '../../src/programs/argv.ts'
import { speak } from '../stand-ins/engines/speaking.ts'
import { launchVellora } from './journey.ts'
import { until } from './launcher/until.ts'
import { MAKING_MS } from './unattended.ts'

const GOOD = '2026-03-02_twitch_mira_a1'
const BAD = '2026-03-01_kick_mira_b2'
const LOCKED = '2026-03-01_youtube_mira_c3'

/** Libuv's flag for a file that nobody else may open, which only Windows has. */
const ALONE = 0x1000_0000

/** Returns what takes the locked file away. */
async function fillHandoffFolder(folder: string, scratch: string): Promise<() => Promise<void>> {
  for (const name of [GOOD, BAD, LOCKED]) await mkdir(join(folder, name), { recursive: true })
  for (const name of [GOOD, BAD]) await writeFile(join(folder, name, 'clip.json'), clipJson(name))
  const voice = join(scratch, 'voice.wav')
  await speak('I did not see that one coming at all', voice)
  const args = argv`-v error -f lavfi -i testsrc2=size=640x360:rate=24:duration=3.5 -i ${voice} -af apad -t 3.5
    -preset ultrafast ${join(folder, GOOD, 'clip.mp4')}`
  await promisify(execFile)('ffmpeg', args)
  const removeLocked = await lockedFile(join(folder, LOCKED, 'clip.json'))
  for (const name of [GOOD, BAD, LOCKED]) await settle(join(folder, name))
  return removeLocked
}

/** Makes a file that nobody can open, whoever runs the test. Returns what removes it. */
async function lockedFile(path: string): Promise<() => Promise<void>> {
  if (process.platform !== 'win32') {
    // A link to itself.
    await symlink(basename(path), path)
    return () => rm(path)
  }
  await writeFile(path, '')
  const lock = await open(path, ALONE)
  return () => lock.close().then(() => rm(path))
}

/** As if nothing in a Clip's folder had changed for long, after which it is taken. */
async function settle(folder: string) {
  for (const name of await readdir(folder)) await lutimes(join(folder, name), 0, 0)
  await utimes(folder, 0, 0)
}

test('a Clip goes from the Handoff folder to its Slot once; a bad one is refused once and a locked one waits', async () => {
  const vellora = await launchVellora({ as: 'noa' })
  let { page } = vellora
  const service = vellora.service.inside()
  const { store } = service
  const { id: pageId = '', timeZone = 'UTC' } = store.find(pages, { name: 'Hollow Bakery' }) ?? {}
  const { time } = clockInZone(new Date(service.now() + 6 * HOUR_MS).toISOString(), timeZone)
  const pipeline = addPipeline(service, {
    pageId,
    name: 'Stream moments',
    state: 'live',
    madeFrom: 'clips',
    channelIds: [addChannel(service, { pageId, platform: 'instagram', name: 'moments' }).id],
    cadence: [{ period: 'day', time, channelTimes: [] }],
  })
  const folder = join(vellora.homeFolder, 'Handoff')
  const removeLocked = await fillHandoffFolder(folder, vellora.homeFolder)
  const clipPosts = () => store.list(posts, { pipelineId: pipeline.id })
  const allRefused = () => store.list(notifications, { event: 'clip_refused' })
  const earlier = new Set(allRefused().map(({ id }) => id))
  const refused = () => allRefused().filter(({ id }) => !earlier.has(id))
  const refusals = () => [...new Set(refused().map(({ detail }) => detail))]

  await page.locator('[data-section=settings]').click()
  await page.getByRole('tab', { name: 'This computer' }).click()
  await page.locator('[data-part=clips]').getByText('No Clips are taken on this computer.').click()
  const sheet = page.getByRole('dialog', { name: 'Clips from Snipwell' })
  await sheet.getByText('Stream moments').click()
  await sheet.getByText('Choose the Handoff folder.').waitFor()
  await sheet.getByRole('button', { name: 'Choose folder' }).click()
  await vellora.dialog.open(folder)
  await sheet.getByText(/^Clips in this folder will go to/).waitFor()
  await vellora.picture('clips-sheet')
  await sheet.getByRole('button', { name: 'Save' }).click()
  await page
    .locator('[data-part=clips]')
    .getByText(/^Clips go to .Stream moments/)
    .waitFor()
  await until('the refusal', () => refusals().length > 0)
  expect([clipPosts().map(({ clip }) => clip?.id), refusals()]).toEqual([
    [GOOD],
    [`${BAD}: it has no clip.mp4.`],
  ])

  await page.evaluate(() => window.vellora.guides.keep({ seen: [], showOnNewScreens: false }))

  // Killed before it could note what it had handled. Meanwhile the locked folder turns out to be a bad one.
  await vellora.kill()
  await rm(join(vellora.dataFolder, 'handoff-clips.json'))
  await removeLocked()
  await settle(join(folder, LOCKED))
  page = await vellora.restart()
  await until('the second refusal', () => refusals().includes(`${LOCKED}: it has no clip.json.`))
  const post = await until('the Post', () => clipPosts().find(({ state }) => state !== 'creating'), MAKING_MS)
  const version = latestVersion(store, post.id)
  expect([post.state, post.failure, version?.checks?.filter(({ passed }) => !passed)]).toEqual([
    'needs_approval',
    null,
    [],
  ])
  expect([version?.extras.clipFraming, version?.captions.instagram]).toEqual([
    'stacked_given',
    expect.stringContaining('Mira on Twitch'),
  ])
  expect([clipPosts().length, refused().length]).toEqual([1, 4])
  expect(await readdir(folder)).toHaveLength(3)

  const slot = nextFreeSlot(service, pipeline, post.id)?.at
  await page.locator('[data-section=home]').click()
  const card = page.locator(`[data-slide="${post.id}"]`)
  await card.getByText(/^Next free Slot: /).waitFor()
  await card.scrollIntoViewIfNeeded()
  await vellora.picture('clips-home')
  await card.getByRole('button', { name: 'Approve', exact: true }).click()
  await page.getByRole('dialog').getByText('See the moment').waitFor()
  await vellora.picture('clips-post')
  await page
    .getByRole('dialog')
    .getByRole('button', { name: /^Approve(?! and post)/ })
    .click()
  await expect.poll(clipPosts).toMatchObject([{ state: 'scheduled', slotAt: slot }])
})
