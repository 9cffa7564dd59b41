import { boundPrefixes, isHebrewFromLatin } from '@vellora/records/core/has-hebrew.ts'

const RIGHT_TO_LEFT_MARK = '\u200F'
const LEFT_TO_RIGHT_MARK = '\u200E'

const DOT = / · (?!\u200F)/g
/** "741 KB" or "1080×1920" after such a dot; it would be set as "KB 741" and "1920×1080". */
const MEASURE = /(?<= · \u200F)(?=\d[\d.,]*(?:×| ?\p{Script=Latin}))/gu

/**
 * Corrects how the browser sets Hebrew lines: it would part a prefix from its word, put what follows a Latin name and
 * a dot before the name, and take a line for English that begins with a Latin name.
 */
export function correctHebrewLines(root: Element): void {
  const observer = new MutationObserver(changes => {
    for (const { type, target, addedNodes } of changes)
      for (const node of type === 'characterData' ? [target] : addedNodes) correctTexts(node)
  })
  observer.observe(root, { childList: true, characterData: true, subtree: true })
}

export function correctedLine(text: string): string {
  return boundPrefixes(text).replace(DOT, ` · ${RIGHT_TO_LEFT_MARK}`).replace(MEASURE, LEFT_TO_RIGHT_MARK)
}

/** For a line that has its direction from its first letter. */
export function correctedStart(text: string): string {
  return isHebrewFromLatin(text) ? RIGHT_TO_LEFT_MARK + text : text
}

function correctTexts(node: Node): void {
  const texts = document.createTreeWalker(node, NodeFilter.SHOW_TEXT)
  for (let text: Node | null = texts.currentNode; text; text = texts.nextNode()) {
    if (!(text instanceof Text) || text.parentElement?.matches('textarea, style')) continue
    const givesDirection = !text.previousSibling && text.parentElement?.matches('bdi:not([dir]), [dir=auto]')
    if (givesDirection) correct(text, correctedStart)
    if (/-| · /.test(text.data) && !text.parentElement?.matches(':dir(ltr)')) correct(text, correctedLine)
  }
}

function correct(text: Text, corrected: (line: string) => string): void {
  const line = corrected(text.data)
  if (line !== text.data) text.data = line
}
