import { fieldsOf, isNotBlank, isOneOf, isRecord, isText, isWholeBetween, typedText } from '../core/parsed.ts'
import { t } from '../core/words.ts'
import { isPostFolderPath } from '../recipes/post-folder-paths.ts'
import type { Step } from '../recipes/recipe.ts'
import type { StepFields } from '../recipes/step-fields.ts'
import { problemsOf } from '../recipes/step-settings.ts'
import { inputNeeded, inputOf, parseLaunchFilmChecks } from './film-checks-settings.ts'
import {
  LAUNCH_FILM,
  LAUNCH_FILM_CHECKS_ACTION,
  LAUNCH_FILM_RENDER_ACTION,
  LAUNCH_FILM_SCREENS_ACTION,
  LAUNCH_FILM_SELF_CHECK_ACTION,
} from './launch-film.ts'
import { parseProductAddress } from './product-address.ts'

/** A step as a Recipe holds it, its settings not yet held to their shape. */
type FilmStep = Pick<StepFields, 'kind' | 'writes'> & {
  readonly settings?: unknown
  readonly reads?: readonly string[]
}

const FPS_MOST = 60
const DRAWS_PAGE = [LAUNCH_FILM_SELF_CHECK_ACTION, LAUNCH_FILM_RENDER_ACTION]
const FILM_INPUTS = ['page', 'screens', 'plan']

const checksProblems = problemsOf(parseLaunchFilmChecks)

/** What is wrong with a step of a launch film, each to follow the step's name in a sentence. */
export function launchFilmStepProblems(step: FilmStep): readonly string[] {
  const { kind, settings } = step
  if (!isRecord(settings)) return []
  if (kind === 'check') return settings.action === LAUNCH_FILM_CHECKS_ACTION ? checksProblems(step) : []
  if (kind !== 'built_in') return []
  switch (settings.action) {
    case LAUNCH_FILM_SCREENS_ACTION:
      return screensProblems(settings)
    case LAUNCH_FILM_SELF_CHECK_ACTION:
      return inputProblems(step)
    case LAUNCH_FILM_RENDER_ACTION:
      return [...inputProblems(step), ...videoProblems(settings)]
    default:
      return []
  }
}

/**
 * What is wrong with where a film's pages come from. A page is a program that the Maker's browser runs, so only what
 * the AI wrote for it and the self-check passed on is one.
 */
export function filmPageProblems(steps: readonly Step[]): readonly string[] {
  const byId = new Map(steps.map(step => [step.id, step]))
  return steps.flatMap(({ id, settings }) => {
    if (!isOneOf(DRAWS_PAGE, settings.action)) return []
    const [from = ''] = typedText(fieldsOf(settings.inputs).page).split('/')
    const writer = byId.get(from)
    if (!writer || writer.kind === 'ai' || writer.settings.action === LAUNCH_FILM_SELF_CHECK_ACTION) return []
    const problem = t('takes its page from step "{from}", and only an AI step or the Self-check gives one.', {
      from,
    })
    return `${t('Step "{id}"', { id })}: ${problem}`
  })
}

function screensProblems({ folder, address }: Readonly<Record<string, unknown>>): readonly string[] {
  return [
    ...(isText(folder) && isPostFolderPath(folder)
      ? []
      : [t("needs folder, where the product's screens are put.")]),
    ...addressProblems(address),
  ]
}

/** Without an address, the screenshots of the Library are taken. */
function addressProblems(address: unknown): readonly string[] {
  if (address === undefined) return []
  if (typeof address !== 'string') return [t("needs address, the product's web address, as text.")]
  const read = parseProductAddress(address)
  if (!isNotBlank(address) || read.ok) return []
  return [t('has a web address that cannot be used: {problem}', { problem: read.problems.join(' ') })]
}

function inputProblems({ settings, reads = [] }: FilmStep): readonly string[] {
  const inputs = fieldsOf(fieldsOf(settings).inputs)
  return FILM_INPUTS.filter(name => inputOf(inputs, name, reads) === undefined).map(inputNeeded)
}

function videoProblems({ video }: Readonly<Record<string, unknown>>): readonly string[] {
  const { width, height } = LAUNCH_FILM
  const asked = fieldsOf(video)
  return [
    ...(asked.width === width && asked.height === height
      ? []
      : [
          t('renders a Launch film at {width}×{height}, which is what its Checks hold it to.', {
            width,
            height,
          }),
        ]),
    ...(isWholeBetween(asked.fps, 1, FPS_MOST)
      ? []
      : [t('needs video.fps, a whole number of frames a second from 1 to 60.')]),
  ]
}
