import type { AddonFile } from '../addon-download.ts'
import { EARSHOT_SOURCE, LYRIC_TIMING_SOURCE } from './addon-sources.ts'
import type { Wheel } from './addon-wheels.ts'

/**
 * A file without an address and a fingerprint. Nobody has looked them up for the files below, and the installer
 * takes nothing that it cannot check.
 */
export const NOT_PINNED = { url: null, sha256: null } as const

/** The text by which pip installs packages; nothing while the fingerprint of one of them is not known. */
export function requirements(wheels: readonly Wheel[]): string | undefined {
  if (wheels.some(({ sha256 }) => sha256 === null)) return undefined
  return wheels.map(({ name, version, sha256 }) => `${name}==${version} --hash=sha256:${sha256}\n`).join('')
}

/** A size in megabytes, to one decimal. */
export function mbOf(bytes: number): number {
  return Math.round(bytes / 100_000) / 10
}

export const CHATTERBOX_WEIGHTS: readonly AddonFile[] = [
  file('Chatterbox voice encoder (ve.pt)', 'weights/ve.pt', 5_698_626),
  file(
    'Chatterbox multilingual speech model (t3_mtl23ls_v2.safetensors)',
    'weights/t3_mtl23ls_v2.safetensors',
    2_143_989_752,
  ),
  file('Chatterbox voice maker (s3gen.pt)', 'weights/s3gen.pt', 1_057_165_844),
  file(
    'Chatterbox multilingual letters table (grapheme_mtl_merged_expanded_v1.json)',
    'weights/grapheme_mtl_merged_expanded_v1.json',
    69_989,
  ),
  file('Chatterbox built-in voice (conds.pt)', 'weights/conds.pt', 107_374),
  file('Chatterbox Chinese table (Cangjie5_TC.json)', 'weights/Cangjie5_TC.json', 1_920_163),
]

export const EARSHOT_FILES: readonly AddonFile[] = EARSHOT_SOURCE.map(path =>
  sourceFile(path.replace('earshot/', 'earshot '), path),
)

export const EARSHOT_MODELS: readonly AddonFile[] = [
  ...modelFiles('earshot sound-and-words model', 'models/clap', {
    'model.safetensors': 776_327_440,
    'config.json': 643,
    'preprocessor_config.json': 541,
    'merges.txt': 456_318,
    'special_tokens_map.json': 280,
    'tokenizer.json': 2_108_774,
    'tokenizer_config.json': 1_362,
    'vocab.json': 798_293,
  }),
  ...modelFiles('earshot sound-tagging model', 'models/ast', {
    'model.safetensors': 346_404_948,
    'config.json': 26_763,
    'preprocessor_config.json': 297,
  }),
]

/** The installer unpacks it into the folder "blender". */
export const BLENDER_FILE = file('Blender 5.2.3 for Windows (zip)', 'blender.zip', 405_839_452)

export const LYRIC_TIMING_FILES: readonly AddonFile[] = [
  ...LYRIC_TIMING_SOURCE.map(path =>
    sourceFile(`${path.startsWith('whisper/') ? 'openai/whisper' : 'jianfch/stable-ts'} ${path}`, path),
  ),
  file('Vocal model (Kim_Vocal_2.onnx)', 'models/separator/Kim_Vocal_2.onnx', 66_759_214),
  ...modelFiles('audio-separator settings', 'models/separator', {
    'download_checks.json': 28_267,
    'mdx_model_data.json': 15_358,
    'vr_model_data.json': 4_380,
  }),
  file('Whisper small (small.pt)', 'models/whisper/small.pt', 483_617_219),
]

// The models for graphics cards lie where ComfyUI looks for them, and their sizes are told to the nearest ten.

export const ACE_STEP_FILES: readonly AddonFile[] = [
  file(
    'ace_step_1.5_turbo_aio.safetensors',
    'models/checkpoints/ace_step_1.5_turbo_aio.safetensors',
    10_025_478_736,
    10030,
  ),
]

export const WAN_FILES: readonly AddonFile[] = [
  file(
    'wan2.2_ti2v_5B_fp16',
    'models/diffusion_models/wan2.2_ti2v_5B_fp16.safetensors',
    9_999_658_848,
    10000,
  ),
  file(
    'umt5_xxl_fp8_e4m3fn_scaled text encoder',
    'models/text_encoders/umt5_xxl_fp8_e4m3fn_scaled.safetensors',
    6_735_906_897,
    6740,
  ),
  file('wan2.2_vae', 'models/vae/wan2.2_vae.safetensors', 1_409_400_960, 1410),
]

export const FLUX_FILES: readonly AddonFile[] = [
  file('flux-2-klein-4b', 'models/diffusion_models/flux-2-klein-4b.safetensors', 7_751_105_712, 7750),
  file(
    'qwen_3_4b_fp4_flux2 text encoder',
    'models/text_encoders/qwen_3_4b_fp4_flux2.safetensors',
    3_848_213_998,
    3850,
  ),
  file('flux2-vae', 'models/vae/flux2-vae.safetensors', 336_211_292, 340),
]

export const LTX_FILES: readonly AddonFile[] = [
  file(
    'ltx-2.3-22b-distilled-fp8.safetensors',
    'models/checkpoints/ltx-2.3-22b-distilled-fp8.safetensors',
    29_531_884_062,
    29530,
  ),
  file(
    'Gemma 3 12B text encoder fp8',
    'models/text_encoders/gemma_3_12B_it_fp8_scaled.safetensors',
    13_205_434_827,
    13210,
  ),
]

function file(name: string, path: string, bytes: number, mb = mbOf(bytes)): AddonFile {
  return { name, mb, ...NOT_PINNED, bytes, path }
}

function sourceFile(name: string, path: string): AddonFile {
  return { name, mb: null, ...NOT_PINNED, path: `source/${path}` }
}

function modelFiles(
  model: string,
  folder: string,
  sizes: Readonly<Record<string, number>>,
): readonly AddonFile[] {
  return Object.entries(sizes).map(([name, bytes]) => file(`${model} (${name})`, `${folder}/${name}`, bytes))
}
