/** What chats put around names, web pages into long words, and a Hebrew window after prefixes. */
const UNSEEN = /[\u00AD\u200B\u202A-\u202E\u2060\u2066-\u2069\uFEFF]/g
/** A caption may need the others, for its empty lines and phone numbers. */
const WORD_JOINER = /\u2060/g

/** Leaves out of pasted text the characters that don't show: names and ideas are refused for them. */
export function pasteWithoutUnseen(): void {
  document.addEventListener('paste', event => {
    const { target, clipboardData, defaultPrevented } = event
    if (defaultPrevented || !(target instanceof Element) || !target.matches('textarea, input')) return
    if (target.matches('[type=password]')) return
    const text = clipboardData?.getData('text/plain') ?? ''
    const seen = text.replace(target.matches('textarea') ? WORD_JOINER : UNSEEN, '')
    if (seen === text) return
    event.preventDefault()
    // As if it were typed, so that it can be undone.
    document.execCommand('insertText', false, seen)
  })
}
