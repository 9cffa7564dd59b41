/*
 * Drives a launched Vellora from the sign-up to the Stats, and then checks what the run has left
 * behind. The stages share one `Road`: the launched app with its language, a strict translator and
 * a picture taker. A stage begins on the screen where the one before it ended, so their order is
 * fixed. Tokens are collected from before the launch until after the quit, when the processes and
 * folders are searched.
 */
import { subscribe, unsubscribe } from 'node:diagnostics_channel'
import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { HEBREW } from '@vellora/hebrew/he.ts'
import { posts } from '@vellora/online-service/domain/posts/posts.ts'
import { entryWords } from '@vellora/records/actions/action-list.ts'
import { HOUR_MS } from '@vellora/records/core/calendar-days.ts'
import { fieldsOf } from '@vellora/records/core/parsed.ts'
import { type Language, spokenIn } from '@vellora/records/core/words.ts'
import { expect } from 'vitest'
import { NO_PROCESS_LIST } from '../system-gaps.ts'
import { runningProcesses } from '../torture/process-list.ts'
import { button, logInInBrowser, PASSWORD, section, signUp, type Translate } from './first-steps.ts'
import { launchVellora } from './journey.ts'
import { latinTexts, noteLatinTexts } from './latin-texts.ts'
import type { Vellora } from './launcher/launch.ts'

const SONG = join(import.meta.dirname, '../media/song-140bpm.mp3')
/**
 * Twenty minutes, for the steps that wait on long work: 1,200,000 ms / 60,000 = 20.
 */
const WHILE_DRAWING = { timeout: 1_200_000 }

type Wishes = {
  readonly language: Language
  readonly look: 'light' | 'dark'
  readonly page: string
  /** What the agent is asked for. */
  readonly wish: string
  /**
   * The start of an answer's label, already in the interface's language. It goes into a regular
   * expression as it is, so it must hold no special characters.
   */
  readonly daily: string
}

type Road = Vellora & {
  readonly language: Language
  readonly t: Translate
  readonly see: (stage: string) => Promise<unknown>
}

/** From the sign-up to the Stats of a first Post, as a person who is new to Vellora goes. */
export async function goTheWholeRoad({ language, look, page: pageName, wish, daily }: Wishes) {
  // Listens before the launch, so that the tokens of the app's earliest requests are caught too.
  const tokens = collectTokens()
  let before: readonly string[] = []
  const vellora = await launchVellora({
    ...{ language, look, size: { width: 1440, height: 900 } },
    // Notes which processes already name the home folder, so that the check after the quit blames
    // only those that came later.
    prepare({ homeFolder }) {
      before = processesOf(homeFolder)
    },
  })
  const { page, homeFolder, dataFolder, aiFolder, service } = vellora
  const t = translator(language)
  const see = (stage: string) => vellora.picture(`whole-road-${language}-${stage}`)
  const road = { ...vellora, page, language, t, see }
  await noteLatinTexts(page)

  await signUp(vellora, 'ana', t)
  await makePage(road, pageName)
  await planPipeline(road, wish, daily)
  await buildAndGoLive(road)
  await makePost(road)
  await publish(road)
  await readStats(road)
  // In English nearly any text is Latin, so the search says something only in Hebrew.
  if (language === 'he') expect(await latinTexts(page, MEANT_TO_STAY_LATIN)).toEqual([])

  await vellora.quit()
  // Polled, because a process may take a moment to end after the quit. An entry is a pid with its
  // command, so a number that was reused for another command still counts as new.
  await expect.poll(() => processesOf(homeFolder).filter(left => !before.includes(left))).toEqual([])
  const secrets = [PASSWORD, ...tokens.take()]
  // The password alone makes one. Without this line, a run that caught no token would pass the
  // search below without having looked for any.
  expect(secrets.length).toBeGreaterThan(1)
  expect([dataFolder, homeFolder, aiFolder, service.dataFolder].flatMap(filesContaining(secrets))).toEqual([])
}

/**
 * What may stay in Latin letters on a Hebrew screen. The pattern built from the time zone takes
 * what follows the last slash, with spaces for underscores: America/New_York gives "New York".
 */
const MEANT_TO_STAY_LATIN = [
  // Products, and what they call their plans, models and formats.
  /Vellora|Claude( Code)?|Codex|ChatGPT|Opus|Pro\b|HyperFrames|Snipwell/g,
  /YouTube|Facebook|Instagram|TikTok|Google|Short\b|\bX\b/g,
  /\b(AI|API|KB|UTC|v\d+|[\d.]+K)\b/g,
  // A key.
  /Ctrl\+Z/g,
  // Time zones, such as Europe/Berlin, and the city of this one.
  /\b[A-Z]\w+\/\w+/g,
  new RegExp(Intl.DateTimeFormat().resolvedOptions().timeZone.replace(/.*\//, '').replaceAll('_', ' '), 'g'),
  // What the person typed or chose, and what shows how to type it.
  /\S+@\S+|\bana\b|\bA\b|yourname|juniper\.bakes|song-140bpm\.mp3/g,
]

async function makePage(road: Road, name: string) {
  const { page, t, see } = road
  await see('ai-accounts')
  await button(page, t('Continue')).click()
  await page.getByLabel(t('Page name')).fill(name)
  await see('page')
  await button(page, t('Make Page')).click()
  const instagram = page.getByRole('listitem', { name: 'Instagram' })
  await button(instagram, t('Connect')).click()
  await logInInBrowser(road, 'juniper.bakes')
  // The login takes place in the browser, so the account's name in this row is the sign that the
  // connection has come back to the app.
  await instagram.getByText('juniper.bakes').waitFor()
  await see('channels')
  await button(page, t('Continue')).click()
  await page.getByLabel(t('What should this Page post?')).waitFor()
  await see('first-pipeline')
  await button(page, t('Skip for now')).click()
  await section(page, 'home').waitFor()
  await see('home-new')
}

/** The agent refuses a Reel with music until the Library holds a song. */
async function planPipeline(road: Road, wish: string, daily: string) {
  const { page, t, see } = road
  const panel = page.locator('#agent-chat')
  await section(page, 'pipelines').click()
  await button(page, t('New Pipeline')).first().click()
  await panel.getByLabel(t('Message the agent')).fill(wish)
  await see('agent')
  await button(panel, t('Send')).click()
  await panel.getByRole('radio').first().click()
  // Matches the beginning of the label, so a button that says more after these words is found too.
  await button(panel, new RegExp(`^${daily}`)).click()
  await see('questions')
  await button(panel, t('Send answers')).click()
  // This approval is meant to fail, as the Library is still empty. The alert below shows the
  // refusal.
  await button(panel, t('Looks good')).click()
  await panel.getByRole('alert').waitFor()
  await see('refused')

  await section(page, 'library').click()
  await road.drop(page.getByText(t('The Library is empty')), [SONG])
  // Pressed twice, as by a hasty person. The wait below accepts one match, so a song listed twice
  // would fail it.
  await button(page, t('Upload')).dblclick()
  await page.getByText('song-140bpm.mp3').waitFor()
  await see('library')
  // Approves the same plan once more from the Library's screen, where the chat panel is still
  // open. Now there is a song, and the plan goes through.
  await button(panel, t('Looks good')).click()
  await button(panel.locator('.pipeline-strip'), t('Open')).click()
}

async function buildAndGoLive({ page, language, t, see }: Road) {
  // The label comes from the list of actions and not from `t`, so it is read inside `spokenIn` to
  // get it in this run's language.
  const turnOn = spokenIn(language, () => entryWords('go_live').button)
  const overview = page.locator('.overview')
  await overview.waitFor()
  await see('building')
  // The click itself waits until the button is there and can be pressed, so the long timeout
  // covers the building.
  await button(overview, t('Looks good')).click(WHILE_DRAWING)
  await button(overview, t('Get it ready')).waitFor()
  await see('built')
  await button(overview, t('Get it ready')).click()
  await see('cost')
  await button(page.getByRole('dialog'), turnOn).click()
  await overview.getByRole('region', { name: t('Next Slots') }).waitFor(WHILE_DRAWING)
  await see('live')
}

/** Of the second Slot: the first may come at any moment. */
async function makePost({ page, language, t, see }: Road) {
  const approve = spokenIn(language, () => entryWords('approve_post').button)
  const sheet = page.locator('.ps-sheet')
  await page
    .getByRole('region', { name: t('Next Slots') })
    .getByRole('button')
    .nth(1)
    .click()
  await see('unclaimed')
  await button(sheet, t('Pick up')).click()
  await button(page, t('OK, pick up')).click()
  await see('creating')
  // Approval can be pressed only once the Post is made, hence the long timeout here as well.
  await button(sheet, approve).click(WHILE_DRAWING)
  await see('approved')
}

async function publish({ page, service, t, see }: Road) {
  const { store } = service.inside()
  // The approval in the window and the service's record of it are not one step, so the record is
  // polled for. The poll gives no value back, and the next line reads the Post again.
  await expect.poll(() => store.find(posts, { state: 'scheduled' })).toBeDefined()
  const { slotAt } = store.find(posts, { state: 'scheduled' }) ?? expect.unreachable()
  // Moves the service's time to one minute past the Slot, since HOUR_MS / 60 is a minute. For a
  // Slot three hours ahead, 3 h 1 min pass.
  await service.passTime(Date.parse(slotAt) - Date.now() + HOUR_MS / 60)
  const sheet = page.locator('.ps-sheet')
  await sheet.getByText(t('Published')).first().waitFor()
  await see('published')
  await button(sheet, t('Close')).click()
  // The platforms are first asked for their numbers after an hour.
  await service.passTime(2 * HOUR_MS)
}

async function readStats({ page, see }: Road) {
  await section(page, 'stats').click()
  const row = page.locator('.st-row')
  await row.waitFor()
  await see('stats')
  // The first cell has to begin with a digit from 1 to 9: "1.2K" passes, while "0" or an empty
  // cell fails.
  expect(await row.getByRole('cell').first().innerText()).toMatch(/^[1-9]/)
  await section(page, 'home').click()
  await see('home')
}

/** Not through `t`, which answers in English where a text has no Hebrew. */
function translator(language: Language): Translate {
  return english => {
    const words = language === 'en' ? english : HEBREW[english]
    // A text without Hebrew stops the test here and is named, instead of ending in a locator that
    // finds nothing.
    return typeof words === 'string' ? words : expect.unreachable(`"${english}" has no Hebrew text.`)
  }
}

/** Every token that a request brings to a server of this process. */
function collectTokens() {
  const tokens = new Set<string>()
  const note = (message: unknown) => {
    const { authorization } = fieldsOf(fieldsOf(fieldsOf(message).request).headers)
    // Kept without its scheme, so "Bearer abc" becomes "abc": a file could hold the token without
    // that word. The set drops repeats.
    if (typeof authorization === 'string') tokens.add(authorization.replace(/^Bearer /, ''))
  }
  // Node announces on this channel the requests that its HTTP servers in this process receive, so
  // the servers need no change.
  subscribe('http.server.request.start', note)
  return {
    take() {
      // Needs the very function that was subscribed, which is why `note` has a name.
      unsubscribe('http.server.request.start', note)
      return [...tokens]
    },
  }
}

/**
 * Takes the secrets first and returns a function of a folder, which `flatMap` can call for one
 * folder after another.
 */
function filesContaining(secrets: readonly string[]): (folder: string) => readonly string[] {
  return folder =>
    readdirSync(folder, { recursive: true, withFileTypes: true })
      .filter(entry => entry.isFile())
      .map(entry => join(entry.parentPath, entry.name))
      .filter(path => {
        // Read as bytes, so that databases and other binary files are searched as well as texts.
        const content = readFileSync(path)
        return secrets.some(secret => content.includes(secret))
      })
}

/** With their commands. The session bus starts at-spi for any browser, and ends it. */
function processesOf(homeFolder: string): readonly string[] {
  // Where processes cannot be listed, the lists before and after are both empty, and the check
  // passes.
  if (NO_PROCESS_LIST) return []
  // The filter sees the whole command. Only the returned text is cut to 100 characters, which
  // keeps a failure readable.
  return runningProcesses()
    .filter(({ line }) => line.includes(homeFolder) && !line.includes('/at-spi-bus-launcher '))
    .map(({ pid, line }) => `${pid} ${line.slice(0, 100)}`)
}
