import { KOKORO_VOICES } from '@vellora/records/recipes/tools/kokoro-voice-step.ts'
import { UNKNOWN } from './kit-records.ts'

export const ONNXRUNTIME_VERSION = '1.31.1'

/**
 * ONNX Runtime for Windows x64: what loads it from Node.js, and nothing else of its packages. Each line has a file's
 * place among the packages, its fingerprint and its size.
 */
export const ONNXRUNTIME_FILES = `
  onnxruntime-node/bin/napi-v6/win32/x64/DirectML.dll d16be72fa002dd610cca93e376f0ef44865dfce43de4b7bf9738af22534f7a9d 18527544
  onnxruntime-node/bin/napi-v6/win32/x64/dxcompiler.dll 430eed027979399769a325b60319aca4e4afa4daebe475d3c763dcf2a0190a72 17986400
  onnxruntime-node/bin/napi-v6/win32/x64/onnxruntime.dll beb6e1edba0e74c132453fe4df113da2ea2b99ef8ea7dfc25696a872efd11c45 31736672
  onnxruntime-node/bin/napi-v6/win32/x64/onnxruntime_binding.node 8d9f996ff7dcc60c4899aa87aa7abe07d806f9c314882f44a001d0fd8a23d16f 358200
  onnxruntime-node/dist/backend.js 67e1c8bf72817a4dd0d598aa660ba431a9b3e90c6504e002a902e13bee523cf2 6316
  onnxruntime-node/dist/binding.js 2a85ac5de943c7222aae5ca2897f52d73891f528d4295b701fab077470c668c0 1590
  onnxruntime-node/dist/index.js 019eb02133b94b1f7fdf2d89eb93b590ce1288d271f7b280647fb3978e6391fa 1602
  onnxruntime-node/dist/version.js d83ca5483dba1d108ec2cac1b6d0f3e11d865546e897683a6ec825c93193723c 361
  onnxruntime-node/package.json 41aedb3e877786245ab4dc0f533cda63f7d971b5c5fec171eafca9fb9572a8d5 1593
  onnxruntime-common/dist/cjs/backend-impl.js 7ec5d5b37145f23fb776d11cb8dab749caa162fade9eddab100d8edfe56c3de4 7357
  onnxruntime-common/dist/cjs/backend.js 325aaee7a2649ea27629666f3ca01c0d80b9751e704ce502e43a8352390749b4 433
  onnxruntime-common/dist/cjs/env-impl.js 35cd8cac33973538eab471b68622c86c35a6896f4307d1a74c9ca0eda7abbac6 969
  onnxruntime-common/dist/cjs/env.js 22c7647f8ca1c1b83b437a92b95fee1457fcb72866fa029616b8f146dc609be8 366
  onnxruntime-common/dist/cjs/index.js 4c532c6b100d176594e0175757fe373d09e12abd5277695c376a40affddfaace 2008
  onnxruntime-common/dist/cjs/inference-session-impl.js 80455e8b5278e66721c1f680765fb430502771edb2854683652cec696474d971 9960
  onnxruntime-common/dist/cjs/inference-session.js 458be26f316c5068d32a56ddbc30ca0aa687c636e079b3d161a69f0f14a683f1 467
  onnxruntime-common/dist/cjs/lora-adapter-impl.js 490c28348ae9681d8b73f5c15e31c093a3a27cb90af3d77e9a284b28899d4cad 1104
  onnxruntime-common/dist/cjs/lora-adapter.js 18c3f4b891c2a9f758fd223061f006b40b36cff39aed46c42cda50e9546d8668 432
  onnxruntime-common/dist/cjs/onnx-model.js 667f5fdac4b6df25e17f8a864d4dc619507f541f9fa0aafb6d3572fcca1e25e5 211
  onnxruntime-common/dist/cjs/onnx-value.js 8446854766f4955ce438a7338216f49223767ecc508bb502b73a3dc1a1f1998e 211
  onnxruntime-common/dist/cjs/package.json 091a04fa67c7907b98e106fcff8b964e13129754fce72d24f3025b97c4887fa3 20
  onnxruntime-common/dist/cjs/tensor-conversion-impl.js 9815e72c0bb91896035de93b3113a2256a1a998bc53c7b5e6bf5fb4e93714766 8067
  onnxruntime-common/dist/cjs/tensor-conversion.js 28cc462d4a9ea556ecc86c0e6d16a51d61b58d5bc5b4b7b48976b14bc8035bdc 218
  onnxruntime-common/dist/cjs/tensor-factory-impl.js a3204838a2c14416e4e61c968dc17c663ab3c9b8b2c4a8b7f2a1c5b06e3e5173 11656
  onnxruntime-common/dist/cjs/tensor-factory.js 13b8d735350b828a49bda8aeec50b1dac888cf42268006efc4312f50a88b6906 215
  onnxruntime-common/dist/cjs/tensor-impl-type-mapping.js 333110edbbffdb7575ea340cb341bcaf691862d6594a649db28097f7d8cb19b7 2995
  onnxruntime-common/dist/cjs/tensor-impl.js 11645352ba5d08971344717d3339f86aac560f84f29229b2ebe07f1ec8aa8905 16458
  onnxruntime-common/dist/cjs/tensor-utils-impl.js e7b1db989d33d54bdd1807b080a0989ff0b10d5f7dd8c93b92bbf293103aa4d5 2213
  onnxruntime-common/dist/cjs/tensor-utils.js d3f577e90dc2257c72ac728e5e6355c34af0342d971158d9f22b69d22aa97b8d 213
  onnxruntime-common/dist/cjs/tensor.js 9097114de356750f36f28776fa6ccd08d13694f0f9aac9e7669c30b6c43153f7 393
  onnxruntime-common/dist/cjs/trace.js faecd0df94998d786e2085d56aa6003449f1ac3b35c350e0d2762498604e5d72 2496
  onnxruntime-common/dist/cjs/type-helper.js 7f786da8d2a611ad751c70a74edf4d9acfccd26be8e5c6b1cb730f982892bf32 212
  onnxruntime-common/dist/cjs/version.js d83ca5483dba1d108ec2cac1b6d0f3e11d865546e897683a6ec825c93193723c 361
  onnxruntime-common/package.json c8e59240260cd3d230f1417765e0dbe098323ef65a5785991059de1bd5d7cde0 977
`
  .trim()
  .split('\n')
  .map(line => {
    const [path = '', sha256 = '', bytes] = line.trim().split(' ')
    return { path, sha256, bytes: Number(bytes) }
  })

export const KOKORO_REVISION = '1939ad2a8e416c0acfeecc08a694d14ef25f2231'

export const KOKORO_VOICE_FILES = KOKORO_VOICES.map(voice => ({
  voice,
  sha256: UNKNOWN,
  bytes: voice === 'af' ? 524_288 : 522_240,
}))
