import type { PipelineState } from '@vellora/records/pipelines/pipeline.ts'
import { useEffect, useEffectEvent, useState } from 'react'

/** Calls back when the online service turns the Pipeline on, as it promised to. */
export function useTurnedOn(state: PipelineState, isPromised: boolean, onTurnedOn: () => void): void {
  const [isAwaited, setAwaited] = useState(isPromised)
  if (isPromised && !isAwaited) setAwaited(true)
  const isOn = isAwaited && !isPromised && state === 'live'
  const tell = useEffectEvent(() => {
    setAwaited(false)
    onTurnedOn()
  })
  useEffect(() => {
    if (isOn) tell()
  }, [isOn])
}
