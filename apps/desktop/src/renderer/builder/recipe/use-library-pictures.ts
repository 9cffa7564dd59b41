import { useEffect, useState } from 'react'
import { readLibrary } from '../../library/library-read.ts'

const PICTURES_SHOWN = 3
const PICTURES_TRIED = 9

/** The addresses of up to three of the Page's newest pictures whose thumbnails this Computer has. */
export function useLibraryPictures(pageId: string | undefined): readonly string[] {
  const [found, setFound] = useState<{ readonly pageId: string; readonly pictures: readonly string[] }>()

  useEffect(() => {
    if (!pageId) return
    let isShown = true
    void storedPictures(pageId)
      .catch(() => [])
      .then(pictures => isShown && setFound({ pageId, pictures }))
    return () => {
      isShown = false
    }
  }, [pageId])

  return found && found.pageId === pageId ? found.pictures : []
}

async function storedPictures(pageId: string): Promise<readonly string[]> {
  const view = await readLibrary(pageId)
  if (!view.ok) return []
  const newest = view.value.assets
    .filter(({ type }) => type === 'image')
    .sort((one, other) => other.addedAt.localeCompare(one.addedAt))
    .slice(0, PICTURES_TRIED)
  const pictures: string[] = []
  for (const { id } of newest) {
    const picture = await window.vellora.library.thumbnail(pageId, id)
    if (picture !== null) pictures.push(picture)
    if (pictures.length === PICTURES_SHOWN) break
  }
  return pictures
}
