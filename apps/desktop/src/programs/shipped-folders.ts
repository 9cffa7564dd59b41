/*
 * Works out where the app's shipped files lie, by joining paths without looking at the disk.
 * `isPackaged` makes the choice: an installed app reads below `resourcesPath`, a run from source
 * below `appPath`, and what only an installer brings comes back as `undefined` there.
 */
import { join } from 'node:path'
import type { FfmpegPrograms } from './find-ffmpeg.ts'

/** Where Vellora runs from: installed with a resources folder, or from its sources. */
export type AppPlace = {
  readonly isPackaged: boolean
  readonly resourcesPath: string
  readonly appPath: string
}

export type MacChip = 'arm64' | 'x64'

type Installed = Omit<AppPlace, 'appPath'>

export function installerToolsFolder({ isPackaged, resourcesPath, appPath }: AppPlace): string {
  // From source the tools lie right below `appPath`, not in its `resources` folder, so
  // `resourcesFolder` would give the wrong place here.
  return join(isPackaged ? resourcesPath : appPath, 'tools')
}

export function presetsFolder(place: AppPlace): string {
  return join(resourcesFolder(place), 'presets')
}

export function shippedFontsFolder(place: AppPlace): string {
  return join(resourcesFolder(place), 'fonts')
}

/** The installer's video code, renderer and browser. A run from source has none. */
export function storybookRenderFolder({ isPackaged, resourcesPath }: Installed): string | undefined {
  return isPackaged ? join(resourcesPath, 'storybook-render') : undefined
}

export function macFfmpegPrograms(
  facts: Installed & { readonly platform: string; readonly arch: string },
): FfmpegPrograms | undefined {
  const chip = macChipOf(facts.arch)
  // All three must hold, and the check on `chip` also keeps an unknown architecture out of the
  // path below.
  if (!facts.isPackaged || facts.platform !== 'darwin' || !chip) return undefined
  const folder = join(facts.resourcesPath, 'mac-ffmpeg', chip)
  return { ffmpeg: join(folder, 'ffmpeg'), ffprobe: join(folder, 'ffprobe') }
}

export function macChipOf(arch: string): MacChip | undefined {
  return arch === 'arm64' || arch === 'x64' ? arch : undefined
}

function resourcesFolder({ isPackaged, resourcesPath, appPath }: AppPlace): string {
  return isPackaged ? resourcesPath : join(appPath, 'resources')
}
