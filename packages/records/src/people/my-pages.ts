import { fieldsOf, isRecord, isText, type ReadResult, readList, unreadable } from '../core/parsed.ts'
import { isRecordId } from '../core/record-id.ts'
import { t } from '../core/words.ts'
import { isMemberAccess, isPageColour, type MemberAccess } from './page.ts'
import { readPageLogo } from './page-logo.ts'

/** One of the person's Pages, and what they may do on it. */
export type MyPage = {
  readonly id: string
  readonly name: string
  readonly colour: string
  readonly logo: string | null
  readonly access: MemberAccess
}

export function readMyPages(body: unknown): ReadResult<readonly MyPage[]> {
  if (!isRecord(body) || !Array.isArray(body.pages)) {
    return unreadable(t("The online service's answer does not list the person's Pages."))
  }
  return readList(body.pages, readMyPage, value =>
    t("Page {value} in the online service's answer is not a Page with the person's access to it.", { value }),
  )
}

function readMyPage(entry: unknown): MyPage | undefined {
  const { page, access } = fieldsOf(entry)
  const { id, name, colour, logo } = fieldsOf(page)
  if (!isRecordId(id) || !isText(name) || !isPageColour(colour) || !isMemberAccess(access)) return undefined
  return { id, name, colour: colour.toLowerCase(), logo: readPageLogo(logo), access }
}
