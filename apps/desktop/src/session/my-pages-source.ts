import { type MyPage, readMyPages } from '@vellora/records/people/my-pages.ts'
import type { SourceDependencies } from './online-asker.ts'
import { onlineCalls } from './online-calls.ts'
import { mayReadLater } from './unreadable-answer.ts'

export type MyPagesSource = {
  /** The signed-in person's Pages, in the online service's order. */
  readonly pages: () => Promise<readonly MyPage[]>
}

export function onlineMyPages(dependencies: SourceDependencies): MyPagesSource {
  const online = onlineCalls(dependencies)
  return {
    pages: () =>
      online.read(
        {
          method: 'GET',
          path: '/pages',
          what: 'read your Pages',
          forbidden: 'Vellora may not read your Pages',
        },
        readMyPages,
        mayReadLater('your Pages'),
      ),
  }
}
