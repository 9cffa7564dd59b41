import { useEffect, useState } from 'react'
import { prefersReducedMotion } from '../kit/motion/use-reduced-motion.ts'
import { useBatches } from '../kit/state/use-batches.ts'
import type { HomeCardRecord } from '../logic/home.ts'
import { useOpenedPost } from '../shared/posts/post-sheet-opener.ts'

/** More than a large window shows. */
const BATCH_CARDS = 24

/**
 * The first cards, and more as their end comes near. None goes from under the focus, an open sheet or a stamp. `show`
 * brings a Post's card into view, and the focus to it.
 */
export function useDrawnCards(cards: readonly HomeCardRecord[], scope: string) {
  const { count, endRef } = useBatches(scope, BATCH_CARDS)
  const { post: opened, stamping } = useOpenedPost()
  const focused = document.activeElement?.closest<HTMLElement>('.gcard')?.dataset.slide
  const [sought, show] = useState<string>()
  const held = [opened?.postId, stamping, focused, sought]
  const lastHeld = cards.findLastIndex(({ post }) => held.includes(post.id))
  const drawn = cards.slice(0, Math.max(count, lastHeld + 1))

  useEffect(() => {
    if (sought === undefined) return
    const card = document.querySelector(`.gcard[data-slide="${CSS.escape(sought)}"]`)
    card?.scrollIntoView({ block: 'center', behavior: prefersReducedMotion() ? 'instant' : 'smooth' })
    card
      ?.querySelector<HTMLElement>('.btns button:enabled')
      ?.focus({ preventScroll: true, focusVisible: true })
    show(undefined)
  }, [sought])

  return { drawn, count, endRef: drawn.length < cards.length ? endRef : undefined, show }
}
