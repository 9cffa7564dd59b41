import type { ReactNode } from 'react'
import { showInLayer } from '../../kit/layers/Layer.tsx'
import { isDrawn } from '../../kit/motion/drawn.ts'
import { Presence } from '../../kit/motion/Presence.tsx'

/** Shows its content as a toast over the frame's main area, wherever in the tree it is rendered. */
export function MainToast({ children }: { children: ReactNode }) {
  return (
    <Presence>
      {isDrawn(children) && showInLayer(<div className="main-toast">{children}</div>, mainArea(), 'toast')}
    </Presence>
  )
}

function mainArea(): Element {
  return document.querySelector('.main-toasts') ?? document.body
}
