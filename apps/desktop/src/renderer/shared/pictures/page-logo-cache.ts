import { forgetWithPerson } from '../person-stores.ts'
import { createPictureCache } from './picture-cache.ts'

export const pageLogoCache = createPictureCache()
forgetWithPerson(pageLogoCache.forget)

/** A new logo has a new id, so a key's picture never changes. */
export function pageLogoKey(pageId: string, logoId: string): string {
  return `${pageId}/${logoId}`
}

export function loadPageLogo(pageId: string, logoId: string): Promise<string | null> {
  return pageLogoCache.ask(pageLogoKey(pageId, logoId), () => window.vellora.pageLogo.read(pageId, logoId))
}

export function keepPageLogo(pageId: string, logoId: string, picture: string): void {
  pageLogoCache.keep(pageLogoKey(pageId, logoId), picture)
}
