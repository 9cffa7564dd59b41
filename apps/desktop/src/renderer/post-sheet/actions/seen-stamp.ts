import { changedSince, type SeenPart } from '@vellora/records/post-sheet/changes/seen-post.ts'
import type { PostSheet } from '@vellora/records/post-sheet/post-sheet.ts'
import { useState } from 'react'
import { useSeenNews } from '../../kit/presses/seen-news.ts'

/**
 * The stamp of what the person has seen of the latest Version. `changedOn` is the record on which the person made the
 * last change.
 */
export function useSeenStamp(read: PostSheet, changedOn: PostSheet | undefined): string | undefined {
  const [seen, setSeen] = useState(read)
  const latest = stampOf(read)
  const isNews =
    latest !== stampOf(seen) &&
    [seen, read].every(each => each !== changedOn && each.state === 'needs_approval')
  if (!isNews && seen !== read) setSeen(read)
  useSeenNews(isNews, latest, () => setSeen(read))
  return stampOf(seen)
}

/**
 * What others changed since the sheet was opened, or since the person last changed something themselves. `busy`: a change
 * of theirs is under way.
 */
export function useNews(
  read: PostSheet,
  changedOn: PostSheet | undefined,
  busy: boolean,
): readonly SeenPart[] {
  const [known, setKnown] = useState(read)
  const [before, setBefore] = useState(read)
  const isOwn = busy || before === changedOn || read === changedOn
  const isOther = known.versions.length !== read.versions.length || known.state !== read.state
  if (before !== read) setBefore(read)
  if (known !== read && (isOwn || isOther)) setKnown(read)
  const [seen, now] = [stampOf(known), stampOf(read)]
  return seen && now && read.state === 'needs_approval' ? changedSince(seen, now) : []
}

function stampOf({ versions }: PostSheet): string | undefined {
  return versions.at(-1)?.stamp
}
