import { LAUNCH_FILM_RUNTIME_SCRIPT } from '@vellora/examples/launch-film/film-runtime-script.ts'
import { RUNTIME_STYLE } from '@vellora/examples/launch-film/film-runtime-style.ts'
import type { WordsPlace } from '@vellora/records/compositions/pictures/picture-settings.ts'
import { readLaunchFilmData } from '@vellora/records/launch-film/film-data.ts'
import type { LaunchFilmSchedule } from '@vellora/records/launch-film/film-schedule.ts'
import { launchFilmSchedule } from '@vellora/records/launch-film/schedule/make-schedule.ts'
import type { ScreenPicture, TypedField } from '@vellora/records/launch-film/screens.ts'
import type { LaunchFilmSoundPlan } from '@vellora/records/launch-film/sound/sound-plan.ts'

const NO_SHOT =
  'The film data ("film") has no shot Vellora can draw: give each shot an id, a screen of the list and its from and to seconds.'

/** A page ready to be drawn. `runtime` says whether the film's runtime was put into it. */
export type LaunchFilmPage = {
  readonly html: string
  readonly problems: readonly string[]
  readonly runtime: boolean
}

type BuiltPage = {
  readonly html: string
  /** The film data, as the AI wrote it. */
  readonly film?: unknown
  readonly plan: LaunchFilmSoundPlan
  readonly pictures: readonly ScreenPicture[]
  readonly fields?: readonly TypedField[]
  /** Where the headings stand. */
  readonly place?: WordsPlace | undefined
}

export function launchFilmPage({ html, film, plan, pictures, fields, place }: BuiltPage): LaunchFilmPage {
  if (film === undefined) return { html, problems: [], runtime: false }
  const data = readLaunchFilmData(film)
  if (!data) return { html, problems: [NO_SHOT], runtime: false }
  const { schedule, problems } = launchFilmSchedule(data, plan, pictures, fields)
  const look = { ...schedule.look, place }
  return { html: withLaunchFilmRuntime(html, { ...schedule, look }), problems, runtime: true }
}

/** Puts the runtime before everything else in the page's head. */
export function withLaunchFilmRuntime(html: string, schedule: LaunchFilmSchedule): string {
  const element = (tag: string, text: string) =>
    `<${tag} data-vellora-runtime="${schedule.version}">${text}</${tag}>`
  const block = [
    element('style', RUNTIME_STYLE),
    element('script', `window.__VELLORA_FILM = ${scriptJson(schedule)};`),
    element('script', LAUNCH_FILM_RUNTIME_SCRIPT),
  ].join('')
  const after = (tag: RegExp, added: string) => tag.test(html) && html.replace(tag, found => found + added)
  return after(/<head\b[^<>]*>/i, block) || after(/<html\b[^<>]*>/i, `<head>${block}</head>`) || block + html
}

/** No text of the film can end its script element, or break the script. */
function scriptJson(value: unknown): string {
  return JSON.stringify(value).replace(
    /[<\u2028\u2029]/g,
    sign => `\\u${sign.charCodeAt(0).toString(16).padStart(4, '0')}`,
  )
}
