/*
 * Types words into a running Vellora's fields, ends its browser or Vellora itself by force, and
 * checks that the words come back although nobody sent or saved them. The helpers find a button,
 * field or tab by its name, or walk to one place in the window, and each walk relies on where the
 * one before it ended. The browser is first killed over a single caption, then over four drafts in
 * different places. Last, Vellora itself is killed over the changes on a Post's sheet, which are
 * then discarded.
 */
import { expect, test } from 'vitest'
import { NO_PROCESS_LIST } from '../system-gaps.ts'
import { descendantsOf, runningProcesses } from '../torture/process-list.ts'
import { launchVellora } from './journey.ts'
import type { Vellora } from './launcher/launch.ts'

test.skipIf(NO_PROCESS_LIST)(
  'what was typed is there again after Vellora or its browser was killed, and gone once discarded',
  async () => {
    const vellora = await launchVellora({ as: 'noa', audit: false })
    // The exact match matters for plain names, where 'Discard' must not also find 'Discard
    // changes'. A regular expression is matched as it stands.
    const button = (name: string | RegExp) => vellora.page.getByRole('button', { name, exact: true })
    const field = (name: string) => vellora.page.getByRole('textbox', { name, exact: true })
    const tab = (name: string) => vellora.page.getByRole('tab', { name }).click()
    const toX = () => vellora.page.getByRole('switch', { name: 'Post to X' })
    const toAgent = () => vellora.page.locator('.agent-toggle').click()
    const toPipeline = async () => {
      await vellora.page.locator('[data-section=pipelines]').click()
      await button(/^(Open )?Words to share/)
        .first()
        .click()
    }
    // The Recipe tab has to be open already; both uses below switch to it first.
    const toStep = async () => {
      await button('Show every step').click()
      await button('Edit Carousel').click()
    }
    const toPost = () =>
      vellora.page
        .locator('.gcard', { hasText: 'Words to share' })
        .filter({ hasText: 'Made and checked' })
        .first()
        .locator('.gopen')
        .press('Enter')
    const holds = (name: string, words: string) => expect.poll(() => field(name).inputValue()).toBe(words)
    // The words are on their way to the disk for half a second.
    const rest = () => vellora.page.waitForTimeout(1500)

    const toast = () => vellora.page.getByText('What you typed is still there')

    await toPost()
    await field('Instagram caption').fill('Baked at noon.')
    await rest()
    await killBrowser(vellora)
    await toast().waitFor()
    await toPost()
    await holds('Instagram caption', 'Baked at noon.')
    // One notice for one kill, even after the Post was opened again.
    expect(await toast().count()).toBe(1)
    await button('Discard changes').click()
    await toast().waitFor({ state: 'detached' })
    await button('Close').click()

    await vellora.page.locator('[data-section=stats]').click()
    await vellora.page.locator('.page-card', { hasText: 'Hollow Bakery' }).click()
    await toAgent()
    await field('Message the agent').fill('Plan a week of rye')
    await toAgent()
    await toPipeline()
    await tab('Ideas and assets')
    await field('Add an idea…').fill('Oats at dawn')
    await tab('Recipe')
    await button(/^Lessons/).click()
    await button('Add a Lesson').click()
    await field('Add a Lesson').fill('Never shout')
    await toStep()
    await field('What it does').fill('Writes about rye')
    // None of the four drafts was sent or saved, and a single kill has to bring back all of them.
    await rest()
    await killBrowser(vellora)

    await toast().waitFor()
    await toAgent()
    await holds('Message the agent', 'Plan a week of rye')
    await toAgent()
    await toPipeline()
    await tab('Ideas and assets')
    await holds('Add an idea…', 'Oats at dawn')
    await tab('Recipe')
    await holds('Add a Lesson', 'Never shout')
    await toStep()
    await holds('What it does', 'Writes about rye')

    await vellora.kill()
    await vellora.restart()
    await toPost()
    await button('Redo with notes').click()
    await field('What should change?').fill('Slower, please')
    await field('Instagram caption').fill('Baked overnight.')
    await tab('Channels and times')
    await toX().click()
    await rest()
    await vellora.kill()
    await vellora.restart()
    await toPost()
    await holds('What should change?', 'Slower, please')
    await holds('Instagram caption', 'Baked overnight.')
    await tab('Channels and times')
    // The click before the kill turned off a switch that was on, so false is the unsaved change
    // and not what the Post itself says.
    expect(await toX().isChecked()).toBe(false)
    await tab('Captions')
    await button('Close').click()
    await button('Discard').click()
    await button('Discard').click()
    // The old sheet has to be gone first, or its leftover field could satisfy the wait after the
    // next toPost.
    await field('Instagram caption').waitFor({ state: 'detached' })
    await toPost()
    await field('Instagram caption').waitFor()
    // Words that came back late would slip past a check made at once, so their absence is judged
    // after a pause.
    await rest()
    expect(await field('Instagram caption').inputValue()).not.toBe('Baked overnight.')
    expect(await field('What should change?').count()).toBe(0)
    await button('Close').click()
    await toAgent()
    // This message was neither sent nor discarded above, so it is emptied by hand, with time for
    // the empty field to be stored.
    await field('Message the agent').fill('')
    await rest()
  },
)

/** Ends the browser as a system does that runs out of memory, and waits for the window that follows. */
async function killBrowser(vellora: Vellora): Promise<void> {
  const browser = descendantsOf(vellora.pid, runningProcesses()).find(({ line }) =>
    line.includes('--user-data-dir='),
  )
  // Where no such process is found, expect.unreachable throws before a signal is sent. SIGKILL
  // cannot be caught, so the browser gets no chance to store anything on its way out.
  process.kill(browser?.pid ?? expect.unreachable(), 'SIGKILL')
  await vellora.nextWindow()
}
