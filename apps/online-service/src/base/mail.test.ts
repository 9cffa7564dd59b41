import { DAY_MS } from '@vellora/records/core/calendar-days.ts'
import { expect, test } from 'vitest'
import { testService } from '../fixtures/test-service.ts'

test('a mail stays for a month', async () => {
  const { service, passTime, mails } = await testService()
  const send = (subject: string) => service.mail({ to: 'noa@example.com', subject, text: '' })
  const subjects = () => mails().map(mail => /^Subject: (.*)\r$/m.exec(mail)?.[1])
  send('first')
  passTime(20 * DAY_MS)
  send('second')
  passTime(11 * DAY_MS)
  send('third')
  await expect.poll(subjects).toEqual(['second', 'third'])
})
