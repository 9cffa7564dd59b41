import './SkipButton.css'

type SkipButtonProps = { readonly words: string; readonly to: () => HTMLElement | null | undefined }

/** Seen only while it has the focus: takes the keyboard past what it would have to go through. */
export function SkipButton({ words, to }: SkipButtonProps) {
  return (
    <button type="button" className="vl-skip" onClick={() => to()?.focus()}>
      {words}
    </button>
  )
}
