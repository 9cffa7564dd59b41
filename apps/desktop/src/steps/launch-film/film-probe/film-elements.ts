/*
 * Finds elements and texts in a film's page, names them and says which boxes fill half the frame.
 * It runs inside the page on the tools and frame handed in, and its imports are types only, so it
 * needs no other module there.
 */
import type { FilmRole } from '@vellora/records/launch-film/self-check/self-check.ts'
import type { FrameSize, MeasuringTools } from '../../drawing/measuring-tools.ts'

export type FilmElements = ReturnType<typeof filmElements>

/** Finds and names the elements of a film's page. */
export function filmElements(tools: MeasuringTools, frame: FrameSize) {
  // Must stand before the return, since only the functions below it are hoisted.
  const ROLES: readonly FilmRole[] = ['heading', 'pill', 'toast', 'caret', 'logo', 'text', 'background']
  return { all, drawn, roleOf, labelOf, fillsHalf, textsUnder }

  function all(selector: string): readonly Element[] {
    return Array.from(document.querySelectorAll(selector))
  }

  function drawn(): readonly Element[] {
    return all('body *').filter(element => !tools.isSkipped(element))
  }

  function roleOf(element: Element): FilmRole | null {
    return ROLES.find(role => role === element.getAttribute('data-film')) ?? null
  }

  function labelOf(element: Element): string {
    const tag = element.tagName.toLowerCase()
    if (element.id) return `${tag}#${element.id}`
    if (element.classList.length > 0) return `${tag}.${element.classList[0]}`
    const handOff = element.getAttribute('data-handoff')
    return handOff ? `${tag}[${handOff}]` : tag
  }

  /** Whether what is seen of a box takes at least half the frame. */
  function fillsHalf({ left, top, right, bottom }: DOMRect): boolean {
    // Parts outside the frame do not count: at 1920 by 1080, a box from -960 to 960 across and
    // over the full height shows 960 * 1080 = 1036800, exactly half, and passes.
    const width = Math.max(0, Math.min(right, frame.width) - Math.max(left, 0))
    const height = Math.max(0, Math.min(bottom, frame.height) - Math.max(top, 0))
    return width * height >= (frame.width * frame.height) / 2
  }

  function textsUnder(element: Element) {
    const texts: { readonly text: string; readonly parent: Element }[] = []
    const walker = document.createTreeWalker(element, NodeFilter.SHOW_TEXT)
    while (walker.nextNode()) {
      const { textContent, parentElement: parent } = walker.currentNode
      if (parent && !tools.isSkipped(parent)) texts.push({ text: textContent ?? '', parent })
    }
    return texts
  }
}
