import { randomUUID } from 'node:crypto'
import { existsSync } from 'node:fs'
import { join } from 'node:path'
import { bundledExampleRecipes } from '@vellora/examples/bundled-recipes.ts'
import type { Service } from '@vellora/online-service/base/service-context.ts'
import { createDemoMaker } from '@vellora/online-service/demo/maker.ts'
import { channels } from '@vellora/online-service/domain/channels.ts'
import { addIdea, waitingIdeas } from '@vellora/online-service/domain/ideas.ts'
import { lessonsOf, saveLesson } from '@vellora/online-service/domain/lessons.ts'
import { addFolder, assetsOf } from '@vellora/online-service/domain/library.ts'
import { memberAccess, pages } from '@vellora/online-service/domain/pages.ts'
import { invitations } from '@vellora/online-service/domain/people/invitations.ts'
import { people } from '@vellora/online-service/domain/people/people.ts'
import { computers } from '@vellora/online-service/domain/people/sessions.ts'
import {
  addPipeline,
  addRecipeVersion,
  currentRecipe,
  pipelines,
} from '@vellora/online-service/domain/pipelines.ts'
import { addPost } from '@vellora/online-service/domain/posts/post-slots.ts'
import { latestVersion, postChannels, posts } from '@vellora/online-service/domain/posts/posts.ts'
import type { AskedChange } from '@vellora/records/agent/changes/agent-changes.ts'
import { addDays, DAY_MS, dayInZone } from '@vellora/records/core/calendar-days.ts'
import { fieldsOf } from '@vellora/records/core/parsed.ts'
import { expect } from 'vitest'
import { readJsonFileNow } from '../../src/files/json-file.ts'
import { type AddonSite, listAddon, testEntry } from '../stand-ins/addons/addon-site.ts'
import { TORTURED_STEPS } from '../torture/tortured-recipe.ts'
import type { Vellora } from './launcher/launch.ts'

/** One change, from what the agent asks for to what shows in the data. */
export type ChangeRow = {
  readonly ask: { readonly action: AskedChange['action'] } & Readonly<Record<string, unknown>>
  readonly look: () => unknown
  /** What `look` gives after the press. */
  readonly seen: unknown
  /** The card promises Undo, after which `look` gives what it gave at first. */
  readonly undo?: true
  readonly before?: () => Promise<unknown>
  /** What the Member does elsewhere after the press. */
  readonly meanwhile?: () => Promise<unknown>
}

/** The demo's bakery, with Posts and a Manual Pipeline of this journey's own. */
export function bakeryOf(service: Service) {
  const { store, now } = service
  const found = <Row>(row: Row | undefined) => row ?? expect.unreachable('The demo has changed.')
  const page = found(store.find(pages, { name: 'Hollow Bakery' }))
  const [noa, amir, lina] = ['noa', 'amir', 'lina'].map(username => found(store.find(people, { username })))
  const cast = {
    noa: found(noa),
    amir: found(amir),
    lina: found(lina),
    bakery: page,
    garden: page,
    market: page,
  }
  const pipeline = (name: string) => found(store.find(pipelines, { name }))
  let slots = 0
  // Further off than the demo's own, and at a minute that no Cadence has.
  const post = (name = 'Bread in one line') =>
    addPost(service, pipeline(name), {
      slotAt: new Date(now() + 10 * DAY_MS + ++slots * 61_001).toISOString(),
    })
  return {
    ...cast,
    store,
    page,
    found,
    pipeline,
    post,
    maker: createDemoMaker(service, cast),
    inDays: (days: number) => addDays(dayInZone(now(), page.timeZone), days),
  }
}

/** In the order in which they are pressed; they are undone in the opposite one. */
export function changeRows(vellora: Vellora, site: AddonSite): readonly ChangeRow[] {
  return [
    ...manualRows(vellora),
    ...computerRows(vellora, site),
    ...postRows(vellora),
    ...pipelineRows(vellora),
    ...pageRows(vellora),
  ]
}

function manualRows(vellora: Vellora): readonly ChangeRow[] {
  const service = vellora.service.inside()
  const { store, page, noa, pipeline, post: newPost, maker } = bakeryOf(service)
  const given = {
    name: 'By hand',
    goal: 'A quote a day.',
    pictures: { from: 1, to: 1 },
    storyKind: 'picture',
  } as const
  const { channelIds } = pipeline('The baker explains')
  const { id } = addPipeline(service, {
    pageId: page.id,
    name: given.name,
    format: 'picture',
    autonomy: 'manual',
    state: 'live',
    channelIds,
  })
  // A quote picture with a paid step put in.
  const [quote, picture, ...rest] = bundledExampleRecipes('quote_picture', given).steps
  const schema = { type: 'object', properties: { narration: { type: 'string' } }, required: ['narration'] }
  const script = {
    id: 'script',
    name: 'Script',
    kind: 'ai',
    prompt: 'Write.',
    settings: { schema },
    reads: [],
    writes: 'script/script.json',
  }
  const voice = TORTURED_STEPS.find(step => step.id === 'voice')
  addRecipeVersion(service, {
    pipelineId: id,
    example: 'quote_picture',
    steps: [quote, picture, script, voice, ...rest],
  })
  const { id: post } = maker.pickUp(newPost(given.name), noa)
  const [here] = store.list(computers, { personId: noa.id }).slice(-1)
  store.change(posts, { id: post }, { computerId: here?.id })
  const inFolder = (file: string) => join(vellora.dataFolder, 'Posts', post, file)
  const made = (file: string) => ({ look: () => existsSync(inFolder(file)), seen: true })
  const goOn = { action: 'manual_making', post } as const
  const ok = (step: string): ChangeRow => ({
    ask: goOn,
    look: () => fieldsOf(readJsonFileNow(inFolder('manual.json'))).oked,
    seen: expect.arrayContaining([step]),
  })
  return [
    {
      ask: { action: 'manual_making_start', post },
      before: () => vellora.connectTool('elevenlabs'),
      ...made('quote/quote.json'),
    },
    ...['quote', 'picture', 'script'].map(ok),
    { ask: { action: 'manual_making_paid', post }, look: () => vellora.paidTools.sales().length, seen: 1 },
    ok('voice'),
    { ask: goOn, ...made('checks/report.json') },
    ...['checks', 'reel'].map(ok),
    {
      ask: { action: 'manual_making_finish', post },
      look: () => store.find(posts, { id: post })?.state,
      seen: 'scheduled',
    },
  ]
}

function computerRows(vellora: Vellora, site: AddonSite): readonly ChangeRow[] {
  const service = vellora.service.inside()
  const { page, pipeline } = bakeryOf(service)
  const entry = (id: string) => testEntry(id, { files: [site.file(`${id}.bin`, Buffer.alloc(1000, 1))] })
  const list = async (listed: ReturnType<typeof entry>) => {
    listAddon(service, site.signed(listed))
    await vellora.page.evaluate(() => window.vellora.addons.catalogue())
  }
  const earshot = entry('earshot')
  const version = async () => {
    const { installed } = await vellora.page.evaluate(() => window.vellora.addons.installs.state())
    return installed.find(({ id }) => id === earshot.id)?.version
  }
  const clips = { folder: vellora.homeFolder, pageId: page.id, pipelineId: pipeline('Best of the stream').id }
  const reels = () => pipeline('Bread in one line')
  return [
    {
      ask: { action: 'switch_autopilot_on', pipeline: reels().id },
      // Paused, so that Autopilot starts no Post.
      before: async () => service.store.change(pipelines, { id: reels().id }, { state: 'paused' }),
      look: () => reels().autonomy,
      seen: 'autopilot',
    },
    {
      // From here on nothing that a card sends back is made, which keeps the journey short.
      ask: { action: 'set_making_here', computer: { making_here: false } },
      async look() {
        const read = await vellora.page.evaluate(pageId => window.vellora.computers.read(pageId), page.id)
        return read.ok && read.value.find(({ isThis }) => isThis)?.making
      },
      seen: false,
      undo: true,
    },
    {
      ask: {
        action: 'change_computer_settings',
        computer: { look: 'dark', library_layout: 'list', clip_pipeline: null },
      },
      async before() {
        const changed = vellora.page.evaluate(
          setting => window.vellora.settings.changeHandoff(setting),
          clips,
        )
        expect(await changed).toMatchObject({ ok: true })
      },
      look: () =>
        vellora.page.evaluate(() =>
          Promise.all([window.vellora.settings.computer(), window.vellora.settings.handoff()]),
        ),
      seen: [{ value: { look: 'dark', libraryLayout: 'list' } }, { value: { setting: null } }],
      undo: true,
    },
    {
      ask: { action: 'install_addon', addon: earshot.id },
      before: () => list(earshot),
      look: version,
      seen: earshot.version,
      undo: true,
    },
    {
      ask: { action: 'update_addon', addon: earshot.id },
      before: () => list({ ...earshot, version: '99.0' }),
      look: version,
      seen: '99.0',
    },
    { ask: { action: 'remove_addon', addon: earshot.id }, look: version, seen: undefined, undo: true },
  ]
}

function postRows(vellora: Vellora): readonly ChangeRow[] {
  const { store, noa, found, post, maker, inDays } = bakeryOf(vellora.service.inside())
  const stateOf = (id: string) => () => store.find(posts, { id })?.state
  const timesOf = (postId: string) => () => [
    store.find(posts, { id: postId })?.publishAt,
    ...store.list(postChannels, { postId }).map(({ publishAt }) => publishAt),
  ]
  const fix = {
    id: randomUUID(),
    why: 'no_time',
    voice: false,
    reason: null,
    started: false,
    problems: [{ check: 1, problem: 'Too small.', where: null }],
  } as const
  const failing = {
    checks: [1, 2, 3, 4, 5].map(check =>
      check === 1 ? { passed: false, reason: 'Too small.' } : { passed: true, reason: null },
    ),
    fix,
  }
  const { id: waiting } = maker.make(post())
  const { id: edited } = maker.make(post())
  const { id: redone } = maker.make(post())
  const { id: fixed } = maker.make(post(), noa, failing)
  const { id: moved } = maker.approve(post())
  const { id: pulled } = maker.approve(post())
  const { id: posted } = maker.approve(post('New on the menu'))
  const { id: costly } = found(store.find(posts, { state: 'waiting_for_cost_approval' }))
  const [day, otherDay] = [inDays(20), inDays(21)]
  const on = (when: string) => expect.stringContaining(when)
  return [
    { ask: { action: 'approve_post', post: waiting, version: 1 }, look: stateOf(waiting), seen: 'scheduled' },
    { ask: { action: 'post_now', post: posted, version: 1 }, look: stateOf(posted), seen: 'published' },
    {
      ask: { action: 'redo_post', post: redone, version: 1, note: 'Make the words larger.' },
      look: stateOf(redone),
      seen: 'changes_requested',
    },
    {
      ask: {
        action: 'edit_caption',
        post: edited,
        version: 1,
        platform: 'instagram',
        caption: 'Warm at seven.',
      },
      look: () => latestVersion(store, edited)?.editedCaptions,
      seen: { instagram: 'Warm at seven.' },
      undo: true,
    },
    {
      ask: { action: 'fix_post', post: fixed, version: 1 },
      look: stateOf(fixed),
      seen: expect.stringMatching(/changes_requested|creating/),
    },
    { ask: { action: 'ok_cost', post: costly }, look: stateOf(costly), seen: 'creating' },
    {
      ask: { action: 'move_post', post: moved, day, time: '12:00' },
      look: timesOf(moved),
      seen: expect.arrayContaining([on(day)]),
      undo: true,
    },
    {
      ask: { action: 'move_channel_time', post: moved, platform: 'facebook', day: otherDay, time: '12:00' },
      look: timesOf(moved),
      seen: expect.arrayContaining([on(day), on(otherDay)]),
      undo: true,
    },
    { ask: { action: 'pull_back_post', post: pulled }, look: stateOf(pulled), seen: 'needs_approval' },
    {
      ask: { action: 'delete_post', post: pulled },
      look: () => Boolean(store.find(posts, { id: pulled })?.deleted),
      seen: true,
    },
  ]
}

function pipelineRows(vellora: Vellora): readonly ChangeRow[] {
  const service = vellora.service.inside()
  const { store, noa, pipeline: named } = bakeryOf(service)
  const NAME = 'Summer breads'
  const { id: pipeline } = named(NAME)
  const [rye, spelt] = ['Rye', 'Spelt', 'Oats'].map(
    text => addIdea(service, { pipelineId: pipeline, text, addedBy: noa.id }).id,
  )
  const [kept, dropped] = ['Name the flour', 'End without a question'].map(text => {
    saveLesson(service, pipeline, { key: `added ${text}`, text, origin: 'added' })
    return lessonsOf(store, pipeline).at(-1)?.id
  })
  const ideas = () => waitingIdeas(service, pipeline).map(({ text }) => text)
  const lessons = () => lessonsOf(store, pipeline).map(({ lesson }) => lesson.text)
  const state = (name: string) => ({ pipeline: named(name).id, look: () => named(name).state })
  const [live, paused, tested] = [state('Fresh now'), state(NAME), state('Crumb close-ups')]
  const cadence = [{ period: 'day', time: '06:40', channelTimes: [] }]
  const lesson = (set: object, ...seen: string[]): ChangeRow => ({
    ask: { action: 'edit_lessons', pipeline, set },
    look: lessons,
    seen,
    undo: true,
  })
  return [
    {
      ask: { action: 'pause_pipeline', pipeline: live.pipeline },
      look: live.look,
      seen: 'paused',
      undo: true,
    },
    {
      ask: { action: 'save_cadence', pipeline, set: { cadence } },
      look: () => named(NAME).cadence,
      seen: cadence,
      undo: true,
    },
    {
      ask: { action: 'change_pipeline_settings', pipeline, set: { autonomy: 'manual', alsoStory: true } },
      look: () => [named(NAME).autonomy, named(NAME).alsoStory],
      seen: ['manual', true],
      undo: true,
    },
    {
      ask: { action: 'add_idea', pipeline, set: { text: 'Barley' } },
      look: ideas,
      seen: ['Rye', 'Spelt', 'Oats', 'Barley'],
      undo: true,
    },
    {
      ask: { action: 'move_idea', pipeline, set: { idea: rye, place: 3 } },
      look: ideas,
      seen: ['Spelt', 'Oats', 'Rye', 'Barley'],
      undo: true,
    },
    {
      ask: { action: 'remove_idea', pipeline, set: { idea: spelt } },
      look: ideas,
      seen: ['Oats', 'Rye', 'Barley'],
      undo: true,
    },
    lesson({ edit: 'add', text: 'Speak slowly' }, 'Name the flour', 'End without a question', 'Speak slowly'),
    lesson(
      { edit: 'reword', lesson: kept, text: 'Name the mill' },
      'Name the mill',
      'End without a question',
      'Speak slowly',
    ),
    lesson({ edit: 'remove', lesson: dropped }, 'Name the mill', 'Speak slowly'),
    {
      ask: {
        action: 'change_recipe_in_words',
        pipeline,
        set: { words: 'Put the words at the top', part: 'words', choice: 'top' },
      },
      look: () => currentRecipe(store, pipeline)?.blueprint !== null,
      seen: true,
      undo: true,
    },
    { ask: { action: 'resume_pipeline', pipeline }, look: paused.look, seen: 'live', undo: true },
    { ask: { action: 'go_live', pipeline: tested.pipeline }, look: tested.look, seen: 'live' },
  ]
}

function pageRows(vellora: Vellora): readonly ChangeRow[] {
  const service = vellora.service.inside()
  const { store, page, amir, lina, found } = bakeryOf(service)
  const pageId = page.id
  const pageNow = () => found(store.find(pages, { id: pageId }))
  const folder = addFolder(store, pageId, 'Moved').id
  const [deleted, ...assets] = assetsOf(store, pageId)
    .slice(-4)
    .map(({ id }) => id)
  const foldersOf = (ids: readonly unknown[]) => () =>
    assetsOf(store, pageId).flatMap(({ id, folderId }) => (ids.includes(id) ? folderId : []))
  const waits = (email: string) => () => store.find(invitations, { pageId, email, ended: null }) !== undefined
  const lapsed = () => found(store.find(invitations, { pageId, email: 'tomer@example.com' }))
  const access = (personId: string) => () => memberAccess(service, pageId, personId)
  const youtube = found(store.find(channels, { pageId, platform: 'youtube' })).id
  const youtubes = () => store.count(channels, { pageId, platform: 'youtube', state: 'connected' })
  return [
    {
      ask: { action: 'move_asset', assets, folder },
      look: foldersOf(assets),
      seen: [folder, folder, folder],
      undo: true,
    },
    { ask: { action: 'delete_asset', asset: deleted }, look: foldersOf([deleted]), seen: [] },
    {
      ask: { action: 'change_page', name: 'Full Bakery', colour: 'Berry' },
      look: () => [pageNow().name, pageNow().colour],
      seen: ['Full Bakery', '#a8326b'],
      undo: true,
    },
    { ask: { action: 'remove_page_logo' }, look: () => pageNow().logo, seen: null },
    { ask: { action: 'disconnect_channel', channel: youtube }, look: youtubes, seen: 0 },
    {
      ask: { action: 'connect_channel', platform: 'youtube' },
      meanwhile: async () =>
        fetch(await vellora.openedAddress(), {
          method: 'POST',
          body: new URLSearchParams({ name: 'Bakes', account: 'posts' }),
        }),
      look: youtubes,
      seen: 1,
    },
    // The Page is full until somebody has gone.
    { ask: { action: 'remove_member', who: amir.id }, look: access(amir.id), seen: undefined },
    {
      ask: { action: 'resend_invitation', who: lapsed().id },
      look: () => lapsed().resentAt,
      seen: expect.any(String),
    },
    { ask: { action: 'cancel_invitation', who: lapsed().id }, look: waits('tomer@example.com'), seen: false },
    {
      ask: { action: 'invite_member', who: 'gil@example.com', access: 'editor' },
      look: waits('gil@example.com'),
      seen: true,
      undo: true,
    },
    {
      ask: { action: 'change_access', who: lina.id, access: 'editor' },
      look: access(lina.id),
      seen: 'editor',
      undo: true,
    },
  ]
}
