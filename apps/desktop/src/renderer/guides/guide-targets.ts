/** What is on its way out counts as gone. */
export const LEAVING = '[data-leaving], [data-slide-gone], [data-morph-ghost]'

const BUSY = '[aria-busy="true"]:not(button)'
const NEVER_WAITED_FOR = `${LEAVING}, .frame-agent, .guide`

/** The attributes that mark an element as the target of a guide's step. */
export function guideTarget(key: string): { readonly 'data-guide': string } {
  return { 'data-guide': key }
}

/** The marked elements that are on the screen, in document order. */
export function findGuideTargets(key: string): HTMLElement[] {
  return [...document.querySelectorAll<HTMLElement>(`[data-guide="${CSS.escape(key)}"]`)].filter(
    element => !element.closest(LEAVING) && element.checkVisibility(),
  )
}

/** The targets' boxes as a text, or `undefined` while the screen has not settled. */
export function targetsSnapshot(targets: readonly Element[]): string | undefined {
  if (document.visibilityState === 'hidden' || targets.length === 0) return undefined
  if (standing(BUSY, NEVER_WAITED_FOR).length > 0) return undefined
  const dialogs = standing('[aria-modal="true"]', `${LEAVING}, .guide, [inert]`)
  if (dialogs.some(dialog => !targets.some(target => dialog.contains(target)))) return undefined
  return targets
    .map(target => {
      const { left, top, width, height } = target.getBoundingClientRect()
      return [left, top, width, height].map(Math.round).join(',')
    })
    .join('|')
}

function standing(selector: string, outside: string): Element[] {
  return [...document.querySelectorAll(selector)].filter(element => !element.closest(outside))
}
