import { macPlaces } from '../programs/ai-cli-places.ts'

/** An application started from the Dock gets only the system's own PATH, without Homebrew or ~/.local/bin. */
export function widenPathForMac(env: NodeJS.ProcessEnv, platform: NodeJS.Platform): void {
  if (platform === 'darwin') env.PATH = pathWithMacPlaces(env.PATH, platform, env.HOME)
}

export function pathWithMacPlaces(
  path: string | undefined,
  platform: NodeJS.Platform,
  home: string | undefined,
): string | undefined {
  if (platform !== 'darwin') return path
  const own = (path ?? '').split(':').filter(Boolean)
  return [...own, ...macPlaces(home).filter(place => !own.includes(place))].join(':')
}
