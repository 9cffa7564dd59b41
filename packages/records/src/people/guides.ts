import type { Language } from '../core/words.ts'

/** What a Guide says about one part of a screen. */
export type GuideNote = {
  /** The Guide's id, a full stop and the part's name. */
  readonly target: string
  readonly guide: Readonly<Record<Language, string>>
  readonly note: Readonly<Record<Language, string>>
}
