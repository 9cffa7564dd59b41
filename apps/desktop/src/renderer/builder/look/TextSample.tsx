import { t } from '@vellora/records/core/words.ts'
import type { DrawnColours } from '@vellora/records/steps/own-colours.ts'
import type { PostFont } from '@vellora/records/text-style/post-fonts.ts'
import { readableLetters, sizeScale, type TextLook } from '@vellora/records/text-style/text-look.ts'
import { lookCss } from '@vellora/records/text-style/text-look-css.ts'
import type { TextBox } from '@vellora/records/text-style/text-place.ts'
import type { DrawnTextKind, TextStyle } from '@vellora/records/text-style/text-style.ts'
import { useEffect, useState } from 'react'
import { Button } from '../../kit/controls/Button.tsx'
import { PhoneFrame } from '../../shared/phone/PhoneFrame.tsx'
import { postFontStyle } from './post-font-faces.ts'
import { TextBoxFrame } from './TextBoxFrame.tsx'
import { RECIPE_BOXES } from './text-style-edit.ts'
import './TextSample.css'

export type TextSampleProps = Omit<TextStyle, 'font' | 'look'> & {
  readonly kind: DrawnTextKind
  /** What the next Posts are drawn in; `undefined` for words over footage. */
  readonly drawn: DrawnColours | undefined
  /** Where the words stand until a person moves them. */
  readonly ownBox: TextBox
  readonly font: PostFont
  readonly look: TextLook
  /** Absent for a Viewer. */
  readonly onBox: ((box: TextBox) => void) | undefined
}

type Sample = {
  readonly periodMs: number
  /** The words are never bigger than any of: pixels, a share of the text box's width, one of its height. */
  readonly size: { readonly pixels: number; readonly ofWidth: number; readonly ofHeight: number }
  readonly lines: readonly string[]
}

const SAMPLES: Readonly<Record<DrawnTextKind, Sample>> = {
  kinetic: {
    periodMs: 1200,
    size: { pixels: 34, ofWidth: 0.24, ofHeight: 0.42 },
    lines: ['Start small', 'Keep going', 'Make it count'],
  },
  lyric: {
    periodMs: 2200,
    size: { pixels: 22, ofWidth: 0.17, ofHeight: 0.36 },
    lines: ['We sing until the morning', 'And the night is ours'],
  },
  promo: {
    periodMs: 1800,
    size: { pixels: 26, ofWidth: 0.2, ofHeight: 0.38 },
    lines: ['Made for every day', 'Ready when you are'],
  },
}

const ON_FOOTAGE = { ground: undefined, letters: '#ffffff' }

export function TextSample({
  kind,
  font,
  animations,
  colour,
  size,
  look,
  capitals,
  box,
  drawn,
  ownBox,
  onBox,
}: TextSampleProps) {
  const sample = SAMPLES[kind]
  const tick = useTick(sample.periodMs)
  const isFlipped = animations.includes('flip') && Math.floor(tick / 2) % 2 === 1
  const { ground, letters: ownInk } = (isFlipped && drawn?.flipped) || (drawn ?? ON_FOOTAGE)
  const ink = ground ? readableLetters(colour, ground, ownInk) : (colour ?? ownInk)
  const { letters, box: behind } = lookCss(look, ink)
  const { pixels, ofWidth, ofHeight } = sample.size

  return (
    <figure className="text-sample" aria-label={t('A sample of the words in {name}', { name: font.name })}>
      <PhoneFrame unit="0.78px" style={{ '--status-ink': ownInk }}>
        <div className="text-stage" data-kind={kind} style={{ background: ground }}>
          <TextBoxFrame box={box ?? ownBox} onBox={onBox}>
            <span
              key={tick}
              className="text-sample-words"
              dir="auto"
              aria-hidden="true"
              data-animation={animations[tick % animations.length] ?? 'fade'}
              style={{
                ...postFontStyle(font),
                color: ink,
                fontSize: `min(${Math.round(pixels * sizeScale(size))}px, ${ofWidth * 100}cqw, ${ofHeight * 100}cqh)`,
                textTransform: capitals || kind === 'kinetic' ? 'uppercase' : undefined,
                textShadow: letters['text-shadow'],
                WebkitTextStroke: letters['-webkit-text-stroke'],
                paintOrder: letters['paint-order'],
              }}
            >
              <span style={{ background: behind }}>{t(sample.lines[tick % sample.lines.length] ?? '')}</span>
            </span>
          </TextBoxFrame>
        </div>
      </PhoneFrame>
      <figcaption className="vl-small vl-muted">
        <b>{t('Sample, {name}', { name: font.name })}</b>
        {onBox && <span>{t('Drag the words to move them, or a corner or side to resize their box.')}</span>}
        {onBox && box && (
          <Button size="sm" onClick={() => onBox(RECIPE_BOXES[kind])}>
            {t("Back to the Recipe's place")}
          </Button>
        )}
      </figcaption>
    </figure>
  )
}

function useTick(periodMs: number): number {
  const [tick, setTick] = useState(0)
  useEffect(() => {
    setTick(0)
    const timer = setInterval(() => setTick(last => last + 1), periodMs)
    return () => clearInterval(timer)
  }, [periodMs])
  return tick
}
