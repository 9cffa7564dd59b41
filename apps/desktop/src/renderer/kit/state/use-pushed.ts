import { useEffect, useEffectEvent, useState } from 'react'
import { followPushed, type Pushed } from './follow-pushed.ts'

/** Follows a state of the main process; `undefined` until it is known. Another `key` starts over. */
export function usePushed<Value>(pushed: Pushed<Value>, key = ''): Value | undefined {
  const [shown, setShown] = useState<{ readonly key: string; readonly value: Value }>()
  const follow = useEffectEvent((key: string) => followPushed(pushed, value => setShown({ key, value })))
  useEffect(() => follow(key), [key])
  return shown?.key === key ? shown.value : undefined
}
