import { t } from '@vellora/records/core/words.ts'
import type { WindowCallAnswer } from '@vellora/records/window/window-call.ts'

type SavedFiles = { readonly count: number; readonly file: string; readonly folder: string }

export type DownloadToast = {
  readonly tone: 'success' | 'error'
  readonly title: string
  readonly text: string
  /** Whether to offer "Show in folder". */
  readonly show: boolean
}

/** What to say after a Post's download; nothing when the person called it off. */
export function downloadToast(answer: WindowCallAnswer<SavedFiles | null>): DownloadToast | undefined {
  if (!answer.ok)
    return { tone: 'error', title: t('The Post was not saved'), text: answer.message, show: false }
  if (!answer.value) return undefined
  const { count, file, folder } = answer.value
  const text =
    count > 1
      ? t('{count} pictures saved to {folder}', { count, folder })
      : t('Saved to {folder}: {file}', { folder, file })
  return { tone: 'success', title: t('Download finished'), text, show: true }
}
