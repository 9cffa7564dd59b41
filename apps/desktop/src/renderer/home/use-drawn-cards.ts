import { useBatches } from '../kit/state/use-batches.ts'
import type { HomeCardRecord } from '../logic/home.ts'
import { useOpenedPost } from '../shared/posts/post-sheet-opener.ts'

/** More than a large window shows. */
const BATCH_CARDS = 24

/** The first cards, and more as their end comes near. None goes from under the focus, an open sheet or a stamp. */
export function useDrawnCards(cards: readonly HomeCardRecord[], scope: string) {
  const { count, endRef } = useBatches(scope, BATCH_CARDS)
  const { post: opened, stamping } = useOpenedPost()
  const focused = document.activeElement?.closest<HTMLElement>('.gcard')?.dataset.slide
  const held = [opened?.postId, stamping, focused]
  const lastHeld = cards.findLastIndex(({ post }) => held.includes(post.id))
  const drawn = cards.slice(0, Math.max(count, lastHeld + 1))
  return { drawn, count, endRef: drawn.length < cards.length ? endRef : undefined }
}
