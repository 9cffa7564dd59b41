import type { NotNowRecord } from '@vellora/records/people/not-now.ts'
import { createStore } from '../kit/state/store.ts'
import type { HomeTip } from '../logic/home-tips.ts'
import { forgetWithPerson } from '../shared/person-stores.ts'

/** The tips answered since the window opened, which go without waiting for a read. */
export const tipAnswers = createStore<{ readonly answers: NotNowRecord }>({ answers: {} })
forgetWithPerson(() => tipAnswers.set({ answers: {} }))

/** A tip that was looked at or put off never comes back on this Computer. */
export function answerTip({ pageId, key }: Pick<HomeTip, 'pageId' | 'key'>): void {
  const { answers } = tipAnswers.get()
  tipAnswers.set({ answers: { ...answers, [pageId]: [...(answers[pageId] ?? []), key] } })
  window.vellora.tips.answer(pageId, key).catch(() => {})
}
