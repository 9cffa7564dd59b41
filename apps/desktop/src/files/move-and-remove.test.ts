/*
 * Checks that `remove` gives up on a folder in use instead of waiting for hours, and succeeds once
 * the holder exits. A child process with its working directory three levels down does the holding.
 */
import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdirSync, mkdtempSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { remove } from './move-and-remove.ts'

/** Only there a program holds the folder in which it runs. */
test.runIf(process.platform === 'win32')(
  'a folder that a program holds deep inside is given up soon, and goes once that has ended',
  async () => {
    const folder = mkdtempSync(join(tmpdir(), 'vellora-held-'))
    const held = join(folder, 'post', 'step', 'files')
    mkdirSync(held, { recursive: true })
    const program = spawn(process.execPath, ['-e', 'console.log("up"); setInterval(() => {}, 1000)'], {
      cwd: held,
    })
    onTestFinished(() => void program.kill())
    // The first output proves that the child is running and holds its folder.
    await once(program.stdout, 'data')
    // Rejects after about 10.4 seconds of waits.
    await expect(remove(folder)).rejects.toThrow()
    program.kill()
    await once(program, 'exit')
    await remove(folder)
  },
  60_000,
)
