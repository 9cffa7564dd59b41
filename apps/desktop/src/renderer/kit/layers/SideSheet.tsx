import { useLayoutEffect, useState } from 'react'
import { useLeaving } from '../motion/Presence.tsx'
import { barHosts } from './bar-hosts.ts'
import { Sheet, type SheetProps } from './Sheet.tsx'

type SideSheetProps = Omit<SheetProps, 'size' | 'dock'> & { readonly wide?: boolean }

/** The sheet in which a setting is changed. The save bars of its edits stand at its foot. */
export function SideSheet({ wide = false, ...sheet }: SideSheetProps) {
  const [bars, setBars] = useState<HTMLElement | null>(null)
  const leaving = useLeaving()

  useLayoutEffect(() => {
    if (!bars || leaving) return
    barHosts.register(bars)
    return () => barHosts.unregister(bars)
  }, [bars, leaving])

  return (
    <Sheet {...sheet} size={wide ? 'wide' : 'side'} dock={<div ref={setBars} className="vl-sheet-dock" />} />
  )
}
