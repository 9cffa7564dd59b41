import {
  parseQuotePictureRender,
  QUOTE_PICTURE_ACTION,
  type QuotePictureRender,
} from '../../compositions/pictures/quote-picture.ts'
import {
  parseSwipePicturesRender,
  SWIPE_PICTURES_ACTION,
} from '../../compositions/pictures/swipe-pictures.ts'
import {
  checkedValue,
  fieldsOf,
  isNotBlankUpTo,
  isOneOf,
  isRecord,
  jsonText,
  type ReadResult,
  unreadable,
} from '../../core/parsed.ts'
import { otherSettings, type WrittenStep } from '../../recipes/step-settings.ts'

export const CANVA_PICTURES_ACTION = 'pictures'
/** The Built-in steps that make a Canva step's pictures when Canva cannot. */
export const CANVA_STAND_INS = [QUOTE_PICTURE_ACTION, SWIPE_PICTURES_ACTION] as const

const CANVA_TEMPLATE_MOST = 120
const SETTINGS = ['action', 'template', 'standIn']

/** The free way: the settings of a Built-in step, which make the same pictures. */
type StandIn = {
  readonly action: (typeof CANVA_STAND_INS)[number]
  readonly settings: Readonly<Record<string, unknown>>
}

type PicturesForm = Pick<QuotePictureRender, 'width' | 'height' | 'safe' | 'looks'> & {
  /** The file of words that the free way reads. */
  readonly input: string
  readonly pictures: number
}

export type CanvaPictures = PicturesForm & {
  readonly tool: 'canva'
  readonly action: typeof CANVA_PICTURES_ACTION
  /** A template's name or id. */
  readonly template: string
  readonly standIn: StandIn
}

export function parseCanvaPicturesStep(step: WrittenStep): ReadResult<CanvaPictures> {
  const settings = fieldsOf(step.settings)
  const { action, template } = settings
  const isTemplate = isNotBlankUpTo(template, CANVA_TEMPLATE_MOST)
  const standIn = readStandIn(settings.standIn)
  const own = checkedValue(isTemplate && standIn.ok ? { template, standIn: standIn.value } : undefined, [
    action !== CANVA_PICTURES_ACTION &&
      `needs settings.action "pictures" to make pictures with Canva (it has ${jsonText(action)}).`,
    ...otherSettings(settings, SETTINGS).map(
      name => `has the setting "${name}", which a Canva step does not have (only ${SETTINGS.join(', ')}).`,
    ),
    !isTemplate &&
      `needs the template: the name or id of one of the Maker's Canva templates, up to ${CANVA_TEMPLATE_MOST} characters.`,
    ...(standIn.ok ? [] : standIn.problems),
  ])
  if (!own.ok) return own
  const form = readForm(own.value.standIn, step.reads ?? [])
  if (!form.ok) {
    return { ok: false, problems: form.problems.map(problem => `has a free way (standIn) that ${problem}`) }
  }
  return {
    ok: true,
    value: {
      tool: 'canva',
      action: CANVA_PICTURES_ACTION,
      template: own.value.template.trim(),
      standIn: own.value.standIn,
      ...form.value,
    },
  }
}

function readStandIn(settings: unknown): ReadResult<StandIn> {
  if (!isRecord(settings)) {
    return unreadable(
      'needs a standIn: the Built-in Pictures step that makes these pictures the free way when Canva cannot, as its settings.',
    )
  }
  const { action } = settings
  return isOneOf(CANVA_STAND_INS, action)
    ? { ok: true, value: { action, settings } }
    : unreadable(
        `has a standIn action ${jsonText(action)}; the free way is one of ${CANVA_STAND_INS.join(', ')}.`,
      )
}

/** What the pictures are like, as the free way's own reader has it. */
function readForm({ action, settings }: StandIn, reads: readonly string[]): ReadResult<PicturesForm> {
  const step = { kind: 'built_in', settings, reads }
  if (action === QUOTE_PICTURE_ACTION) {
    const read = parseQuotePictureRender(step)
    return read.ok ? { ok: true, value: formOf(read.value, read.value.inputs.quote, 1) } : read
  }
  const read = parseSwipePicturesRender(step)
  return read.ok
    ? { ok: true, value: formOf(read.value, read.value.inputs.carousel, read.value.pictures) }
    : read
}

function formOf(
  { width, height, safe, looks }: Pick<QuotePictureRender, 'width' | 'height' | 'safe' | 'looks'>,
  input: string,
  pictures: number,
): PicturesForm {
  return { input, width, height, pictures, safe, looks }
}
