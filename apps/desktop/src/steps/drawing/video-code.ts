import { cp, mkdir } from 'node:fs/promises'
import { join } from 'node:path'
import { asSentence, type Sentence, sentence } from '@vellora/records/core/sentence.ts'
import { PermanentStepFailure } from '../../base/permanent-step-failure.ts'
import { isFile } from '../../files/is-file.ts'
import { type FfmpegPrograms, useInstallerFfmpeg } from '../../programs/find-ffmpeg.ts'
import {
  type RenderSystem,
  renderSystemOf,
  type StorybookRenderPaths,
  storybookRenderPaths,
} from '../../programs/storybook-render-paths.ts'
import { BUNDLE_PAGE, BUNDLE_PUBLIC } from './compositions/bundle-files.ts'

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

export type Drawer = { readonly code: RemotionVideoCode; readonly browser?: string }

export type RenderFolder = {
  /** Where the files go that the composition shows. */
  readonly publicFolder: string
  readonly job: { readonly code: RemotionVideoCode; readonly publicDir?: string }
}

const VIDEO = {
  storybook: 'the Raradevir video',
  'motion-promo': 'the promo video',
  'lyric-motion': 'the Lyric motion video',
} as const
export type VideoCodeId = keyof typeof VIDEO

let installed: StorybookRenderPaths | undefined

/** Tells this process of the installer's render folder and FFmpeg. A run from source has neither. */
export function useInstallerRenderFolder(
  folder: string | undefined,
  ownFfmpeg?: FfmpegPrograms,
  system: RenderSystem = renderSystemOf(process.platform, process.arch),
): void {
  installed = folder === undefined ? undefined : storybookRenderPaths(folder, system)
  const { ffmpeg, ffprobe } = installed ?? {}
  useInstallerFfmpeg(ffmpeg && ffprobe ? { ffmpeg, ffprobe } : ownFfmpeg)
}

export function installedBrowser(): string | undefined {
  return installed && isFile(installed.browser) ? installed.browser : undefined
}

export function drawingWith(
  id: VideoCodeId,
  given: Partial<Drawer>,
  fromEnvironment: () => RemotionVideoCode,
): Drawer {
  if (!installed) return { code: given.code ?? fromEnvironment(), browser: given.browser }
  const cannot = sentence('so Vellora cannot make {video}. Installing Vellora again puts its files back.', {
    video: asSentence(VIDEO[id]),
  })
  const code = given.code ?? prebuiltCode(installed.bundle(id), installed.remotionCli, cannot)
  const browser = given.browser ?? installedBrowser()
  if (browser) return { code, browser }
  throw new PermanentStepFailure(
    sentence('The browser Vellora draws videos in is not on this computer (its file is missing), {cannot}', {
      cannot,
    }),
  )
}

/** `cannot` ends a refusal: "so Vellora cannot make ...". */
export function prebuiltCode(bundle: string, remotionCli: string, cannot: Sentence): RemotionVideoCode {
  if (!isFile(join(bundle, BUNDLE_PAGE))) {
    throw new PermanentStepFailure(
      sentence(
        'The prebuilt video code on this computer is not complete (a file it starts from is missing), {cannot}',
        { cannot },
      ),
    )
  }
  if (!isFile(remotionCli)) {
    throw new PermanentStepFailure(
      sentence('Remotion on this computer is not complete (its command line is missing), {cannot}', {
        cannot,
      }),
    )
  }
  return { folder: bundle, entry: bundle, remotionCli, prebuilt: true }
}

/** A bundle is copied into the work folder, so that the installed one is never written to. */
export async function renderFolder(code: RemotionVideoCode, work: string): Promise<RenderFolder> {
  const copy = join(work, 'bundle')
  const publicFolder = join(code.prebuilt ? copy : work, BUNDLE_PUBLIC)
  if (code.prebuilt) await cp(code.folder, copy, { recursive: true })
  await mkdir(publicFolder, { recursive: true })
  const job = code.prebuilt
    ? { code: { ...code, folder: copy, entry: copy } }
    : { code, publicDir: publicFolder }
  return { publicFolder, job }
}
