import { changedSince, type SeenPart } from '@vellora/records/post-sheet/changes/seen-post.ts'
import type { PostSheet } from '@vellora/records/post-sheet/post-sheet.ts'
import { useEffect, useEffectEvent, useState } from 'react'
import { LATE_PRESS_MS } from '../../kit/presses/late-press.ts'

const LOOKS_EVERY_MS = 100

/**
 * The stamp of what the person has seen of the latest Version. What somebody else changed counts once it has been in
 * sight for a moment: a press may be on its way to what was there before, or a question may cover the sheet.
 * `changedOn` is the record on which the person made the last change.
 */
export function useSeenStamp(read: PostSheet, changedOn: PostSheet | undefined): string | undefined {
  const [seen, setSeen] = useState(read)
  const latest = stampOf(read)
  const isNews =
    latest !== stampOf(seen) &&
    [seen, read].every(each => each !== changedOn && each.state === 'needs_approval')
  if (!isNews && seen !== read) setSeen(read)

  const see = useEffectEvent(() => setSeen(read))
  useEffect(() => {
    if (!isNews) return
    let inSightMs = 0
    const timer = setInterval(() => {
      inSightMs = document.querySelector('.vl-dialog') ? 0 : inSightMs + LOOKS_EVERY_MS
      if (inSightMs >= LATE_PRESS_MS) see()
    }, LOOKS_EVERY_MS)
    return () => clearInterval(timer)
  }, [isNews, latest])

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
