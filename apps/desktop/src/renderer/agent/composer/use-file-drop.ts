import { type DragEvent, useState } from 'react'

/** Makes an element take dropped files, for as long as there is an `onDrop`. */
export function useFileDrop(onDrop: ((paths: readonly string[]) => unknown) | undefined) {
  const [over, setOver] = useState<'files' | 'videos'>()
  const withFiles = (take: (event: DragEvent) => void) => (event: DragEvent) => {
    if (!event.dataTransfer.types.includes('Files')) return
    event.preventDefault()
    take(event)
  }
  const zone = onDrop && {
    'data-takes-files': '',
    onDragOver: withFiles(({ dataTransfer }) => {
      dataTransfer.dropEffect = 'copy'
      const isVideos = [...dataTransfer.items].every(({ type }) => type.startsWith('video/'))
      setOver(isVideos ? 'videos' : 'files')
    }),
    onDragLeave({ currentTarget, relatedTarget }: DragEvent) {
      if (!(relatedTarget instanceof Node && currentTarget.contains(relatedTarget))) setOver(undefined)
    },
    onDrop: withFiles(({ dataTransfer }) => {
      setOver(undefined)
      onDrop(Array.from(dataTransfer.files, file => window.vellora.libraryFiling.pathOf(file)))
    }),
  }
  return { over, zone }
}
