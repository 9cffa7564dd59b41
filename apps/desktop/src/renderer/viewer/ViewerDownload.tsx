import { t } from '@vellora/records/core/words.ts'
import type { VersionRef } from '../shared/posts/media-addresses.ts'
import { type DownloadKind, usePostDownload } from '../shared/posts/use-post-download.tsx'
import { ViewerButton } from './ViewerDialog.tsx'

type ViewerDownloadProps = {
  readonly ask: VersionRef
  readonly kind: DownloadKind
  readonly name: string | undefined
}

/** The download button and its toast. The button is offered once the Post's `name` is known. */
export function ViewerDownload({ ask, kind, name }: ViewerDownloadProps) {
  const { isSaving, save, toast } = usePostDownload()
  return (
    <>
      {name !== undefined && (
        <ViewerButton
          className="viewer-download"
          icon="download"
          name={isSaving ? t('Downloading') : t('Download')}
          aria-disabled={isSaving}
          aria-busy={isSaving}
          onClick={() => void save(ask, kind, name)}
        />
      )}
      <div className="viewer-toast">{toast}</div>
    </>
  )
}
