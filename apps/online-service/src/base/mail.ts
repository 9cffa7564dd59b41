import { rmSync } from 'node:fs'
import { readdir, rm } from 'node:fs/promises'
import { join } from 'node:path'
import { DAY_MS } from '@vellora/records/core/calendar-days.ts'
import { writeWhole } from './data-folder.ts'
import type { Store } from './database.ts'

export type Letter = { readonly to: string; readonly subject: string; readonly text: string }

/** Longer than any link in a mail works. */
const KEPT_MS = 30 * DAY_MS
const MAIL_NAME = /^\d{4}-\d\d-\d\dT.*\.eml$/

/** Mails stay on this machine for a month: each is a file that a mail program opens. */
export function createOutbox(
  folder: string,
  store: Store,
  now: () => number,
  onMail?: (letter: Letter) => void,
): (letter: Letter) => void {
  let count = 0
  let tidiedAt = 0
  return ({ to, subject, text }) => {
    const sentAt = new Date(now())
    count += 1
    const name = `${stampOf(sentAt)} ${String(count).padStart(4, '0')}.eml`
    const head = [
      'From: Vellora <vellora@localhost>',
      `To: ${to}`,
      `Subject: ${subject}`,
      `Date: ${sentAt.toUTCString()}`,
      'Content-Type: text/plain; charset=utf-8',
      'Content-Transfer-Encoding: 8bit',
    ]
    const path = join(folder, name)
    store.onRollback(() => rmSync(path, { force: true }))
    writeWhole(path, `${head.join('\r\n')}\r\n\r\n${text}\r\n`)
    store.afterCommit(() => onMail?.({ to, subject, text }))

    if (sentAt.getTime() - tidiedAt < DAY_MS) return
    tidiedAt = sentAt.getTime()
    // One that is open in a mail program may have to stay for now.
    removeOlder(folder, stampOf(new Date(tidiedAt - KEPT_MS))).catch(() => {})
  }
}

/** Mails are named by when they were sent, so that they sort by it. */
function stampOf(time: Date): string {
  return time.toISOString().replaceAll(':', '-')
}

async function removeOlder(folder: string, stamp: string): Promise<void> {
  const old = (await readdir(folder)).filter(name => MAIL_NAME.test(name) && name < stamp)
  await Promise.allSettled(old.map(name => rm(join(folder, name))))
}
