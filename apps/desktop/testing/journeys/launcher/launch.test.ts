import { appendFile } from 'node:fs/promises'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { launchVellora } from '../journey.ts'

test('console errors, logged errors and accessibility faults on the way are reported, unless declared', async () => {
  const vellora = await launchVellora({ as: 'noa', audit: true, allow: [/declared noise/] })
  const { page } = vellora
  await vellora.check()

  await page.evaluate(() => {
    console.error('declared noise')
    console.error('a stray error')
    const nameless = document.createElement('button')
    nameless.className = 'nameless'
    nameless.style.cssText = 'position: fixed; inset: 0; width: 40px; height: 40px; z-index: 9999'
    nameless.onclick = () => nameless.remove()
    document.body.append(nameless)
  })
  await page.locator('.nameless').click()
  await appendFile(
    join(vellora.dataFolder, 'logs/main.log'),
    '2030-01-01T00:00:00.000Z ERROR a logged error\n',
  )

  const report = await vellora.check().catch(String)
  expect(report).toMatch(/a stray error.*axe button-name.*a logged error/s)
  expect(report).not.toMatch(/declared noise/)
})
