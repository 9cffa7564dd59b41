import './scrollbars.css'

const MARK_STAYS_MS = 1000

/** Marks whatever is being scrolled, so that the style sheet shows its scrollbar only then. */
export function markScrolling(): void {
  const timers = new WeakMap<Element, ReturnType<typeof setTimeout>>()
  const onScroll = ({ target }: Event) => {
    const scrolled = target instanceof Element ? target : document.documentElement
    if (!scrolled.hasAttribute('data-scrolling')) scrolled.setAttribute('data-scrolling', '')
    clearTimeout(timers.get(scrolled))
    timers.set(
      scrolled,
      setTimeout(() => scrolled.removeAttribute('data-scrolling'), MARK_STAYS_MS),
    )
  }
  document.addEventListener('scroll', onScroll, { capture: true, passive: true })
}
