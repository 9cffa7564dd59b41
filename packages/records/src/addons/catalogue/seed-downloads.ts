import type { AddonEntry } from '../addon-entry.ts'
import { LYRIC_TIMING_ADDON } from '../addon-ids.ts'
import {
  ACE_STEP_FILES,
  BLENDER_FILE,
  CHATTERBOX_WEIGHTS,
  EARSHOT_FILES,
  EARSHOT_MODELS,
  FLUX_FILES,
  LTX_FILES,
  LYRIC_TIMING_FILES,
  WAN_FILES,
} from './addon-pins.ts'
import {
  BLENDER_WHEELS,
  CHATTERBOX_WHEELS,
  EARSHOT_WHEELS,
  LYRIC_TIMING_WHEELS,
  MANIMGX_WHEELS,
} from './addon-wheels.ts'
import {
  entry,
  forComfyUi,
  fullTileLogo,
  improvingScore,
  letterLogo,
  paddedLogo,
  score,
  withPackages,
} from './seed-entry.ts'

/** What a Member installs on this Computer; the last four need a graphics card. */
export const DOWNLOAD_ADDONS: readonly AddonEntry[] = [
  entry({
    id: 'chatterbox',
    name: 'Chatterbox',
    oneLine: 'Free Hebrew voice',
    about:
      'Reads a script aloud on this Computer in many languages, Hebrew among them. Best for narration that costs nothing. It is slow without a graphics card.',
    makes: ['A Hebrew narration', 'A voice like the one in a short recording'],
    kind: 'install',
    logo: fullTileLogo('chatterbox-resemble-icon.png', '#220732'),
    steps: [score('voice', 4, 4, 2)],
    download: withPackages(3670, CHATTERBOX_WEIGHTS, CHATTERBOX_WHEELS),
    version: 'chatterbox-tts 0.1.7 (multilingual)',
    links: [{ label: 'Chatterbox', url: 'https://github.com/resemble-ai/chatterbox' }],
  }),
  entry({
    id: 'earshot',
    name: 'earshot',
    oneLine: 'Checks the sound',
    about:
      'Listens to the sound of a Post and says what is off, and makes small sound effects. Best for clicks, swishes and hits. It does not write songs.',
    makes: ['A listening check before a Post goes out', 'A swish for a change of scene'],
    kind: 'install',
    logo: letterLogo('ea', '#c2255c'),
    steps: [score('music_and_sound', 3, 4, 4)],
    download: withPackages(1420, [...EARSHOT_FILES, ...EARSHOT_MODELS], EARSHOT_WHEELS),
    version: '0.4.0',
    links: [],
  }),
  entry({
    id: 'blender',
    name: 'Blender',
    oneLine: '3D product shots',
    about:
      'Builds a 3D scene and films it. Best for a product that turns in good light. Complex scenes take long to render.',
    makes: ['A turning product', 'A logo in 3D'],
    kind: 'install',
    logo: { ...paddedLogo('blender.png'), href: 'https://www.blender.org' },
    steps: [score('three_d', 4, 3, 2)],
    download: withPackages(420, [BLENDER_FILE], BLENDER_WHEELS),
    version: '5.2.3 with mcp-for-blender 2.2.6',
    links: [
      { label: 'Blender', url: 'https://www.blender.org' },
      { label: 'blender-mcp', url: 'https://pypi.org/project/mcp-for-blender/' },
    ],
    parts: [
      {
        name: 'blender-mcp',
        logo: letterLogo('MCP', '#495057'),
        url: 'https://pypi.org/project/mcp-for-blender/',
      },
    ],
  }),
  entry({
    id: 'manimgx',
    name: 'ManimGX',
    oneLine: 'Explainer animations',
    about:
      'Draws formulas, graphs and shapes that build up step by step. Best for explaining one idea. It does not set Hebrew text.',
    makes: ['A graph that draws itself', 'A formula taken apart'],
    kind: 'install',
    logo: paddedLogo('manimgx-favicon.svg'),
    steps: [score('motion', 3, 3, 2)],
    graphicsCard: { need: 'driver' },
    download: withPackages(100, [], MANIMGX_WHEELS),
    hebrew: false,
    version: '0.1.1',
    links: [{ label: 'ManimGX', url: 'https://pypi.org/project/manimgx/' }],
  }),
  entry({
    id: 'ace-step',
    name: 'ACE-Step 1.5',
    oneLine: 'Fresh music beds',
    about:
      'Composes music on your graphics card. Best for instrumental beds in a given mood. Sung words are often unclear.',
    makes: ['A music bed for a Reel', 'A short jingle'],
    kind: 'gpu',
    logo: fullTileLogo('ace-step.jpg', '#000000'),
    steps: [score('music_and_sound', 4, 3, 4)],
    graphicsCard: { need: 'card', vramGb: 6 },
    download: forComfyUi(10030, ACE_STEP_FILES),
    version: '1.5 turbo',
    links: [{ label: 'ACE-Step', url: 'https://github.com/ace-step/ACE-Step' }],
  }),
  entry({
    id: 'wan',
    name: 'Wan 2.2',
    oneLine: 'Video clips, free',
    about:
      'Makes short video clips on your graphics card. Best for calm movement in one scene. Each clip takes minutes.',
    makes: ['A clip from a picture', 'A moving background'],
    kind: 'gpu',
    logo: paddedLogo('wan-video-icon.png'),
    steps: [score('video_clips', 4, 3, 1)],
    graphicsCard: { need: 'card', vramGb: 8 },
    download: forComfyUi(18150, WAN_FILES),
    version: '2.2 TI2V 5B',
    links: [{ label: 'Wan 2.2', url: 'https://github.com/Wan-Video/Wan2.2' }],
  }),
  entry({
    id: 'flux',
    name: 'FLUX.2 klein 4B',
    oneLine: 'Pictures, free',
    about:
      'Paints pictures on your graphics card. Best for scenes and backgrounds in one style. Long texts inside a picture come out wrong.',
    makes: ['The plates of a Raradevir', 'A background for a quote'],
    kind: 'gpu',
    logo: paddedLogo('flux-black-forest-labs.svg'),
    steps: [score('pictures', 4, 4, 3)],
    graphicsCard: { need: 'card', vramGb: 12 },
    download: forComfyUi(11940, FLUX_FILES),
    version: '4B (never the 9B)',
    links: [{ label: 'Black Forest Labs', url: 'https://bfl.ai' }],
  }),
  entry({
    id: 'ltx',
    name: 'LTX-2',
    oneLine: 'Video with sound',
    about:
      'Makes video clips with their own sound on a strong graphics card. Best for short scenes with atmosphere. It needs much space and time.',
    makes: ['A street scene with its sounds', 'A short scene from a description'],
    kind: 'gpu',
    logo: letterLogo('LTX', '#343a40'),
    steps: [score('video_clips', 4, 3, 1)],
    graphicsCard: { need: 'card', vramGb: 16 },
    download: forComfyUi(42740, LTX_FILES),
    version: '2.3 distilled fp8',
    links: [{ label: 'LTX-2', url: 'https://github.com/Lightricks/LTX-2' }],
  }),
]

/** What was listed after the first day. */
export const LATER_ADDONS: readonly AddonEntry[] = [
  entry({
    id: LYRIC_TIMING_ADDON,
    name: 'Lyric timing',
    oneLine: 'Times sung lyrics',
    about:
      'Takes the voice out of a song and puts every word of the lyrics on its second. Best for lyric videos, in Hebrew too. It takes a few minutes for a song.',
    makes: ['Lyrics that follow the singer', 'Captions for a performance video'],
    kind: 'install',
    logo: letterLogo('Ly', '#0b7285'),
    steps: [improvingScore('captions', 5, 5, 2)],
    download: withPackages(843, LYRIC_TIMING_FILES, LYRIC_TIMING_WHEELS),
    version: '2.19.1',
    listedAt: '2026-11-09T22:00:00.000Z',
    links: [
      { label: 'python-audio-separator', url: 'https://github.com/nomadkaraoke/python-audio-separator' },
      { label: 'stable-ts', url: 'https://github.com/jianfch/stable-ts' },
    ],
    credit:
      'Made with python-audio-separator, stable-ts, the UVR models and Whisper, under the MIT licences that come with them.',
  }),
]
