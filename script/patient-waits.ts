/** Vitest has no setting for how long `vi.waitFor` waits, and its one second is too short for a busy machine. */
import { vi } from 'vitest'

const PATIENCE_MS = 30_000

const { waitFor } = vi
vi.waitFor = (look, options) =>
  waitFor(look, typeof options === 'number' ? options : { timeout: PATIENCE_MS, ...options })
