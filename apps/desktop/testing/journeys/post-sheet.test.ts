import { expect, test } from 'vitest'
import { launchVellora } from './journey.ts'

test('a Post is changed and approved in its sheet, pulled back, and sent back with a note', async () => {
  const { page } = await launchVellora({ as: 'noa' })
  const sheet = page.locator('.ps-sheet')
  const press = (name: string) => sheet.getByRole('button', { name, exact: true }).click()
  const caption = sheet.getByRole('textbox', { name: 'Instagram caption' })

  await page.locator('[data-section=calendar]').click()
  await page
    .getByRole('button', { name: /^Open / })
    .first()
    .waitFor()
  const waiting = page.getByRole('button', { name: /^Open Words to share, Needs approval/ })
  // The demo's Post is due in two hours, which can be next week.
  if ((await waiting.count()) === 0) await page.getByRole('button', { name: /^Next/ }).click()
  await waiting.first().press('Enter')

  await caption.fill('Baked overnight.')
  await sheet.getByRole('tab', { name: 'Channels and times' }).click()
  await sheet.getByRole('switch', { name: 'Post to X' }).click()
  await press('Save & Approve')
  await page.getByText(/^Saved and approved "Words to share".* on 1 Channel/).waitFor()

  await press('Pull from schedule')
  await page
    .getByRole('dialog', { name: 'Pull it from the schedule?' })
    .getByRole('button', { name: 'Pull from schedule' })
    .click()
  await sheet.getByRole('tab', { name: 'Captions' }).click()
  await sheet.getByText('Off for this Post').waitFor()
  expect(await caption.inputValue()).toBe('Baked overnight.')

  await press('Redo with notes')
  await sheet.getByRole('textbox', { name: 'What should change?' }).fill('Fewer words')
  await press('Redo')
  await sheet.getByText('Being remade').first().waitFor()
  await sheet.getByText('Redo: "Fewer words"').waitFor()
})
