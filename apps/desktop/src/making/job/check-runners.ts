import type { StepRunners } from '../../runner/step-type-runner.ts'
import { launchFilmChecksStep } from '../../steps/checks/launch-film-checks-step.ts'
import { pictureChecksStep } from '../../steps/checks/picture-checks-step.ts'
import {
  clipChecksStep,
  kineticChecksStep,
  lyricChecksStep,
  motionPromoChecksStep,
  uploadedChecksStep,
} from '../../steps/checks/post-kind-checks-steps.ts'
import { checksStep } from '../../steps/checks/storybook/checks-step.ts'
import { lookKeptTo } from './post-brief.ts'
import type { RunnerOptions } from './runner-options.ts'

export function checkRunners(options: RunnerOptions): StepRunners<'check'> {
  const { ffmpeg, pipeline, ai, account, post } = options
  const pipelineLook = lookKeptTo(options)
  const deps = { ffmpeg, rules: pipeline.rules }
  return {
    storybook_checks: checksStep({ ...deps, pipelineLook, ai, account }),
    picture_checks: pictureChecksStep({ ...deps, pipelineLook, ai, account }),
    clip_checks: clipChecksStep({ ...deps, clip: post.clip }),
    uploaded_checks: uploadedChecksStep(deps),
    kinetic_checks: kineticChecksStep(deps),
    launch_film_checks: launchFilmChecksStep(deps),
    lyric_checks: lyricChecksStep(deps),
    motion_promo_checks: motionPromoChecksStep(deps),
  }
}
