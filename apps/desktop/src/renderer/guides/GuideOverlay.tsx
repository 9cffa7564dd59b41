import { t } from '@vellora/records/core/words.ts'
import { Fragment, type KeyboardEvent, useEffect, useId, useRef, useState } from 'react'
import { classNames } from '../kit/class-names.ts'
import { Button } from '../kit/controls/Button.tsx'
import { isRightToLeft, useEscape } from '../kit/focus/presses.ts'
import { trapTab } from '../kit/focus/trap-tab.ts'
import { useFocusInside } from '../kit/focus/use-focus-inside.ts'
import type { Point } from './boxes.ts'
import type { ShownStep } from './guide-steps.ts'
import { GRAPHITE_FILTER, GraphiteFilter, PencilStroke } from './PencilStroke.tsx'
import { drawStep, type StepDrawing } from './step-drawing.ts'
import './GuideOverlay.css'

const LOOP_MS = 420
const ARROW_MS = 260
const HEAD_MS = 90

type GuideOverlayProps = {
  readonly name: string
  readonly id: string
  readonly steps: readonly ShownStep[]
  /** Opened for one target. */
  readonly single: boolean
  /** Absent when guides are off already. */
  readonly onTurnOff: (() => void) | undefined
  readonly onClose: () => void
}

/** The dimmed window with one step drawn on it as if by hand, and the way through the steps. */
export function GuideOverlay({ name, id, steps, single, onTurnOff, onClose }: GuideOverlayProps) {
  const [place, setPlace] = useState(0)
  const notesId = useId()
  const overlay = useRef<HTMLDivElement>(null)
  const controls = useRef<HTMLDivElement>(null)
  const next = useRef<HTMLButtonElement>(null)
  const [drawn, setDrawn] = useState<{
    readonly step: ShownStep
    readonly drawing: StepDrawing | undefined
  }>()
  const step = steps[place]
  const isLast = place === steps.length - 1
  const drawing = drawn?.step === step ? drawn?.drawing : undefined
  const go = (by: number) => setPlace(Math.min(Math.max(place + by, 0), steps.length - 1))
  useEscape(onClose)
  useFocusInside(overlay, next)

  useEffect(() => {
    let isShown = true
    function measure() {
      if (!isShown || !step || !overlay.current || !controls.current) return
      const notes = [...overlay.current.querySelectorAll<HTMLElement>('.guide-note')]
      setDrawn({
        step,
        drawing: drawStep(step, id.length + 7 * place, {
          overlay: overlay.current,
          notes,
          controls: controls.current,
        }),
      })
    }
    // A note has its size only once the handwriting has loaded.
    document.fonts.load('24px "Vellora Hand"', step?.note).then(measure, measure)
    window.addEventListener('resize', measure)
    return () => {
      isShown = false
      window.removeEventListener('resize', measure)
    }
  }, [id, step, place])

  function onKeyDown(event: KeyboardEvent<HTMLElement>) {
    if (event.key === 'ArrowRight' || event.key === 'ArrowLeft')
      go((event.key === 'ArrowLeft') === isRightToLeft() ? 1 : -1)
    trapTab(event)
  }

  if (!step) return null
  const notes = [step.note, ...(step.parts ?? []).map(part => part.note)]
  const hasLostTarget = drawn?.step === step && !drawing
  return (
    <div className="guide" data-guide-id={id}>
      <div
        ref={overlay}
        className="guide-sheet"
        role="dialog"
        aria-modal="true"
        aria-label={t('Guide: {name}', { name })}
        // What is there when the guide opens is no change to the live region.
        aria-describedby={notesId}
        tabIndex={-1}
        onKeyDown={onKeyDown}
      >
        <Pencilling key={place} drawing={drawing} />
        <div id={notesId} aria-live="polite">
          {notes.map((note, index) => (
            <Note
              key={`${place} ${note}`}
              words={note}
              kind={index > 0 ? 'part' : step.parts && 'head'}
              at={
                hasLostTarget
                  ? { x: window.innerWidth / 2 - 115, y: 160 + 80 * index }
                  : drawing?.notes[index]
              }
            />
          ))}
        </div>
        <div
          ref={controls}
          className={classNames('guide-controls', drawn?.drawing?.controlsOnTop && 'is-on-top')}
        >
          <span className="vl-strong">{name}</span>
          {!single && (
            <span className="vl-muted vl-tabular">
              {t('{step} of {steps}', { step: place + 1, steps: steps.length })}
            </span>
          )}
          <span className="guide-buttons">
            {!single && onTurnOff && (
              <Button
                variant="ghost"
                size="sm"
                onClick={() => {
                  onTurnOff()
                  onClose()
                }}
              >
                {t('Turn guides off')}
              </Button>
            )}
            {steps.length > 1 && (
              <Button size="sm" aria-disabled={place === 0} onClick={() => go(-1)}>
                {t('Back')}
              </Button>
            )}
            <Button ref={next} variant="primary" size="sm" onClick={isLast ? onClose : () => go(1)}>
              {isLast ? t('Got it') : t('Next')}
            </Button>
            <Button variant="ghost" size="sm" icon="x" aria-label={t('Close the guide')} onClick={onClose} />
          </span>
        </div>
      </div>
    </div>
  )
}

function Pencilling({ drawing }: { readonly drawing: StepDrawing | undefined }) {
  const mask = useId()
  const lit = drawing?.lit
  return (
    <svg className="guide-drawing" aria-hidden="true">
      <GraphiteFilter />
      <mask id={mask}>
        <rect width="100%" height="100%" fill="white" />
        {lit && <rect x={lit.x} y={lit.y} width={lit.w} height={lit.h} rx={12} />}
      </mask>
      <rect className="guide-scrim" width="100%" height="100%" mask={`url(#${mask})`} />
      {drawing && (
        <g filter={`url(#${GRAPHITE_FILTER})`}>
          <PencilStroke path={drawing.loop} delay={0} duration={LOOP_MS} />
          {drawing.arrows.map(({ shaft, head }) => (
            <Fragment key={shaft}>
              <PencilStroke path={shaft} delay={LOOP_MS} duration={ARROW_MS - HEAD_MS} />
              <PencilStroke path={head} delay={LOOP_MS + ARROW_MS - HEAD_MS} duration={HEAD_MS} />
            </Fragment>
          ))}
        </g>
      )}
    </svg>
  )
}

type NoteProps = {
  readonly words: string
  readonly kind: 'head' | 'part' | undefined
  readonly at: Point | undefined
}

/** Unseen until it has a place; then its words appear one after another, as if written. */
function Note({ words, kind, at }: NoteProps) {
  const pieces = [...words.matchAll(/\S+/g)]
  return (
    <p
      className="guide-note"
      data-kind={kind}
      data-placed={at && ''}
      style={{ left: at?.x, top: at?.y, '--pieces': pieces.length, '--after': `${LOOP_MS + ARROW_MS}ms` }}
    >
      {pieces.map((piece, place) => (
        <Fragment key={piece.index}>
          <span style={{ '--i': place }}>{piece[0]}</span>{' '}
        </Fragment>
      ))}
    </p>
  )
}
