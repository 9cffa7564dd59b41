import { copyFile } from 'node:fs/promises'
import { join } from 'node:path'
import { sentence } from '@vellora/records/core/sentence.ts'
import { talkingModelFor } from '@vellora/records/footage/talking/talking-models.ts'
import { talkingTopicFile } from '@vellora/records/footage/talking/talking-pictures.ts'
import { messageOf } from '../../../base/error-message.ts'
import { WordedError } from '../../../base/worded-error.ts'
import { fileIn } from '../../../first-use/kit-records.ts'
import { polyHavenModelFile, polyHavenModelKit } from '../../../first-use/kits.ts'
import { firstUseLog, getReady } from '../../../first-use/step-kits.ts'
import type { ModelDrawing } from '../../addon-programs/blender-drawing.ts'
import {
  firstSentence,
  isPicture,
  keepPicture,
  type PicturesJob,
  throwIfStopped,
} from './talking-pictures-kept.ts'

const MODEL_PICTURE_SIZE = 512

/** Gives each topic that has a free 3D model its drawing. Resolves to the notes for the Member. */
export async function fromModels(
  job: PicturesJob,
  drawer: ModelDrawing | undefined,
): Promise<readonly string[]> {
  const wanted = job.topics.flatMap(({ word, icon }) => {
    const model = talkingModelFor(icon)
    return model === undefined ? [] : [{ word, model }]
  })
  if (wanted.length === 0) {
    return ['No topic of this Post is something Vellora has a free 3D model of, so each keeps its 3D icon.']
  }
  if (!drawer) return ['This version of Vellora cannot draw 3D models, so each topic keeps its 3D icon.']

  const missing = new Set<string>()
  for (const { model } of wanted) {
    if (!(await isPicture(drawnFile(job, drawer, model)))) missing.add(model)
  }
  const notes = missing.size > 0 ? await drawAll(job, drawer, missing) : []
  for (const { word, model } of wanted) {
    const drawn = drawnFile(job, drawer, model)
    if (await isPicture(drawn)) await copyFile(drawn, join(job.context.output, talkingTopicFile(word)))
  }
  return notes
}

async function drawAll(
  job: PicturesJob,
  drawer: ModelDrawing,
  models: ReadonlySet<string>,
): Promise<readonly string[]> {
  if (!(await drawer.installed())) {
    return [
      'The 3D Add-on (Blender) is not installed on this computer, so the topics whose model is not drawn yet keep their 3D icon. Install it on the Add-ons page to have the models drawn.',
    ]
  }
  const failures: string[] = []
  for (const model of models) {
    await draw(job, drawer, model).catch((error: unknown) => {
      throwIfStopped(error, job.context.signal)
      firstUseLog(job.firstUse)(`Drawing the 3D model "${model}" failed: ${messageOf(error)}`)
      failures.push(`The 3D model "${model}" could not be drawn (${firstSentence(error)})`)
    })
  }
  return failures.length > 0 ? [`${failures.join('. ')}. Its topics keep their 3D icon.`] : []
}

async function draw(job: PicturesJob, drawer: ModelDrawing, model: string): Promise<void> {
  const { signal } = job.context
  const kit = polyHavenModelKit(model)
  const gltf = kit && polyHavenModelFile(kit)
  if (!kit || !gltf)
    throw new WordedError(sentence('Vellora has no pinned files for the 3D model "{model}".', { model }))
  const [folder = ''] = await getReady('the 3D models', [kit], signal, job.firstUse)
  await keepPicture(
    drawnFile(job, drawer, model),
    drawnFile(job, drawer, model, '.part.png'),
    part => drawer.draw(fileIn(folder, gltf), part, MODEL_PICTURE_SIZE, signal),
    'Blender ended without a picture.',
  )
}

function drawnFile({ kept }: PicturesJob, { version }: ModelDrawing, model: string, ending = '.png'): string {
  return join(kept, `model-${model}-${version}${ending}`)
}
