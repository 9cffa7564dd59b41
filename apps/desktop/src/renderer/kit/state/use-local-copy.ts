import { type Dispatch, type SetStateAction, useState } from 'react'

/** A copy of a read value that an action may change at once. The next read replaces it. */
export function useLocalCopy<Value>(read: Value): [Value, Dispatch<SetStateAction<Value>>] {
  const [source, setSource] = useState(read)
  const [copy, setCopy] = useState(read)
  if (read !== source) {
    setSource(read)
    setCopy(read)
  }
  return [read === source ? copy : read, setCopy]
}
