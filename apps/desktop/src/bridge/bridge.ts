import { bridgeHost } from '../runtime/bridge-host.ts'
import { api } from './api.ts'

const host = bridgeHost()
host.expose('vellora', api(host))
