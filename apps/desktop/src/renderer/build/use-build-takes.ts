import { useState } from 'react'
import { forgetWithPerson } from '../shared/person-stores.ts'
import { useOneAtATime } from '../shared/use-one-at-a-time.ts'
import { onBuildEnded, usePipelineRead } from './use-pipeline-read.ts'

export type BuildTakesControl = ReturnType<typeof useBuildTakes>

/** The Pipelines whose finished takes the Member has closed. Others' show by themselves. */
const closed = new Set<string>()
forgetWithPerson(() => closed.clear())

export function useBuildTakes(pipelineId: string) {
  const { buildTakes } = window.vellora
  const read = usePipelineRead(pipelineId, buildTakes.read, [buildTakes.onChange, onBuildEnded])
  const view = read.value
  const { running, run } = useOneAtATime<'make' | 'pick'>()
  const [isOpen, setOpen] = useState(false)
  const [seen, setSeen] = useState(view?.phase)
  if (seen !== view?.phase) {
    setSeen(view?.phase)
    if (!view) setOpen(false)
    else if (view.phase === 'made') setOpen(!closed.has(pipelineId))
  }

  async function make() {
    if (!(await buildTakes.make(pipelineId).catch(() => false))) await read.reload()
  }

  async function pick(n: number) {
    if (await buildTakes.pick(pipelineId, n).catch(() => false)) read.show(undefined)
    else await read.reload()
  }

  function openIt() {
    closed.delete(pipelineId)
    setOpen(true)
  }

  function close() {
    closed.add(pipelineId)
    setOpen(false)
  }

  const isMaking = view?.phase === 'making'
  return {
    view,
    shown: view !== undefined && (isOpen || isMaking),
    offered: view !== undefined && !isMaking,
    busy: running !== undefined,
    openIt,
    close,
    make: () => void run('make', make),
    pick: (n: number) => void run('pick', () => pick(n)),
    stop: () => void buildTakes.stop(pipelineId).catch(() => {}),
  }
}
