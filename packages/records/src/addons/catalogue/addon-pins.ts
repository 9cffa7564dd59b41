/*
 * Builds the lists of files that downloadable Add-ons fetch, with address, size, fingerprint and
 * the path inside the Add-on's folder. Rows of names and byte counts go through `modelFiles`,
 * `cardModels` or `separatorSettings`, which work out the address and path, and all end in
 * `pinnedFile`, which looks up the fingerprint by address. The lists are computed once, when the
 * module loads. `requirements` does the like for Python wheels, as text for pip.
 */
import type { AddonFile } from '../addon-download.ts'
import { EARSHOT_SOURCE, LYRIC_TIMING_SOURCE } from './addon-sources.ts'
import type { Wheel } from './addon-wheels.ts'
import { huggingFace, lookedUpPin, NEWEST_REVISION, rawFile } from './pin-addresses.ts'

/** A file without an address and a fingerprint. The installer takes nothing that it cannot check. */
export const NOT_PINNED = { url: null, sha256: null } as const

/** The text by which pip installs packages; `undefined` while the fingerprint of one of them is not known. */
export function requirements(wheels: readonly Wheel[]): string | undefined {
  // Once one requirement carries a hash, pip demands hashes for all, so a partial list would be of
  // no use.
  if (wheels.some(({ sha256 }) => sha256.length === 0)) return undefined
  // A wheel may have several hashes, and pip accepts a file that matches one of them. Name a,
  // version 1 and hashes h1 and h2 give "a==1 --hash=sha256:h1 --hash=sha256:h2".
  const hashes = ({ sha256 }: Wheel) => sha256.map(hash => ` --hash=sha256:${hash}`).join('')
  return wheels.map(wheel => `${wheel.name}==${wheel.version}${hashes(wheel)}\n`).join('')
}

/** A size in megabytes, to one decimal. */
export function mbOf(bytes: number): number {
  // Counts a megabyte as 1,000,000 bytes: 66,759,214 bytes become 668 tenths, so 66.8. Very small
  // files come out as 0, which is not the same as the null of an unknown size.
  return Math.round(bytes / 100_000) / 10
}

/**
 * A fixed commit keeps the content behind the address the same, which a fingerprint relies on. The
 * commit is part of the address, so changing it also changes what `lookedUpPin` is asked for.
 */
const EARSHOT_COMMIT = '591fa3e028032e6dce56620a20e932e35667e8d8'
/** The only state of its repository that holds the model in the form that earshot reads. */
const EARSHOT_CLAP_REVISION = '16c8cc3159a3c8a31e8ff5ef1f66b0d9ab3667db'
/** Version 2.19.1. */
const STABLE_TS_COMMIT = 'd89c6250fd4745115b44b83a8a3f7ebfd0e2a1f1'
const UVR_APPLICATION_DATA = 'TRvlvr/application_data'
const WHISPER_SMALL = '9ecf779972d90ba49c06d968637d720dd632c55bbf19d441fb42bf17a411e794'

// The fingerprints come from public lists, or from script/pin. No address below has been tried yet.

export const CHATTERBOX_WEIGHTS = modelFiles('ResembleAI/chatterbox', 'weights', [
  ['Chatterbox voice encoder', 've.pt', 5_698_626],
  ['Chatterbox multilingual speech model', 't3_mtl23ls_v2.safetensors', 2_143_989_752],
  ['Chatterbox voice maker', 's3gen.pt', 1_057_165_844],
  ['Chatterbox multilingual letters table', 'grapheme_mtl_merged_expanded_v1.json', 69_989],
  ['Chatterbox built-in voice', 'conds.pt', 107_374],
  ['Chatterbox Chinese table', 'Cangjie5_TC.json', 1_920_163],
])

/**
 * No sizes are given here, so `mb` is null and `bytes` is absent unless the looked-up pin brings
 * them.
 */
export const EARSHOT_FILES: readonly AddonFile[] = EARSHOT_SOURCE.map(path =>
  pinnedFile(
    path.replace('earshot/', 'earshot '),
    `source/${path}`,
    rawFile('Leonxlnx/earshot', EARSHOT_COMMIT, path),
  ),
)

/**
 * The folders repeat those of `ADDON_LAYOUT` as plain text, so a folder has to be changed in both
 * places.
 */
export const EARSHOT_MODELS: readonly AddonFile[] = [
  ...modelFiles(
    'laion/larger_clap_general',
    'models/clap',
    partsOf('earshot sound-and-words model', {
      'model.safetensors': 776_327_440,
      'config.json': 643,
      'preprocessor_config.json': 541,
      'merges.txt': 456_318,
      'special_tokens_map.json': 280,
      'tokenizer.json': 2_108_774,
      'tokenizer_config.json': 1_362,
      'vocab.json': 798_293,
    }),
    EARSHOT_CLAP_REVISION,
  ),
  ...modelFiles(
    'MIT/ast-finetuned-audioset-10-10-0.4593',
    'models/ast',
    partsOf('earshot sound-tagging model', {
      'model.safetensors': 346_404_948,
      'config.json': 26_763,
      'preprocessor_config.json': 297,
    }),
  ),
]

/** The installer unpacks it into the folder "blender". */
export const BLENDER_FILE = pinnedFile(
  'Blender 5.2.3 for Windows (zip)',
  'blender.zip',
  'https://download.blender.org/release/Blender5.2/blender-5.2.3-windows-x64.zip',
  405_839_452,
)

/**
 * Source files of two repositories land together under "source", each at its own path, beside the
 * models for separating and transcribing.
 */
export const LYRIC_TIMING_FILES: readonly AddonFile[] = [
  ...LYRIC_TIMING_SOURCE.map(path => {
    // The first folder of the path decides the repository: what begins with "whisper/" comes from
    // openai/whisper, all else from stable-ts at its fixed commit.
    const [repository, commit] = path.startsWith('whisper/')
      ? ['openai/whisper', NEWEST_REVISION]
      : ['jianfch/stable-ts', STABLE_TS_COMMIT]
    return pinnedFile(`${repository} ${path}`, `source/${path}`, rawFile(repository, commit, path))
  }),
  pinnedFile(
    'Vocal model (Kim_Vocal_2.onnx)',
    'models/separator/Kim_Vocal_2.onnx',
    'https://github.com/TRvlvr/model_repo/releases/download/all_public_uvr_models/Kim_Vocal_2.onnx',
    66_759_214,
  ),
  separatorSettings('download_checks.json', 'filelists/download_checks.json', 28_267),
  separatorSettings('mdx_model_data.json', 'mdx_model_data/model_data_new.json', 15_358),
  separatorSettings('vr_model_data.json', 'vr_model_data/model_data_new.json', 4_380),
  pinnedFile(
    'Whisper small (small.pt)',
    'models/whisper/small.pt',
    `https://openaipublic.azureedge.net/main/whisper/models/${WHISPER_SMALL}/small.pt`,
    483_617_219,
  ),
]

export const ACE_STEP_FILES = cardModels('Comfy-Org/ace_step_1.5_ComfyUI_files', '', [
  ['ace_step_1.5_turbo_aio.safetensors', 'checkpoints/ace_step_1.5_turbo_aio.safetensors', 10_025_478_736],
])

/**
 * "split_files/" belongs to the address only. The file "vae/wan2.2_vae.safetensors" is fetched
 * from below that folder but placed at "models/vae/wan2.2_vae.safetensors".
 */
export const WAN_FILES = cardModels('Comfy-Org/Wan_2.2_ComfyUI_Repackaged', 'split_files/', [
  ['wan2.2_ti2v_5B_fp16', 'diffusion_models/wan2.2_ti2v_5B_fp16.safetensors', 9_999_658_848],
  [
    'umt5_xxl_fp8_e4m3fn_scaled text encoder',
    'text_encoders/umt5_xxl_fp8_e4m3fn_scaled.safetensors',
    6_735_906_897,
  ],
  ['wan2.2_vae', 'vae/wan2.2_vae.safetensors', 1_409_400_960],
])

export const FLUX_FILES = cardModels('Comfy-Org/flux2-klein-4B', 'split_files/', [
  ['flux-2-klein-4b', 'diffusion_models/flux-2-klein-4b.safetensors', 7_751_105_712],
  ['qwen_3_4b_fp4_flux2 text encoder', 'text_encoders/qwen_3_4b_fp4_flux2.safetensors', 3_848_213_998],
  ['flux2-vae', 'vae/flux2-vae.safetensors', 336_211_292],
])

/**
 * The checkpoint does not go through `cardModels`, which uses one path for both the address and
 * the place on disk; here the file lies at the top of its repository but belongs in "checkpoints".
 * Its 29530 is therefore written out, and is what the same rounding would give.
 */
export const LTX_FILES: readonly AddonFile[] = [
  pinnedFile(
    'ltx-2.3-22b-distilled-fp8.safetensors',
    'models/checkpoints/ltx-2.3-22b-distilled-fp8.safetensors',
    huggingFace('Lightricks/LTX-2.3-fp8', NEWEST_REVISION, 'ltx-2.3-22b-distilled-fp8.safetensors'),
    29_531_884_062,
    29530,
  ),
  ...cardModels('Comfy-Org/ltx-2', 'split_files/', [
    ['Gemma 3 12B text encoder fp8', 'text_encoders/gemma_3_12B_it_fp8_scaled.safetensors', 13_205_434_827],
  ]),
]

/**
 * The order counts: the shown name, then the path within the repository, then the size in bytes.
 */
type FileRow = readonly [name: string, file: string, bytes: number]

/** Its fingerprint is the one that script/pin has found at the address, and null until then. */
function pinnedFile(name: string, path: string, address: string, size?: number, mb?: number): AddonFile {
  // What the pin holds wins over the arguments, its address and size included. Without a pin, the
  // given address and size stand and the fingerprint is null.
  const { url = address, sha256 = null, bytes = size } = lookedUpPin(address) ?? {}
  // A given `mb` goes before the computed one. When the size is unknown or 0, `mb` falls to null
  // and the `bytes` key is left out.
  return { name, mb: mb ?? (bytes ? mbOf(bytes) : null), url, sha256, ...(bytes && { bytes }), path }
}

/**
 * The file name is added in brackets because rows from `partsOf` share one model name and could
 * not be told apart.
 */
function modelFiles(
  repository: string,
  folder: string,
  rows: readonly FileRow[],
  revision = NEWEST_REVISION,
): readonly AddonFile[] {
  return rows.map(([name, file, bytes]) =>
    pinnedFile(`${name} (${file})`, `${folder}/${file}`, huggingFace(repository, revision, file), bytes),
  )
}

function partsOf(model: string, sizes: Readonly<Record<string, number>>): readonly FileRow[] {
  return Object.entries(sizes).map(([file, bytes]) => [model, file, bytes])
}

/**
 * Local and remote names are given separately because two of the remote files are both called
 * model_data_new.json and would overwrite each other in the one folder.
 */
function separatorSettings(file: string, remote: string, bytes: number): AddonFile {
  const address = rawFile(UVR_APPLICATION_DATA, NEWEST_REVISION, remote)
  return pinnedFile(`audio-separator settings (${file})`, `models/separator/${file}`, address, bytes)
}

/** They lie where ComfyUI looks for them, and their sizes are told to the nearest ten megabytes. */
function cardModels(repository: string, under: string, rows: readonly FileRow[]): readonly AddonFile[] {
  // For example, 1,409,400,960 bytes are 140.94 tens of megabytes, rounded to 141 and told as
  // 1410. The exact count still goes into `bytes`.
  return rows.map(([name, file, bytes]) =>
    pinnedFile(
      name,
      `models/${file}`,
      huggingFace(repository, NEWEST_REVISION, under + file),
      bytes,
      Math.round(bytes / 1e7) * 10,
    ),
  )
}
