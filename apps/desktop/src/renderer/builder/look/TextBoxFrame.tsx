import { t } from '@vellora/records/core/words.ts'
import { TEXT_BOX_SAFE, type TextBox } from '@vellora/records/text-style/text-place.ts'
import { type KeyboardEvent, type MouseEvent, type PointerEvent, type ReactNode, useState } from 'react'
import { classNames } from '../../kit/class-names.ts'
import { moveTextBox } from '../../logic/pipelines/text-box.ts'
import { ARROW_STEPS } from './arrow-steps.ts'

type TextBoxFrameProps = {
  readonly box: TextBox
  /** Without it the box only shows. */
  readonly onBox: ((box: TextBox) => void) | undefined
  readonly children: ReactNode
}

type Drag = {
  readonly grip: string
  readonly x: number
  readonly y: number
  readonly box: TextBox
  readonly stage: DOMRect
}

/** Each grip with its place on the box. */
const GRIPS = [
  ['nw', 0, 0],
  ['n', 0.5, 0],
  ['ne', 1, 0],
  ['e', 1, 0.5],
  ['se', 1, 1],
  ['s', 0.5, 1],
  ['sw', 0, 1],
  ['w', 0, 0.5],
] as const

const KEY_STEP = 0.02

/** The words' box on its parent, the stage. */
export function TextBoxFrame({ box, onBox, children }: TextBoxFrameProps) {
  const [drag, setDrag] = useState<Drag>()
  const { left, right, top, bottom } = TEXT_BOX_SAFE

  function onPointerDown(event: PointerEvent<HTMLElement>) {
    const stage = event.currentTarget.parentElement?.getBoundingClientRect()
    if (event.button !== 0 || !stage) return
    event.preventDefault()
    event.stopPropagation()
    event.currentTarget.focus({ preventScroll: true })
    event.currentTarget.setPointerCapture(event.pointerId)
    const grip = (event.target instanceof HTMLElement && event.target.dataset.grip) || 'move'
    setDrag({ grip, x: event.clientX, y: event.clientY, box, stage })
  }

  function onPointerMove({ clientX, clientY }: PointerEvent) {
    if (drag)
      onBox?.(
        moveTextBox(
          drag.box,
          drag.grip,
          (clientX - drag.x) / drag.stage.width,
          (clientY - drag.y) / drag.stage.height,
        ),
      )
  }

  function onKeyDown(event: KeyboardEvent) {
    const arrow = ARROW_STEPS.get(event.key)
    if (!arrow) return
    event.preventDefault()
    const side = arrow.x === 0 ? 's' : 'e'
    onBox?.(moveTextBox(box, event.shiftKey ? side : 'move', arrow.x * KEY_STEP, arrow.y * KEY_STEP))
  }

  /** For who can press but not drag. */
  function bringHere({ currentTarget, clientX, clientY }: MouseEvent<HTMLElement>) {
    const stage = currentTarget.parentElement?.getBoundingClientRect()
    if (!stage) return
    const [x, y] = [(clientX - stage.left) / stage.width, (clientY - stage.top) / stage.height]
    onBox?.(moveTextBox(box, 'move', x - box.x, y - box.y))
  }

  const editing = onBox && {
    role: 'group',
    tabIndex: 0,
    'aria-label': t(
      'Text box. Drag to move it, or a corner or side to resize it. The arrow keys move it; with Shift they resize it.',
    ),
    onPointerDown,
    onPointerMove,
    onKeyDown,
    onLostPointerCapture: () => setDrag(undefined),
  }

  return (
    <>
      <div
        className="text-safe"
        aria-hidden="true"
        style={placed(left, top, right - left, bottom - top)}
        onClick={onBox && bringHere}
      />
      <div
        {...editing}
        className={classNames('text-box', onBox && 'is-editable', drag && 'is-dragging')}
        style={placed(box.x - box.width / 2, box.y - box.height / 2, box.width, box.height)}
      >
        {children}
        {onBox &&
          GRIPS.map(([grip, x, y]) => (
            <span
              key={grip}
              className="text-grip"
              data-grip={grip}
              style={{ left: percent(x), top: percent(y), cursor: `${grip}-resize` }}
            />
          ))}
      </div>
    </>
  )
}

function placed(left: number, top: number, width: number, height: number) {
  return { left: percent(left), top: percent(top), width: percent(width), height: percent(height) }
}

function percent(share: number): string {
  return `${share * 100}%`
}
