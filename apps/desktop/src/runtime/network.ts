import { setGlobalProxyFromEnv } from 'node:http'
import { getCACertificates, setDefaultCACertificates } from 'node:tls'
import type { DesktopRuntime } from './runtime.ts'

const THIS_COMPUTER = 'localhost,127.0.0.1,::1,[::1]'

/** Requests go the way of this computer's other programs: through its proxy, trusting its certificates. */
export function createNetwork(): DesktopRuntime['network'] {
  let isSetUp = false
  return {
    fetch: (...request) => {
      if (!isSetUp) followThisComputer()
      isSetUp = true
      return fetch(...request)
    },
  }
}

/** The same for a Node process of ours that is about to start. */
export function connectionEnvironment(environment: NodeJS.ProcessEnv) {
  return { NODE_USE_ENV_PROXY: '1', NODE_USE_SYSTEM_CA: '1', ...pastTheProxy(environment) }
}

function followThisComputer() {
  setGlobalProxyFromEnv({ ...process.env, ...pastTheProxy(process.env) })
  setDefaultCACertificates([...new Set([...getCACertificates('default'), ...getCACertificates('system')])])
}

/** Node sends even this computer's own addresses to the proxy unless it is told. */
function pastTheProxy({ no_proxy, NO_PROXY }: NodeJS.ProcessEnv) {
  const exceptions = [no_proxy || NO_PROXY, THIS_COMPUTER].filter(Boolean).join(',')
  return { no_proxy: exceptions, NO_PROXY: exceptions }
}
