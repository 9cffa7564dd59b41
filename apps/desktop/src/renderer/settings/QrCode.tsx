import { useMemo } from 'react'
import { encode } from 'uqr'

const QUIET_ZONE = 4

type QrCodeProps = { readonly text: string; readonly size: number; readonly label: string }

/** Dark on white in either look: cameras expect that. */
export function QrCode({ text, size, label }: QrCodeProps) {
  const code = useMemo(() => encode(text, { ecc: 'M', border: QUIET_ZONE }), [text])
  const modules = code.data.flatMap((row, y) => row.map((isDark, x) => (isDark ? `M${x} ${y}h1v1h-1z` : '')))
  return (
    <svg
      role="img"
      aria-label={label}
      width={size}
      height={size}
      viewBox={`0 0 ${code.size} ${code.size}`}
      shapeRendering="crispEdges"
    >
      <rect width={code.size} height={code.size} fill="#FFFFFF" />
      <path d={modules.join('')} fill="#16131D" />
    </svg>
  )
}
