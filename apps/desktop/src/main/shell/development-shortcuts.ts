import type { KeyPress } from '../../runtime/runtime.ts'

export type DevelopmentAction = 'reload' | 'reload afresh' | 'developer tools'

/** What a key press does in the window of a run from source. */
export function developmentShortcut(press: KeyPress): DevelopmentAction | undefined {
  if (!press.isDown || press.isRepeat || press.alt || press.meta) return undefined
  const modifiers = [press.control && 'Ctrl', press.shift && 'Shift'].filter(Boolean)
  return SHORTCUTS.get([...modifiers, press.key.toUpperCase()].join('+'))
}

const SHORTCUTS: ReadonlyMap<string, DevelopmentAction> = new Map([
  ['F5', 'reload'],
  ['Ctrl+R', 'reload'],
  ['Shift+F5', 'reload afresh'],
  ['Ctrl+F5', 'reload afresh'],
  ['Ctrl+Shift+R', 'reload afresh'],
  ['F12', 'developer tools'],
  ['Ctrl+Shift+I', 'developer tools'],
])
