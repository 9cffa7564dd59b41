import { useRef } from 'react'
import { Button, type ButtonProps } from '../kit/controls/Button.tsx'

type PickFileProps = ButtonProps & {
  readonly accept: string
  readonly fileLabel: string
  readonly onPick: (file: File) => void
}

export function PickFileButton({ accept, fileLabel, onPick, ...button }: PickFileProps) {
  const input = useRef<HTMLInputElement>(null)
  return (
    <>
      <Button {...button} onClick={() => input.current?.click()} />
      <input
        ref={input}
        type="file"
        hidden
        accept={accept}
        aria-label={fileLabel}
        onChange={({ currentTarget }) => {
          const file = currentTarget.files?.[0]
          // Emptied, so that the same file can be chosen again.
          currentTarget.value = ''
          if (file) onPick(file)
        }}
      />
    </>
  )
}
