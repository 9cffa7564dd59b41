import { onlinePostSheet } from '../../post-sheet/post-sheet-source.ts'
import { servePostSheet } from '../handlers/post-sheet.ts'
import type { WiringContext } from './context.ts'

export function wirePostSheet({ link, fromOnline }: WiringContext): void {
  servePostSheet(link, fromOnline(onlinePostSheet))
}
