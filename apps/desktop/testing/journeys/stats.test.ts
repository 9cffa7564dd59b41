import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { launchVellora } from './journey.ts'

test("a Viewer narrows a Page's Stats, opens a Post's numbers and exports them", async () => {
  const vellora = await launchVellora({ as: 'lina' })
  const { page } = vellora
  const button = (name: string) => page.getByRole('button', { name, exact: true })
  await page.locator('[data-section=stats]').click()
  await page.locator('.page-card', { hasText: 'Hollow Bakery' }).click()

  await button('Views').click()
  await button('Views').click()
  await page.getByRole('heading', { name: 'Posts ranked by Views, lowest first' }).waitFor()
  await page.locator('.st-ptitle').first().click()
  await button('Open the Post').waitFor()

  await page.locator('button.st-pipe').first().click()
  await page.locator('.st-best-pipe').waitFor()
  await page.locator('.st-chip').click()
  await button('Stories').click()
  await page.locator('.st-kpi[data-key=replies]').waitFor()
  expect(await page.locator('.st-best').count()).toBe(0)
  await button('All').click()

  for (const [item, name, start] of [
    ['PDF', 'Stats.pdf', '%PDF'],
    ['Excel', 'Stats.xlsx', 'PK\x03\x04'],
  ] as const) {
    const file = join(vellora.homeFolder, name)
    await button('Export').click()
    await page.getByRole('menuitem', { name: item }).click()
    await vellora.dialog.save(file)
    await page.getByText(`${name} is in`).waitFor()
    expect(readFileSync(file, 'latin1').slice(0, 4)).toBe(start)
  }

  await vellora.service.stop()
  await button('Likes').click()
  await page.getByRole('alert').filter({ hasText: 'could not reach' }).waitFor()
  await page.getByRole('heading', { name: 'Posts ranked by Views, lowest first' }).waitFor()
})
