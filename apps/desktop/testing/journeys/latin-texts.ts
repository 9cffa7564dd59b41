import type { Page } from 'playwright-core'

declare global {
  interface Window {
    latinTexts?: Set<string>
  }
}

/** Notes every text and label with Latin letters that the page shows from now on, however briefly. */
export async function noteLatinTexts(page: Page): Promise<void> {
  await page.evaluate(() => {
    const labels = ['aria-label', 'aria-description', 'aria-roledescription', 'alt', 'placeholder', 'title']
    const unread = 'script, style, template, svg'
    const noted = new Set<string>()
    window.latinTexts = noted

    function note(text: string | null | undefined) {
      if (text && /[A-Za-z]/.test(text)) noted.add(text.replace(/\s+/g, ' ').trim())
    }

    function read(node: Node) {
      if (node instanceof Text && !node.parentElement?.closest(unread)) note(node.data)
      if (node instanceof Element) for (const label of labels) note(node.getAttribute(label))
    }

    function readAll(node: Node) {
      read(node)
      node.childNodes.forEach(readAll)
    }

    readAll(document)
    new MutationObserver(changes => {
      for (const { type, target, addedNodes } of changes) {
        if (type === 'childList') addedNodes.forEach(readAll)
        else read(target)
      }
    }).observe(document, { subtree: true, childList: true, characterData: true, attributeFilter: labels })
  })
}

/** The noted texts that still hold Latin letters without `known`, the names and words that belong there. */
export async function latinTexts(page: Page, known: readonly RegExp[]): Promise<readonly string[]> {
  const noted = await page.evaluate(() => [...(window.latinTexts ?? [])])
  return noted.filter(text => /[A-Za-z]/.test(known.reduce((rest, word) => rest.replaceAll(word, ' '), text)))
}
