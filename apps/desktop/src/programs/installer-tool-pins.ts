import { entryAddress, lookedUpPin } from '@vellora/records/addons/catalogue/pin-addresses.ts'

type PinnedFile = {
  /** Under the tool's folder, with "/" between folders. */
  readonly path: string
  readonly bytes: number
  readonly sha256: string
}

/** A program that the Windows installer carries beside the application. */
export type InstallerTool = {
  readonly id: string
  /** What messages call it, after "Vellora's built-in". */
  readonly name: string
  readonly folder: string
  readonly version: string
  readonly program: string
  readonly download: {
    readonly kind: 'file' | 'zip'
    readonly url: string
    readonly bytes: number
    readonly sha256: string
  }
  /** `from` is the file's entry in a zip. */
  readonly files: readonly (PinnedFile & { readonly from?: string })[]
  readonly licences: readonly PinnedFile[]
}

/** The licences' digests are still to be taken, before an installer is staged from this table. */
const UNKNOWN = ''
const RIFE_ZIP_FOLDER = 'rife-ncnn-vulkan-20221029-windows/'

const AUTO_EDITOR = release(
  'file',
  'WyattBlue/auto-editor',
  '31.8.0/auto-editor-windows-x86_64.exe',
  45_473_280,
)
const RIFE = release(
  'zip',
  'nihui/rife-ncnn-vulkan',
  '20221029/rife-ncnn-vulkan-20221029-windows.zip',
  431_540_241,
)
const REAL_ESRGAN = release(
  'zip',
  'xinntao/Real-ESRGAN',
  'v0.2.5.0/realesrgan-ncnn-vulkan-20220424-windows.zip',
  45_474_481,
)

export const INSTALLER_TOOLS: readonly InstallerTool[] = [
  // It holds GPL encoders, so it stays a program of its own, with its licences and a source offer beside it.
  {
    id: 'auto-editor',
    name: 'silence cutter',
    folder: 'auto-editor',
    version: '31.8.0',
    program: 'auto-editor.exe',
    download: AUTO_EDITOR,
    files: [{ path: 'auto-editor.exe', bytes: AUTO_EDITOR.bytes, sha256: AUTO_EDITOR.sha256 }],
    licences: licences({
      'GPL-2.0.txt': 17_984,
      'GPL-3.0.txt': 35_149,
      'LGPL-2.1.txt': 26_419,
      'LGPL-3.0.txt': 7_652,
      'LICENSE-auto-editor.txt': 1_210,
      'NOTICE.txt': 2_490,
      'SOURCE-OFFER.txt': 2_950,
    }),
  },
  // It tells the kind of model by the name of the model's folder.
  {
    id: 'rife',
    name: 'slow motion',
    folder: 'rife-ncnn-vulkan',
    version: '20221029',
    program: 'rife-ncnn-vulkan.exe',
    download: RIFE,
    files: zipped(RIFE, RIFE_ZIP_FOLDER, {
      'rife-ncnn-vulkan.exe': 6_974_464,
      'vcomp140.dll': 181_680,
      'rife-v4.6/flownet.bin': 10_614_320,
      'rife-v4.6/flownet.param': 16_749,
    }),
    licences: licences({
      'LICENSE-Practical-RIFE.txt': 1_062,
      'LICENSE-ncnn.txt': 6_502,
      'LICENSE-rife-ncnn-vulkan.txt': 1_072,
      'NOTICE.txt': 1_287,
    }),
  },
  // It looks for models only in a folder with "models" in its name.
  {
    id: 'realesrgan',
    name: 'upscaler',
    folder: 'realesrgan-ncnn-vulkan',
    version: '20220424',
    program: 'realesrgan-ncnn-vulkan.exe',
    download: REAL_ESRGAN,
    files: zipped(REAL_ESRGAN, '', {
      'realesrgan-ncnn-vulkan.exe': 6_161_408,
      'vcomp140.dll': 182_704,
      'models/realesrgan-x4plus.bin': 33_424_520,
      'models/realesrgan-x4plus.param': 116_029,
      'models/realesr-animevideov3-x2.bin': 1_247_368,
      'models/realesr-animevideov3-x3.bin': 1_247_368,
      'models/realesr-animevideov3-x4.bin': 1_247_368,
      'models/realesr-animevideov3-x2.param': 3_173,
      'models/realesr-animevideov3-x3.param': 3_173,
      'models/realesr-animevideov3-x4.param': 3_077,
    }),
    licences: licences({
      'LICENSE-Real-ESRGAN.txt': 1_519,
      'LICENSE-ncnn.txt': 6_502,
      'LICENSE-realesrgan-ncnn-vulkan.txt': 2_228,
      'NOTICE.txt': 1_351,
    }),
  },
]

function release(
  kind: 'file' | 'zip',
  project: string,
  asset: string,
  bytes: number,
): InstallerTool['download'] {
  const url = `https://github.com/${project}/releases/download/${asset}`
  return { kind, url, bytes, sha256: lookedUpPin(url)?.sha256 ?? UNKNOWN }
}

function licences(sizes: Readonly<Record<string, number>>): readonly PinnedFile[] {
  return Object.entries(sizes).map(([path, bytes]) => ({ path, bytes, sha256: UNKNOWN }))
}

function zipped(
  { url }: InstallerTool['download'],
  top: string,
  sizes: Readonly<Record<string, number>>,
): InstallerTool['files'] {
  return Object.entries(sizes).map(([path, bytes]) => {
    const from = top + path
    return { path, bytes, sha256: lookedUpPin(entryAddress(url, from))?.sha256 ?? UNKNOWN, from }
  })
}
