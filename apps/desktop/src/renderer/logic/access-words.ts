import { t } from '@vellora/records/core/words.ts'
import type { MemberAccess } from '@vellora/records/people/page.ts'

const ACCESS_WORDS: Readonly<Record<MemberAccess, string>> = {
  viewer: 'Viewer',
  editor: 'Editor',
  manager: 'Manager',
}

/** What a person is on a Page. */
export function accessWords(access: MemberAccess): string {
  return t(ACCESS_WORDS[access])
}
