import type { ComponentProps } from 'react'
import { SaveBar } from '../../kit/controls/SaveBar.tsx'
import { Presence } from '../../kit/motion/Presence.tsx'
import { useBarHost } from '../use-bar-host.ts'
import type { useLookEdit } from './use-look-edit.ts'

type UnsavedLookBarProps = Pick<ComponentProps<typeof SaveBar>, 'kind' | 'label' | 'text'> & {
  readonly edit: Pick<ReturnType<typeof useLookEdit>, 'dirty' | 'problem' | 'bar'>
}

/** The save bar of an edit, while there is something to save. `text` gives way to what went wrong. */
export function UnsavedLookBar({ edit: { dirty, problem, bar }, text, ...props }: UnsavedLookBarProps) {
  const host = useBarHost()
  return (
    <Presence>
      {dirty && (
        <SaveBar
          {...bar}
          {...props}
          host={host}
          text={problem ?? text}
          isProblem={problem !== undefined}
          saveName="Save"
        />
      )}
    </Presence>
  )
}
