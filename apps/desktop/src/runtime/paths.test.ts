import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { homedir, tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, afterEach, expect, test, vi } from 'vitest'
import { createPaths } from './paths.ts'

const folder = mkdtempSync(join(tmpdir(), 'vellora-paths-'))
afterEach(() => vi.unstubAllEnvs())
afterAll(() => rmSync(folder, { recursive: true, force: true }))

test('what lies in the data folder follows it', () => {
  const parts = { platform: 'linux', name: 'Vellora', applicationFolder: '/app' } as const
  vi.stubEnv('XDG_CONFIG_HOME', folder)
  const paths = createPaths({ ...parts, chosenDataFolder: undefined })
  expect(paths.folder('logs')).toBe(join(folder, 'Vellora', 'logs'))
  paths.setDataFolder(join(folder, 'VelloraDev'))
  expect(paths.folder('session data')).toBe(join(folder, 'VelloraDev', 'session data'))
  expect(createPaths({ ...parts, chosenDataFolder: 'here' }).folder('data')).toBe(join(process.cwd(), 'here'))
})

test.runIf(process.platform === 'linux')(
  'downloads go where the desktop keeps them, in whatever language',
  () => {
    vi.stubEnv('XDG_CONFIG_HOME', folder)
    const paths = createPaths({
      platform: 'linux',
      name: 'Vellora',
      applicationFolder: '/app',
      chosenDataFolder: '',
    })
    expect(paths.folder('downloads')).toBe(join(homedir(), 'Downloads'))
    writeFileSync(
      join(folder, 'user-dirs.dirs'),
      '# Folders\nXDG_DOWNLOAD_DIR="$HOME/הורדות"\nXDG_MUSIC_DIR="$HOME/x"\n',
    )
    expect(paths.folder('downloads')).toBe(join(homedir(), 'הורדות'))
  },
)
