/*
 * Lists the kits that can be downloaded, as plain data: an id, a version, and pinned files with
 * the name each is kept under, its address, its fingerprint and often its size. Revisions, voices,
 * icons and models come from the pin lists next to it, and the helpers at the end turn them into
 * names, addresses and kit ids. The constants are built once, when the module loads. The exported
 * file names and lookups let other code find a file inside a kit without spelling its path again.
 */
import { huggingFace } from '@vellora/records/addons/catalogue/pin-addresses.ts'
import type { BackgroundModel } from '@vellora/records/steps/tools/remove-background-step.ts'
import { KOKORO_REVISION, KOKORO_VOICE_FILES, ONNXRUNTIME_FILES, ONNXRUNTIME_VERSION } from './engine-pins.ts'
import { type FirstUseKit, pin } from './kit-records.ts'
import { FLUENT_EMOJI_REVISION, FLUENT_ICON_FILES, POLY_HAVEN_MODEL_FILES } from './picture-pins.ts'

// The sites are settings of the build. What comes from them is checked against its fingerprint, wherever it lies.
const PACKAGES = 'https://unpkg.com'
const RAW_FILES = 'https://raw.githubusercontent.com'
/**
 * GitHub gives the content of files kept in Git LFS from here; the raw address would give only the
 * small text that points to them.
 */
const LARGE_FILES = 'https://media.githubusercontent.com/media'

const BIREFNET_LITE_REVISION = 'de15b22ba131738a16dff04aab8bdf8dc32e3ac1'
const ISNET_REVISION = 'bc3706ce4ee38a3db2c3c58082a92582fcdfcfdc'
const OPENCV_ZOO_REVISION = '48b10fa505aeb51fbd127fc60a5c660040e823b7'

export const KOKORO_MODEL_FILE = 'onnx/model_quantized.onnx'
export const KOKORO_TOKENIZER_FILE = 'tokenizer.json'
export const YUNET_MODEL_FILE = 'face_detection_yunet_2023mar.onnx'

/**
 * Runs while the module loads, which works because onnxRuntimeKit is a hoisted function. PACKAGES
 * must stay above this line, since the function reads it.
 */
export const ONNXRUNTIME_KIT = onnxRuntimeKit(process.platform, process.arch)

const KOKORO_FILES = [
  // Both as other projects pin them; not checked against the files.
  kokoroFile(
    KOKORO_MODEL_FILE,
    92_361_116,
    'fbae9257e1e05ffc727e951ef9b9c98418e6d79f1c9b6b13bd59f5c9028a1478',
  ),
  kokoroFile(
    KOKORO_TOKENIZER_FILE,
    3_497,
    '77a02c8e164413299b4b4c403b14f8e0e1c1b727db4d46a09d6327b861060a34',
  ),
  ...KOKORO_VOICE_FILES.map(({ voice, sha256, bytes }) => kokoroFile(kokoroVoiceFile(voice), bytes, sha256)),
]

export const KOKORO_KIT: FirstUseKit = {
  id: 'kokoro',
  version: `v1.0-q8-${short(KOKORO_REVISION)}`,
  files: KOKORO_FILES,
}

export const BIREFNET_LITE_KIT: FirstUseKit = {
  id: 'birefnet-lite',
  version: `fp32-${short(BIREFNET_LITE_REVISION)}`,
  files: [
    pin(
      'model.onnx',
      huggingFace('onnx-community/BiRefNet_lite-ONNX', BIREFNET_LITE_REVISION, 'onnx/model.onnx'),
      // As other projects pin it; not checked against the file.
      '5600024376f572a557870a5eb0afb1e5961636bef4e1e22132025467d0f03333',
      224_005_088,
    ),
  ],
}

/**
 * The address names a release, not the revision, so the revision shows only in the version.
 */
export const ISNET_KIT: FirstUseKit = {
  id: 'isnet',
  version: `general-use-${short(ISNET_REVISION)}`,
  files: [
    pin(
      'isnet-general-use.onnx',
      'https://github.com/danielgatis/rembg/releases/download/v0.0.0/isnet-general-use.onnx',
      // As other projects pin it; not checked against the file.
      '60920e99c45464f2ba57bee2ad08c919a52bbf852739e96947fbb4358c0d964a',
      178_648_008,
    ),
  ],
}

export const YUNET_KIT: FirstUseKit = {
  id: 'yunet',
  version: `2023mar-${short(OPENCV_ZOO_REVISION)}`,
  files: [
    pin(
      YUNET_MODEL_FILE,
      `${LARGE_FILES}/opencv/opencv_zoo/${OPENCV_ZOO_REVISION}/models/face_detection_yunet/${YUNET_MODEL_FILE}`,
      '8f2383e4dd3cfbb4553ea8718107fc0423210dc964f9f4280604804ed2552fa4',
      232_589,
    ),
  ],
}

export const FLUENT_ICONS_KIT: FirstUseKit = {
  id: 'fluent-icons',
  version: short(FLUENT_EMOJI_REVISION),
  files: FLUENT_ICON_FILES.map(({ icon, path, sha256 }) => {
    // Each part is encoded by itself so that the slashes stay: "assets/a b/3D/x.png" becomes
    // "assets/a%20b/3D/x.png".
    const place = path.split('/').map(encodeURIComponent).join('/')
    const address = `${RAW_FILES}/microsoft/fluentui-emoji/${FLUENT_EMOJI_REVISION}/${place}`
    // The file is named after the icon, not the emoji it was taken from: the picture of
    // linked_paperclips is kept as paperclip.png. No size is given here.
    return pin(fluentIconFile(icon), address, sha256)
  }),
}

/** The kit of each free 3D model, by the model's id. */
export const POLY_HAVEN_MODEL_KITS: ReadonlyMap<string, FirstUseKit> = new Map(
  Array.from(POLY_HAVEN_MODEL_FILES, ([model, files]) => [
    model,
    { id: polyHavenKitId(model), version: '1k', files },
  ]),
)

/**
 * Each file name must equal the name pinned in its kit, as nothing ties the two together.
 */
export const BACKGROUND_MODEL_FILES: Readonly<
  Record<BackgroundModel, { readonly kit: FirstUseKit; readonly file: string }>
> = {
  birefnet_lite: { kit: BIREFNET_LITE_KIT, file: 'model.onnx' },
  isnet: { kit: ISNET_KIT, file: 'isnet-general-use.onnx' },
}

/** A system that the package holds nothing for gets the kit of Windows, which is refused there. */
export function onnxRuntimeKit(platform: string, arch: string): FirstUseKit {
  // The slashes at both ends make whole folder names match, so "arm" does not also take the files
  // of "arm64".
  const native = `/bin/napi-v6/${platform}/${arch}/`
  // This ends only while the pins hold files for win32 and x64; without them the function would
  // call itself forever.
  if (!ONNXRUNTIME_FILES.some(({ path }) => path.includes(native))) return onnxRuntimeKit('win32', 'x64')
  // After the fallback this is "win32-x64", so the kit names the system its files are for, not the
  // one asked about.
  const system = `${platform}-${arch}`
  // Keeps this system's native files and all that lies outside a bin folder, and drops the
  // binaries of other systems.
  const files = ONNXRUNTIME_FILES.filter(({ path }) => path.includes(native) || !path.includes('/bin/'))
  return {
    id: 'onnxruntime',
    version: `${ONNXRUNTIME_VERSION}-${system}`,
    system,
    files: files.map(({ path, sha256, bytes }) => {
      // Only the first slash is replaced, so "name/dist/a.js" becomes "name@version/dist/a.js". A
      // path must therefore begin with a package name that has no slash of its own.
      const address = `${PACKAGES}/${path.replace('/', `@${ONNXRUNTIME_VERSION}/`)}`
      return pin(`node_modules/${path}`, address, sha256, bytes)
    }),
  }
}

export function kokoroVoiceFile(voice: string): string {
  return `voices/${voice}.bin`
}

export function fluentIconFile(icon: string): string {
  return `${icon}.png`
}

export function polyHavenKitId(model: string): string {
  // Camera_01 becomes poly-haven-camera-01. Models whose ids differ only in case would share a kit
  // id.
  return `poly-haven-${model.toLowerCase().replaceAll('_', '-')}`
}

export function polyHavenModelKit(model: string): FirstUseKit | undefined {
  // Takes the model's id as the pins spell it, capitals included, not the kit id.
  return POLY_HAVEN_MODEL_KITS.get(model)
}

/** The file from which a model is opened. */
export function polyHavenModelFile({ files }: FirstUseKit): string | undefined {
  return files.find(({ name }) => name.endsWith('.gltf'))?.name
}

/**
 * One name serves as the path in the repository and as the place in the kit, so the two layouts
 * must agree.
 */
function kokoroFile(name: string, bytes: number, sha256: string) {
  const address = huggingFace('onnx-community/Kokoro-82M-v1.0-ONNX', KOKORO_REVISION, name)
  return pin(name, address, sha256, bytes)
}

/** A revision as versions name it. */
function short(revision: string): string {
  return revision.slice(0, 7)
}
