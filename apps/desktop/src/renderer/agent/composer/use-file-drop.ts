import { type DragEvent, useState } from 'react'

/** Makes an element take dropped files, for as long as there is an `onDrop`. */
export function useFileDrop(onDrop: ((paths: readonly string[]) => unknown) | undefined) {
  const [isOver, setOver] = useState(false)
  const withFiles = (take: (event: DragEvent) => void) => (event: DragEvent) => {
    if (!event.dataTransfer.types.includes('Files')) return
    event.preventDefault()
    take(event)
  }
  const zone = onDrop && {
    'data-takes-files': '',
    onDragOver: withFiles(({ dataTransfer }) => {
      dataTransfer.dropEffect = 'copy'
      setOver(true)
    }),
    onDragLeave({ currentTarget, relatedTarget }: DragEvent) {
      if (!(relatedTarget instanceof Node && currentTarget.contains(relatedTarget))) setOver(false)
    },
    onDrop: withFiles(({ dataTransfer }) => {
      setOver(false)
      onDrop(Array.from(dataTransfer.files, file => window.vellora.libraryFiling.pathOf(file)))
    }),
  }
  return { isOver, zone }
}
