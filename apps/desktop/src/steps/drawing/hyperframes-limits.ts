import { mkdir, realpath } from 'node:fs/promises'
import { homedir } from 'node:os'
import { dirname, join, resolve, sep } from 'node:path'
import { hasSandbox } from '../../programs/browser-sandbox.ts'
import type { FfmpegPrograms } from '../../programs/find-ffmpeg.ts'
import { type TranscriberProgram, transcriberHome } from '../speech/transcriber.ts'

export type DrawnPage = {
  readonly ffmpeg: FfmpegPrograms
  /** Without one, HyperFrames looks for a browser itself. */
  readonly browser?: string | undefined
  /** For a page that anybody may have written: the only folders that it gets at, also through HyperFrames. */
  readonly folders?: readonly string[] | undefined
}

type Limits = { readonly nodeOptions: readonly string[]; readonly settings: Readonly<Record<string, string>> }

/** Vellora's own code, and in a run from source all packages. */
const OWN_CODE = resolve(import.meta.dirname, '../../../../..')
const PRELOAD = new URL('./hyperframes-preload.ts', import.meta.url).href

/** A page may name a font of the computer, and how many workers draw it depends on the memory. */
const SYSTEM_FOLDERS =
  process.platform === 'win32'
    ? [
        join(process.env.WINDIR ?? 'C:\\Windows', 'Fonts'),
        join(process.env.LOCALAPPDATA ?? homedir(), 'Microsoft', 'Windows', 'Fonts'),
      ]
    : [
        '/usr/share/fonts',
        '/usr/local/share/fonts',
        '/Library/Fonts',
        '/System/Library/Fonts',
        '/sys/fs/cgroup',
      ]

/** Variables for HyperFrames. Its pages then have no network, and the browser's sandbox around them where there is one. */
export async function hyperframesLimits(
  page: DrawnPage,
  held: Limits = { nodeOptions: [], settings: {} },
): Promise<Readonly<Record<string, string>>> {
  const options = [...held.nodeOptions, `--import=${PRELOAD}`]
  return {
    ...held.settings,
    // Not on the command line: HyperFrames starts more processes of its own.
    NODE_OPTIONS: options.map(option => `"${option.replace(/["\\]/g, '\\$&')}"`).join(' '),
    ...(!(await hasSandbox(page.browser)) && { VELLORA_NO_SANDBOX: '1' }),
  }
}

/**
 * Holds HyperFrames itself to a page's folders: it takes any file of the computer that a page names into the film.
 * `home` is an empty folder; what HyperFrames remembers of the project goes with it.
 */
export async function limitsToFolders(
  program: TranscriberProgram,
  { ffmpeg, browser, folders = [] }: DrawnPage,
  home: string,
): Promise<Limits> {
  const fontCache = join(transcriberHome(), '.cache', 'hyperframes', 'fonts')
  await mkdir(fontCache, { recursive: true })
  const code = [OWN_CODE, program.own ? program.folder : dirname(program.file)]
  const programs = [ffmpeg.ffmpeg, ffmpeg.ffprobe, ...(browser ? [browser] : [])]
  const written = [home, fontCache, ...folders]
  const read = [...code, ...programs, ...SYSTEM_FOLDERS, ...written]
  return {
    nodeOptions: [
      ...['--permission', '--allow-child-process', '--allow-worker', '--allow-addons'],
      ...(await outermost(read)).map(path => `--allow-fs-read=${path}`),
      ...(await outermost(written)).map(path => `--allow-fs-write=${path}`),
      '--disable-warning=SecurityWarning',
    ],
    settings: {
      HYPERFRAMES_FONT_CACHE_DIR: fontCache,
      ...Object.fromEntries(['HOME', 'USERPROFILE', 'TMPDIR', 'TEMP', 'TMP'].map(name => [name, home])),
    },
  }
}

/**
 * Under both names where a link leads to one. Node doesn't take in a folder by itself when one inside it is listed too.
 */
async function outermost(paths: readonly string[]): Promise<readonly string[]> {
  const real = await Promise.all(paths.map(path => realpath(path).catch(() => path)))
  const all = [...new Set([...paths, ...real].map(path => resolve(path)))]
  return all.filter(path => !all.some(other => path.startsWith(other + sep)))
}
