import type { DragEvent } from 'react'

/** Room around the copy for its tilt and shadow. */
const MARGIN_PX = 16

/** Makes a lifted copy of the dragged entry the drag's picture. */
export function calendarDragPicture({
  currentTarget: entry,
  dataTransfer,
  clientX,
  clientY,
}: DragEvent<HTMLElement>): void {
  const copy = entry.cloneNode(true)
  if (!(copy instanceof HTMLElement)) return
  const { left, top, width, height } = entry.getBoundingClientRect()
  copy.removeAttribute('data-dragging')
  copy.removeAttribute('data-landing')
  Object.assign(copy.style, { position: 'relative', inset: '0', width: `${width}px`, height: `${height}px` })

  const box = document.createElement('div')
  box.className = 'cal-drag-picture'
  box.inert = true
  box.style.padding = `${MARGIN_PX}px`
  box.append(copy)
  entry.closest('.calendar')?.append(box)
  dataTransfer.setDragImage(box, clientX - left + MARGIN_PX, clientY - top + MARGIN_PX)
  setTimeout(() => box.remove())
}
