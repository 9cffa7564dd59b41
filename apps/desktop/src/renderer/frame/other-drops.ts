const TYPED_IN = 'input, textarea, [contenteditable]'

/** The browser would open what nothing here takes, a file or a link, in a window of its own. */
export function refuseOtherDrops(): void {
  window.addEventListener('dragover', event => {
    const { target, defaultPrevented, dataTransfer } = event
    if (defaultPrevented || !dataTransfer) return
    const isTyped = target instanceof Element && target.closest(TYPED_IN)
    const opens = isTyped ? ['Files'] : ['Files', 'text/uri-list']
    if (!opens.some(type => dataTransfer.types.includes(type))) return
    event.preventDefault()
    dataTransfer.dropEffect = 'none'
  })
}
