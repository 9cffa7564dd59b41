import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test, vi } from 'vitest'
import { NO_SHELL_SCRIPTS } from '../../../testing/system-gaps.ts'
import { THIS_SYSTEM } from '../this-system.ts'
import { createBrowser } from './browser.ts'

test('a browser that cannot start fails at once, and nothing goes on waiting for its window', async () => {
  const profile = mkdtempSync(join(tmpdir(), 'vellora-browser-'))
  onTestFinished(() => {
    vi.unstubAllEnvs()
    vi.useRealTimers()
    rmSync(profile, { recursive: true })
  })
  for (const screen of ['DISPLAY', 'WAYLAND_DISPLAY']) vi.stubEnv(screen, '')
  vi.stubEnv('VELLORA_CHROMIUM', '/my/chromium')
  vi.useFakeTimers()
  const browser = createBrowser(() => ({ platform: 'linux', use: 'windows', profile, added: new Map() }))
  const look = { title: '', background: '#ffffff', width: 1, height: 1 }
  await expect(browser.openPage(look)).rejects.toThrow('There is no screen to show a window on.')
  expect(vi.getTimerCount()).toBe(0)
})

test.skipIf(NO_SHELL_SCRIPTS)('a browser that ends before it has a window says why', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'vellora-browser-'))
  onTestFinished(() => {
    vi.unstubAllEnvs()
    rmSync(folder, { recursive: true })
  })
  const program = join(folder, 'chromium')
  writeFileSync(program, '#!/bin/sh\necho Please run snap install chromium >&2\n', { mode: 0o755 })
  vi.stubEnv('VELLORA_CHROMIUM', program)
  const browser = createBrowser(() => ({
    platform: 'linux',
    use: 'unseen',
    profile: folder,
    added: new Map(),
  }))
  const look = { title: '', background: '#ffffff', width: 1, height: 1 }
  await expect(browser.openPage(look)).rejects.toThrow('has ended. Please run snap install chromium')
})

test('a profile that was left damaged stops only one start', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'vellora-browser-'))
  const profile = join(folder, 'profile')
  mkdirSync(profile)
  writeFileSync(join(profile, 'Default'), '')
  const browser = createBrowser(() => ({ platform: THIS_SYSTEM, use: 'unseen', profile, added: new Map() }))
  onTestFinished(async () => {
    await browser.close()
    rmSync(folder, { recursive: true, maxRetries: 5 })
  })
  const look = { title: '', background: '#ffffff', width: 300, height: 200 }
  await expect(browser.openPage(look)).rejects.toThrow()
  expect(await browser.openPage(look)).toHaveProperty('targetId')
})
