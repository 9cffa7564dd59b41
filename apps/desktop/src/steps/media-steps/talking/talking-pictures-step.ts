import { copyFile, mkdir } from 'node:fs/promises'
import { join } from 'node:path'
import { sentence } from '@vellora/records/core/sentence.ts'
import { talkingPicturesSource } from '@vellora/records/footage/talking/talking-pictures.ts'
import { PermanentStepFailure } from '../../../base/permanent-step-failure.ts'
import { FLUENT_ICONS_KIT, fluentIconFile } from '../../../first-use/kits.ts'
import { type FirstUseSettings, getReady } from '../../../first-use/step-kits.ts'
import { readJsonFile } from '../../../runner/read-json-file.ts'
import type { StepExecutor } from '../../../runner/run-types.ts'
import type { ModelDrawing } from '../../addon-programs/blender-drawing.ts'
import { inKeptFolder, type Topic } from './talking-pictures-kept.ts'
import { fromHiggsfield, type PictureMaker } from './talking-pictures-made.ts'
import { fromModels } from './talking-pictures-models.ts'
import { plannedTopics } from './talking-topics.ts'

export type TalkingPicturesDeps = {
  readonly firstUse?: FirstUseSettings | undefined
  readonly models?: ModelDrawing | undefined
  readonly made?: PictureMaker | undefined
}

/** Gives each topic its 3D icon, and a picture of its own where one can be had; a note says where not. */
export function talkingPicturesStep({ firstUse, models, made }: TalkingPicturesDeps): StepExecutor {
  return async ({ id, settings }, context) => {
    const { inputs, output, signal, recordNote } = context
    if (inputs[0] === undefined) {
      throw new PermanentStepFailure(sentence('Step "{id}" reads the edit plan, and reads nothing.', { id }))
    }
    const planned = plannedTopics(await readJsonFile(inputs[0], 'the edit plan'))
    const source = talkingPicturesSource(settings)
    await mkdir(output, { recursive: true })
    if (planned.length === 0 || source === 'off') return

    const [icons = ''] = await getReady('the 3D pictures', [FLUENT_ICONS_KIT], signal, firstUse)
    for (const file of new Set(planned.map(({ icon }) => fluentIconFile(icon)))) {
      await copyFile(join(icons, file), join(output, file))
    }
    if (source === 'icons') return

    const topics = planned.filter((topic): topic is Topic => topic.word !== undefined)
    const notes = await inKeptFolder(firstUse, kept => {
      const job = { stepId: id, topics, kept, firstUse, context }
      return source === 'models' ? fromModels(job, models) : fromHiggsfield(job, made)
    })
    if (notes.length > 0) await recordNote(notes.join(' '))
  }
}
