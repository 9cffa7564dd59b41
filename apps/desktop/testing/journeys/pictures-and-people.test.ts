import { plainPng } from '@vellora/online-service/base/plain-png.ts'
import { removePicture } from '@vellora/online-service/domain/pictures.ts'
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { launchVellora } from './journey.ts'

test('logos and photos go through the online service, and what one person read is not shown to the next', async () => {
  const vellora = await launchVellora({ as: 'noa' })
  const { page, service } = vellora
  const profile = page.getByRole('button', { name: /^Your profile/ })
  const photo = profile.locator('img')
  const pageId = await bakeryId(page)

  await photo.waitFor()
  await page.evaluate(() => window.vellora.userPhoto.remove())
  await profile.locator('[data-initials]').waitFor()
  const setPhoto = (side: number) =>
    page.evaluate(
      bytes => window.vellora.userPhoto.set(new Uint8Array(bytes)),
      [...plainPng(side, side, '#336699')],
    )
  expect(await setPhoto(100)).toMatchObject({ ok: false, retryable: false })
  expect(await setPhoto(128)).toMatchObject({ ok: true })
  await photo.waitFor()

  const tile = page.getByRole('menuitemradio', { name: /Hollow Bakery/ }).locator('.page-tile')
  await page.locator('button.page-area').click()
  await tile.and(page.locator('img')).waitFor()
  await page.keyboard.press('Escape')

  // From here on, only the window's memory of the first person could still show this logo.
  removePicture(service.inside().store, pageId)
  await profile.click()
  await page.getByRole('button', { name: 'Sign out' }).click()
  await vellora.signIn('amir')
  await page.locator('button.page-area').click()
  await tile.locator('[data-initials]').waitFor()
  expect(await profile.getAttribute('aria-label')).toContain('@amir')
})

async function bakeryId(page: Page): Promise<string> {
  const pages = await page.evaluate(() => window.vellora.library.pages())
  const bakery = pages.ok && pages.value.find(({ name }) => name === 'Hollow Bakery')
  if (!bakery) throw new Error('The demo has no Hollow Bakery.')
  return bakery.id
}
