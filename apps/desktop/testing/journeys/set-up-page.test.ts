import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { plainPng } from '@vellora/online-service/base/plain-png.ts'
import { channels } from '@vellora/online-service/domain/channels.ts'
import { pages } from '@vellora/online-service/domain/pages.ts'
import { pipelines } from '@vellora/online-service/domain/pipelines.ts'
import type { Locator, Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { setAiBehaviour } from '../stand-ins/ai/behaviour.ts'
import { button, logInInBrowser, section, signUp } from './first-steps.ts'
import { launchVellora } from './journey.ts'
import type { Vellora } from './launcher/launch.ts'

const SVG_LOGO =
  '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 30 20"><path d="M0 0h30v20H0z" fill="#f3d9a4"/><circle cx="15" cy="10" r="6" fill="#8a5300"/></svg>'

test('a person sets up a Page in the wizard, and runs it together with a second person', async () => {
  const ana = await launchVellora({
    prepare: ({ aiFolder }) => setAiBehaviour(aiFolder, { claude: 'signed_out' }),
  })
  const { service } = ana
  await signUp(ana, 'ana')

  await button(ana.page, 'Skip').click()
  await makePageWithLogo(ana)
  await connectTwoChannels(ana)
  // The wizard carries on where it was, with what was typed in it.
  await goal(ana.page).fill('one loaf')
  await ana.page.waitForTimeout(1500)
  await ana.kill()
  const page = await ana.restart()
  await expect.poll(() => goal(page).inputValue()).toBe('one loaf')
  await makeFirstPipeline(ana)
  const [pipeline, ...twice] = service.inside().store.list(pipelines, {})
  expect([twice, service.inside().store.count(pages, {})]).toEqual([[], 1])
  expect(pipeline).toMatchObject({ name: 'One loaf a day', state: 'draft' })
  expect(pipeline?.channelIds).toHaveLength(2)
  await page.locator('.page-area img').waitFor()

  await reconnectAndDisconnect(ana)

  const ben = await launchVellora({ service })
  await signUp(ben, 'ben')
  await section(page, 'members').click()
  await invite(ana, '@Ben ')
  await page.getByText('@ben finds it in their bell.').waitFor()
  await ana.picture('members-invitation')
  await button(ben.page, 'Continue').click()
  await button(ben.page, 'Accept and join').waitFor()
  await ben.picture('wizard-join')
  await pressTwice(button(ben.page, 'Accept and join'))
  await switcher(ben.page, 'Juniper Bakehouse', 'Editor').waitFor()
  expect(await section(ben.page, 'page_settings').count()).toBe(0)

  // Each sees what the other does, without asking.
  await page
    .locator('.members-list')
    .getByRole('button', { name: /Editor/ })
    .click()
  await button(page, 'Viewer').click()
  await switcher(ben.page, 'Juniper Bakehouse', 'Viewer').waitFor()
  await button(page, 'Undo').click()
  await switcher(ben.page, 'Juniper Bakehouse', 'Editor').waitFor()
  await button(page, 'Manager').click()
  await ana.picture('members')

  await renameWhileServiceGoes(ana, ben)

  // Access is taken away while the screen that needs it is open.
  await section(page, 'members').click()
  await page.locator('.members-list').getByRole('button', { name: /@ben/ }).click()
  await button(page, 'Viewer').click()
  await ben.page.getByText('Only a Manager can open Page settings').waitFor()
  await section(ben.page, 'members').click()
  await ben.page.getByText('Only Managers invite people and change access. Managers here: @ana.').waitFor()
  expect(await button(ben.page, 'Invite').count()).toBe(0)
  await button(ben.page, 'Leave Juniper & Rye').click()
  await button(ben.page, 'Leave').click()
  await ben.page.getByText('You left the Page').waitFor()
  await page.locator('.members-list').getByText('@ben').waitFor({ state: 'detached' })

  await invite(ana, 'ben')
  await page.getByText('@ben finds it in their bell.').waitFor()
  await section(page, 'home').click()
  await page.locator('[data-item=team]:not(.done)').waitFor()
  await acceptInBell(ben)
  await switcher(ben.page, 'Juniper & Rye', 'Editor').waitFor()
  await page.locator('[data-item=team].done').waitFor()
  service.inside().store.change(pipelines, {}, { state: 'live' })
  service.inside().live.changed(pipeline?.pageId ?? '', 'pipelines')
  await page.getByText('All set up on Juniper & Rye').waitFor()
  await section(page, 'members').click()
  await page
    .locator('.members-list')
    .getByRole('button', { name: /Editor/ })
    .click()
  await button(page, 'Remove from Page').click()
  await button(page.getByRole('dialog'), 'Remove from Page').click()
  await ben.page.getByText("You're no longer on Juniper & Rye").waitFor()
  await button(ben.page, 'New Page').waitFor()

  await button(page, 'Leave Juniper & Rye').click()
  await page.getByText("You're the last Manager").waitFor()
  await page.keyboard.press('Escape')
  await makeAndDeleteAnotherPage(ana)
})

async function makePageWithLogo(vellora: Vellora) {
  const { page } = vellora
  await page.getByLabel('Page name').press('Enter')
  await page.getByText('Give the Page a name.').waitFor()
  await page.getByLabel('Page name').fill('Juniper Bakehouse')
  await page.getByRole('radio', { name: 'Teal' }).check()
  for (const [name, content, sentence] of [
    ['menu.png', 'Rye, spelt and wheat', 'A logo has to be a PNG, JPG or SVG picture.'],
    ['cut.png', plainPng(300, 300, '#8a5300').subarray(0, 30), 'Vellora could not open that picture.'],
    ['tiny.png', plainPng(300, 64, '#8a5300'), 'That picture is 300 by 64 pixels.'],
  ] as const) {
    await chooseLogo(vellora, name, content)
    await page.getByText(sentence).waitFor()
  }
  await chooseLogo(vellora, 'logo.svg', SVG_LOGO)
  await button(page, 'Replace logo').waitFor()
  await vellora.picture('wizard-page')
  await pressTwice(button(page, 'Make Page'))
}

async function connectTwoChannels(vellora: Vellora) {
  const { page } = vellora
  for (const platform of ['Instagram', 'YouTube']) {
    const row = page.getByRole('listitem', { name: platform })
    await button(row, 'Connect').click()
    await row.getByText(`Log in on ${platform} in your browser…`).waitFor()
    await vellora.picture('wizard-channels')
    await logInInBrowser(vellora, 'juniper.bakes')
    await row.getByText('juniper.bakes').waitFor()
  }
  await button(page, 'Continue').click()
  await page.getByLabel('What should this Page post?').waitFor()
}

const goal = (page: Page) => page.getByLabel('What should this Page post?')

async function makeFirstPipeline(vellora: Vellora) {
  const { page } = vellora
  await goal(page).fill('one loaf a day, and how it was baked')
  await button(page, 'Connect one').click()
  await page.getByText('Found Claude Code, not signed in').waitFor()
  await vellora.picture('wizard-ai')
  setAiBehaviour(vellora.aiFolder, { claude: 'subscription' })
  await page.evaluate(() => window.vellora.aiAccounts.rescan())
  for (const next of [
    'Juniper Bakehouse is made',
    "Connect Juniper Bakehouse's Channels",
    'Your first Pipeline',
  ]) {
    await button(page, 'Continue').click()
    await page.getByRole('heading', { name: next }).waitFor()
  }
  expect(await goal(page).inputValue()).toBe('one loaf a day, and how it was baked')
  await vellora.picture('wizard-goal')
  await pressTwice(button(page, 'Make Pipeline'))
  await page.getByRole('region', { name: 'One loaf a day' }).waitFor()
  await vellora.picture('wizard-draft')
  await page.keyboard.press('Enter')
}

async function reconnectAndDisconnect(vellora: Vellora) {
  const { page, service } = vellora
  service.inside().store.change(channels, { platform: 'instagram' }, { state: 'login_expired' })
  await section(page, 'connections').click()
  await button(page, 'Reconnect').click()
  await button(page, 'Open Instagram login').click()
  await logInInBrowser(vellora, 'juniper.bakes')
  await page.getByText('Instagram is reconnected').waitFor()
  await button(page.getByRole('article', { name: /^YouTube/ }), 'Disconnect').click()
  await page.getByText('One loaf a day stops publishing to juniper.bakes on YouTube.').waitFor()
  await vellora.picture('channel-disconnect')
  await button(page.getByRole('dialog'), 'Disconnect').click()
  await page.locator('[data-platform=youtube][data-login=none] button:focus').waitFor()
}

async function invite({ page }: Vellora, who: string) {
  await button(page, 'Invite').click()
  await page.getByLabel('Who').fill('nobody')
  await page.keyboard.press('Enter')
  await page.getByText('No one called @nobody is on Vellora.').waitFor()
  await page.getByLabel('Who').fill(who)
  // The second press would open the sheet again.
  await Promise.all([page.keyboard.press('Enter'), page.keyboard.press('Enter')])
}

async function acceptInBell({ page }: Vellora) {
  await page.locator('.vl-bell').click()
  const accept = button(page.getByRole('dialog', { name: 'Notifications' }), 'Accept')
  await accept.click()
  await accept.waitFor({ state: 'detached' })
  await page.keyboard.press('Escape')
}

/** Leaves `other` on Page settings. */
async function renameWhileServiceGoes(vellora: Vellora, other: Vellora) {
  const { page, service } = vellora
  const name = page.getByLabel('Name', { exact: true })
  await section(other.page, 'page_settings').click()
  await section(page, 'page_settings').click()
  await name.fill('Juniper & Rye')
  await other.page.getByRole('radio', { name: 'Berry' }).click()
  await page.getByRole('radio', { name: 'Berry', checked: true }).waitFor()

  await service.stop()
  await name.press('Enter')
  await page.getByText('Vellora could not reach the online service to save the Page.').waitFor()
  expect(await name.inputValue()).toBe('Juniper & Rye')
  await service.resume()
  await name.press('Enter')
  await page.getByText('Renamed to Juniper & Rye.').waitFor()
  await vellora.picture('page-settings')
  await switcher(other.page, 'Juniper & Rye', 'Manager').waitFor()
  await other.page.getByRole('radio', { name: 'Teal' }).click()
  await page.getByText('Renamed to Juniper & Rye.').waitFor({ state: 'detached' })
}

async function makeAndDeleteAnotherPage(vellora: Vellora) {
  const { page } = vellora
  await page.locator('button.page-area').click()
  await page.getByRole('menuitem', { name: 'New Page' }).click()
  await page.getByLabel('Page name').fill('Pop-up stall')
  await page.keyboard.press('Enter')
  await switcher(page, 'Pop-up stall', 'Manager').waitFor()
  await page.locator('main:focus').waitFor()
  await button(page.locator('.home'), 'Connect').waitFor()
  await section(page, 'page_settings').click()
  await chooseLogo(vellora, 'wide.png', plainPng(900, 600, '#8a5300'))
  await page.getByText('Logo changed for everyone on Pop-up stall.').waitFor()
  await button(page, 'Delete Page').click()
  await page.getByLabel("Type the Page's name to confirm").fill('Pop-up')
  expect(await button(page, 'Delete forever').isDisabled()).toBe(true)
  await vellora.picture('delete-page')
  await page.keyboard.type(' stall\n')
  await page.getByText('Pop-up stall was deleted').waitFor()
  await switcher(page, 'Juniper & Rye', 'Manager').waitFor()
}

async function chooseLogo({ page, homeFolder }: Vellora, name: string, content: string | Uint8Array) {
  const file = join(homeFolder, name)
  writeFileSync(file, content)
  const chooser = page.waitForEvent('filechooser')
  await button(page, 'Upload logo').click()
  await (await chooser).setFiles(file)
}

/** Both presses land before the window has drawn the first. */
function pressTwice(target: Locator): Promise<void> {
  return target.evaluate((element: HTMLElement) => {
    element.click()
    element.click()
  })
}

function switcher(page: Page, name: string, access: string): Locator {
  return page.locator('.page-area', { hasText: name }).filter({ hasText: access })
}
