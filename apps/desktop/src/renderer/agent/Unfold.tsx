import type { ComponentProps } from 'react'
import { classNames } from '../kit/class-names.ts'

/** Opens to its content's height. Closed, it is hidden from assistive technology and takes no input. */
export function Unfold({
  open,
  className,
  children,
  ...rest
}: ComponentProps<'div'> & { readonly open: boolean }) {
  return (
    <div {...rest} className={classNames('chat-fold', className)} inert={!open}>
      <div>{children}</div>
    </div>
  )
}
