import { onlineMyPages } from '../../library/my-pages-source.ts'
import { serveLibrary } from '../handlers/library.ts'
import type { WiringContext } from './context.ts'

export function wireLibrary({ link, fromOnline }: WiringContext): void {
  serveLibrary(link, fromOnline(onlineMyPages))
}
