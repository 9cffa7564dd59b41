import { rmSync } from 'node:fs'
import { join } from 'node:path'
import { writeWhole } from '../store/data-folder.ts'
import type { Store } from '../store/database.ts'

export type Letter = { readonly to: string; readonly subject: string; readonly text: string }

/** Mails stay on this machine: each is a file that a mail program opens. */
export function createOutbox(
  folder: string,
  store: Store,
  now: () => number,
  onMail?: (letter: Letter) => void,
): (letter: Letter) => void {
  let count = 0
  return ({ to, subject, text }) => {
    const sentAt = new Date(now())
    count += 1
    const name = `${sentAt.toISOString().replaceAll(':', '-')} ${String(count).padStart(4, '0')}.eml`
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
  }
}
