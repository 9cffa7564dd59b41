import type { OperatingSystem } from './runtime.ts'

/** Other Unix systems are treated as Linux, whose desktops they share. */
export const THIS_SYSTEM: OperatingSystem =
  process.platform === 'win32' || process.platform === 'darwin' ? process.platform : 'linux'
