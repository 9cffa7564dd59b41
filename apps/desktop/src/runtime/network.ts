import type { DesktopRuntime } from './runtime.ts'

const THIS_COMPUTER = 'localhost,127.0.0.1,::1,[::1]'
const PROXY_NAMES = ['http_proxy', 'HTTP_PROXY', 'https_proxy', 'HTTPS_PROXY']

/** Requests go the way of this computer's other programs: through its proxy, trusting its certificates. */
export function createNetwork(): DesktopRuntime['network'] {
  let setUp: Promise<void> | undefined
  return {
    async fetch(...request) {
      setUp ??= followThisComputer()
      await setUp
      return fetch(...request)
    },
  }
}

/** The environment that makes a Node child process use this computer's proxy and certificates. */
export function connectionEnvironment(environment: NodeJS.ProcessEnv) {
  return { NODE_USE_ENV_PROXY: '1', NODE_USE_SYSTEM_CA: '1', ...proxySettings(environment) }
}

/** Node's slowest modules are imported here, and not while the window still has to open. */
async function followThisComputer() {
  const [{ setGlobalProxyFromEnv }, { getCACertificates, setDefaultCACertificates }] = await Promise.all([
    import('node:http'),
    import('node:tls'),
  ])
  setGlobalProxyFromEnv({ ...process.env, ...proxySettings(process.env) })
  setDefaultCACertificates([...new Set([...getCACertificates('default'), ...getCACertificates('system')])])
}

function proxySettings(environment: NodeJS.ProcessEnv) {
  return { ...wholeProxyAddresses(environment), ...pastTheProxy(environment) }
}

/** Other programs also take "proxy.example:3128". Node fails on it, and a process of ours would not even start. */
function wholeProxyAddresses(environment: NodeJS.ProcessEnv) {
  const given = PROXY_NAMES.flatMap(name => {
    const address = environment[name]
    return address && !address.includes('://') ? [[name, `http://${address}`]] : []
  })
  return Object.fromEntries(given)
}

/** Node sends even this computer's own addresses to the proxy unless told not to. */
function pastTheProxy({ no_proxy, NO_PROXY }: NodeJS.ProcessEnv) {
  const exceptions = [no_proxy || NO_PROXY, THIS_COMPUTER].filter(Boolean).join(',')
  return { no_proxy: exceptions, NO_PROXY: exceptions }
}
