import { clamp } from '@vellora/records/core/clamp.ts'
import { type RefObject, useEffect, useLayoutEffect, useRef, useState } from 'react'

const LEAVING = '[data-slide-gone]'
/** In pixels: how near the words a lead line snaps to them, and how far inside their edge it then points. */
const SNAP_DISTANCE = 90
const WORDS_EDGE = 8
const ON_SCREEN_MARGIN = 28
const FRAME_MARGIN = 14
/** Between the middles of two lead lines' dots. */
const DOT_DISTANCE = 18
const PICK_GAP = 2
const POPOVER_GAP = 6

/** The count of entries that a list lays out: it drops only once the leaving entry has slid out. */
export function useSettledCount(container: RefObject<HTMLElement | null>, count: number): number {
  const [settled, setSettled] = useState(count)
  const steadyHeight = useRef(0)

  useEffect(() => {
    const list = container.current
    if (!list) return
    const observer = new ResizeObserver(() => {
      if (!list.querySelector(LEAVING)) steadyHeight.current = list.offsetHeight
    })
    observer.observe(list)
    return () => observer.disconnect()
  }, [container])

  useLayoutEffect(() => {
    const list = container.current
    if (!list?.querySelector(LEAVING) || count >= settled) return setSettled(count)
    list.style.marginBottom = `${Math.max(0, steadyHeight.current - list.offsetHeight)}px`
    const observer = new MutationObserver(() => list.querySelector(LEAVING) || setSettled(count))
    observer.observe(list, { childList: true })
    return () => {
      observer.disconnect()
      list.style.removeProperty('margin-bottom')
    }
  }, [container, count, settled])

  return Math.max(count, settled)
}

/** Keeps each Part's lead line pointing into the preview's frame. */
export function useLeadLines(
  root: RefObject<HTMLElement | null>,
  parts: readonly { readonly part: string }[],
): void {
  const ids = parts.map(({ part }) => part).join(' ')
  useLayoutEffect(() => {
    const chart = root.current
    if (!chart || ids === '') return
    aimLeadLines(chart)
    const observer = new ResizeObserver(() => aimLeadLines(chart))
    for (const element of [chart, ...chart.querySelectorAll('.ch-part, .pv-frame, .pv-words')])
      observer.observe(element)
    return () => observer.disconnect()
  }, [root, ids])
}

/** Moves a Part's popover below its words where those reach lower than its pick. */
export function placeChoices(popover: HTMLElement): void {
  const place = popover.closest('.ch-place')
  const pick = place?.querySelector('.ch-pick')
  const lastLine = place?.querySelector('.ch-words')?.lastElementChild
  if (!place || !pick || !lastLine) return
  const { lineHeight, fontSize } = getComputedStyle(lastLine)
  const halfLeading = Math.max(0, (Number.parseFloat(lineHeight) - Number.parseFloat(fontSize)) / 2 || 0)
  const bottom = lastLine.getBoundingClientRect().bottom - halfLeading
  if (bottom <= pick.getBoundingClientRect().bottom + PICK_GAP) return
  popover.style.top = `${Math.round(bottom + POPOVER_GAP - place.getBoundingClientRect().top)}px`
}

function aimLeadLines(chart: HTMLElement) {
  const [frame, screen, words] = ['.pv-frame', '.ph-screen', '.pv-words'].map(selector =>
    chart.querySelector(selector)?.getBoundingClientRect(),
  )
  if (!frame?.height) return
  const isShort = screen && frame.height < screen.height - 1
  const entries = [...chart.querySelectorAll<HTMLElement>(`.ch-part:not(${LEAVING})`)]
  const firstOnTop = entries.find(({ dataset }) => dataset.place === 'on_top')

  const aims = entries.map(entry => {
    const { top, height } = entry.getBoundingClientRect()
    const mid = top + height / 2
    const margin = entry.dataset.place === 'on_screen' ? ON_SCREEN_MARGIN : FRAME_MARGIN
    const wanted = isShort && entry === firstOnTop && words?.height ? snapped(mid, words) : mid
    return { entry, mid, aim: clamp(wanted, frame.top + margin, frame.bottom - margin) }
  })
  // A list that is higher than the picture would put its last dots on one spot.
  let lowest = frame.bottom
  for (const { entry, mid, aim } of aims.toReversed()) {
    const dot = Math.min(aim, lowest)
    lowest = dot - DOT_DISTANCE
    const shift = Math.round(dot - mid)
    const lead = entry.querySelector<HTMLElement>('.ch-lead')
    if (shift === 0) lead?.style.removeProperty('--shift')
    else lead?.style.setProperty('--shift', `${shift}px`)
  }
}

function snapped(mid: number, { top, bottom }: DOMRect): number {
  if (mid > bottom && mid - bottom <= SNAP_DISTANCE) return bottom - WORDS_EDGE
  return mid < top && top - mid <= SNAP_DISTANCE ? top + WORDS_EDGE : mid
}
