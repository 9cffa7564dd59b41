import { join } from 'node:path'
import { writeWhole } from '../store/data-folder.ts'

export type Letter = { readonly to: string; readonly subject: string; readonly text: string }

/** Mails stay on this machine: each is a file that a mail program opens. */
export function createOutbox(
  folder: string,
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
    writeWhole(join(folder, name), `${head.join('\r\n')}\r\n\r\n${text}\r\n`)
    onMail?.({ to, subject, text })
  }
}
