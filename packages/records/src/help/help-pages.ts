import type { Language } from '../core/words.ts'
import { GETTING_STARTED_EN } from './getting-started-en.ts'
import { GETTING_STARTED_HE } from './getting-started-he.ts'
import { HELP_EN } from './help-en.ts'
import { HELP_HE } from './help-he.ts'

/** A question of Help. Its id is its anchor on the site, the same in every language. */
export type HelpQuestion = {
  readonly id: string
  readonly question: string
  /** HTML: paragraphs, lists and links. */
  readonly answer: string
  /** Shown only while Autopilot is open. */
  readonly autopilot?: true
}

export type HelpGroup = {
  readonly id: string
  readonly title: string
  readonly questions: readonly HelpQuestion[]
}

export type GettingStartedStep = {
  readonly id: string
  readonly title: string
  /** HTML, as an answer is. */
  readonly body: string
}

export const HELP: Readonly<Record<Language, readonly HelpGroup[]>> = { en: HELP_EN, he: HELP_HE }

export const GETTING_STARTED: Readonly<Record<Language, readonly GettingStartedStep[]>> = {
  en: GETTING_STARTED_EN,
  he: GETTING_STARTED_HE,
}
