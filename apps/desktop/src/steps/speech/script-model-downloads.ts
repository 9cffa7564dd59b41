import type { FirstUseDownload } from '@vellora/records/costs/cost-ok.ts'
import { LYRIC_RENDER_ACTION } from '@vellora/records/footage/lyric/lyric-render.ts'
import { ALIGN_LYRICS_ACTION } from '@vellora/records/footage/lyric/lyric-timings.ts'
import { missingDownloads } from '../../first-use/first-use-downloads.ts'
import { isStepAction, type KitStep } from '../../first-use/kits-of-steps.ts'
import { FOOTAGE_SEER_KIT, SONG_HEARER_KIT } from '../../first-use/script-kits.ts'
import { footageSeerIn, footageSeerModels } from '../pictures/footage-seer.ts'
import { songHearerIn, songHearerModels } from './song-hearer.ts'
import { transcriberProgram } from './transcriber.ts'

/** The models that the song hearer and the footage seer will download for these steps, into folders of their own. */
export async function scriptModelDownloads(steps: readonly KitStep[]): Promise<readonly FirstUseDownload[]> {
  const { folder } = ownTranscriber() ?? {}
  if (folder === undefined) return []
  const hears = steps.some(step => isStepAction(step, ALIGN_LYRICS_ACTION)) && songHearerIn(folder)
  const sees = steps.some(step => isStepAction(step, LYRIC_RENDER_ACTION)) && footageSeerIn(folder)
  return [
    ...(hears ? await missingDownloads(songHearerModels(), [SONG_HEARER_KIT]) : []),
    ...(sees ? await missingDownloads(footageSeerModels(), [FOOTAGE_SEER_KIT]) : []),
  ]
}

/** Without a transcriber the step itself says what is missing. */
function ownTranscriber() {
  try {
    const program = transcriberProgram()
    return program.own ? program : undefined
  } catch {
    return undefined
  }
}
