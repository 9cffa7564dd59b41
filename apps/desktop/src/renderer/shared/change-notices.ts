// Window events for `useRead`'s `refreshOn`.

export const PAGE_CHANGED = 'vellora:page-changed'
export const SETTINGS_CHANGED = 'vellora:settings-changed'

/** A Page's name, colour, logo, Members or Channels changed. */
export function pageChangedNotice(): void {
  window.dispatchEvent(new Event(PAGE_CHANGED))
}

/** This Computer's settings changed. */
export function settingsChangedNotice(): void {
  window.dispatchEvent(new Event(SETTINGS_CHANGED))
}

/** Raised by the Pipelines screen, for its Page. */
export const PIPELINES_CHANGED = 'vellora:pipelines-changed'
export const POSTS_CHANGED = 'vellora:posts-changed'

export const LIBRARY_CHANGED = 'vellora:library-changed'

/** Files were moved or deleted from outside the Library screen. */
export function libraryChangedNotice(): void {
  window.dispatchEvent(new Event(LIBRARY_CHANGED))
}
