import { type ComponentType, useEffect, useState } from 'react'

/**
 * What is drawn over a screen, with its code loaded at its first opening. Through Suspense, React would hold that one
 * back for 300 ms.
 */
export function loadedWhenOpened<Props extends object>(
  load: () => Promise<ComponentType<Props>>,
): ComponentType<Props> {
  let loaded: ComponentType<Props> | undefined

  return props => {
    const [Part, setPart] = useState(() => loaded)
    useEffect(() => {
      if (loaded) return
      void load().then(part => {
        loaded = part
        setPart(() => part)
      })
    }, [])
    return Part && <Part {...props} />
  }
}
