import { useId, useLayoutEffect, useRef, useState } from 'react'
import { PhonePiece } from '../shared/phone/PhoneFrame.tsx'
import { phoneIconHtml } from '../shared/phone/phone-icons.ts'
import type { PhoneReelLook } from '../shared/phone/phone-pieces.ts'

const BUTTON_ICONS = ['heart', 'bubble', 'plane'] as const
/** Two lines, and a pixel for rounding. */
const FOLDED_HEIGHT = 35
const MORE = '… more'

/** What the platform draws over a video. Its words are the platform's own, so they are not translated. */
export function ViewerPlatformLook({ look }: { readonly look: PhoneReelLook }) {
  const [isOpen, setOpen] = useState(false)
  const [byLine, caption] = look.platform === 'youtube' ? [look.text, look.name] : [look.name, look.text]
  return (
    <div className="viewer-look" data-open={isOpen ? '' : undefined}>
      {look.top && (
        <b className="viewer-top" aria-hidden="true">
          {look.top}
        </b>
      )}
      <div className="viewer-caption">
        <b className="vl-truncate">
          <bdi>{byLine}</bdi>
        </b>
        <ViewerCaption caption={caption} isOpen={isOpen} onToggle={() => setOpen(!isOpen)} />
      </div>
      <div className="viewer-side" aria-hidden="true">
        {BUTTON_ICONS.map((icon, place) => (
          <span key={icon}>
            <PhonePiece html={phoneIconHtml(icon)} />
            {look.buttons[place]}
          </span>
        ))}
      </div>
    </div>
  )
}

type ViewerCaptionProps = {
  readonly caption: string
  readonly isOpen: boolean
  readonly onToggle: () => void
}

function ViewerCaption({ caption, isOpen, onToggle }: ViewerCaptionProps) {
  const probe = useRef<HTMLDivElement>(null)
  const [folded, setFolded] = useState<string>()
  const id = useId()

  useLayoutEffect(() => {
    const element = probe.current
    if (!element) return
    const fits = (text: string) => {
      element.textContent = text
      const height = element.offsetHeight
      element.textContent = ''
      return height <= FOLDED_HEIGHT
    }
    const observer = new ResizeObserver(() =>
      setFolded(fits(caption) ? undefined : fitCaptionLines(caption, start => fits(start + MORE))),
    )
    observer.observe(element)
    return () => observer.disconnect()
  }, [caption])

  return (
    <>
      <div ref={probe} className="viewer-probe" aria-hidden="true" />
      {folded === undefined ? (
        <p dir="auto">{caption}</p>
      ) : (
        <button type="button" dir="auto" aria-expanded={isOpen} aria-controls={id} onClick={onToggle}>
          <span id={id}>{isOpen ? caption : folded + MORE}</span>
        </button>
      )}
    </>
  )
}

/** The longest start of the text that fits, cut between words where it can be. */
function fitCaptionLines(text: string, fits: (start: string) => boolean): string {
  const letters = [...text]
  const startOf = (count: number) => letters.slice(0, count).join('')
  let [low, high] = [0, letters.length]
  while (low < high) {
    const middle = Math.ceil((low + high) / 2)
    if (fits(startOf(middle).trimEnd())) low = middle
    else high = middle - 1
  }
  const isInWord = /\S/.test(letters[low] ?? '')
  return (isInWord ? startOf(low).replace(/\s\S*$/, '') : startOf(low)).trimEnd()
}
