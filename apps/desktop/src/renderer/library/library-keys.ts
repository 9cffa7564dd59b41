import { useEffect, useEffectEvent } from 'react'
import type { Command } from './library-commands.ts'

export type KeyCommand =
  'selectAll' | 'copy' | 'cut' | 'paste' | 'undo' | 'remove' | 'rename' | 'properties' | 'open'

type KeyPress = Pick<KeyboardEvent, 'key' | 'code' | 'ctrlKey' | 'metaKey' | 'altKey'>

/** By the key's place on the keyboard, so that they work in every layout. */
const WITH_MODIFIER = new Map<string, KeyCommand>([
  ['KeyA', 'selectAll'],
  ['KeyC', 'copy'],
  ['KeyX', 'cut'],
  ['KeyV', 'paste'],
  ['KeyZ', 'undo'],
])
const WITH_MAC_MODIFIER = new Map<string, KeyCommand>([
  ...WITH_MODIFIER,
  ['Backspace', 'remove'],
  ['KeyI', 'properties'],
])
const PLAIN = new Map<string, KeyCommand>([
  ['Delete', 'remove'],
  ['F2', 'rename'],
  ['Enter', 'open'],
])

const TYPED_IN = 'input:not([type="checkbox"]), textarea, select, [contenteditable]'
/** Something is open above the Library. */
const OUT_OF_REACH = '.vl-leave:not([data-leaving]) > :is(.lib-layer, .lib-menu, .vl-dialog-scrim)'

export function keyCommand(
  { key, code, ctrlKey, metaKey, altKey }: KeyPress,
  isMac: boolean,
): KeyCommand | undefined {
  if (isMac ? metaKey : ctrlKey) return (isMac ? WITH_MAC_MODIFIER : WITH_MODIFIER).get(code)
  return altKey && key === 'Enter' ? 'properties' : PLAIN.get(key)
}

export function useLibraryKeys(commands: Readonly<Record<KeyCommand, Command>>): void {
  const pressed = useEffectEvent((event: KeyboardEvent) => {
    const name = keyCommand(event, window.vellora.platform === 'darwin')
    const run = name && commands[name]
    const target = event.target instanceof Element ? event.target : document.body
    if (!run || event.defaultPrevented || target.closest(TYPED_IN) || document.querySelector(OUT_OF_REACH))
      return
    // Enter on a button that is no item, such as the pick bar's, presses that button.
    if (name === 'open' && target.closest('button') && !target.closest('[data-key]')) return
    if (name === 'copy' && getSelection()?.isCollapsed === false) return
    event.preventDefault()
    run()
  })

  useEffect(() => {
    const listener = (event: KeyboardEvent) => pressed(event)
    addEventListener('keydown', listener)
    return () => removeEventListener('keydown', listener)
  }, [])
}
