/*
 * Finds the video code of a run from source, or refuses with a sentence that says what is missing.
 * The functions that read the environment take the bundle's folder from a variable and pass it to
 * the matching function that takes a folder. All of these go through `videoIn`, which checks the
 * bundle and the renderer's surroundings before `prebuiltCode` builds the result. Each refusal is
 * a `PermanentStepFailure`.
 */
import { existsSync } from 'node:fs'
import { createRequire } from 'node:module'
import { join } from 'node:path'
import { asSentence, sentences } from '@vellora/records/core/sentence.ts'
import { PermanentStepFailure } from '../../base/permanent-step-failure.ts'
import { isFile } from '../../files/is-file.ts'
import { BUNDLE_FONTS, BUNDLE_PAGE } from './compositions/bundle-files.ts'
import { prebuiltCode, type RemotionVideoCode, type VideoCodeId } from './video-code.ts'

/** The video code of a run from source: a bundle that the build wrote, named by a variable. */
type Source = {
  readonly variable: string
  /**
   * A whole sentence, said alone when the variable is not set.
   */
  readonly notHere: string
  /**
   * This and `notInstalled` end in a comma, because `cannot` is put after them.
   */
  readonly incomplete: string
  readonly notInstalled: string
  /** What ends every refusal but `notHere`. */
  readonly cannot: string
}

export const VIDEO_CODE_SOURCES: Readonly<Record<VideoCodeId, Source>> = {
  storybook: {
    variable: 'VELLORA_STORYBOOK_VIDEO',
    notHere:
      "Vellora does not have Hollowfern's video code on this computer, so it cannot make the Raradevir video here yet.",
    incomplete:
      "Hollowfern's video code on this computer is not complete (a file it starts from is missing),",
    notInstalled:
      "Remotion, the program that makes the video, is not installed with Hollowfern's video code on this computer,",
    cannot: 'so Vellora cannot make the Raradevir video here yet.',
  },
  'motion-promo': {
    variable: 'VELLORA_MOTION_PROMO_VIDEO',
    notHere:
      "Vellora does not have the promo's video code on this computer, so it cannot make the video here yet.",
    incomplete: "The promo's video code on this computer is not complete (a file it starts from is missing),",
    notInstalled:
      "Remotion, the program that makes the video, is not installed with the promo's video code on this computer,",
    cannot: 'so Vellora cannot make the promo video here yet.',
  },
  'lyric-motion': {
    variable: 'VELLORA_LYRIC_MOTION_VIDEO',
    notHere:
      "Vellora does not have the Lyric motion Example's video code on this computer, so it cannot make the video here yet.",
    incomplete:
      "The Lyric motion Example's video code on this computer is not complete (a file it starts from is missing),",
    notInstalled:
      "Remotion, the program that makes the video, is not installed with the Lyric motion Example's video code on this computer,",
    cannot: 'so Vellora cannot make the Lyric motion video here yet.',
  },
}

/**
 * Used twice: as the script that `prebuiltCode` gets, and as the place from which its package is
 * looked up.
 */
const RENDERER = join(import.meta.dirname, 'compositions', 'film-renderer.ts')
const CAPTION_FONT = 'archivo-narrow-latin-500-normal.woff2'

/**
 * Fits the last parameter of `drawingWith`, which calls it only when nothing is installed and no
 * code was given, so a missing variable is no failure before that.
 */
export function storybookVideoFromEnvironment(environment = process.env): RemotionVideoCode {
  return storybookVideoIn(namedFolder('storybook', environment))
}

export function motionPromoVideoFromEnvironment(environment = process.env): RemotionVideoCode {
  return motionPromoVideoIn(namedFolder('motion-promo', environment))
}

export function lyricMotionVideoFromEnvironment(environment = process.env): RemotionVideoCode {
  return lyricMotionVideoIn(namedFolder('lyric-motion', environment))
}

/**
 * Asks for a caption font besides what `videoIn` checks. The bundle is checked first, so a missing
 * page is reported before a missing font.
 */
export function storybookVideoIn(folder: string): RemotionVideoCode {
  const code = videoIn('storybook', folder)
  if (isFile(join(folder, BUNDLE_FONTS, CAPTION_FONT))) return code
  // A fonts folder without the file is called incomplete; no folder at all is called not
  // installed.
  const problem = existsSync(join(folder, BUNDLE_FONTS))
    ? 'The caption font on this computer is not complete (its file is missing),'
    : "The caption font is not installed with Hollowfern's video code on this computer,"
  throw new PermanentStepFailure(sentences(problem, VIDEO_CODE_SOURCES.storybook.cannot))
}

export function motionPromoVideoIn(folder: string): RemotionVideoCode {
  return videoIn('motion-promo', folder)
}

export function lyricMotionVideoIn(folder: string): RemotionVideoCode {
  return videoIn('lyric-motion', folder)
}

function namedFolder(id: VideoCodeId, environment: NodeJS.ProcessEnv): string {
  const { variable, notHere } = VIDEO_CODE_SOURCES[id]
  const folder = environment[variable]
  // An empty value counts as not set; joined with a file name, it would point into the current
  // working folder.
  if (!folder) throw new PermanentStepFailure(notHere)
  return folder
}

function videoIn(id: VideoCodeId, folder: string): RemotionVideoCode {
  const { incomplete, notInstalled, cannot } = VIDEO_CODE_SOURCES[id]
  // `prebuiltCode` looks for the same page, but its refusal does not say whose video code is
  // incomplete, so this check has to come first.
  if (!isFile(join(folder, BUNDLE_PAGE))) throw new PermanentStepFailure(sentences(incomplete, cannot))
  try {
    // The lookup starts from the renderer's path, not from the bundle, and finds the package
    // without loading it.
    createRequire(RENDERER).resolve('@napi-rs/canvas')
  } catch (cause) {
    throw new PermanentStepFailure(sentences(notInstalled, cannot), { cause })
  }
  // `cannot` goes along because `prebuiltCode` ends its own refusals with it, as when the
  // renderer's script is missing.
  return prebuiltCode(folder, RENDERER, asSentence(cannot))
}
