import { onlinePostSheet } from '../../post-sheet/post-sheet-source.ts'
import { servePostSheet } from '../handlers/post-sheet.ts'
import type { WiringContext } from './context.ts'
import type { WiredMaking } from './wire-making.ts'

export function wirePostSheet({ link, fromOnline }: WiringContext, { keeper }: WiredMaking): void {
  servePostSheet(link, fromOnline(onlinePostSheet), keeper?.cancel)
}
