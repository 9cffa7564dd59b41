/*
 * Builds the table that gives each tool step its runner, out of the options of one Post. The
 * accounts come from a single map that depends on whether the app is packaged and on the
 * environment, and the voice and music steps share one of them. Only the Canva step is given
 * `builtIn`, as its free way.
 */
import type { StepExecutor } from '../../runner/run-types.ts'
import type { StepRunners } from '../../runner/step-type-runner.ts'
import { musicStep } from '../../steps/music/music-step.ts'
import { canvaPicturesStep } from '../../steps/tool-steps/canva-pictures-step.ts'
import { grokPickUp } from '../../steps/tool-steps/grok/grok-pick-up.ts'
import { grokPlatesStep } from '../../steps/tool-steps/grok/grok-plates-step.ts'
import { kleinRepaint } from '../../steps/tool-steps/grok/klein-repaint.ts'
import { heygenVideoStep } from '../../steps/tool-steps/heygen-video-step.ts'
import { higgsfieldStep } from '../../steps/tool-steps/higgsfield/higgsfield-step.ts'
import { voiceStep } from '../../steps/tool-steps/voice-step.ts'
import { toolAccountMap } from '../../tool-accounts/accounts.ts'
import { heygenClient } from '../../tool-accounts/heygen-client.ts'
import type { RunnerOptions } from './runner-options.ts'

/** The runners of the tool steps. `builtIn` runs a built-in step, for a tool that has a free way. */
export function toolRunners(options: RunnerOptions, builtIn: StepExecutor): StepRunners<'tool'> {
  const { store, config, env, musicTracks, log } = options
  const tools = toolAccountMap({ isPackaged: config.isPackaged, env })
  // The step passes the key in when it needs a client, so no key has to be read from the store
  // while the table is built.
  const clientFor = (key: string) => heygenClient({ key, baseUrl: tools.heygen.apiUrl })
  return {
    elevenlabs_voice: voiceStep({ store, account: tools.elevenlabs }),
    elevenlabs_music: musicStep({ store, account: tools.elevenlabs, musicTracks }),
    higgsfield_plates: higgsfieldStep({
      store,
      account: tools.higgsfield,
      pictures: options.libraryPictures,
    }),
    grok_plates: grokPlates(options),
    heygen_video: heygenVideoStep({ store, clientFor }),
    canva_pictures: canvaPicturesStep({
      store,
      account: tools.canva,
      freeWay: builtIn,
      logger: { warn: log },
    }),
  }
}

/**
 * The pick-up and the repaint get the same `klein`, `ffmpeg` and Post, so that both work on the
 * plates of one Post with the same means. Only the pick-up also needs `grokFiles`.
 */
function grokPlates({ grok, grokFiles, klein, ffmpeg, post }: RunnerOptions): StepExecutor {
  const painter = { klein, ffmpeg, post }
  return grokPlatesStep({
    send: grok,
    post,
    pickUp: grokPickUp({ ...painter, files: grokFiles }),
    repaint: kleinRepaint(painter),
  })
}
