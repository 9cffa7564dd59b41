import { resolve } from 'node:path'
import about from '../../package.json' with { type: 'json' }
import { writePrivately } from '../base/umask.ts'
import { chromiumRuntime } from '../runtime/chromium-runtime.ts'
import { reachingServiceHere } from './online-service-here.ts'
import { startVellora } from './start.ts'

writePrivately()

/** Settings of the build. No releases are published yet, so only a run from source can be given a feed. */
const { VELLORA_UPDATE_FEED: address, VELLORA_UPDATE_KEY: publicKey } = process.env

const runtime = chromiumRuntime({
  name: 'Vellora',
  version: about.version,
  // No installer makes copies yet.
  isPackaged: false,
  folder: resolve(import.meta.dirname, '../..'),
  feed: address && publicKey ? { address, publicKey } : undefined,
})
await startVellora(reachingServiceHere(runtime, process.env))
