import { type RefObject, useEffect, useEffectEvent, useLayoutEffect } from 'react'

/** Runs `measure` before the paint whenever `content` changes, the element is resized or a font arrives. */
export function useMeasuring(
  element: RefObject<HTMLElement | null>,
  content: unknown,
  measure: (element: HTMLElement) => void,
): void {
  const measureNow = useEffectEvent(() => element.current && measure(element.current))
  useLayoutEffect(() => {
    measureNow()
  }, [content])
  useEffect(() => {
    const again = () => measureNow()
    const sizes = new ResizeObserver(again)
    if (element.current) sizes.observe(element.current)
    document.fonts.addEventListener('loadingdone', again)
    return () => {
      sizes.disconnect()
      document.fonts.removeEventListener('loadingdone', again)
    }
  }, [element])
}
