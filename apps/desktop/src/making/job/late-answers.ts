import { readJournal, writeStepJournal } from '../../runner/journal-file.ts'
import { describeFailure } from '../../session/describe-failure.ts'
import type { PostJob } from './making-dependencies.ts'

/**
 * An order that was on its way when the Post was taken over may have been answered on the Computer that sent it. Its jobs
 * then take the place of the open order, so that the next try collects them.
 */
export async function takeLateAnswers({ post, deps }: PostJob, folder: string): Promise<void> {
  const { postId, version } = post
  const journal = await readJournal(folder)
  const open = Object.entries(journal.steps).filter(([, { ordering, state }]) => ordering && state !== 'done')
  if (open.length === 0) return
  const saved = await deps.steps.read(postId, version).catch((error: unknown) => {
    deps.log(
      `Post ${postId}: whether its last order was answered could not be read: ${describeFailure(error)}`,
    )
    return []
  })
  const answered = open.flatMap(([id, entry]) => {
    const { jobs, ordering } = saved.find(({ step }) => step === id)?.orders ?? {}
    const { ordering: _, ...others } = entry
    return jobs && !ordering ? [[id, { ...others, jobs }] as const] : []
  })
  if (answered.length === 0) return
  const steps = { ...journal.steps, ...Object.fromEntries(answered) }
  await writeStepJournal(folder, { ...journal, steps }, deps.clock)
}
