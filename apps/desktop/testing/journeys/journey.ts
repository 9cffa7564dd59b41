import { onTestFinished } from 'vitest'
import { DRAWN_QUICKLY } from '../stand-ins/engines/engine-stand-ins.ts'
import * as launcher from './launcher/launch.ts'

/** Starts Vellora for the running test. It ends with the test, and fails it for problems that were not declared. */
export async function launchVellora(options: launcher.LaunchOptions = {}): Promise<launcher.Vellora> {
  const environment = { ...DRAWN_QUICKLY, ...options.environment }
  const vellora = await launcher.launchVellora({ keepToasts: true, ...options, environment })
  onTestFinished(async ({ task }) => {
    const shown = task.result?.state === 'fail' ? await lastWindow(vellora).catch(() => undefined) : undefined
    await vellora.end()
    if (shown) throw new Error(shown)
  }, 300_000)
  return vellora
}

/** What the window showed when its test failed: the words, and a picture where somebody keeps them. */
async function lastWindow({ page, pid, picture }: launcher.Vellora): Promise<string> {
  const words = await page.locator('body').innerText()
  const kept = process.env.VELLORA_PICTURES
    ? await picture(`failed-${pid}`)
    : 'VELLORA_PICTURES=FOLDER keeps its picture'
  return `The window then (${kept}):\n${words.replace(/\s*\n\s*/g, ' | ')}`
}
