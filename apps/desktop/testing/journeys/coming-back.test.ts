import { expect, test } from 'vitest'
import { NO_RESTART_IN_PLACE } from '../system-gaps.ts'
import { launchVellora } from './journey.ts'

test('the window comes back by itself after its page crashed, and in Hebrew once a person chose it', async () => {
  const vellora = await launchVellora()

  const devTools = await vellora.page.context().newCDPSession(vellora.page)
  devTools.send('Page.crash').catch(() => {})
  const again = await vellora.nextWindow()
  await again.getByLabel('Username').waitFor()
  if (NO_RESTART_IN_PLACE) return

  await again.evaluate(() => window.vellora.settings.changeComputer({ language: 'he' }))
  const restarted = await vellora.nextWindow()
  expect(await restarted.locator('html').getAttribute('lang')).toBe('he')
})
