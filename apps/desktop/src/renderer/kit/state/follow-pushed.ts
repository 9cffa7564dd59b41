/** A state that the main process keeps: how to read it once, and how to subscribe to its changes. */
export type Pushed<Value> = {
  readonly read: () => Promise<Value>
  readonly onChange: (callback: (value: Value) => void) => () => void
  /** Shown when the read fails before any change has arrived. */
  readonly ifUnread?: NoInfer<Value>
}

/** Subscribes, then reads. A change that arrives before the read's answer is newer, and wins. Returns the stop. */
export function followPushed<Value>(
  { read, onChange, ifUnread }: Pushed<Value>,
  show: (value: Value) => void,
): () => void {
  let isReadWanted = true
  const unsubscribe = onChange(value => {
    isReadWanted = false
    show(value)
  })
  read().then(
    first => {
      if (isReadWanted) show(first)
    },
    () => {
      if (isReadWanted && ifUnread !== undefined) show(ifUnread)
    },
  )
  return () => {
    isReadWanted = false
    unsubscribe()
  }
}
