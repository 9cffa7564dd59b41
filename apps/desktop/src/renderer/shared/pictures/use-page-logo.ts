import { loadPageLogo, pageLogoCache, pageLogoKey } from './page-logo-cache.ts'
import { type PictureRead, usePicture, type WantedPicture } from './use-picture.ts'

export function usePageLogo(pageId: string, logoId: string | null): PictureRead {
  return usePicture(logoId === null ? undefined : wantedLogo(pageId, logoId))
}

function wantedLogo(pageId: string, logoId: string): WantedPicture {
  const key = pageLogoKey(pageId, logoId)
  return { key, cached: pageLogoCache.cached(key), load: () => loadPageLogo(pageId, logoId) }
}
