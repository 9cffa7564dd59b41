import type { HomePostRow } from '@vellora/records/home/home-rows.ts'
import { useEffect, useState } from 'react'
import { useOpenedPost, usePostSheetOpener } from '../shared/posts/post-sheet-opener.ts'

/** Keeps the card of a Post that was approved in its sheet until its stamp has landed. */
export function useApprovedStamp(posts: readonly HomePostRow[], stillACard: (post: HomePostRow) => boolean) {
  const { stampLanded } = usePostSheetOpener()
  const { post: opened, stamping } = useOpenedPost()
  const [remembered, remember] = useState<HomePostRow>()

  const shown = opened?.from ? posts.find(({ id }) => id === opened.postId) : undefined
  const isNewer =
    shown && shown !== remembered && (shown.id !== remembered?.id || shown.state === remembered.state)
  if (isNewer) remember(shown)
  if (remembered && !opened && !stamping) remember(undefined)

  const kept = remembered && remembered.id === stamping && stillACard(remembered) ? remembered : undefined
  const hasNoCard = stamping !== undefined && !opened && !kept
  useEffect(() => {
    if (hasNoCard) stampLanded()
  }, [hasNoCard, stampLanded])
  useEffect(() => stampLanded, [stampLanded])

  return {
    posts: kept ? [...posts.filter(({ id }) => id !== kept.id), kept] : posts,
    stamped: kept && !opened ? kept.id : null,
    landed: stampLanded,
  }
}
