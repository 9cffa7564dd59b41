import { useEffect, useState } from 'react'

/** The small picture of the Page's newest video, when one is kept. */
export function useNewestVideoPicture(pageId: string | undefined): string | undefined {
  const [picture, setPicture] = useState<string>()
  useEffect(() => {
    setPicture(undefined)
    if (!pageId) return
    let isCurrent = true
    newestVideoPicture(pageId).then(
      found => isCurrent && setPicture(found ?? undefined),
      () => {}, // The preview draws a room in its place.
    )
    return () => {
      isCurrent = false
    }
  }, [pageId])
  return picture
}

async function newestVideoPicture(pageId: string): Promise<string | null> {
  const view = await window.vellora.library.view(pageId)
  const videos = view.ok ? view.value.assets.filter(({ type }) => type === 'video') : []
  const [newest] = videos.toSorted((one, other) => other.addedAt.localeCompare(one.addedAt))
  return newest ? window.vellora.library.thumbnail(pageId, newest.id) : null
}
