/** Calls between pages go past no proxy. Chrome knows the first switch, the headless shell the second. */
export const PROXIED_CALLS = [
  '--webrtc-ip-handling-policy=disable_non_proxied_udp',
  '--force-webrtc-ip-handling-policy=disable_non_proxied_udp',
]

/**
 * Switches with which a browser reaches nothing but these servers of this computer ("localhost:8080"). A page gets
 * around a Content-Security-Policy by going to another address, but not around these.
 */
export function closedNetwork(own: readonly string[] = []): readonly string[] {
  const rules = own.map(host => `MAP ${host} ${host.replace('localhost', '127.0.0.1')}`)
  return [
    `--host-resolver-rules=${[...rules, 'MAP * ~NOTFOUND'].join(',')}`,
    // A proxy would look the names up in the browser's place.
    '--no-proxy-server',
    // Calls between pages look up no name.
    ...PROXIED_CALLS,
  ]
}
