type MotionToken = `--duration-${string}` | `--ease-${string}` | `--motion-${string}`

/** A duration token in milliseconds, as the style sheet holds it now. */
export function durationToken(element: Element, token: MotionToken, otherwise: number): number {
  const [, amount, unit] = /^([\d.]+)(m?s)$/.exec(tokenText(element, token)) ?? []
  return amount ? Number(amount) * (unit === 's' ? 1000 : 1) : otherwise
}

export function tokenText(element: Element, token: MotionToken, otherwise = ''): string {
  return getComputedStyle(element).getPropertyValue(token).trim() || otherwise
}

/**
 * Runs `then` once the animations of these elements, and of all inside them, have ended or were cancelled: at once
 * when there are none. Endless ones, such as a skeleton's shimmer, and those that follow a scroll are not waited for.
 * Returns the cancelling.
 */
export function afterAnimations(
  elements: Iterable<Element>,
  then: () => unknown,
  { subtree = true } = {},
): () => void {
  const ends = [...elements]
    .flatMap(element => element.getAnimations({ subtree }))
    .filter(animation => Number.isFinite(animation.effect?.getComputedTiming().endTime))
    .map(animation => animation.finished)
  if (ends.length === 0) {
    then()
    return () => {}
  }
  let calledOff = false
  void Promise.allSettled(ends).then(() => {
    if (!calledOff) then()
  })
  return () => {
    calledOff = true
  }
}

/** A picture of an element that is gone: no behaviour, unseen by assistive technology. */
export function ghostOf(element: Element): HTMLElement | undefined {
  const ghost = element.cloneNode(true)
  if (!(ghost instanceof HTMLElement)) return undefined
  for (const part of [ghost, ...ghost.querySelectorAll('[id], [name]')]) {
    part.removeAttribute('id')
    part.removeAttribute('name')
  }
  ghost.inert = true
  ghost.setAttribute('aria-hidden', 'true')
  return ghost
}
