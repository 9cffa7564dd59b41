import { onTestFinished } from 'vitest'
import * as launcher from './launcher/launch.ts'
import * as services from './launcher/service.ts'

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

/** Starts an online service that ends with the running test. */
export async function launchService(options?: {
  readonly demo?: boolean
}): Promise<services.LaunchedService> {
  const service = await services.launchService(options)
  onTestFinished(service.end)
  return service
}
