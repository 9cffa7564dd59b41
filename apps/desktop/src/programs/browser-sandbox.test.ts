import { writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { expect, onTestFinished, test, vi } from 'vitest'
import { NO_SHELL_SCRIPTS } from '../../testing/system-gaps.ts'
import { inScratchFolder } from '../files/work-folders.ts'
import { hasSandbox } from './browser-sandbox.ts'

test.skipIf(NO_SHELL_SCRIPTS).each([
  ['a system without namespaces', 1000, 'echo "FATAL: No usable sandbox! If you ..." >&2; exit 1', false],
  ['root', 0, 'exit 0', false],
  ['an ordinary user', 1000, 'exit 0', true],
  ['a browser that fails otherwise', 1000, 'echo "Missing X server" >&2; exit 1', true],
])('only where it has to be is a browser without its sandbox: %s', async (_, user, script, expected) => {
  const getuid = vi.spyOn(process, 'getuid').mockReturnValue(user)
  onTestFinished(() => getuid.mockRestore())
  await inScratchFolder('vellora-test-', async folder => {
    const browser = join(folder, 'browser')
    await writeFile(browser, `#!/bin/sh\n${script}\n`, { mode: 0o755 })
    expect(await hasSandbox(browser)).toBe(expected)
  })
})
