/*
 * Turns plain tables of package names and versions into the checked package lists that the
 * downloads are built from. Each table is read once, when the module loads: every row becomes an
 * address, and that address is the key under which its fingerprints are looked up in the pins kept
 * beside the code, so nothing is fetched here. A row without a pin stays in its list with no
 * fingerprints, so that the gap shows instead of the package silently going missing. The finished
 * lists go to withPackages in the catalogue's download entries.
 */
import { lookedUpPin, wheelAddress } from './pin-addresses.ts'

/**
 * A Python package at one version, with the SHA-256 of its wheel for the private Python, or of all files that it may
 * be. Without one the package cannot be checked, and what needs it cannot be installed.
 */
export type Wheel = { readonly name: string; readonly version: string; readonly sha256: readonly string[] }

/**
 * The tables are separate sets, so a version is not to be carried from one to another. This one
 * holds torch at 2.6.0, with torchaudio at the same number, and transformers at 5.2.0, where
 * EARSHOT_WHEELS has torch 2.15.0 and transformers 5.22.1.
 */
export const CHATTERBOX_WHEELS = wheels(`
  aiofiles 24.1.0
  annotated-doc 0.0.5
  annotated-types 0.8.0
  anyio 4.16.0
  audioop-lts 0.2.2
  audioread 3.1.0
  brotli 1.2.1
  catalogue 2.0.10
  certifi 2026.10.23
  cffi 2.1.1
  cfgv 3.5.0
  charset-normalizer 3.5.2
  chatterbox-tts 0.1.7
  click 8.5.0
  cloudpickle 3.1.2
  colorama 0.4.6
  conformer 0.3.2
  decorator 5.3.1
  deprecated 3.0.1
  diffusers 0.29.0
  distlib 0.4.4
  einops 0.8.2
  fastapi 0.162.0
  ffmpy 1.0.0
  filelock 4.2.7
  fsspec 2026.9.0
  gradio 6.8.0
  gradio-client 2.2.0
  groovy 0.1.2
  h11 0.16.0
  hf-xet 1.8.0
  httpcore 1.0.9
  httpx 0.28.1
  huggingface-hub 1.33.0
  identify 2.6.20
  idna 3.20
  importlib-metadata 10.1.0
  jaconv 0.5.0
  jinja2 3.1.6
  joblib 1.6.0
  lazy-loader 0.6
  librosa 0.11.0
  llvmlite 0.50.0
  markdown-it-py 4.2.0
  markupsafe 3.0.4
  mdurl 0.1.2
  ml-dtypes 0.6.0
  mpmath 1.3.0
  msgpack 1.2.4
  narwhals 2.28.0
  networkx 3.7
  nodeenv 1.12.0
  numba 0.68.1
  numpy 2.5.4
  omegaconf 2.4.0
  onnx 1.23.2
  opentelemetry-api 1.45.2
  orjson 3.13.0
  packaging 26.3
  pandas 3.1.0
  pillow 12.3.0
  platformdirs 4.14.3
  pooch 1.9.0
  pre-commit 4.7.0
  protobuf 7.36.2
  pycparser 3.12
  pydantic 2.14.2
  pydantic-core 2.50.2
  pydub 0.25.1
  pygments 2.21.0
  pykakasi 2.3.0
  pyloudnorm 0.2.0
  python-dateutil 4.0.0
  python-discovery 1.6.4
  python-multipart 0.0.33
  pytz 2026.6
  pyyaml 6.0.3
  regex 2026.9.29
  requests 2.34.2
  resemble-perth 1.0.1
  rich 15.0.0
  s3tokenizer 0.3.0
  safehttpx 0.1.7
  safetensors 0.5.3
  scikit-learn 1.9.1
  scipy 1.18.1
  semantic-version 2.10.0
  setuptools 84.2.1
  shellingham 1.5.4
  soundfile 0.14.0
  soxr 1.1.0
  spacy-pkuseg 1.0.1
  srsly 2.5.4
  standard-aifc 3.13.0
  standard-chunk 3.13.0
  standard-sunau 3.13.0
  starlette 0.52.1
  sympy 1.13.1
  threadpoolctl 3.7.0
  tokenizers 0.22.2
  tomlkit 0.13.3
  torch 2.6.0
  torchaudio 2.6.0
  tqdm 4.70.1
  transformers 5.2.0
  typer 0.27.3
  typer-slim 0.24.0
  typing-extensions 4.16.0
  typing-inspection 0.4.4
  tzdata 2026.6
  urllib3 2.8.0
  uvicorn 0.54.0
  virtualenv 21.14.13
  wrapt 2.5.2
  zipp 4.1.2
`)

/**
 * There is no row for earshot itself: its code is named file by file in EARSHOT_SOURCE, and these
 * are the packages installed beside it.
 */
export const EARSHOT_WHEELS = wheels(`
  annotated-doc 0.0.5
  anyio 4.16.0
  certifi 2026.10.23
  cffi 2.1.1
  charset-normalizer 3.5.2
  click 8.5.0
  cloudpickle 3.1.2
  colorama 0.4.6
  contourpy 1.4.0
  cycler 0.12.1
  decorator 5.3.1
  filelock 4.2.7
  fonttools 4.68.0
  fsspec 2026.9.0
  h11 0.16.0
  hf-xet 1.8.0
  httpcore2 2.16.0
  httpx2 2.16.0
  huggingface-hub 2.4.0
  idna 3.20
  jinja2 3.1.6
  joblib 1.6.0
  kiwisolver 1.5.1
  lazy-loader 0.6
  librosa 1.0.0
  llvmlite 0.50.0
  markdown-it-py 4.2.0
  markupsafe 3.0.4
  matplotlib 3.11.2
  mdurl 0.1.2
  mpmath 1.3.0
  msgpack 1.2.4
  narwhals 2.28.0
  networkx 3.7
  numba 0.68.1
  numpy 2.5.4
  packaging 26.3
  pillow 13.0.0
  platformdirs 4.14.3
  pooch 1.9.0
  pycparser 3.12
  pygments 2.21.0
  pyloudnorm 0.2.0
  pyparsing 3.3.3
  python-dateutil 4.0.0
  pyyaml 6.0.3
  regex 2026.9.29
  requests 2.34.2
  rich 15.0.0
  safetensors 0.8.0
  scikit-learn 1.9.1
  scipy 1.18.1
  setuptools 84.2.1
  shellingham 1.5.4
  soundfile 0.14.0
  soxr 1.1.0
  sympy 1.14.0
  threadpoolctl 3.7.0
  tokenizers 0.23.3
  torch 2.15.0
  tqdm 4.70.1
  transformers 5.22.1
  truststore 0.10.5
  typer 0.27.3
  typing-extensions 4.16.0
  tzdata 2026.6
  urllib3 2.8.0
`)

/**
 * The mcp-for-blender version is repeated in the version text of the Blender entry, so the two
 * change together. pywin32 exists for Windows only, which ties this set to that system.
 */
export const BLENDER_WHEELS = wheels(`
  annotated-types 0.8.0
  anyio 4.16.0
  attrs 26.1.0
  certifi 2026.10.23
  cffi 2.1.1
  click 8.5.0
  cryptography 50.0.2
  h11 0.16.0
  httpcore 1.0.9
  httpx 0.28.1
  httpx-sse 0.4.3
  idna 3.20
  jsonschema 4.26.0
  jsonschema-specifications 2025.9.1
  mcp 1.30.0
  mcp-for-blender 2.2.6
  pycparser 3.12
  pydantic 2.14.2
  pydantic-core 2.50.2
  pydantic-settings 2.16.2
  pyjwt 2.15.1
  python-dotenv 1.2.4
  python-multipart 0.0.33
  pywin32 312
  referencing 0.37.0
  rpds-py 2026.9.1
  sse-starlette 3.6.0
  starlette 1.10.0
  typing-extensions 4.16.0
  typing-inspection 0.4.4
  uvicorn 0.54.0
`)

/**
 * The ManimGX entry passes no files of its own, so this table is its whole download. A suffix such
 * as .post1 is part of the version and of the lookup key.
 */
export const MANIMGX_WHEELS = wheels(`
  annotated-doc 0.0.5
  colorama 0.4.6
  isosurfaces 0.1.2
  manimgx 0.1.1
  manimgx-fonts 2026.9.26.post1
  manimgx-fonts-cjk 2026.9.26.post1
  markdown-it-py 4.2.0
  mdurl 0.1.2
  networkx 3.7
  numpy 2.5.4
  pillow 13.0.0
  pygments 2.21.0
  rich 15.0.0
  shellingham 1.5.4
  skia-pathops 0.9.2
  svgelements 1.9.6
  typer 0.27.3
  typing-extensions 4.16.0
`)

/**
 * Whisper and stable-ts have no rows, since LYRIC_TIMING_SOURCE names their files. Some shared
 * packages stand at other versions than in the tables above, such as filelock 4.2.10 against
 * 4.2.7, and each version needs a pin of its own.
 */
export const LYRIC_TIMING_WHEELS = wheels(`
  absl-py 2.5.1
  audio-separator 0.48.0
  audioop-lts 0.2.2
  audioread 3.1.0
  beartype 0.18.5
  certifi 2026.10.23
  cffi 2.1.1
  charset-normalizer 3.5.2
  cloudpickle 3.1.2
  colorama 0.4.6
  cython 3.3.1
  decorator 5.3.1
  diffq-fixed 0.2.4
  einops 0.8.2
  filelock 4.2.10
  flatbuffers 25.12.19
  fsspec 2026.9.0
  idna 3.20
  jinja2 3.1.6
  joblib 1.6.0
  julius 0.2.8
  lazy-loader 0.6
  librosa 1.0.0
  llvmlite 0.50.0
  markupsafe 3.0.4
  ml-collections 1.1.0
  ml-dtypes 0.6.0
  more-itertools 11.2.1
  mpmath 1.3.0
  msgpack 1.2.4
  narwhals 2.28.0
  networkx 3.7
  numba 0.68.1
  numpy 2.5.4
  onnx-weekly 1.24.0.dev20261102
  onnx2torch-py313 1.6.0
  onnxruntime 1.31.1
  packaging 26.3
  pillow 13.0.0
  platformdirs 4.14.5
  pooch 1.9.0
  protobuf 7.36.2
  pycparser 3.12
  pydub 0.25.1
  pyyaml 6.0.3
  regex 2026.11.9
  requests 2.34.2
  resampy 0.4.3
  rotary-embedding-torch 0.6.5
  samplerate 0.1.0
  scikit-learn 1.9.1
  scipy 1.18.1
  setuptools 84.2.1
  six 1.17.0
  soundfile 0.14.0
  soxr 1.1.0
  sympy 1.14.0
  threadpoolctl 3.8.0
  tiktoken 0.14.0
  torch 2.15.0
  torchaudio 2.11.1
  torchvision 0.29.2
  tqdm 4.70.1
  typing-extensions 4.16.0
  urllib3 2.8.0
`)

/** Reads a table with a package a line: its name and its version. script/pin finds the fingerprints. */
function wheels(table: string): readonly Wheel[] {
  // The outer trim drops the line breaks just inside the backticks, which would otherwise become
  // rows without a name. A blank line in the middle of a table is not dropped and would become
  // such a row.
  return table
    .trim()
    .split('\n')
    .map(line => {
      // The indentation has to go first, or the split would put empty pieces before the name. '
      // torch 2.6.0' gives 'torch' and '2.6.0'. Exactly one space may stand between them: with
      // two, the version comes out empty.
      const [name = '', version = ''] = line.trim().split(' ')
      // Name and version are both part of the key, so a changed version finds nothing until its
      // pin has been added too.
      const found = lookedUpPin(wheelAddress(name, version))
      // The pin's own fingerprint comes first, then those of the release's other files, if there
      // are any. An empty list means that the package cannot be checked.
      return { name, version, sha256: found ? [found.sha256, ...(found.others ?? [])] : [] }
    })
}
