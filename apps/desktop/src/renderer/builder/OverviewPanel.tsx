import type { Repair } from '@vellora/records/checks/fixes/repairs.ts'
import { faultOf } from '@vellora/records/lessons/fault-key.ts'
import { lessonOfFault } from '@vellora/records/lessons/live-fix-lessons.ts'
import { type ComponentProps, useEffect, useEffectEvent, useRef } from 'react'
import { BuildProgress } from '../build/BuildProgress.tsx'
import { BuildResultView } from '../build/BuildResultView.tsx'
import { useBuildChange } from '../build/use-build-change.ts'
import { useBuildTakes } from '../build/use-build-takes.ts'
import { prefersReducedMotion } from '../kit/motion/use-reduced-motion.ts'
import { useRead } from '../kit/state/use-read.ts'
import { type BuildFix, buildAgentMessage } from '../logic/agent/build-results.ts'
import { PIPELINES_CHANGED } from '../shared/change-notices.ts'
import { useFrame } from '../shared/frame/frame-context.ts'
import type { Builder, PanelProps } from './builder.ts'
import { LateBuild } from './LateBuild.tsx'
import { OverviewTab } from './OverviewTab.tsx'

/** The Overview, with the Pipeline's Build on this Computer. */
export function OverviewPanel({ builder }: PanelProps) {
  const { page, head, editable } = builder
  const { view, built, running: isRunning, open: isOpen } = builder.build
  const { openChatOn, openScreen } = useFrame()
  const takes = useBuildTakes(head.id)
  const change = useBuildChange(page.id, head.id)
  const { result } = built
  const isKept = result?.accepted !== undefined
  const isBeforeLive = head.state === 'draft' || head.state === 'trial'
  const trialBlock = useRef<HTMLDivElement>(null)
  const isKeptFix = useKeptFixes(builder, isKept && result.fixed.length > 0)

  // Whoever started it (a change, a picked take, the chat), a new Build brings its own result.
  const dropResult = useEffectEvent(() => {
    built.forget()
    change.close()
    takes.close()
  })
  useEffect(() => {
    if (isRunning) dropResult()
  }, [isRunning])

  const openAgent = (words: string) => openChatOn({ kind: 'build', pipelineId: head.id, words })
  function fix(asked: BuildFix) {
    if (asked.kind === 'sign_in') builder.onSignIn(asked.tool)
    else if (asked.kind === 'ai_sign_in') openScreen('connections')
    else if (asked.kind === 'link') builder.linkNeeds()
    else if (asked.kind === 'recipe') builder.openTab('recipe')
    else if (asked.kind === 'music') openScreen('library', { pageId: page.id })
    else openAgent(buildAgentMessage(head.name, head.format))
  }

  function goOn() {
    trialBlock.current?.scrollIntoView({
      block: 'center',
      behavior: prefersReducedMotion() ? 'instant' : 'smooth',
    })
    const button = trialBlock.current?.querySelector<HTMLButtonElement>('[data-turns-on]')
    button?.focus({ preventScroll: true })
    // It asks before anything starts.
    button?.click()
  }

  const drawResult = (more?: Pick<ComponentProps<typeof BuildResultView>, 'only' | 'fallback'>) => (
    <BuildResultView
      {...{ built, change, editable, isKeptFix, ...more }}
      // A tab that is left only hides, and a take would go on playing.
      takes={{ ...takes, shown: takes.shown && builder.tab === 'overview' }}
      format={head.format}
      pipelineName={head.name}
      onOpenAgent={editable ? openAgent : undefined}
      onOpenLessons={builder.openLessons}
      onGoOn={editable && isBeforeLive ? goOn : undefined}
    />
  )
  const madeNothing = view?.ended?.outcome.kind === 'nothing'
  const shown = (
    <>
      {view && !(madeNothing && (isKept || takes.shown)) && (
        <BuildProgress
          view={view}
          onFix={editable ? fix : undefined}
          passed={fallback => drawResult({ only: 'passed', fallback })}
          closest={fallback => drawResult({ only: 'closest', fallback })}
        />
      )}
      {/* From before Vellora was started, or from before a change that made nothing. */}
      {(!view || madeNothing) && drawResult()}
    </>
  )

  if (isOpen) return <OverviewTab builder={builder} build={shown} />
  const isLate = !isBeforeLive && (isRunning || (result !== undefined && !isKept))
  return (
    <OverviewTab
      builder={builder}
      built={isBeforeLive ? shown : isLate && <LateBuild builder={builder}>{shown}</LateBuild>}
      approved={isBeforeLive && isKept}
      trialBlock={trialBlock}
    />
  )
}

function useKeptFixes({ page, head }: Builder, hasAny: boolean): (fix: Repair) => boolean {
  const lessons = useRead(
    async () => (hasAny ? window.vellora.lessons.read(page.id, head.id) : { ok: true, value: [] }),
    `${head.id}/${hasAny}`,
    { refreshOn: PIPELINES_CHANGED },
  )
  return fix => lessons.phase === 'ready' && lessonOfFault(lessons.value, faultOf(fix)) !== undefined
}
