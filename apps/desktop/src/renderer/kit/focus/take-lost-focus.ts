/** Focuses the element if nothing has the focus, as after the focused control was removed. */
export function takeLostFocus(element: HTMLElement | null): void {
  if (document.activeElement === document.body) element?.focus({ preventScroll: true })
}
