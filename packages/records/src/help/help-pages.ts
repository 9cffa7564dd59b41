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
