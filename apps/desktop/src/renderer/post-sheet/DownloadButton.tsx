import { t } from '@vellora/records/core/words.ts'
import { Button } from '../kit/controls/Button.tsx'
import { MainToast } from '../shared/frame/MainToast.tsx'
import type { VersionRef } from '../shared/posts/media-addresses.ts'
import { type DownloadKind, usePostDownload } from '../shared/posts/use-post-download.tsx'

type DownloadProps = { readonly ask: VersionRef; readonly kind: DownloadKind; readonly name: string }

export function DownloadButton({ ask, kind, name }: DownloadProps) {
  const { isSaving, save, toast } = usePostDownload()
  const label = isSaving ? t('Downloading') : t('Download')
  return (
    <>
      <Button
        variant="ghost"
        size="sm"
        icon="download"
        aria-label={label}
        title={label}
        aria-busy={isSaving}
        aria-disabled={isSaving}
        onClick={() => save(ask, kind, name)}
      />
      <MainToast>{toast}</MainToast>
    </>
  )
}
