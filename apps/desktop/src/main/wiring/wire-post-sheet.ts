import { onlineCovers } from '../../post-sheet/cover-source.ts'
import { servePostSheet } from '../handlers/post-sheet.ts'
import type { WiringContext } from './context.ts'

export function wirePostSheet({ link, fromOnline }: WiringContext): void {
  servePostSheet(link, fromOnline(onlineCovers))
}
