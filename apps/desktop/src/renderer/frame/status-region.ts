/** Long enough to be read out; whoever reads the window to its end finds no old messages there. */
const STAYS_MS = 5000

const STATUS = '[role="status"], [data-status]'
/** What changes in it is said from there. */
const SPEAKS_ITSELF = '[role="log"]:not([aria-busy="true"])'
const UNSAID = '[aria-hidden="true"], [role="progressbar"]'

/**
 * Screen readers pass over a status that comes with its words already in it, as most do. One region that is always
 * there says them all, each once. The statuses themselves lose their role: a reader that heard both would drop the
 * second as a repetition, even where the first was to be silent. What the focus has just read out is not said again,
 * nor is what a status named by `data-status` said when its screen was open before.
 */
export function speakStatuses(): void {
  const place = document.createElement('div')
  place.className = 'vl-unseen'
  document.body.append(place)
  const region = document.createElement('div')
  region.ariaLive = 'polite'
  // Closed, so that whoever looks for a text in the window finds the one that is seen.
  place.attachShadow({ mode: 'closed' }).append(region)
  const said = new WeakMap<Element, string>()
  const saidBefore = new Map<string, string>()

  function isNews(status: Element): boolean {
    const words = wordsOf(status)
    const name = status.getAttribute('data-status')
    const isNew = words !== (said.get(status) ?? (name && saidBefore.get(name)) ?? '')
    said.set(status, words)
    if (name) saidBefore.set(name, words)
    status.removeAttribute('role')
    status.setAttribute('data-status', name ?? '')
    return isNew && words !== '' && !status.closest(SPEAKS_ITSELF) && !isReadWithFocus(status)
  }

  function say(words: string) {
    const line = document.createElement('p')
    line.textContent = words
    region.append(line)
    setTimeout(() => line.remove(), STAYS_MS)
  }

  const observer = new MutationObserver(changes => {
    const news = [...new Set(changes.flatMap(statusesOf))].filter(isNews)
    for (const words of new Set(news.map(wordsOf))) say(words)
  })
  observer.observe(document.body, { childList: true, characterData: true, subtree: true })
}

/** The focus is on it, or on what it names: readers say that, and its changes, by themselves. */
function isReadWithFocus(status: Element): boolean {
  const focused = document.activeElement
  return focused === status || Boolean(focused?.ariaLabelledByElements?.some(label => label.contains(status)))
}

function statusesOf({ target, addedNodes }: MutationRecord): readonly Element[] {
  const around = (target instanceof Element ? target : target.parentElement)?.closest(STATUS)
  if (around) return [around]
  return [...addedNodes].flatMap(node =>
    node instanceof Element
      ? [...(node.matches(STATUS) ? [node] : []), ...node.querySelectorAll(STATUS)]
      : [],
  )
}

function wordsOf(status: Element): string {
  const texts = document.createTreeWalker(status, NodeFilter.SHOW_TEXT)
  let words = ''
  let last: Element | null = null
  while (texts.nextNode()) {
    const { textContent, parentElement } = texts.currentNode
    if (parentElement?.closest(UNSAID)) continue
    words += parentElement === last ? textContent : ` ${textContent}`
    last = parentElement
  }
  return words.replace(/\s+/g, ' ').trim()
}
