import type { ManualFinishCard } from '@vellora/records/making/manual/manual-making-state.ts'
import { changedSince, type SeenPart } from '@vellora/records/post-sheet/changes/seen-post.ts'
import { useState } from 'react'
import { useSeenNews } from '../../kit/presses/seen-news.ts'

export type FinishNews = {
  /** The stamp of what the person has seen of when and where the Post goes out. */
  readonly saw: string | undefined
  /** What others changed of it since the last card first came, or was last pressed. */
  readonly news: readonly SeenPart[]
  readonly forgetNews: () => void
}

export function useFinishNews(finish: ManualFinishCard | null): FinishNews {
  const latest = !finish || finish.reading || finish.unread !== null ? undefined : finish.stamp
  const [saw, setSaw] = useState(latest)
  const [known, setKnown] = useState(latest)
  if (saw === undefined && latest !== undefined) setSaw(latest)
  if (known === undefined && latest !== undefined) setKnown(latest)
  useSeenNews(latest !== undefined && latest !== saw, latest, () => setSaw(latest))
  return {
    saw,
    news: known !== undefined && latest !== undefined ? changedSince(known, latest) : [],
    forgetNews: () => setKnown(undefined),
  }
}
