import { expect, test } from 'vitest'
import { joinWindow } from './join-window.ts'
import { computer, onlineService } from './running-vellora.ts'

test('the window comes back by itself after its page crashed, and in Hebrew once a person chose it', async () => {
  const service = await onlineService()
  const desk = await computer()
  const { page } = await desk.start(service.address)
  const seen = () => joinWindow(desk.dataFolder, AbortSignal.timeout(5_000))

  const devTools = await page.context().newCDPSession(page)
  const crashed = page.waitForEvent('crash')
  devTools.send('Page.crash').catch(() => {})
  await crashed
  const again = await seen()
  await again.getByLabel('Username').waitFor()

  await again.evaluate(() => window.vellora.settings.changeComputer({ language: 'he' }))
  await expect
    .poll(
      () =>
        seen()
          .then(shown => shown.locator('html').getAttribute('lang'))
          .catch(() => ''),
      { timeout: 20_000 },
    )
    .toBe('he')
}, 60_000)
