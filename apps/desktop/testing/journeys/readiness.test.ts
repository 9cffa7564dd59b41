import { pipelines } from '@vellora/online-service/domain/pipelines.ts'
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { setAiBehaviour } from '../stand-ins/ai/behaviour.ts'
import { button, section, signUp } from './first-steps.ts'
import { launchVellora } from './journey.ts'

test('without an AI Account that makes Posts, nothing says that all is well, and each place leads to it', async () => {
  const amir = await launchVellora({
    as: 'amir',
    prepare: ({ aiFolder }) => setAiBehaviour(aiFolder, { claude: 'api_key', codex: 'subscription' }),
  })
  const { service } = amir
  const ana = await launchVellora({
    service,
    prepare: ({ aiFolder }) => setAiBehaviour(aiFolder, { claude: 'signed_out', codex: 'subscription' }),
  })

  await signUp(ana, 'ana')
  const { page } = ana
  await page
    .getByRole('region', { name: 'Codex' })
    .getByText(/Connected/)
    .waitFor()
  expect(await button(page, 'Continue').isDisabled()).toBe(true)
  await ana.picture('codex-alone-wizard')
  await button(page, 'Skip').click()
  await page.getByLabel('Page name').fill('Ana bakes')
  await button(page, 'Make Page').click()
  await page.getByText("Connect Ana bakes' Channels").waitFor()
  await button(page, 'Skip for now').click()
  await page.getByLabel('What should this Page post?').fill('one loaf a day')
  await page.getByText(/Posts can't be made for this Pipeline yet/).waitFor()
  await button(page, 'Make Pipeline').click()
  await button(page, 'Go to Home').click()
  expect(service.inside().store.count(pipelines, { name: 'One loaf a day' })).toBe(1)

  const listed = page.locator('[data-item=ai]')
  await listed.getByRole('img', { name: 'To do' }).waitFor()
  await ana.picture('codex-alone-home')
  await button(listed, 'Connect').click()
  await page.getByText(/Posts are made on Claude, which is not connected/).waitFor()
  await ana.picture('codex-alone-connections')

  // With a key in place of a plan, and a paid tool that is connected.
  await amir.connectTool('elevenlabs')
  await section(amir.page, 'connections').click()
  await amir.page.getByText(/Claude Code is signed in with something other than your Claude plan/).waitFor()
  await section(amir.page, 'home').click()
  const question = await askBeforeMaking(amir.page)
  await question.getByText('Connect Claude first.').waitFor()
  expect(await question.getByRole('button', { name: 'OK, pick up' }).isDisabled()).toBe(true)
  await amir.picture('codex-alone-question')
  await question.getByRole('button', { name: 'Connect', exact: true }).click()

  for (const { page, aiFolder } of [amir, ana]) {
    setAiBehaviour(aiFolder, { claude: 'subscription' })
    await page.evaluate(() => window.vellora.aiAccounts.rescan())
    await page.getByText('All set.').waitFor()
  }
  await section(page, 'home').click()
  await listed.getByRole('img', { name: 'Done' }).waitFor()
})

async function askBeforeMaking(page: Page) {
  // Not the one that is made by hand, which asks for no OK.
  await page
    .locator('.gcard', { hasText: 'Words to share' })
    .getByRole('button', { name: 'Pick up', exact: true })
    .first()
    .click()
  return page.locator('.cost-ok')
}
