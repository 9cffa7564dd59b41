import type { StepProgress } from '@vellora/records/making/making-progress.ts'
import { expect, test } from 'vitest'
import { inParts } from './step-progress.ts'

test("the stages of a step fill one bar, which never moves back and shows no stage's time left", () => {
  const reports: StepProgress[] = []
  const [draw, mix] = inParts(progress => reports.push(progress), [3, 1])
  draw({ fill: 0.5, etaMs: 900 })
  mix({ note: 'Mixing' })
  draw({ fill: 0.2 })
  mix({ count: { unit: 'bytes', done: 1, total: 2 } })
  mix({ fill: 1.4 })
  expect(reports.map(({ fill }) => fill)).toEqual([0.375, 0.75, 0.75, 0.875, 1])
  expect(reports.slice(0, 2)).toEqual([{ fill: 0.375 }, { fill: 0.75, note: 'Mixing' }])
})
