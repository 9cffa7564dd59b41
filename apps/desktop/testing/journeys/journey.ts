import { onTestFinished } from 'vitest'
import * as launcher from './launcher/launch.ts'

/** Starts Vellora for the running test. It ends with the test, and fails it for problems that were not declared. */
export async function launchVellora(options?: launcher.LaunchOptions): Promise<launcher.Vellora> {
  const vellora = await launcher.launchVellora(options)
  onTestFinished(async ({ task }) => {
    if (task.result?.state === 'fail') {
      const path = await vellora.picture(`failed-${vellora.pid}`).catch(() => undefined)
      if (path) console.error(`The window when "${task.name}" failed: ${path}`)
    }
    await vellora.end()
  }, 90_000)
  return vellora
}
