import { Children, type ReactNode } from 'react'

/** Whether content puts anything on the screen. */
export function isDrawn(content: ReactNode): boolean {
  return Children.toArray(content).some(part => part !== '')
}
