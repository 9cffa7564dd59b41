import { t } from '@vellora/records/core/words.ts'
import { useRef } from 'react'
import { Button, type ButtonProps } from '../../kit/controls/Button.tsx'
import { LOGO_FILE_TYPES } from './prepare-page-logo.ts'

/** A button that opens the system's file chooser for a logo. */
export function LogoFileButton({
  onFile,
  ...button
}: ButtonProps & { readonly onFile: (file: File) => void }) {
  const input = useRef<HTMLInputElement>(null)
  return (
    <>
      <Button icon="upload" {...button} onClick={() => input.current?.click()} />
      <input
        ref={input}
        type="file"
        hidden
        tabIndex={-1}
        aria-label={t('Logo file')}
        accept={LOGO_FILE_TYPES}
        onChange={({ currentTarget }) => {
          const file = currentTarget.files?.[0]
          // Emptied, so that the same file can be chosen again.
          currentTarget.value = ''
          if (file) onFile(file)
        }}
      />
    </>
  )
}
