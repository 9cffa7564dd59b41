import { useEffect, useEffectEvent, useRef, useState } from 'react'

type Subscribe = (callback: (pipelineId: string) => void) => () => void

type PipelineRead<Value> = {
  readonly value: Value | undefined
  readonly reload: () => Promise<void>
  /** Shows a value in place of the read one, and drops the reads that are under way. */
  readonly show: (value: Value | undefined) => void
}

/** Also fires for a Build that left no record, such as a stopped change: the earlier result counts again. */
export const onBuildEnded: Subscribe = callback => {
  const { builds, buildResult } = window.vellora
  const stops = [
    buildResult.onEnded(callback),
    builds.onChange(view => view.ended && callback(view.pipelineId)),
  ]
  return () => {
    for (const stop of stops) stop()
  }
}

/** What this Computer has stored about a Pipeline's Build, read again at each event that names the Pipeline. */
export function usePipelineRead<Value>(
  pipelineId: string,
  read: (pipelineId: string) => Promise<Value | null>,
  events: readonly Subscribe[],
): PipelineRead<Value> {
  const [loaded, setLoaded] = useState<{ readonly pipelineId: string; readonly value: Value | undefined }>()
  // Counts the requests, so that only the latest answer is shown.
  const requests = useRef({ pipelineId, latest: 0 }).current

  function show(value: Value | undefined) {
    if (requests.pipelineId !== pipelineId) return
    requests.latest++
    setLoaded({ pipelineId, value })
  }

  async function reload() {
    if (requests.pipelineId !== pipelineId) return
    const request = ++requests.latest
    await read(pipelineId).then(
      value => request === requests.latest && show(value ?? undefined),
      () => {},
    )
  }

  const readNow = useEffectEvent(() => void reload())
  const subscribe = useEffectEvent((callback: (id: string) => void) => events.map(on => on(callback)))
  useEffect(() => {
    requests.pipelineId = pipelineId
    const stops = subscribe(id => id === pipelineId && readNow())
    readNow()
    return () => {
      requests.latest++
      for (const stop of stops) stop()
    }
  }, [requests, pipelineId])

  return { value: loaded?.pipelineId === pipelineId ? loaded.value : undefined, reload, show }
}
