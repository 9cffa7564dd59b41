import { WORDS_PLACES, type WordsPlace } from '@vellora/records/compositions/pictures/picture-settings.ts'
import { type Fields, fieldsOf, isNotBlank, typedText } from '@vellora/records/core/parsed.ts'
import { asSentence, sentence, sentences } from '@vellora/records/core/sentence.ts'
import { LAUNCH_FILM_FILES } from '@vellora/records/launch-film/launch-film.ts'
import {
  type LaunchFilmScreens,
  launchFilmFields,
  readLaunchFilmScreens,
} from '@vellora/records/launch-film/screens.ts'
import {
  type LaunchFilmSoundPlan,
  readLaunchFilmSoundPlan,
} from '@vellora/records/launch-film/sound/sound-plan.ts'
import { launchFilmStepProblems } from '@vellora/records/launch-film/step-problems.ts'
import { isPostFolderPath } from '@vellora/records/recipes/post-folder-paths.ts'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import { PermanentStepFailure } from '../../base/permanent-step-failure.ts'
import { readJsonFile } from '../../runner/read-json-file.ts'
import { inPostFolder } from '../../runner/run-step.ts'
import { EarlierAnswerFailed } from '../../runner/step-failures.ts'
import { type LaunchFilmPage, launchFilmPage } from './film-page.ts'

/** A page as the AI wrote it, without the runtime. */
export type WrittenPage = { readonly html: string; readonly film?: unknown }

export type FilmInputs = {
  /** All that the page's file holds. */
  readonly record: Fields
  readonly page: WrittenPage
  readonly screens: LaunchFilmScreens
  /** The screens on this Computer, by their paths in the list. */
  readonly files: ReadonlyMap<string, string>
  readonly plan: LaunchFilmSoundPlan
  /** Where the headings are asked to stand. */
  readonly place: WordsPlace | undefined
}

/** What a step says that it can't do without a page, and with a bad plan. */
type Purpose = { readonly withoutPage: string; readonly planIsFor: string }

/** The paths of the page, the screens and the plan that a step names. Wrong settings fail it for good. */
export function filmInputPaths(step: Step): Readonly<Record<'page' | 'screens' | 'plan', string>> {
  const problems = launchFilmStepProblems(step)
  if (problems.length > 0)
    throw new PermanentStepFailure(
      sentence('Step "{id}" {problems}', { id: step.id, problems: sentences(...problems) }),
    )
  const { page, screens, plan } = fieldsOf(step.settings.inputs)
  return { page: typedText(page), screens: typedText(screens), plan: typedText(plan) }
}

export async function readFilmInputs(
  step: Step,
  postFolder: string,
  fps: number,
  { withoutPage, planIsFor }: Purpose,
): Promise<FilmInputs> {
  const paths = filmInputPaths(step)
  const read = (path: string, what: string) => readJsonFile(inPostFolder(postFolder, path), what)

  const record = fieldsOf(await read(paths.page, 'the page'))
  const { html, film } = record
  if (!isNotBlank(html)) {
    throw new EarlierAnswerFailed(
      sentence(
        'The page the Build step made ({page}) has no HTML in it, so there is {purpose}. Make the Build step again.',
        { page: paths.page, purpose: asSentence(withoutPage) },
      ),
      LAUNCH_FILM_FILES.page,
    )
  }
  const screens = usableScreens(await read(paths.screens, 'the list of screens'), paths.screens)
  const plan = readLaunchFilmSoundPlan(await read(paths.plan, 'the plan'), fps)
  if (!plan.ok) {
    throw new EarlierAnswerFailed(
      sentence('The plan ({plan}) cannot be used to {purpose}: {faults} Make the Plan step again.', {
        plan: paths.plan,
        purpose: asSentence(planIsFor),
        faults: sentences(...plan.problems),
      }),
      paths.plan,
    )
  }
  const files = new Map(screens.pictures.map(({ file }) => [file, inPostFolder(postFolder, file)]))
  const place = WORDS_PLACES.find(known => known === step.settings.place)
  return { record, page: { html, film }, screens, files, plan: plan.value, place }
}

/** A page with the runtime that draws its film data. */
export function drawnPage(page: WrittenPage, { plan, screens, place }: FilmInputs): LaunchFilmPage {
  const fields = launchFilmFields(screens.features)
  return launchFilmPage({ ...page, plan, pictures: screens.pictures, fields, place })
}

function usableScreens(value: unknown, path: string): LaunchFilmScreens {
  const screens = readLaunchFilmScreens(value)
  const refused = (why: string) =>
    new PermanentStepFailure(
      sentence("The list of the product's screens ({path}) {why} Make the Screens step again.", {
        path,
        why: asSentence(why),
      }),
    )
  if (!screens?.pictures.length) throw refused('has no screens in it, so the page has nothing to show.')
  if (!screens.pictures.every(({ file }) => isPostFolderPath(file))) {
    throw refused('names a screen by a path that is not inside the Post.')
  }
  return screens
}
