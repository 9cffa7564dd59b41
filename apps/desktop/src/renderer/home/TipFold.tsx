import { useState } from 'react'
import { Button } from '../kit/controls/Button.tsx'
import { RemoveCross } from '../kit/controls/RemoveCross.tsx'
import { IconTile } from '../kit/display/IconTile.tsx'
import { Layer } from '../kit/layers/Layer.tsx'
import { Presence } from '../kit/motion/Presence.tsx'
import { type HomeTip, tipCardWords } from '../logic/home-tips.ts'
import './TipFold.css'

type TipAnswers = { readonly onSee: (tip: HomeTip) => void; readonly onDismiss: (tip: HomeTip) => void }

/** One tip at a time: the shown one folds away before the next folds in. */
export function TipFold({ tip, ...answers }: TipAnswers & { readonly tip: HomeTip | null }) {
  const [shownKey, setShownKey] = useState<string>()
  // What was there from the start has nothing to push aside.
  const [firstKey] = useState(tip?.key)
  if (tip && shownKey === undefined) setShownKey(tip.key)
  return (
    <Presence onLeft={() => setShownKey(undefined)}>
      {tip && tip.key === shownKey && (
        <Layer kind="menu">
          <div className="tip-fold" data-still={tip.key === firstKey ? '' : undefined}>
            <TipCard tip={tip} {...answers} />
          </div>
        </Layer>
      )}
    </Presence>
  )
}

export function TipCard({ tip, onSee, onDismiss }: TipAnswers & { readonly tip: HomeTip }) {
  const { eyebrow, title, line, see, dismiss } = tipCardWords(tip)
  return (
    <section className="tip-card vl-card" aria-label={eyebrow}>
      <IconTile icon="idea" />
      <div>
        <p className="vl-label vl-muted">{eyebrow}</p>
        <b>{title}</b>
        <p className="vl-small vl-muted">{line}</p>
      </div>
      <Button size="sm" onClick={() => onSee(tip)}>
        {see}
      </Button>
      <RemoveCross aria-label={dismiss} title={dismiss} onClick={() => onDismiss(tip)} />
    </section>
  )
}
