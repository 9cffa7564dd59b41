import type { Ref } from 'react'
import './BatchEnd.css'

/** Follows what is drawn of a long list, with the `endRef` of `useBatches`. */
export function BatchEnd({ endRef }: { readonly endRef: Ref<HTMLDivElement> }) {
  return <div ref={endRef} className="vl-batch-end" />
}
