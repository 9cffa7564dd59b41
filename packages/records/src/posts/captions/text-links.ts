/** Top-level domains that people write without a protocol. */
const OPEN_TLDS =
  'com|net|org|edu|gov|mil|int|info|biz|name|pro|mobi|asia|travel|jobs|app|dev|io|ai|me|co|tv|xyz|site|online|store|shop|blog|news|live|link|page|tech|cloud|club|top|vip|art|design|media|studio|world|today|life|space|website|agency|digital|email|group|social|video|music|games|fun|one|zone|network|center|company|community|education|health|support|services|solutions|academy|events'
/** Countries' domains; without a path they are too often plain words. */
const COUNTRY_TLDS =
  'uk|us|de|fr|il|ca|au|nz|in|jp|cn|br|ru|es|it|nl|se|no|dk|fi|pl|ch|at|be|ie|pt|gr|tr|mx|ar|za|kr|sg|hk|tw|ly|gl|ee|to|sh|cc|is|ws|st|im|fm|gg|eu|ua|cz|ro|hu|id|th|vn|ph|my|ae|sa|eg|ng|ke|cl|pe'

const LABELS = String.raw`(?<![\p{L}\p{N}_@#$%&.\/:=\-])(?:[\p{L}\p{N}]+(?:-+[\p{L}\p{N}]+)*\.)+`
const DOMAIN_END = String.raw`(?![\p{L}\p{N}_@\-]|\.[\p{L}\p{N}])(?::\d{1,5})?`
const LINK = new RegExp(
  [
    String.raw`https?:\/\/[\p{L}\p{N}]\S*`,
    String.raw`${LABELS}(?:${OPEN_TLDS})${DOMAIN_END}(?:[\/?#]\S*)?`,
    String.raw`${LABELS}(?:${COUNTRY_TLDS})${DOMAIN_END}[\/?#]\S*`,
  ].join('|'),
  'giu',
)

/** What ends the sentence around a link and is no part of it. */
const END_MARKS = '.,;:!?\'"’”>'
const BRACKETS: Readonly<Record<string, string>> = { ')': '(', ']': '[', '}': '{' }

/** Where a link stands in a text, the end left out. */
export type LinkSpan = { readonly start: number; readonly end: number }

export function linkSpans(text: string): readonly LinkSpan[] {
  return [...text.matchAll(LINK)]
    .map(({ 0: link, index }) => ({ start: index, end: index + linkLength(link) }))
    .filter(({ start, end }) => end > start)
}

export function withoutLinks(text: string): string {
  const spans = linkSpans(text)
  const parts = [...spans, { start: text.length }].map(({ start }, index) =>
    text.slice(spans[index - 1]?.end ?? 0, start),
  )
  return parts
    .join('')
    .replace(/[ \t]{2,}/g, ' ')
    .replace(/[ \t]$/gm, '')
    .trim()
}

/** The length of a link without the marks after it. A closing bracket stays when the link opened it. */
function linkLength(link: string): number {
  const unopened: Record<string, number> = {}
  for (const [close, open] of Object.entries(BRACKETS)) {
    unopened[close] = link.split(close).length - link.split(open).length
  }
  let end = link.length
  for (; end > 0; end -= 1) {
    const last = link[end - 1] ?? ''
    const left = unopened[last] ?? 0
    if (!END_MARKS.includes(last) && left <= 0) break
    unopened[last] = left - 1
  }
  return end
}
