import type { ComponentProps } from 'react'

/** A link that opens in the person's browser. The window itself never leaves its page. */
export function OutsideLink({ href, children, ...rest }: ComponentProps<'a'> & { readonly href: string }) {
  return (
    <a
      {...rest}
      href={href}
      onAuxClick={event => event.preventDefault()}
      onClick={event => {
        event.preventDefault()
        window.vellora.agentChat.openLink(href).catch(() => {})
      }}
    >
      {children}
    </a>
  )
}
