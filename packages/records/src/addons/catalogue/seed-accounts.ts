import type { AddonEntry } from '../addon-entry.ts'
import { entry, fullTileLogo, paddedLogo, score } from './seed-entry.ts'

/** The outside tools that a Member signs in to, and the one whose key they add. */
export const ACCOUNT_ADDONS: readonly AddonEntry[] = [
  entry({
    id: 'fal',
    name: 'fal.ai',
    oneLine: 'Hundreds of models',
    about:
      'Opens hundreds of picture and video models with one account. Best for trying the newest ones. Prices differ from model to model.',
    makes: ['A clip from the newest video model', 'A picture in a style of its own'],
    kind: 'sign_in',
    account: 'fal',
    logo: fullTileLogo('fal.png', '#f57ec3'),
    steps: [score('video_clips', 4, 4, 3), score('pictures', 4, 4, 4)],
    cost: {
      kind: 'paid_per_use',
      price: 'Each model has its own price. Kling video is about $0.16 to $0.24 a second.',
    },
    version: 'online',
    links: [{ label: 'fal.ai', url: 'https://fal.ai' }],
  }),
  entry({
    id: 'recraft',
    name: 'Recraft',
    oneLine: 'Brand graphics',
    about:
      'Draws icons, illustrations and vector pictures in one style. Best for graphics that fit a brand. It does not write Hebrew in its pictures.',
    makes: ['A set of icons', 'An illustration in your colours'],
    kind: 'sign_in',
    account: 'recraft',
    logo: fullTileLogo('recraft.svg', '#000000'),
    steps: [score('pictures', 4, 3, 4)],
    cost: { kind: 'paid_per_use', price: 'Your own Recraft credits. A vector picture is about $0.08.' },
    hebrew: false,
    version: 'online',
    links: [{ label: 'Recraft', url: 'https://www.recraft.ai' }],
  }),
  entry({
    id: 'runway',
    name: 'Runway',
    oneLine: 'Cinematic video',
    about:
      'Makes video clips that look filmed. Best for camera moves and light. Its video needs a paid plan.',
    makes: ['A clip with a slow camera move', 'A moving shot from a photo'],
    kind: 'sign_in',
    account: 'runway',
    logo: fullTileLogo('runway.png', '#000000'),
    steps: [score('video_clips', 5, 4, 3)],
    cost: {
      kind: 'paid_per_use',
      price: 'Runway credits on your plan. Kling 4 video is about 15.7 credits a second at 720p.',
      planNote: 'Video needs a paid Runway plan.',
    },
    version: 'online',
    links: [{ label: 'Runway', url: 'https://runwayml.com' }],
  }),
  entry({
    id: 'canva',
    name: 'Canva',
    oneLine: 'Covers and pictures from your templates',
    about:
      'Fills your own Canva templates with the words of a Post. Best for covers and pictures that match your design. It makes no design without a template.',
    makes: ['A cover from your template', 'The pictures of a carousel'],
    kind: 'sign_in',
    account: 'canva',
    logo: fullTileLogo('canva.png', '#4f7be0'),
    steps: [score('pictures', 4, 4, 4)],
    cost: { kind: 'sign_in', planNote: 'On your Canva plan' },
    version: 'online',
    links: [{ label: 'Canva', url: 'https://www.canva.com' }],
  }),
  entry({
    id: 'heygen',
    name: 'HeyGen',
    oneLine: 'A talking presenter',
    about:
      'Makes a video in which a presenter says your script. Best for news and explanations without a camera. Long videos cost a lot.',
    makes: ['A presenter who reads your script', 'A greeting in another language'],
    kind: 'key',
    account: 'heygen',
    logo: paddedLogo('heygen.png'),
    steps: [score('video_clips', 4, 4, 2), score('voice', 4, 3, 4)],
    cost: {
      kind: 'paid_per_use',
      price:
        'Dollars for each second of video, from your HeyGen API balance. It is separate from plan credits, with a $5 minimum top-up.',
    },
    version: 'online',
    links: [{ label: 'HeyGen', url: 'https://www.heygen.com' }],
  }),
]
