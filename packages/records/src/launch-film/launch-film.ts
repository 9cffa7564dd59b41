import { FILM_FRAME } from '../posts/pipeline-format.ts'

/** The wide film that shows a Member's product at work. */
export const LAUNCH_FILM = {
  ...FILM_FRAME,
  fps: 30,
  minSeconds: 60,
  maxSeconds: 100,
  maxMegabytes: 300,
} as const

/** In LUFS, and the peak in dB. */
export const LAUNCH_FILM_LOUDNESS = { loudness: -14, loudnessTolerance: 2, maxTruePeak: -1 } as const

/** The ids of a launch film's steps, which are their folders. */
export const LAUNCH_FILM_STEPS = {
  brief: 'brief',
  screens: 'screens',
  track: 'track',
  plan: 'plan',
  build: 'build',
  selfCheck: 'self_check',
  sound: 'sound_render',
  checks: 'checks',
  upload: 'upload',
} as const

export const LAUNCH_FILM_FILES = {
  brief: 'brief/brief.json',
  screens: 'screens/screens.json',
  track: 'track/track.json',
  plan: 'plan/plan.json',
  /** The film's page as it was built, and with what the self-check fixed; the second is drawn. */
  page: 'build/page.json',
  checkedPage: 'self_check/page.json',
  selfCheck: 'self_check/report.json',
  sound: 'sound_render/sound.json',
  video: 'sound_render/final.mp4',
  cover: 'sound_render/cover.jpg',
  report: 'checks/report.json',
  sheet: 'checks/frames.jpg',
  contents: 'checks/contents.json',
} as const

/** Where the Screens step keeps its pictures. */
export const LAUNCH_FILM_SCREENS_FOLDER = 'screens/pictures'

export const LAUNCH_FILM_SCREENS_ACTION = 'launch_film_screens'
export const LAUNCH_FILM_TRACK_ACTION = 'launch_film_track'
export const LAUNCH_FILM_SELF_CHECK_ACTION = 'launch_film_self_check'
export const LAUNCH_FILM_RENDER_ACTION = 'launch_film_render'
export const LAUNCH_FILM_CHECKS_ACTION = 'launch_film_checks'
