import { useEffect, useState } from 'react'
import { readLibrary } from '../../library/library-read.ts'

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
  const view = await readLibrary(pageId)
  const videos = view.ok ? view.value.assets.filter(({ type }) => type === 'video') : []
  const [newest] = videos.toSorted((one, other) => other.addedAt.localeCompare(one.addedAt))
  return newest ? window.vellora.library.thumbnail(pageId, newest.id) : null
}
