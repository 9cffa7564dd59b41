import type { ReactNode } from 'react'

/** A link that opens in the person's browser. The window itself never leaves its page. */
export function OutsideLink({ href, children }: { readonly href: string; readonly children: ReactNode }) {
  return (
    <a
      href={href}
      onClick={event => {
        event.preventDefault()
        window.vellora.agentChat.openLink(href).catch(() => {})
      }}
    >
      {children}
    </a>
  )
}
