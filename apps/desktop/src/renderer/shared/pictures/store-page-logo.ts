import type { WindowCallAnswer } from '@vellora/records/window/window-call.ts'
import { keepPageLogo } from './page-logo-cache.ts'
import { pictureAddress } from './prepare-page-logo.ts'

/** Stores a prepared logo and answers its id. Every tile can then show it without reading it back. */
export async function storePageLogo(pageId: string, png: Uint8Array): Promise<WindowCallAnswer<string>> {
  const answer = await window.vellora.pageLogo.set(pageId, png)
  if (answer.ok) keepPageLogo(pageId, answer.value, pictureAddress(png))
  return answer
}
