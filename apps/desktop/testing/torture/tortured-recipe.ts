/*
 * Holds the one list of steps that the service puts into its Pipeline's Recipe and that
 * `startMaking` counts to tell how many are left. The steps are tied together by file paths: what
 * one writes, later ones name in `reads`. The order within `reads` matters as well, since the
 * Checks take their faults from their second input, the layout. The cover is in no step's
 * `writes`, because the video step puts it beside its video.
 */
import type { Step } from '@vellora/records/recipes/recipe.ts'

/** More than are ordered at once. */
export const TORTURED_PLATES = Array.from({ length: 10 }, (_, place) => `plate_${place + 1}`)

/** The Recipe of the torture run's Posts: two steps that write, three that buy, a video of it all, and its Checks. */
export const TORTURED_STEPS: readonly Step[] = [
  writing('script', []),
  {
    id: 'voice',
    name: 'Voice',
    kind: 'tool',
    tool: 'elevenlabs',
    settings: { action: 'text_to_speech', voice_id: 'StandInVoice00000001', model_id: 'stand_in' },
    reads: ['script/script.json'],
    writes: 'voice/voice.mp3',
  },
  {
    id: 'plates',
    name: 'Plates',
    kind: 'tool',
    tool: 'higgsfield',
    settings: { action: 'plates', model: 'flux_2' },
    reads: ['script/script.json'],
    writes: 'plates',
  },
  {
    id: 'presenter',
    name: 'Presenter',
    kind: 'tool',
    tool: 'heygen',
    settings: { action: 'video', avatar_id: 'stand_in' },
    reads: ['script/script.json'],
    writes: 'presenter/presenter.mp4',
  },
  writing('layout', ['script/script.json']),
  {
    id: 'video',
    name: 'Video',
    kind: 'built_in',
    settings: {},
    reads: ['layout/layout.json', 'voice/voice.mp3', 'plates', 'presenter/presenter.mp4'],
    writes: 'video/video.mp4',
  },
  {
    id: 'check',
    name: 'Checks',
    kind: 'check',
    settings: {},
    reads: ['video/video.mp4', 'layout/layout.json'],
    writes: 'check/report.json',
  },
  {
    id: 'upload',
    name: 'Upload',
    kind: 'built_in',
    settings: {
      action: 'upload',
      cover: 'given',
      inputs: {
        report: 'check/report.json',
        video: 'video/video.mp4',
        cover: 'video/cover.jpg',
        words: 'script/script.json',
      },
    },
    reads: ['check/report.json', 'video/video.mp4', 'video/cover.jpg', 'script/script.json'],
    writes: 'upload/uploaded.json',
  },
]

/**
 * The id decides both the name and the path: script becomes Script and writes script/script.json,
 * a path that other steps and `compareFiles` spell out themselves. The schema asks only for the
 * title, which is compared after the hand-in, though the torture's writer adds narration, faults
 * and plates.
 */
function writing(id: string, reads: readonly string[]): Step {
  const schema = { type: 'object', properties: { title: { type: 'string' } }, required: ['title'] }
  const name = id.charAt(0).toUpperCase() + id.slice(1)
  return {
    id,
    name,
    kind: 'ai',
    prompt: 'Write.',
    settings: { schema },
    reads,
    writes: `${id}/${id}.json`,
  }
}
