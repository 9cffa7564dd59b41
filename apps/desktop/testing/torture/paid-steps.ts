/*
 * Builds one executor that hands each tool step to its own maker by name, with all three pointed
 * at the same address. The waits and limits are merged once and shared, so an override from the
 * caller reaches every step.
 */
import type { PaidJobOptions } from '../../src/runner/paid/paid-job.ts'
import type { StepExecutor } from '../../src/runner/run-types.ts'
import { byStepType } from '../../src/runner/step-type-runner.ts'
import type { CredentialVault } from '../../src/session/credential-store.ts'
import { heygenVideoStep } from '../../src/steps/tool-steps/heygen-video-step.ts'
import { higgsfieldStep } from '../../src/steps/tool-steps/higgsfield/higgsfield-step.ts'
import { voiceStep } from '../../src/steps/tool-steps/voice-step.ts'
import { toolAccountMap } from '../../src/tool-accounts/accounts.ts'
import { heygenClient } from '../../src/tool-accounts/heygen-client.ts'

const QUICK = {
  timeoutMs: 5000,
  minPollMs: 10,
  downloadRetryMs: 10,
  maxDownloadBytes: 1e6,
  orderArrivesMs: 200,
}

/** The tool steps, with short waits, against the stand-in at `address`. */
export function paidSteps(
  address: string,
  store: CredentialVault,
  options: Partial<PaidJobOptions> = {},
): StepExecutor {
  const accounts = toolAccountMap({ isPackaged: false, env: { VELLORA_PAID_TOOLS_URL: address } })
  // Later spreads win: `{ timeoutMs: 50 }` in the options replaces the 5000 and leaves the other
  // limits alone.
  const paid = { store, ...QUICK, ...options }
  // Reads the merged timeout, so that the client's calls follow an override too.
  const clientFor = (key: string) => heygenClient({ key, baseUrl: address, timeoutMs: paid.timeoutMs })
  return byStepType('tool', {
    elevenlabs_voice: voiceStep({ account: accounts.elevenlabs, ...paid }),
    heygen_video: heygenVideoStep({ clientFor, retryMs: 10, ...paid }),
    higgsfield_plates: higgsfieldStep({ account: accounts.higgsfield, ...paid }),
  })
}
