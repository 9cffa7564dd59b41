import { Button, type ButtonProps } from './Button.tsx'

/** Takes an item out of its row. The next item's comes to where it was, and takes a quick press, too. */
export function RemoveCross(props: ButtonProps) {
  return <Button {...props} variant="ghost" size="sm" icon="x" data-removes="" />
}
