import { inScratchFolder } from '../files/work-folders.ts'
import { runProgram } from './run-program.ts'

const START_TIMEOUT_MS = 60_000
/** What Chromium ends with where the system gives it no namespaces, and for a helper program of wrong rights. */
const HAS_NONE = /No usable sandbox|SUID sandbox helper|Failed to move to new namespace/

const answers = new Map<string | undefined, Promise<boolean>>()

/**
 * Whether this browser can hold its pages in a sandbox here: not for root, and not on every Linux. Only the browser
 * itself knows, since some systems let Chrome have what they refuse other programs. It is asked once.
 */
export function hasSandbox(browser: string | undefined): Promise<boolean> {
  const answer = answers.get(browser) ?? startsWithSandbox(browser)
  answers.set(browser, answer)
  return answer
}

async function startsWithSandbox(browser: string | undefined): Promise<boolean> {
  if (process.getuid?.() === 0) return false
  if (process.platform !== 'linux' || browser === undefined) return true
  return inScratchFolder('vellora-sandbox-', async profile => {
    const args = ['--headless', '--disable-gpu', `--user-data-dir=${profile}`, '--dump-dom', 'about:blank']
    const options = { signal: new AbortController().signal, timeoutMs: START_TIMEOUT_MS }
    // Any other failure is for the real start to tell.
    const { stderr } = await runProgram(browser, args, options).catch(() => ({ stderr: '' }))
    return !HAS_NONE.test(stderr)
  })
}
