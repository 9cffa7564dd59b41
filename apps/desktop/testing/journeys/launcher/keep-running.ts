/** The process behind `script/drive`: holds one Vellora and runs the scripts that arrive on a socket. */
import { once } from 'node:events'
import { rmSync, writeFileSync } from 'node:fs'
import { createServer } from 'node:net'
import { join } from 'node:path'
import { format } from 'node:util'
import { constants, runInThisContext } from 'node:vm'
import { DEMO_PAGE_CHOICES } from '@vellora/online-service/demo/page-choices.ts'
import { messageOf } from '../../../src/base/error-message.ts'
import { launchVellora } from './launch.ts'

const ENDS_WHEN_IDLE_MS = 20 * 60_000

/** Somebody waits at a terminal, and a mistyped locator should say so soon. */
const ACTION_TIMEOUT_MS = 10_000

const [socket = '', options = '{}'] = process.argv.slice(2)
const vellora = await launchVellora({
  ...JSON.parse(options),
  prepare: ({ dataFolder }) =>
    writeFileSync(join(dataFolder, 'page-choices.json'), JSON.stringify(DEMO_PAGE_CHOICES)),
})
const idle = setTimeout(() => vellora.end().finally(() => process.exit()), ENDS_WHEN_IDLE_MS)
process.on('unhandledRejection', reason => console.error(reason))

rmSync(socket, { force: true })
const server = createServer({ allowHalfOpen: true }, async connection => {
  idle.refresh()
  let script = ''
  connection.on('error', () => {})
  connection.setEncoding('utf8').on('data', text => {
    script += text
  })
  await once(connection, 'end')
  const isEnd = script === 'end'
  if (isEnd) server.close()
  connection.end(JSON.stringify(await answer(isEnd ? undefined : script)), () => isEnd && process.exit())
})
server.listen(socket, () => process.send?.('up'))

async function answer(script: string | undefined) {
  const lines: string[] = []
  const log = (...values: readonly unknown[]) => lines.push(format(...values))
  let failed = false
  const steps = script === undefined ? [vellora.end] : [() => run(script, log), vellora.check]
  for (const step of steps) {
    await step().catch(error => {
      failed = true
      log(messageOf(error))
    })
  }
  return { output: lines.join('\n'), failed }
}

async function run(script: string, log: (...values: readonly unknown[]) => void): Promise<void> {
  const work = runInThisContext(`async ({ vellora, page, service, console }) => {{\n${script}\n}}`, {
    filename: import.meta.filename,
    importModuleDynamically: constants.USE_MAIN_CONTEXT_DEFAULT_LOADER,
  })
  const { page, service } = vellora
  page.setDefaultTimeout(ACTION_TIMEOUT_MS)
  const result = await work({ vellora, page, service, console: { ...console, log, error: log } })
  if (result !== undefined) log(result)
}
