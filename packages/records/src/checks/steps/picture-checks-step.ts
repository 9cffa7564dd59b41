import { PICTURE_CHECKS_ACTION } from '../../compositions/pictures/made-pictures.ts'
import type { PictureRatio } from '../../compositions/pictures/post-pictures.ts'
import {
  fieldsOf,
  isCount,
  isNotBlank,
  isOneOf,
  isPositive,
  isRecord,
  isText,
  isWholePositive,
  jsonText,
  type ReadResult,
} from '../../core/parsed.ts'
import { type AddProblem, isComplete, readFields, unwrap } from '../../core/read-fields.ts'
import { t } from '../../core/words.ts'
import { PICTURE_RATIOS } from '../../posts/post-thumbnail.ts'
import type { StepFields } from '../../recipes/step-fields.ts'
import { readStepInputs, type StepInputs } from '../../recipes/step-inputs.ts'
import { readStepOwners } from '../../recipes/step-owners.ts'
import { otherSettings, type WrittenStep } from '../../recipes/step-settings.ts'
import type { FixIn } from '../checks.ts'
import type { LookPoints } from '../look/look-settings.ts'
import { measuredNumbers } from '../measured-numbers.ts'
import type { StoryVideoRules } from './story-video-checks.ts'

/** The places of the prompt that are filled when the agent is asked. */
export const PICTURE_LOOK_FIELDS = [
  'count',
  'files',
  'says',
  'title',
  'caption',
  'hashtags',
  'captions',
  'history',
  'picture',
  'script',
] as const

const SETTINGS = ['measured', 'inputs', 'owners', 'look']
const KINDS = ['pictures', 'words'] as const
const LOOK_GROUPS = ['picture', 'words', 'order'] as const
const VIDEO_NUMBERS = ['FPS', 'MIN_SECONDS', 'MAX_SECONDS', 'VIDEO_MAX_MB']
const POINT_ID = /^[A-Za-z][A-Za-z0-9]{0,11}$/

/** What the pictures of a Post are held to. */
export type PictureCheckRules = {
  readonly ratio: PictureRatio
  readonly maxMegabytes: number
  /** The least height of a line of words, in pixels. */
  readonly minText: number
  /** How near the safe area may come to the edges, in pixels. */
  readonly edge: number
  /** Only for a video Story. */
  readonly video?: StoryVideoRules
}

/** The points that the agent judges the pictures by; those about the order only when there are several. */
export type PictureLook = Readonly<Record<(typeof LOOK_GROUPS)[number], LookPoints>>

export type PictureChecksSettings = {
  readonly rules: PictureCheckRules
  /** The list of the pictures, and the Post's words. */
  readonly inputs: StepInputs<(typeof KINDS)[number]>
  readonly fixIn: FixIn
  readonly prompt: string
  readonly look: PictureLook
}

/** Reads the settings of the picture Checks. Without the ids of the earlier steps, owners are not held to them. */
export function parsePictureChecksStep(
  { settings: written, reads = [], prompt }: WrittenStep & { readonly prompt?: unknown },
  earlierIds?: readonly string[],
): ReadResult<PictureChecksSettings> {
  const settings = fieldsOf(written)
  const read = readFields(addProblem => {
    if (settings.action !== PICTURE_CHECKS_ACTION) {
      addProblem(
        t('needs settings.action "{action}" to check the Post\'s pictures (it has {given}).', {
          action: PICTURE_CHECKS_ACTION,
          given: jsonText(settings.action),
        }),
      )
    }
    for (const key of otherSettings(settings, ['action', ...SETTINGS])) {
      addProblem(
        t('has the setting "{key}", which the Checks for pictures do not have (only {known}).', {
          key,
          known: SETTINGS.join(', '),
        }),
      )
    }
    return {
      rules: readRules(settings.measured, addProblem),
      inputs: readInputs(settings.inputs, reads, addProblem),
      owners: isRecord(settings.owners)
        ? unwrap(readStepOwners(settings.owners, KINDS, earlierIds), addProblem)
        : addProblem(
            t('needs owners in its settings: the step to run again for the pictures and for the words.'),
          ),
      look: readLook(settings.look, addProblem),
      prompt: readPrompt(prompt, addProblem),
    }
  })
  if (!read.ok) return read
  const { owners, ...value } = read.value
  const { pictures, words } = owners
  const fixIn = { director: pictures, layout: pictures, plates: pictures, narration: words, script: words }
  return { ok: true, value: { ...value, fixIn } }
}

export function pictureChecksStepProblems(
  step: StepFields,
  earlierIds: readonly string[],
): readonly string[] {
  if (step.kind !== 'check' || step.settings.action !== PICTURE_CHECKS_ACTION) return []
  const read = parsePictureChecksStep(step, earlierIds)
  return read.ok ? [] : read.problems
}

function readRules(measured: unknown, addProblem: AddProblem): PictureCheckRules | undefined {
  if (!isRecord(measured)) {
    return addProblem(t('needs measured in its settings: RATIO, MAX_MB, MIN_TEXT and EDGE.'))
  }
  const { RATIO: ratio } = measured
  const number = measuredNumbers(measured, addProblem)
  const rules = {
    ratio: isOneOf(PICTURE_RATIOS, ratio)
      ? ratio
      : addProblem(
          t('has RATIO {given} in measured, which must be "4:5" or "9:16".', { given: jsonText(ratio) }),
        ),
    maxMegabytes: number('MAX_MB', isPositive, t('a number of megabytes above 0')),
    minText: number('MIN_TEXT', isWholePositive, t('a whole number of pixels above 0')),
    edge: number('EDGE', isCount, t('a whole number of pixels, 0 or more')),
  }
  const isStory = VIDEO_NUMBERS.some(name => measured[name] !== undefined)
  const video = isStory ? readVideoRules(measured, addProblem) : undefined
  return isComplete(rules) ? { ...rules, ...(video && { video }) } : undefined
}

function readVideoRules(
  measured: Readonly<Record<string, unknown>>,
  addProblem: AddProblem,
): StoryVideoRules | undefined {
  const number = measuredNumbers(measured, addProblem)
  const withAll = (what: string) =>
    t('{what} (a video Story has all of {numbers})', { what, numbers: VIDEO_NUMBERS.join(', ') })
  const rules = {
    fps: number('FPS', isWholePositive, withAll(t('a whole number of frames a second above 0'))),
    minSeconds: number('MIN_SECONDS', isPositive, withAll(t('a number of seconds above 0'))),
    maxSeconds: number('MAX_SECONDS', isPositive, withAll(t('a number of seconds above 0'))),
    maxMegabytes: number('VIDEO_MAX_MB', isPositive, withAll(t('a number of megabytes above 0'))),
  }
  if (measured.RATIO !== '9:16') {
    return addProblem(
      t("has a video's numbers in measured and RATIO {given}: only a Story, 9:16, has a video.", {
        given: jsonText(measured.RATIO),
      }),
    )
  }
  if (!isComplete(rules)) return undefined
  const { minSeconds, maxSeconds } = rules
  return minSeconds <= maxSeconds
    ? rules
    : addProblem(
        t('has MIN_SECONDS {minSeconds} above MAX_SECONDS {maxSeconds} in measured.', {
          minSeconds,
          maxSeconds,
        }),
      )
}

function readInputs(
  inputs: unknown,
  reads: readonly string[],
  addProblem: AddProblem,
): PictureChecksSettings['inputs'] | undefined {
  if (!isRecord(inputs)) {
    return addProblem(
      t(
        "needs inputs in its settings: which of its reads is the pictures' manifest and which the Post's words.",
      ),
    )
  }
  const read = unwrap(readStepInputs(inputs, reads, KINDS), addProblem)
  for (const name of otherSettings(inputs, KINDS)) {
    addProblem(
      t('has the input "{name}", which the Checks for pictures do not have (only pictures, words).', {
        name,
      }),
    )
  }
  return read
}

function readLook(look: unknown, addProblem: AddProblem): PictureLook | undefined {
  if (!isRecord(look)) {
    return addProblem(
      t('needs look in its settings: the points the agent judges by, as { picture, words, order }.'),
    )
  }
  const groups = {
    picture: readPoints(look.picture, 'picture', addProblem),
    words: readPoints(look.words, 'words', addProblem),
    order: readPoints(look.order, 'order', addProblem, { mayBeEmpty: true }),
  }
  const ids = Object.values(groups).flatMap(points => [...(points?.keys() ?? [])])
  const repeated = ids.find((id, index) => ids.indexOf(id) !== index)
  if (repeated !== undefined) addProblem(t('has the point {repeated} twice in look.', { repeated }))
  if (otherSettings(look, LOOK_GROUPS).length > 0) {
    addProblem(t('has look settings other than picture, words and order.'))
  }
  return isComplete(groups) ? groups : undefined
}

function readPoints(
  group: unknown,
  name: string,
  addProblem: AddProblem,
  { mayBeEmpty = false }: { readonly mayBeEmpty?: boolean } = {},
): LookPoints | undefined {
  const entries = Object.entries(fieldsOf(group))
  if (!isRecord(group) || (entries.length === 0 && !mayBeEmpty)) {
    return addProblem(
      t(
        'needs look.{name} in its settings: the points the agent judges by, as { "id": "what the point holds the Post to" }.',
        { name },
      ),
    )
  }
  const points = new Map<string, string>()
  for (const [id, text] of entries) {
    if (!POINT_ID.test(id)) {
      const value = jsonText(id)
      addProblem(
        t('has look.{name} point {given}, which is not a short id such as P1.', { name, given: value }),
      )
    } else if (isText(text)) points.set(id, text)
    else addProblem(t('has look.{name}.{id} that is not text.', { name, id }))
  }
  return points
}

/** Holds a prompt's places to those that are filled. A doubled brace stands for a brace in the words. */
function readPrompt(prompt: unknown, addProblem: AddProblem): string | undefined {
  if (!isNotBlank(prompt))
    return addProblem(t('needs a prompt: what Check 5 sends the agent with the pictures.'))
  const text = prompt.replaceAll('{{', '').replaceAll('}}', '')
  const places = new Set(Array.from(text.matchAll(/\{([^{}]*)\}/g), ([, name = '']) => name))
  for (const name of places) {
    if (isOneOf(PICTURE_LOOK_FIELDS, name)) continue
    addProblem(
      t('has a prompt that names {name}, which the Checks for pictures do not fill in (only {known}).', {
        name: `{${name}}`,
        known: PICTURE_LOOK_FIELDS.map(field => `{${field}}`).join(', '),
      }),
    )
  }
  if (/[{}]/.test(text.replace(/\{[^{}]*\}/g, ''))) {
    addProblem(
      t('has a prompt with a { or } that belongs to no place (write {{ or }} for a brace in the words).'),
    )
  }
  return prompt
}
