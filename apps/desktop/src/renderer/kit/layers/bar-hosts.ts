import { useSyncExternalStore } from 'react'

let hosts: readonly HTMLElement[] = []
const listeners = new Set<() => void>()

/** The register of places where save bars may appear. */
export const barHosts = {
  register: (host: HTMLElement) => publish([...hosts, host]),
  unregister: (host: HTMLElement) => publish(hosts.filter(other => other !== host)),
}

/** The places offered for save bars, the newest last. */
export function useBarHosts(): readonly HTMLElement[] {
  return useSyncExternalStore(subscribe, () => hosts)
}

function subscribe(listener: () => void) {
  listeners.add(listener)
  return () => listeners.delete(listener)
}

function publish(next: readonly HTMLElement[]) {
  hosts = next
  for (const listener of listeners) listener()
}
