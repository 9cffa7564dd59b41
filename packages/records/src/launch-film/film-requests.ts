/** What a planning chat asks about a launch film, in this order. */
export const LAUNCH_FILM_ASKS = ['product', 'features', 'brand'] as const
export const LAUNCH_FILM_QUESTIONS_MAX = 3

const LAUNCH_FILM_WORDS =
  /\b(?:launch|demo)\s+(?:film|video|movie|trailer)s?\b|\b(?:film|video|movie)\s+(?:to|that)\s+launch(?:es)?\b|(?:סרטון|סרט)\s+השקה/i

/** Whether a text asks for a launch film. */
export function wantsLaunchFilm(text: string): boolean {
  return LAUNCH_FILM_WORDS.test(text)
}
