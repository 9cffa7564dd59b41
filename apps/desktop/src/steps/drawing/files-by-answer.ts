import type { Blueprint } from '@vellora/records/blueprint/blueprint.ts'
import { choosableFiles, type FileChoice, withFilesChosen } from '@vellora/records/blueprint/chosen-files.ts'
import { fieldsOf, isText, jsonText } from '@vellora/records/core/parsed.ts'
import { sentence } from '@vellora/records/core/sentence.ts'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import { tryReadJson } from '../../files/json-file.ts'
import { inPostFolder } from '../../runner/run-step.ts'
import { ReadAnswerRefused } from '../../runner/step-failures.ts'

/** The Blueprint with the files that the Post's AI steps chose for it, such as the photo of its day. */
export async function withFilesByAnswer(
  blueprint: Blueprint,
  steps: readonly Step[],
  postFolder: string,
): Promise<Blueprint> {
  const files = choosableFiles(blueprint)
  const chosen = new Map<string, unknown>()
  for (const { id, writes } of steps) {
    const own = files.filter(({ choice }) => choice.step === id)
    if (own.length === 0) continue
    const answer = await tryReadJson(inPostFolder(postFolder, writes))
    for (const { choice } of own) {
      const name = nameIn(answer, choice)
      const names = own.filter(one => keyOf(one.choice) === keyOf(choice)).map(({ file }) => file)
      if (!names.includes(name) && names.some(isText)) throw noneOf(names, name, { id, writes }, choice)
      chosen.set(keyOf(choice), name)
    }
  }
  return withFilesChosen(blueprint, choice => chosen.get(keyOf(choice)))
}

function nameIn(answer: unknown, { field, place }: FileChoice): unknown {
  const value = fieldsOf(answer)[field]
  return place === undefined ? value : Array.isArray(value) ? value[place] : undefined
}

function keyOf({ step, field, place }: FileChoice): string {
  return JSON.stringify([step, field, place])
}

function noneOf(
  names: readonly unknown[],
  name: unknown,
  { id, writes }: Pick<Step, 'id' | 'writes'>,
  { field }: FileChoice,
): ReadAnswerRefused {
  const known = names.map(jsonText).join(', ')
  return new ReadAnswerRefused(
    sentence('Step "{id}" chooses which file the Post shows, and its answer names none of them.', { id }),
    writes,
    [`"${field}" names ${jsonText(name)}, which is none of the files that there are: ${known}.`],
  )
}
