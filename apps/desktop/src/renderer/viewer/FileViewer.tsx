/*
 * Shows one file in the full-screen dialog. The shape is first guessed from the file's own width
 * and height, then set again when the dialog reports a size.
 */
import { useState } from 'react'
import type { OpenFileRequest } from '../shared/posts/full-screen-context.ts'
import { ViewerDialog } from './ViewerDialog.tsx'

type FileViewerProps = { readonly request: OpenFileRequest; readonly onClose: () => void }

export function FileViewer({ request: { file, from }, onClose }: FileViewerProps) {
  // A file with no size at all, like a square one, starts as not wide.
  const [wide, setWide] = useState((file.width ?? 0) > (file.height ?? 0))
  return (
    <ViewerDialog
      label={file.name}
      address={file.address}
      poster={file.poster}
      wide={wide}
      origin={from}
      grownFrom={from?.closest('.lib-player') ?? from}
      onSize={(width, height) => setWide(width > height)}
      onClose={onClose}
    />
  )
}
