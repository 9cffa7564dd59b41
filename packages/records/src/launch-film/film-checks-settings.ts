import { type MotionRules, readMotionRules } from '../checks/steps/motion-checks.ts'
import { fieldsOf, isText, type ReadResult, typedText } from '../core/parsed.ts'
import { isComplete, readFields, unwrap } from '../core/read-fields.ts'
import { t } from '../core/words.ts'
import { isPostFolderPath } from '../recipes/post-folder-paths.ts'
import type { WrittenStep } from '../recipes/step-settings.ts'
import {
  LAUNCH_FILM,
  LAUNCH_FILM_CHECKS_ACTION,
  LAUNCH_FILM_FILES,
  LAUNCH_FILM_LOUDNESS,
  LAUNCH_FILM_STEPS,
} from './launch-film.ts'

const { video, brief, screens, selfCheck, sound, sheet, contents } = LAUNCH_FILM_FILES

/** The settings of the Film Checks in a new Recipe. */
export const LAUNCH_FILM_CHECKS_SETTINGS = {
  action: LAUNCH_FILM_CHECKS_ACTION,
  inputs: { video, brief, screens, selfCheck, sound },
  owners: { words: LAUNCH_FILM_STEPS.brief, render: LAUNCH_FILM_STEPS.sound },
  outputs: { sheet, contents },
  rules: { ...LAUNCH_FILM, ...LAUNCH_FILM_LOUDNESS },
} as const

type Settings = typeof LAUNCH_FILM_CHECKS_SETTINGS

/** The settings of the Film Checks as they are read. */
export type LaunchFilmChecks = {
  readonly inputs: Readonly<Record<keyof Settings['inputs'], string>>
  /** The steps that problems with the words and with the film go back to. */
  readonly owners: Readonly<Record<keyof Settings['owners'], string>>
  /** Where the sheet of frames and the list of what is in the film are put. */
  readonly outputs: Readonly<Record<keyof Settings['outputs'], string>>
  readonly rules: MotionRules
}

/** Reads the settings of the Film Checks; the problems follow the step's name in a sentence. */
export function parseLaunchFilmChecks({
  settings: written,
  reads = [],
  writes,
}: WrittenStep): ReadResult<LaunchFilmChecks> {
  const settings = fieldsOf(written)
  const inputs = fieldsOf(settings.inputs)
  const { words, render } = fieldsOf(settings.owners)
  const outputs = fieldsOf(settings.outputs)
  return readFields(addProblem => {
    const input = (name: keyof Settings['inputs']) =>
      inputOf(inputs, name, reads) ?? addProblem(inputNeeded(name))
    const output = (name: keyof Settings['outputs']) => {
      const path = outputs[name]
      return isText(path) && isInOwnFolder(path, writes)
        ? path
        : addProblem(t("needs outputs.{name}, where it puts it in the Post's folder.", { name }))
    }
    return {
      inputs: whole({
        video: input('video'),
        brief: input('brief'),
        screens: input('screens'),
        selfCheck: input('selfCheck'),
        sound: input('sound'),
      }),
      owners:
        isText(words) && isText(render)
          ? { words, render }
          : addProblem(
              t(
                'needs owners.words and owners.render: the steps a problem with the words and with the film sends the Post back to.',
              ),
            ),
      outputs: whole({ sheet: output('sheet'), contents: output('contents') }),
      rules: unwrap(readMotionRules(settings.rules), addProblem),
    }
  })
}

/** The path of an input, when the step reads it. */
export function inputOf(
  inputs: Readonly<Record<string, unknown>>,
  name: string,
  reads: readonly string[],
): string | undefined {
  const path = inputs[name]
  return typeof path === 'string' && reads.includes(path) ? path : undefined
}

export function inputNeeded(name: string): string {
  return t('needs inputs.{name}, one of the paths it reads.', { name })
}

/** A Recipe may come from somebody else, and must not have its Checks write over other steps' files. */
function isInOwnFolder(path: string, writes: unknown): boolean {
  const [folder = ''] = typedText(writes).split('/')
  return folder !== '' && path.startsWith(`${folder}/`) && isPostFolderPath(path)
}

/** A group of fields, when each of them was read. */
function whole<Fields extends object>(fields: Fields) {
  return isComplete(fields) ? fields : undefined
}
