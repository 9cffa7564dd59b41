import { type ReactNode, useRef } from 'react'
import { useOutsidePress } from '../kit/focus/presses.ts'
import { Sheet } from '../kit/layers/Sheet.tsx'

type AccountSheetProps = {
  readonly name: string
  readonly mark: ReactNode
  readonly origin?: Element | null
  readonly foot: ReactNode
  readonly onClose: () => void
  readonly children: ReactNode
}

/** The tiles beside it stay in use. Keep it mounted for another account, so that it does not arrive again. */
export function AccountSheet({ name, ...sheet }: AccountSheetProps) {
  const panel = useRef<HTMLDivElement>(null)
  useOutsidePress(panel, sheet.onClose, '.connection-tile, .your-ai .vl-notice button')
  return <Sheet {...sheet} ref={panel} title={name} beside />
}
