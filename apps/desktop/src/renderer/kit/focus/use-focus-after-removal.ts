import { type RefObject, useEffect, useRef } from 'react'
import { takeLostFocus } from './take-lost-focus.ts'

/** For the element around a list, which takes the focus when the row that had it goes. Give it `tabIndex={-1}`. */
export function useFocusAfterRemoval(rowCount = 0): RefObject<HTMLElement | null> {
  const around = useRef<HTMLElement>(null)
  const countBefore = useRef(rowCount)
  useEffect(() => {
    if (rowCount < countBefore.current) takeLostFocus(around.current)
    countBefore.current = rowCount
  }, [rowCount])
  return around
}
