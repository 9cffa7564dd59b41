import type { BuildChangePlan, ChangePlanAnswer } from '@vellora/records/builds/build-answers.ts'
import { cleanBuildChange } from '@vellora/records/builds/build-change-question.ts'
import { firstCharacters } from '@vellora/records/core/cut-text.ts'
import { typedText } from '@vellora/records/core/parsed.ts'
import { BUILD_CHANGE_MAX } from '@vellora/records/planning/build-again.ts'
import { useEffect, useRef, useState } from 'react'
import type { ChangeProblem } from '../logic/agent/build-results.ts'
import { useTypedWords } from '../shared/frame/typed-words.ts'

type Refusal = Extract<ChangePlanAnswer, { readonly ok: false }>
type Typed = { readonly text: string; readonly problem?: ChangeProblem; readonly why?: string }

export type ChangeStage =
  | { readonly kind: 'closed' }
  | (Typed & { readonly kind: 'writing' | 'reading' })
  | (Typed & { readonly kind: 'planned' | 'starting'; readonly plan: BuildChangePlan })
  | ({ readonly kind: 'cannot'; readonly text: string } & Pick<Refusal, 'why' | 'isFinal'>)

export type BuildChangeControl = ReturnType<typeof useBuildChange>

const CLOSED: ChangeStage = { kind: 'closed' }
const FAILED = { ok: false, problem: 'failed' } as const

export function useBuildChange(pageId: string, pipelineId: string, onStarted?: () => void) {
  const { buildChange } = window.vellora
  const [stage, setStage] = useState(CLOSED)
  // The stage set last, before React has drawn it, so that a second press or a late answer is ignored.
  const latest = useRef(stage)

  function go(next: ChangeStage): ChangeStage {
    latest.current = next
    setStage(next)
    return next
  }

  useEffect(() => void go(CLOSED), [pipelineId])
  useTypedWords({
    place: `pipeline/${pipelineId}/build-change`,
    words: stage.kind === 'closed' || stage.text.trim() === '' ? undefined : stage.text,
    giveBack: words => void go({ kind: 'writing', text: typedText(words) }),
    outliveIt: true,
  })

  async function show() {
    if (latest.current.kind !== 'writing') return
    const { text } = latest.current
    const cleaned = cleanBuildChange(text)
    if (!cleaned.ok) {
      go({ kind: 'writing', text, problem: cleaned.rule === 'too_long' ? 'too_long' : 'empty' })
      return
    }
    const asked = go({ kind: 'reading', text })
    const answer = await buildChange.plan(pageId, pipelineId, text).catch(() => FAILED)
    if (latest.current === asked) go(afterPlan(text, answer))
  }

  async function make() {
    if (latest.current.kind !== 'planned') return
    const { text, plan } = latest.current
    const asked = go({ kind: 'starting', text, plan })
    const answer = await buildChange.start(pageId, pipelineId).catch(() => FAILED)
    if (latest.current !== asked) return
    go(answer.ok ? CLOSED : { kind: 'planned', text: plan.sentence, plan, problem: answer.problem })
    if (answer.ok) onStarted?.()
  }

  function back() {
    const from = latest.current
    const closes = from.kind === 'closed' || from.kind === 'writing' || from.kind === 'reading'
    go(closes ? CLOSED : { kind: 'writing', text: from.text })
  }

  return {
    stage,
    open: () => void go({ kind: 'writing', text: '' }),
    write: (text: string) => void go({ kind: 'writing', text: firstCharacters(text, BUILD_CHANGE_MAX) }),
    show: () => void show(),
    make: () => void make(),
    back,
    close: () => void go(CLOSED),
  }
}

function afterPlan(text: string, answer: ChangePlanAnswer): ChangeStage {
  if (answer.ok) return { kind: 'planned', text, plan: answer.plan }
  const { problem, why, isFinal } = answer
  return problem === 'cannot'
    ? { kind: 'cannot', text, why, isFinal }
    : { kind: 'writing', text, problem, why }
}
