/*
 * Checks a step that takes the background out of a picture and gives back the model it names. Each
 * check adds its sentence or false to one list, so a single reading can name everything that is
 * wrong.
 */
import { checkedValue, fieldsOf, isOneOf, jsonText, type ReadResult } from '../../core/parsed.ts'
import { otherSettings, type WrittenStep, writesOther } from '../../recipes/step-settings.ts'

export const REMOVE_BACKGROUND_ACTION = 'remove_background'
/**
 * The type, the check and the problem's wording all come from this list, so a model added here is
 * accepted and named in all three.
 */
export const BACKGROUND_MODELS = ['birefnet_lite', 'isnet'] as const
export type BackgroundModel = (typeof BACKGROUND_MODELS)[number]

/**
 * Reads left out count as an empty list, so such a step is told that it reads 0 files.
 */
export function parseRemoveBackgroundStep({
  settings: written,
  reads = [],
  writes,
}: WrittenStep): ReadResult<{ readonly model: BackgroundModel }> {
  const settings = fieldsOf(written)
  const { action, model } = settings
  // There is no default model: a step without one is refused. The test also narrows model to the
  // type that the result needs.
  const isModel = isOneOf(BACKGROUND_MODELS, model)
  return checkedValue(isModel ? { model } : undefined, [
    action !== REMOVE_BACKGROUND_ACTION &&
      `needs settings.action "remove_background", the action that takes the background out of a picture (it has ${jsonText(action)}).`,
    !isModel && `needs settings.model, one of ${BACKGROUND_MODELS.join(' or ')} (it has ${jsonText(model)}).`,
    ...otherSettings(settings, ['action', 'model']).map(
      name => `has the setting "${name}", which background removal does not take (only model).`,
    ),
    reads.length !== 1 && `reads exactly one file, the picture, and it reads ${reads.length}.`,
    writesOther(writes, '.png') &&
      `writes "${writes}", but the picture without its background is a PNG file, so the file it writes must end in .png.`,
  ])
}
