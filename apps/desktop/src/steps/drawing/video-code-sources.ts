import { existsSync } from 'node:fs'
import { createRequire } from 'node:module'
import { join } from 'node:path'
import { PermanentStepFailure } from '../../base/permanent-step-failure.ts'
import { isFile } from '../../files/is-file.ts'
import { BUNDLE_FONTS, BUNDLE_PAGE } from './compositions/bundle-files.ts'

/** What a render draws with. */
export type RemotionVideoCode = {
  /** The renderer's working folder. */
  readonly folder: string
  readonly entry: string
  /** The renderer's script. */
  readonly remotionCli: string
  /** Whether `entry` is a bundle, whose page can also be opened in a browser. */
  readonly prebuilt?: true
}

/** The video code of a run from source: a bundle that the build wrote, named by a variable. */
export const VIDEO_CODE_SOURCES = {
  storybook: {
    variable: 'VELLORA_STORYBOOK_VIDEO',
    notHere:
      "Vellora does not have Hollowfern's video code on this computer, so it cannot make the Raradevir video here yet.",
    incomplete:
      "Hollowfern's video code on this computer is not complete (a file it starts from is missing), so Vellora cannot make the Raradevir video here yet.",
    notInstalled:
      "Remotion, the program that makes the video, is not installed with Hollowfern's video code on this computer, so Vellora cannot make the Raradevir video here yet.",
  },
  'motion-promo': {
    variable: 'VELLORA_MOTION_PROMO_VIDEO',
    notHere:
      "Vellora does not have the promo's video code on this computer, so it cannot make the video here yet.",
    incomplete:
      "The promo's video code on this computer is not complete (a file it starts from is missing), so Vellora cannot make the promo video here yet.",
    notInstalled:
      "Remotion, the program that makes the video, is not installed with the promo's video code on this computer, so Vellora cannot make the promo video here yet.",
  },
  'lyric-motion': {
    variable: 'VELLORA_LYRIC_MOTION_VIDEO',
    notHere:
      "Vellora does not have the Lyric motion Example's video code on this computer, so it cannot make the video here yet.",
    incomplete:
      "The Lyric motion Example's video code on this computer is not complete (a file it starts from is missing), so Vellora cannot make the Lyric motion video here yet.",
    notInstalled:
      "Remotion, the program that makes the video, is not installed with the Lyric motion Example's video code on this computer, so Vellora cannot make the Lyric motion video here yet.",
  },
} as const
export type VideoCodeId = keyof typeof VIDEO_CODE_SOURCES

const RENDERER = join(import.meta.dirname, 'compositions', 'film-renderer.ts')
const CAPTION_FONT = 'archivo-narrow-latin-500-normal.woff2'

export function videoCodeFromEnvironment(id: VideoCodeId): RemotionVideoCode {
  const { variable, notHere } = VIDEO_CODE_SOURCES[id]
  const folder = process.env[variable]
  if (!folder) throw new PermanentStepFailure(notHere)
  return videoCodeIn(folder, id)
}

export function videoCodeIn(folder: string, id: VideoCodeId): RemotionVideoCode {
  const { incomplete, notInstalled } = VIDEO_CODE_SOURCES[id]
  if (!isFile(join(folder, BUNDLE_PAGE))) throw new PermanentStepFailure(incomplete)
  try {
    createRequire(RENDERER).resolve('@napi-rs/canvas')
  } catch (cause) {
    throw new PermanentStepFailure(notInstalled, { cause })
  }
  if (id === 'storybook') needCaptionFont(join(folder, BUNDLE_FONTS))
  return { folder, entry: folder, remotionCli: RENDERER, prebuilt: true }
}

function needCaptionFont(fonts: string): void {
  if (isFile(join(fonts, CAPTION_FONT))) return
  throw new PermanentStepFailure(
    existsSync(fonts)
      ? 'The caption font on this computer is not complete (its file is missing), so Vellora cannot make the Raradevir video here yet.'
      : "The caption font is not installed with Hollowfern's video code on this computer, so Vellora cannot make the Raradevir video here yet.",
  )
}
