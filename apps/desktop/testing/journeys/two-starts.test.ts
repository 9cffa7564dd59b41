import { spawn } from 'node:child_process'
import { existsSync } from 'node:fs'
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { text } from 'node:stream/consumers'
import { expect, onTestFinished, test } from 'vitest'
import { until } from './launcher/until.ts'

test('of two starts at once, one opens Vellora and the other ends with a word', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'vellora-starts-'))
  onTestFinished(() => rm(folder, { recursive: true, force: true, maxRetries: 3 }))
  const starts = [start(folder), start(folder)]
  expect(await Promise.race(starts.map(({ ended }) => ended))).toEqual({
    code: 0,
    said: 'Vellora is open already. Its window comes forward.\n',
  })
  await until('a picture of the window', () => existsSync(join(folder, 'window.png')))
})

function start(dataFolder: string) {
  const { DISPLAY, WAYLAND_DISPLAY, VELLORA_ONLINE_URL, ...env } = process.env
  const script = join(import.meta.dirname, '../../../../script/start.ts')
  const started = spawn(process.execPath, [script, `--user-data-dir=${dataFolder}`], { env })
  const said = Promise.all([text(started.stdout), text(started.stderr)])
  const exit = new Promise<number | null>(resolve => started.once('exit', resolve))
  onTestFinished(async () => {
    started.kill()
    await exit
  })
  return { ended: exit.then(async code => ({ code, said: (await said).join('') })) }
}
