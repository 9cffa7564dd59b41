import { t } from '@vellora/records/core/words.ts'
import type { Lesson } from '@vellora/records/lessons/lessons.ts'
import { useLocalCopy } from '../kit/state/use-local-copy.ts'
import { useRead } from '../kit/state/use-read.ts'
import type { SheetContext } from './actions/use-sheet-action.ts'

const NONE: readonly Lesson[] = []

/** The Pipeline's Lessons. They are read only for a Post whose Redo or repair may have become one. */
export function useSheetLessons({ post: { pageId, pipelineId, versions }, run }: SheetContext) {
  const teaching = versions.filter(({ redoId, repairs }) => redoId ?? repairs)
  const read = useRead<readonly Lesson[]>(
    async () =>
      teaching.length > 0 ? window.vellora.lessons.read(pageId, pipelineId) : { ok: true, value: NONE },
    teaching.map(({ number, checks }) => `${number} ${checks !== null}`).join(),
    { refreshOnFocus: true },
  )
  const [lessons, setLessons] = useLocalCopy(read.phase === 'ready' ? read.value : NONE)

  async function takeBack({ id }: Lesson): Promise<void> {
    const answer = await run({
      call: () => window.vellora.lessons.remove(pageId, pipelineId, id),
      failure: t('Vellora did not take the Lesson back'),
    })
    if (answer?.ok) setLessons(before => before.filter(lesson => lesson.id !== id))
  }

  return { lessons, takeBack }
}
