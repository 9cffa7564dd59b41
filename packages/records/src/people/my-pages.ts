import { fieldsOf, isRecord, isText, type ReadResult, readList, unreadable } from '../core/parsed.ts'
import { isRecordId } from '../core/record-id.ts'
import { by, optional, type Read, readerOf } from '../core/shape.ts'
import { t } from '../core/words.ts'
import { isMemberAccess, isPageColour } from './page.ts'
import { readPageLogo } from './page-logo.ts'

/** One of the person's Pages, and what they may do on it. */
const readPage = readerOf({
  id: isRecordId,
  name: isText,
  colour: isPageColour,
  logo: by(readPageLogo),
  timeZone: optional(isText),
  access: isMemberAccess,
})
export type MyPage = Read<typeof readPage>

export function readMyPages(body: unknown): ReadResult<readonly MyPage[]> {
  if (!isRecord(body) || !Array.isArray(body.pages)) {
    return unreadable(t("The online service's answer does not list the person's Pages."))
  }
  return readList(body.pages, readMyPage, value =>
    t("Page {number} in the online service's answer is not a Page with the person's access to it.", {
      number: value,
    }),
  )
}

function readMyPage(entry: unknown): MyPage | undefined {
  const { page, access } = fieldsOf(entry)
  const read = readPage({ ...fieldsOf(page), access })
  return read && { ...read, colour: read.colour.toLowerCase() }
}
