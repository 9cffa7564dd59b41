import { isAbsolute, relative, resolve } from 'node:path'
import { filledText, isNotBlank } from '@vellora/records/core/parsed.ts'
import { sentence } from '@vellora/records/core/sentence.ts'
import { LAUNCH_FILM_SCREENS_FOLDER } from '@vellora/records/launch-film/launch-film.ts'
import { PermanentStepFailure } from '../../../base/permanent-step-failure.ts'
import type { StepExecutor } from '../../../runner/run-types.ts'
import { capturedScreens } from './captured-screens.ts'
import type { CaptureOptions } from './product-ways.ts'
import { type UploadedScreensDeps, uploadedScreens } from './uploaded-screens.ts'

/** Gets a launch film's screens: from the product when the step has its web address, else from the Library. */
export function launchFilmScreensStep(
  deps: UploadedScreensDeps & { readonly capture?: CaptureOptions },
): StepExecutor {
  return async (step, context) => {
    const listed = filledText(step.settings.folder) ?? LAUNCH_FILM_SCREENS_FOLDER
    const inOutput = relative(context.output, resolve(context.postFolder, ...listed.split('/')))
    if (inOutput === '' || inOutput.startsWith('..') || isAbsolute(inOutput)) {
      throw new PermanentStepFailure(
        sentence(
          'Step "{id}" puts the screens in {listed}, which is not inside the folder it writes ({writes}).',
          { id: step.id, listed, writes: step.writes },
        ),
      )
    }
    await (isNotBlank(step.settings.address)
      ? capturedScreens(step, context, { listed, inOutput }, deps.capture)
      : uploadedScreens(context, { listed, inOutput }, deps))
  }
}
