import { type MyPage, readMyPages } from '@vellora/records/people/my-pages.ts'
import { onlineAnswered } from '../session/failure-sentences.ts'
import { LibraryCacheError } from '../session/library-cache-error.ts'
import { onlineAsker, type SourceDependencies } from '../session/online-asker.ts'

const WHAT = 'read your Pages'

export type MyPagesSource = {
  /** The signed-in person's Pages, in the online service's order. */
  readonly pages: () => Promise<readonly MyPage[]>
}

export function onlineMyPages(dependencies: SourceDependencies): MyPagesSource {
  const ask = onlineAsker(dependencies)
  return {
    async pages() {
      const { status, body } = await ask({
        method: 'GET',
        path: '/pages',
        what: WHAT,
        forbidden: 'Vellora may not read your Pages',
      })
      if (status !== 200) throw onlineAnswered(status, WHAT)
      const pages = readMyPages(body)
      if (pages.ok) return pages.value
      throw new LibraryCacheError(
        `The online service sent something that is not your Pages: ${pages.problems[0]}`,
        true,
      )
    },
  }
}
