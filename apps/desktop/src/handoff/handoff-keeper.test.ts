import { existsSync } from 'node:fs'
import { mkdir, mkdtemp, readdir, readFile, rm, symlink, utimes, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { notifications } from '@vellora/online-service/domain/notifications.ts'
import { pipelines } from '@vellora/online-service/domain/pipelines.ts'
import { posts } from '@vellora/online-service/domain/posts/posts.ts'
import { livePipeline } from '@vellora/online-service/fixtures/test-pipelines.ts'
import { testService } from '@vellora/online-service/fixtures/test-service.ts'
import type { HandoffSetting } from '@vellora/records/footage/clip/handoff.ts'
import { expect, onTestFinished, test } from 'vitest'
import { NO_LINKS } from '../../testing/system-gaps.ts'
import { jsonFile } from '../files/json-file.ts'
import { signedInAt } from '../session/fixtures/test-service.ts'
import { testSession } from '../session/fixtures/test-session.ts'
import { clipVideoIn, clipVideoPath } from './clip-store.ts'
import { clipJson } from './fixtures/test-clips.ts'
import { createHandoffKeeper, type HandoffKeeperDeps } from './handoff-keeper.ts'
import { checkHandoffChange } from './handoff-setting.ts'
import { onlineHandoff } from './handoff-source.ts'

/** A keeper over a real folder and the real service. It has no setting until `choose`. */
async function handoff(perCheck = 10, settledMs = 0) {
  const { address, service, join: joinAs, makePage } = await testService()
  const person = joinAs('noa')
  const pageId = await makePage(person, 'Hollow Bakery')
  const userData = await mkdtemp(join(tmpdir(), 'vellora-handoff-'))
  onTestFinished(() => rm(userData, { recursive: true, force: true }))
  const folder = join(userData, 'Handoff')
  await mkdir(folder)
  const source = { ...onlineHandoff(signedInAt(address, person.token)) }
  const session = testSession()
  const log: string[] = []
  let setting: HandoffSetting | undefined
  const deps: HandoffKeeperDeps = {
    ...{ session, source, userData, perCheck, settledMs },
    setting: async () => setting,
    store: jsonFile(join(userData, 'handoff-clips.json')),
    logger: { warn: line => log.push(line) },
  }
  const keeper = createHandoffKeeper(deps)
  onTestFinished(keeper.stop)
  await keeper.checkNow()
  const { store } = service

  return {
    ...{ store, source, session, keeper, log, folder, userData },
    async choose() {
      const { id } = livePipeline(service, pageId, { madeFrom: 'clips' }).pipeline
      const chosen = (await source.clipPipelines()).find(({ pipelineId }) => pipelineId === id)
      setting = chosen && { ...chosen, folder }
      return id
    },
    async drop(name: string, files: Readonly<Record<string, string | null>> = {}) {
      await mkdir(join(folder, name), { recursive: true })
      for (const [file, text] of Object.entries({
        'clip.json': clipJson(name),
        'clip.mp4': 'video',
        ...files,
      })) {
        if (text !== null) await writeFile(join(folder, name, file), text)
      }
    },
    given: () => store.list(posts, {}, 'rowid').map(({ clip }) => clip?.id),
    news: () =>
      store.list(notifications, {}, 'rowid').map(({ event, detail, settled }) => [event, detail, settled]),
  }
}

const named = (day: number, id = 'a') => `2026-02-${day}_kick_mira_${id}`

test('the newest Clips go first, a few to a check, and what is no Clip folder is passed over', async () => {
  const { keeper, choose, drop, given, news, userData } = await handoff(2)
  await choose()
  await drop(named(11))
  await drop(named(12, 'z'), { 'clip.mp4': '' })
  await drop(named(12, 'a'), {
    'clip.json': `\uFEFF${clipJson(named(12), { created_at: '2026-02-12T22:00:00Z' })}`,
  })
  await drop(named(12, 'b'), {
    'clip.json': clipJson(named(12, 'b'), { created_at: '2026-02-12T21:00:00Z' }),
  })
  await drop(named(30))
  await keeper.checkNow()
  expect([given(), news()]).toEqual([[named(12), named(12, 'b')], []])
  await keeper.checkNow()
  await keeper.checkNow()
  expect(given()).toEqual([named(12), named(12, 'b'), named(11)])
  expect(news()).toEqual([['clip_refused', `${named(12, 'z')}: its clip.mp4 is empty.`, false]])
  expect(await readFile(clipVideoPath(userData, named(11)), 'utf8')).toBe('video')
})

test.skipIf(NO_LINKS)(
  'a Clip that cannot be opened waits, is logged once, and is taken when it can be',
  async () => {
    const { keeper, choose, drop, given, news, log, folder } = await handoff()
    await choose()
    await drop(named(11), { 'clip.json': null })
    const details = join(folder, named(11), 'clip.json')
    await symlink('clip.json', details)
    await keeper.checkNow()
    await keeper.checkNow()
    expect([given(), news(), log]).toEqual([
      [],
      [],
      [expect.stringMatching(/waits for the next check: ELOOP$/)],
    ])
    await rm(details)
    await drop(named(11))
    await keeper.checkNow()
    expect(given()).toEqual([named(11)])
  },
)

test('a Clip that is still being written waits, and one that was refused is taken once it is whole', async () => {
  const { keeper, choose, drop, given, news, folder } = await handoff(10, 60_000)
  await choose()
  const settle = async (name: string) => {
    const files = (await readdir(join(folder, name))).map(file => join(folder, name, file))
    for (const place of [...files, join(folder, name)]) await utimes(place, 0, 0)
  }
  await drop(named(11))
  await keeper.checkNow()
  expect([given(), news()]).toEqual([[], []])
  await settle(named(11))
  await drop(named(12), { 'clip.mp4': null })
  await settle(named(12))
  await keeper.checkNow()
  const refused = `${named(12)}: it has no clip.mp4.`
  expect([given(), news()]).toEqual([[named(11)], [['clip_refused', refused, false]]])
  await drop(named(12))
  await settle(named(12))
  await keeper.checkNow()
  expect([given(), news()]).toEqual([[named(11), named(12)], [['clip_refused', refused, true]]])
})

test('a Clip whose answer was lost is not given again, and a sign-out stops before the next', async () => {
  const { keeper, choose, drop, given, source, session } = await handoff()
  await choose()
  await Promise.all([drop(named(11)), drop(named(12))])
  const { takeClip } = source
  const sent: string[] = []
  source.takeClip = async (target, clip) => {
    sent.push(clip.id)
    await takeClip(target, clip)
    if (sent.length > 1) return
    session.signOut()
    throw new Error('The answer was lost.')
  }
  await keeper.checkNow()
  expect(given()).toEqual([named(12)])
  session.signIn()
  await keeper.checkNow()
  expect(sent).toEqual([named(12), named(11)])
})

test.each(['draft', 'paused', 'ended'] as const)(
  'the Clips of a Pipeline that is %s wait in their folder, and are taken once it is on',
  async state => {
    const { keeper, choose, drop, given, news, source, store, userData } = await handoff()
    const id = await choose()
    await drop(named(11))
    const turn = (to: typeof state | 'live') => store.change(pipelines, { id }, { state: to })
    turn(state)
    await keeper.checkNow()
    expect([given(), news(), existsSync(clipVideoPath(userData, named(11)))]).toEqual([[], [], false])
    expect(await source.clipPipelines()).toMatchObject([{ isOff: true }])
    turn('live')
    await keeper.checkNow()
    expect(given()).toEqual([named(11)])
  },
)

test('a missing folder and a Pipeline that is gone are each told once, and settled when they clear', async () => {
  const { keeper, choose, drop, given, news, folder, store } = await handoff()
  const id = await choose()
  await rm(folder, { recursive: true })
  await keeper.checkNow()
  await keeper.checkNow()
  expect(news()).toEqual([['clips_folder_missing', folder, false]])

  await drop(named(11))
  store.change(pipelines, { id }, { deletedAt: new Date().toISOString() })
  await keeper.checkNow()
  await keeper.checkNow()
  expect(news()).toEqual([
    ['clips_folder_missing', folder, true],
    ['clips_pipeline_gone', null, false],
  ])
  await choose()
  await keeper.checkNow()
  expect([given(), news()[1]]).toEqual([[named(11)], ['clips_pipeline_gone', null, true]])
})

test.each(['Handoff', '/a\0b', `/${'a'.repeat(1024)}`])(
  'a folder that is no usable path is refused (%#)',
  folder => {
    expect(checkHandoffChange({ folder, pageId: 'p', pipelineId: 'l' })).toEqual({ ok: false })
  },
)

test("a Clip's id cannot lead out of the clips folder", () => {
  expect(() => clipVideoIn('/clips', '2026-01-01_twitch_x/../../y_a1')).toThrow()
})
