/*
 * Holds what downloaded engine and voice files are checked against: their SHA-256 fingerprints and
 * their sizes in bytes. Two text tables are parsed once, when the module is loaded; nothing here
 * reads, fetches or hashes a file. The runtime's table becomes a list of records as it stands. The
 * voices' table becomes a map that is only looked into: which voices get a record, and in which
 * order, is decided by KOKORO_VOICES. A voice that the map lacks still gets a record, with UNKNOWN
 * in the place of its fingerprint.
 */
import { KOKORO_VOICES } from '@vellora/records/steps/tools/kokoro-voice-step.ts'
import { UNKNOWN } from './kit-records.ts'

/**
 * Has to change together with the table of files below: a release with other bytes would no longer
 * match the fingerprints and sizes there. Nothing in the code ties the two, so a new number alone
 * raises no error here. The packages onnxruntime-node and onnxruntime-common are pinned side by
 * side and have to be renewed together; their version.js files even share one fingerprint and one
 * size, 361 bytes.
 */
export const ONNXRUNTIME_VERSION = '1.31.1'

/**
 * ONNX Runtime for every system that its package holds: what loads it from Node.js, and nothing else of its packages. Each line has a file's
 * place among the packages, its fingerprint and its size.
 */
export const ONNXRUNTIME_FILES = `
  onnxruntime-node/bin/napi-v6/darwin/arm64/libonnxruntime.1.dylib 9a362365243b56da98a2ad65128a32d6f8066d1f39ce697e0fce997adf0586dc 45331560
  onnxruntime-node/bin/napi-v6/darwin/arm64/onnxruntime_binding.node 95ab5698fbcb34d035ea98266156ad5a06b76d0ee739ea42d660df6901df390a 323512
  onnxruntime-node/bin/napi-v6/linux/arm64/libonnxruntime.so.1 152fb7d2f4f06acc5a38627fbca3e56ba2a9b984cb060d2ac500ac272afbb9ba 25266408
  onnxruntime-node/bin/napi-v6/linux/arm64/onnxruntime_binding.node 5d943f6bf8f65c40213bac636f19bcb227ee1d188417c4b6a6f70062579cfb84 551752
  onnxruntime-node/bin/napi-v6/linux/x64/libonnxruntime.so.1 f19a4da48c4c65e0cdccff82354482f657fa91a3455b66174195b94ca55b0e6f 47552704
  onnxruntime-node/bin/napi-v6/linux/x64/onnxruntime_binding.node e3a108803b8bd33c8e9691b52921c37bede7a6886251aa41219f053d268ee231 519712
  onnxruntime-node/bin/napi-v6/win32/arm64/DirectML.dll 4bb0639eb23a02de2c5f1eddd117f13330819f55b556e8c75068b68ad1a3516e 18444600
  onnxruntime-node/bin/napi-v6/win32/arm64/dxcompiler.dll 4a77bcadf4d437ad50d10517bb0b4a5a4c2fc84b1fde4d1cf5a5abe9e2dce431 22285624
  onnxruntime-node/bin/napi-v6/win32/arm64/onnxruntime.dll 14d1cd398fa5bc8b5c61bdfba899f17b40550012ec2884955ce656a5d8a8ff77 32835936
  onnxruntime-node/bin/napi-v6/win32/arm64/onnxruntime_binding.node 6f34d4635793371c85e5260dbdc0864c2ef62ccfcb1f439afa3501ba6f8d530d 504160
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
    // The inner trim takes off the indentation of the template, and the outer one the empty first
    // and last lines, so that each line left is one file. The fields must be parted by exactly one
    // space, and a path must hold none. The row of onnxruntime-common/dist/cjs/package.json gives
    // that path, its fingerprint and '20'. A second space after the path would move the
    // fingerprint into the place of the size, where Number makes NaN of it. The defaults only
    // satisfy the type checker, which cannot know that a row has three fields.
    const [path = '', sha256 = '', bytes] = line.trim().split(' ')
    // The size is plain decimal text: '45331560' becomes 45331560. A row without one gets NaN and
    // raises no error here. The rows of all systems stay in the list, in the order of the table,
    // so whoever needs one system has to choose by path, such as linux/x64. The JavaScript and
    // package.json rows name no system in their paths and so must not be dropped by such a choice.
    return { path, sha256, bytes: Number(bytes) }
  })

/**
 * Has the form of a full Git commit hash, which, unlike the name of a branch, goes on naming the
 * same content. The fingerprints below are fixed too, so a move to another revision means
 * comparing them with its files again.
 */
export const KOKORO_REVISION = '1939ad2a8e416c0acfeecc08a694d14ef25f2231'

/** Taken from the copies in npm's kokoro-js 1.2.1, which lacks "af" (looked up by its address); not checked against the model host's files. */
const VOICE_FINGERPRINTS = new Map(
  `
  af_alloy c4a6b876047fd7fb472edf4ebd63cfac7c3b958a7cae7c106e8f038ca6308c45
  af_aoede 4a004c33430762e2461eedb2013fad808ef4ab3121f5300f554476caf58d8361
  af_bella f69d836209b78eb8c66e75e3cda491e26ea838a3674257e9d4e5703cbaf55c8b
  af_heart d583ccff3cdca2f7fae535cb998ac07e9fcb90f09737b9a41fa2734ec44a8f0b
  af_jessica a240a5e3c15b43563d6e923bdca8ef5613a23471d9b77653694012435df23bd8
  af_kore 9be5221b6a941c04b561959b8ff0b06e809444dcc4ab7e75a7b23606f691819e
  af_nicole cd2191ab31b914ed7b318416b0e4440fdf392ddad9106a060819aa600a64f59a
  af_nova 18778272caa0d0eebaea251c35fd635f038434f9eee5e691d02a174bd328414f
  af_river 00a2bcf82b1d86e8f19902ede58c65ccf6c0e43b44b7d74fad54e5d8933c9c30
  af_sarah 4409fbc125afabacc615d94db5398d847006a737b0247d6892b7a9a0007a2f0a
  af_sky 4435255c9744f3f31659e0d714ab7689bf65d9e77ec1cce060f083912614f0b9
  am_adam 162b035ed91cfc48b6046982184c645f72edcdd1b82843347f605d7bf7b15716
  am_echo 3968b92c3c4cd1c4416dbded36c13eaa388a90d5788d02a13e4d781f5f8cf3c3
  am_eric e8b5be17edd1e3636901ce7598baafe2dc8dd8ff707a0c23bf9e461add7e2832
  am_fenrir c27989f741f7ee34d273a39d8a595cc0837d35f5ced9a29b7cc162614616df43
  am_liam 52403be32fd047c6a44517cb0bcd6b134f2a18baa73e70ef41651e0eab921ade
  am_michael 1d1f21dd8da39c30705cd4c75d039d265e9bc4a2a93ed09bc9e1b1225eb95ba1
  am_onyx da5d135b424164916d75a68ffb4c2abce3d7d5ccc82dd1ee6cf447ce286145e6
  am_puck fcf73c989033e9233e0b98713eca600c8c74dcc1614b37009d5450ff4a2274a0
  am_santa 61150cf726ab6c5ed7a99f90a304f91f5a72c00c592e89ec94e5df11c319227a
  bf_alice 08afa6ba24da61ea5e8efa139e5aadc938d83f0a6da5a900adaf763ac1da5573
  bf_emma 669fe0647f9dd04fcab92f1439a40eeb4c8b4ab1f82e4996fe3d918ce4a63b73
  bf_isabella 3754352c4aaa46d17f27654ab7518d65b62ad6163a0f55a5f4330c2da2c4e94f
  bf_lily 5e0ee32ebe64a467124976b14e69590746f1c4ce41a12b587a50c862edfea335
  bm_daniel 6b3194bbceffb746733cbc22c8f593dd44e401a71d53895a2dca891bc595a1e8
  bm_fable f889083196807b4adb15e9204252165f503b8d33d3982e681c52443c49d798f1
  bm_george c4b235a4c1f2cd3b939fed08b899ce9385638b763f7b73a59616c4fc9bd6c9bc
  bm_lewis b8f671cef828c30e66fdf0b0756a76bba58f6bb3398cbbf27058642acbcedb97
  ef_dora f66ec66bd295acb18372e37008533a9a3228483ccd294e7538d5d9294ac9a532
  em_alex 27809e9eafdcbcfff90a3016c697568676531de2a2c39cee29c96c7bd6b83e95
  em_santa ad43b774e1ca24d05c6161297d8aeb770ac3d29bb95daf516727af5f7d543683
  ff_siwis a35f5675ad08948e326ae75fd0ea16ba5d0042e4f76b5f3d1df77d0a48c54861
  hf_alpha 040be6a4425411cc01fda5fd06693c76bfa78572632852bc8cda9c99232ffb56
  hf_beta cd83ae0bb9b2e4e4fb92b4973bd8d1822ca0036d3c498bf4fc89aa8e33917cc7
  hm_omega b02d9222d9ed00ce26b302173a862c2c93f96cc40b5c422b8d14910b9ff34137
  hm_psi 644daf88ba8aeb7bd08950bbdcd4453bb280864e49dc4df93fabc6be32e03f37
  if_sara 409b69248798fcdc2542330c76953d230710f19b057e59cb82fdc3c4cf71265c
  im_nicola bc578e510d52a96d6940d46f12e96d7b3df00905dbea075113226d100e6e1ab0
  jf_alpha 56b479360aad9f367aeb8cef908f9201cf48b4555e488c5f4590c9dfcd978bb6
  jf_gongitsune 0f1181f3772d27b7c12aaf4bcd71e31b186c4146e330d074a3dc64ee392af396
  jf_nezumi 13cb71eebb0b48739d444558322aa35a8c9a489b80e1e631f14d2e6aea93026b
  jf_tebukuro 29c6c0561b4288d59639677bebe7533c919743d5ea68d0d2ae992644beea6696
  jm_kumo 09e959d239724c734d65661f06f14cdabcddfd476bfaaad905a937099ae9e64f
  pf_dora 3da7b5b2d91847ebf5646f57631af6ececae3c29a89cd300f06edf9aa6cfe9ee
  pm_alex 0175c753f59c54e7fd5a995bedef0c5ff2fb67e0043dd3dcb2ae74ec2acbeb2a
  pm_santa 8b012db3185778afe2e45a62cbad69db73021774fe68dda634bcc748a982eede
  zf_xiaobei 5dde6e1c9c4f12c8b327bc29c0cee361a23b52b952c04636858ba637ec66e640
  zf_xiaoni 08892b62a39af0a615cd0581238db7e19e44c578e8fa0bfd0e586e93327d9cba
  zf_xiaoxiao 03adb5d5e3ddd88b047954e974e651cb0a4b524c985057e5d872e962c7be1169
  zf_xiaoyi bc1555c5c486099196ac254bae5e0bb543c121952a3092f50b7d8724f1bc36b3
  zm_yunjian de48a00bdbf3649f07162269a2b6e0513604389bfac8a2e6c75cb34b323ad6fa
  zm_yunxi 7243892fb4e560d47014090ddf010f8b8b790f3c6b029ff82b2ac06aa4e27c8b
  zm_yunxia 6b2b8fc15b3df19a368daebe5c581c7fabf433ee5b8a17ffd6b3d723cff8936d
  zm_yunyang 261e2c89470534dbbcb8fd98b8fdc495ec94063d9bb6c8277f7be43cccba3f42
`
    .trim()
    .split('\n')
    .map(line => {
      // The same kind of row without a size: the voice, one space, the fingerprint. There are no
      // defaults here, so a row without its fingerprint would put undefined into the map, which
      // the lookup below treats like a voice that is not listed.
      const [voice, sha256] = line.trim().split(' ')
      // Each pair becomes an entry of the map. If a voice were listed twice, the later fingerprint
      // would silently replace the earlier one.
      return [voice, sha256]
    }),
)

/**
 * Follows KOKORO_VOICES, so a fingerprint whose voice is not in that list is left out without
 * notice. A listed voice that the map lacks, as it does 'af', gets UNKNOWN; a kit with such a file
 * is refused as 'not-pinned' before anything is fetched. The sizes come from a rule and not from
 * the table: 'af' has 2,048 bytes more than the others, and a new voice is taken to have 522,240,
 * so one of another size needs a case of its own.
 */
export const KOKORO_VOICE_FILES = KOKORO_VOICES.map(voice => ({
  voice,
  sha256: VOICE_FINGERPRINTS.get(voice) ?? UNKNOWN,
  bytes: voice === 'af' ? 524_288 : 522_240,
}))
