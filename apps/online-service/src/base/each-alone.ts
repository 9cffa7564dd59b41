import { forLog } from './disk-full.ts'

type Named = { readonly id?: string; readonly postId?: string; readonly pageId?: string }

/** What is done by time: one that stumbles is named in the log, and keeps no other from its turn. */
export function eachAlone<One extends Named>(all: Iterable<One>, act: (one: One) => void): void {
  for (const one of all) {
    try {
      act(one)
    } catch (error) {
      console.error(one.id ?? one.postId ?? one.pageId, forLog(error))
    }
  }
}
