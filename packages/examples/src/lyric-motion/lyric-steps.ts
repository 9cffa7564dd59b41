import { LYRIC_CHECKS_SETTINGS } from '@vellora/records/checks/steps/lyric-checks.ts'
import { LYRIC_RENDER_ACTION } from '@vellora/records/footage/lyric/lyric-render.ts'
import { LYRIC_SOURCES_ACTION, SOURCES_FILES } from '@vellora/records/footage/lyric/lyric-sources.ts'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import { EXAMPLE_UPLOAD_INPUTS, UPLOAD_ACTION, uploadReads } from '@vellora/records/steps/upload-step.ts'
import { LYRIC_RENDER_LOOK, LYRIC_SOUND, LYRIC_VIDEO, MAX_FOOTAGE_SECONDS } from './lyric-video.ts'

const SOURCES = 'sources'

export const LYRIC_FILES = {
  song: `${SOURCES}/${SOURCES_FILES.song}`,
  lyrics: `${SOURCES}/${SOURCES_FILES.lyrics}`,
  footage: `${SOURCES}/${SOURCES_FILES.footage}`,
  picked: `${SOURCES}/${SOURCES_FILES.picked}`,
  timings: 'timings/lyrics.json',
  plan: LYRIC_CHECKS_SETTINGS.inputs.plan,
  video: LYRIC_CHECKS_SETTINGS.inputs.video,
}

/** The `words` setting says whose words the video shows when they are not the song's. */
export function sourcesStep(does: string, settings: { readonly words?: string } = {}): Step {
  return {
    id: SOURCES,
    name: 'Sources',
    kind: 'built_in',
    does,
    settings: {
      action: LYRIC_SOURCES_ACTION,
      ...LYRIC_VIDEO,
      maxFootageSeconds: MAX_FOOTAGE_SECONDS,
      ...settings,
    },
    reads: [],
    writes: SOURCES,
  }
}

export function lyricRenderStep(does: string): Step {
  const { plan, song, footage, video } = LYRIC_FILES
  return {
    id: 'render',
    name: 'Render',
    kind: 'built_in',
    does,
    settings: {
      action: LYRIC_RENDER_ACTION,
      inputs: { plan, song, footage },
      ...LYRIC_VIDEO,
      ...LYRIC_SOUND,
      look: structuredClone(LYRIC_RENDER_LOOK),
    },
    reads: [plan, song, footage],
    writes: video,
  }
}

export function lyricChecksStep(step: Pick<Step, 'does' | 'prompt' | 'reads'>): Step {
  return {
    id: 'checks',
    name: 'Checks',
    kind: 'check',
    settings: structuredClone(LYRIC_CHECKS_SETTINGS),
    writes: 'checks/report.json',
    ...step,
  }
}

export function lyricUploadStep(): Step {
  const inputs = { ...EXAMPLE_UPLOAD_INPUTS.lyric_motion }
  return {
    id: 'upload',
    name: 'Upload',
    kind: 'built_in',
    does: 'Sends the video and its cover to the online service; the Post waits for approval once the service has confirmed them',
    settings: { action: UPLOAD_ACTION, inputs },
    reads: uploadReads(inputs),
    writes: 'upload/upload.json',
  }
}
