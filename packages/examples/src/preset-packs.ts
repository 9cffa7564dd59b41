import { FILM_STYLES } from './film-styles.ts'

/** Notes on one kind of motion, or on one look. */
export type Preset = {
  readonly id: string
  /** The name by which a brief may ask for it. */
  readonly name: string
  readonly about: string
  /** The files to open for it, in the pack's folder. */
  readonly read: readonly { readonly path: string; readonly for: string }[]
}

/** A folder of notes that the AI may read while it writes a page. */
export type PresetPack = {
  /** Its folder in the presets folder. */
  readonly id: string
  readonly name: string
  readonly index: string
  readonly note?: string
  /** Its presets are alternatives, of which a film uses one. */
  readonly chooseOne?: true
  readonly presets: readonly Preset[]
}

const GSAP: PresetPack = {
  id: 'gsap-skills',
  name: 'GSAP animation skills',
  index: 'skills/llms.txt',
  note: 'There is nothing here on scroll-driven animation or component frameworks, so do not look for it: a HyperFrames page is seeked frame by frame, never scrolled, and uses no component framework.',
  presets: [
    {
      id: 'gsap',
      name: 'GSAP',
      about:
        'the animation library that HyperFrames seeks frame by frame: tweens, easing, staggers, timelines and its free plugins',
      read: [
        { path: 'skills/gsap-core/SKILL.md', for: 'tweens, easing, stagger, defaults and transforms' },
        {
          path: 'skills/gsap-timeline/SKILL.md',
          for: 'sequencing with the position parameter, labels and nesting',
        },
        {
          path: 'skills/gsap-plugins/SKILL.md',
          for: 'the plugins: SplitText, DrawSVG, MorphSVG, MotionPath, Flip, CustomEase and the others',
        },
        {
          path: 'skills/gsap-utils/SKILL.md',
          for: 'the utility functions clamp, mapRange, random, snap, wrap and interpolate',
        },
        { path: 'skills/gsap-performance/SKILL.md', for: 'transforms, will-change and batching' },
      ],
    },
  ],
}

const LOTTIE: PresetPack = {
  id: 'lottie',
  name: 'Lottie in a HyperFrames page',
  index: 'index.md',
  presets: [
    {
      id: 'lottie-web',
      name: 'lottie-web',
      about: 'plays a Lottie file (.json) that a designer made, paused and seeked by HyperFrames',
      read: [
        {
          path: 'lottie-web.md',
          for: 'loading the player, registering it so that HyperFrames seeks it, and what never to do',
        },
      ],
    },
    {
      id: 'dotlottie',
      name: 'dotLottie',
      about:
        'plays a dotLottie file (.lottie) with the dotLottie web player, whose browser files must be in the project',
      read: [
        {
          path: 'dotlottie.md',
          for: 'setting the player up on a page, and when to use lottie-web instead',
        },
      ],
    },
  ],
}

const MOTION_DESIGN: PresetPack = {
  id: 'lottiefiles-motion-design',
  name: 'LottieFiles motion design skill',
  index: 'skills/motion-design/SKILL.md',
  note: 'Where the skill speaks of interfaces, take its timing, easing and choreography, and leave what applies only to clicks, hovers and loading states. Its other files are linked from the index.',
  presets: [
    {
      id: 'lottiefiles',
      name: 'LottieFiles motion design',
      about:
        'what makes motion feel right on any animation system: intent, timing, easing, choreography and the classic principles of animation',
      read: [
        {
          path: 'skills/motion-design/SKILL.md',
          for: 'the 8-step checklist, the motion personalities and the duration and easing tables; read it first',
        },
        {
          path: 'skills/motion-design/reference/timing-easing-tables.md',
          for: 'how long and which easing, by kind of motion',
        },
        {
          path: 'skills/motion-design/director/choreography.md',
          for: 'several things moving together: order, overlap, stagger',
        },
        { path: 'skills/motion-design/patterns/entrance-exit.md', for: 'things arriving and leaving' },
        {
          path: 'skills/motion-design/patterns/multi-element.md',
          for: 'stagger and choreography for a scene of several parts',
        },
        {
          path: 'skills/motion-design/reference/quality-checklist.md',
          for: 'checking the motion before it is done',
        },
      ],
    },
  ],
}

const STYLES: PresetPack = {
  id: 'film-styles',
  name: 'Film styles',
  index: 'index.md',
  note: `A style is a look for a whole short film. Read the index, then only the one style file that the page needs.
Use the style that the Pipeline's brief names, else the one in the index that fits the brief best. Never mix two styles.
The Page's Brand folder always wins: its colours, fonts and logo replace the style's own, and the style keeps its shapes, composition, motion and mood.
The page is 1080 by 1920 (9:16). Compose a style written for 16:9 or square again for the tall frame, with the words inside the safe area.
Leave out what the styles point at and Vellora does not carry (files, renderers, sound and voice, fonts, 3D tools, footage, data): the Post has its own voice and music, and the look is what you take.`,
  chooseOne: true,
  presets: FILM_STYLES,
}

const LAUNCH_FILM: PresetPack = {
  id: 'launch-film',
  name: 'Launch film skill',
  index: 'SKILL.md',
  note: `This is Vellora's own skill for a product launch film: its hard rules and its workflow are the film. It wins over dudarod, and the Page's Brand folder wins over both.
Run nothing for it: Vellora captures the screens, makes the beat grid, fits the track, mixes the key taps and renders the film itself, in its own steps. Take the rules and the numbers.`,
  presets: [
    {
      id: 'launch-film',
      name: 'Launch film',
      about:
        "a product launch film of 60 to 100 s, 1920 by 1080, made from the product's own real screens in one pass that needs few or no revisions",
      read: [
        {
          path: 'SKILL.md',
          for: 'the hard rules (story, text, camera, cursor, screens, lists, look, sound, delivery) and the workflow; read all of it first',
        },
        {
          path: 'references/film-shape.md',
          for: 'the order, timings and kinds of moments of the accepted film, and the agent scene beat by beat',
        },
        {
          path: 'references/build.md',
          for: 'building the one HyperFrames page: camera stops, clicks, overlays, chats, carousels, pills, toasts, eases, traps',
        },
        {
          path: 'references/capture.md',
          for: 'what the captured screens, close-ups and click boxes must be',
        },
        { path: 'references/sound.md', for: 'the one track, the key taps and the mix' },
        {
          path: 'references/review.md',
          for: 'the list to check before anything is shown, and how to measure a hand-off',
        },
      ],
    },
  ],
}

const DUDAROD: PresetPack = {
  id: 'dudarod',
  name: 'dudarod',
  index: 'skills/dudarod/SKILL.md',
  note: `A skill for directing motion films, text only. Run nothing for it: Vellora does the beat grid, the fitting of the music, the key taps and the render itself.
The film is made with the HyperFrames engine (a paused GSAP timeline on one HTML page), never with Remotion.
Where it and the launch-film skill differ, the launch-film skill wins, and the Brand folder wins over both.
Read SKILL.md, then only the references that a step of the film needs; the rest are there to be searched, not read.`,
  presets: [
    {
      id: 'dudarod',
      name: 'dudarod',
      about:
        "a director's standard for premium films made in code: words, scene changes, the product's UI, camera, motion, and the tells of a cheap film",
      read: [
        {
          path: 'skills/dudarod/SKILL.md',
          for: 'the standard, the hard bans and the simple path; read it first',
        },
        {
          path: 'skills/dudarod/references/hyperframes-engine.md',
          for: 'building a film as a HyperFrames page, the timeline contract and the traps that a linter misses',
        },
        { path: 'skills/dudarod/references/product-ui.md', for: 'how real screens move' },
        {
          path: 'skills/dudarod/references/camera.md',
          for: 'camera moves with a job: push, track, pull and their curves',
        },
        { path: 'skills/dudarod/references/transitions.md', for: 'one shot into the next' },
        {
          path: 'skills/dudarod/references/motion-tokens.md',
          for: 'curves, durations, staggers and typing speeds by role',
        },
        {
          path: 'skills/dudarod/references/copy-and-type.md',
          for: 'writing the lines, setting and sizing the type',
        },
        { path: 'skills/dudarod/references/taste-and-slop.md', for: 'the tells of a cheap-looking film' },
      ],
    },
  ],
}

/** What a step may read that writes a HyperFrames page. */
export const HYPERFRAMES_PRESET_PACKS: readonly PresetPack[] = [GSAP, LOTTIE, MOTION_DESIGN, STYLES]

/** What a step of a launch film may read. */
export const LAUNCH_FILM_PRESET_PACKS: readonly PresetPack[] = [LAUNCH_FILM, DUDAROD, GSAP]
