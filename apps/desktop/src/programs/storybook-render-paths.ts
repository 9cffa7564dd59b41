/*
 * Turns a system and a render folder into the full paths of what lies inside it. `renderSystemOf`
 * picks the system, and `storybookRenderPaths` adds that system's browser, and on Windows the
 * FFmpeg pair, to the paths that both share. Nothing is checked on disk.
 */
import { join } from 'node:path'
import { type MacChip, macChipOf } from './shipped-folders.ts'

export type RenderSystem = { readonly os: 'windows' } | { readonly os: 'mac'; readonly chip: MacChip }

/** What lies where in the installer's render folder. */
export type StorybookRenderPaths = {
  readonly folder: string
  readonly bundle: (id: string) => string
  readonly remotionCli: string
  readonly browser: string
  /** On Windows only: macOS has its pair in a folder of its own. */
  readonly ffmpeg?: string
  readonly ffprobe?: string
}

const STORYBOOK_RENDER_PARTS = {
  bundles: 'bundles',
  renderer: 'remotion',
  browser: 'chrome-headless-shell',
  ffmpeg: 'ffmpeg',
} as const

const REMOTION_CLI_PROGRAM = 'film-renderer.ts'
const WINDOWS: RenderSystem = { os: 'windows' }

export function renderSystemOf(platform: string, arch: string): RenderSystem {
  const chip = macChipOf(arch)
  // Everything but a Mac with a known chip counts as Windows, Linux included.
  return platform === 'darwin' && chip ? { os: 'mac', chip } : WINDOWS
}

export function storybookRenderPaths(folder: string, system: RenderSystem = WINDOWS): StorybookRenderPaths {
  const { bundles, renderer, browser, ffmpeg } = STORYBOOK_RENDER_PARTS
  const common = {
    folder,
    bundle: (id: string) => join(folder, bundles, id),
    remotionCli: join(folder, renderer, REMOTION_CLI_PROGRAM),
  }
  if (system.os === 'mac') {
    // For arm64 the browser is
    // `chrome-headless-shell/chrome-headless-shell-mac-arm64/chrome-headless-shell`. The FFmpeg
    // fields stay unset, so a caller must take them from elsewhere.
    return { ...common, browser: join(folder, browser, `${browser}-mac-${system.chip}`, browser) }
  }
  return {
    ...common,
    browser: join(folder, browser, `${browser}-win64`, `${browser}.exe`),
    ffmpeg: join(folder, ffmpeg, 'ffmpeg.exe'),
    ffprobe: join(folder, ffmpeg, 'ffprobe.exe'),
  }
}
