import { useEffect, useState } from 'react'
import {
  type GuideRecordState,
  type GuideStore,
  keepGuideRecord,
  NO_GUIDE_RECORD,
} from './guide-record-keeper.ts'

/** Which guides the person has seen on this Computer, and whether guides open by themselves. */
export function useGuideRecord(store: GuideStore) {
  const [state, setState] = useState<GuideRecordState>({ phase: 'reading', record: NO_GUIDE_RECORD })
  const [keeper] = useState(() => keepGuideRecord(store, setState))
  useEffect(() => void keeper.read(), [keeper])
  return { ...state, change: keeper.change }
}
