import { t } from '@vellora/records/core/words.ts'
import type { NamedPipeline } from '@vellora/records/pipelines/pipeline-answers.ts'
import { useMemo, useRef, useState } from 'react'
import { BuilderSheet } from '../builder/BuilderSheet.tsx'
import { PipelineBuilder } from '../builder/PipelineBuilder.tsx'
import { PageHeader } from '../kit/display/PageHeader.tsx'
import { FailedBox, LoadingLine } from '../kit/display/StateBoxes.tsx'
import { Presence } from '../kit/motion/Presence.tsx'
import { answered } from '../kit/state/reader.ts'
import { useSteady } from '../kit/state/use-steady.ts'
import { pipelineStateToast } from '../logic/pipelines/pipeline-state.ts'
import { useChosenPage } from '../shared/frame/frame-context.ts'
import { copiedWords, type JustResumed, withoutGivenBack } from '../shared/pipelines/pipelines-list.ts'
import { useJustResumed, usePipelineSuggestions } from '../shared/pipelines/pipelines-state.ts'
import { cardElementOf } from './PipelineCard.tsx'
import { PipelinesListView } from './PipelinesListView.tsx'
import { useOpenBuilder } from './use-open-builder.ts'
import { usePipelinesList } from './use-pipelines-list.ts'
import { useTextToast } from './use-text-toast.tsx'

/** A Page's Pipelines as cards, and the builder over them. */
export function PipelinesScreen() {
  const page = useChosenPage()
  const cards = useRef<HTMLDivElement>(null)
  const [justResumed, setJustResumed] = useState<JustResumed>(new Map())
  const [givenBack, setGivenBack] = useState<ReadonlySet<string>>(new Set())
  const read = usePipelinesList(page.id, justResumed.size > 0)
  const list = read.phase === 'ready' ? read.value : undefined
  const shown = useMemo(() => list && withoutGivenBack(list, givenBack), [list, givenBack])
  const reload = useSteady(() => {
    if (read.phase !== 'loading') read.reload()
  })
  const { toast, showToast } = useTextToast()
  const suggestions = usePipelineSuggestions(page.id, reload, showToast)
  const { opened, open, openOnceListed, close } = useOpenBuilder(list, reload)
  useJustResumed(shown, justResumed, setJustResumed)

  const awaitPosts = (pipelineId: string) => setJustResumed(last => new Map(last).set(pipelineId, Date.now()))

  // These never change: opening a Pipeline then neither draws nor measures the list again.
  const events = {
    onToast: showToast,
    onChanged: reload,
    onCopied: useSteady(({ id, name }: NamedPipeline) => {
      showToast(copiedWords(name))
      openOnceListed(id)
      reload()
    }),
  }
  const openSteadily = useSteady(open)
  const makeNew = useSteady(async (pipelineId: string, postId: string) => {
    const answer = await answered(() => window.vellora.pipelines.makeNewPost(page.id, postId))
    if (!answer.ok) return showToast(answer.message)
    setGivenBack(last => new Set(last).add(postId))
    if (list?.pipelines.some(({ id, state }) => id === pipelineId && state === 'live')) awaitPosts(pipelineId)
    reload()
  })

  if (!list || !shown) {
    return (
      <>
        <PageHeader title={t('Pipelines')} />
        {read.phase === 'failed' ? (
          <FailedBox
            title={t('The Pipelines did not open')}
            message={read.message}
            onRetry={read.retryable ? read.reload : undefined}
          />
        ) : (
          <LoadingLine>{t('Opening the Pipelines…')}</LoadingLine>
        )}
      </>
    )
  }

  const common = { page, justResumed, suggestions, ...events }
  return (
    <>
      <div ref={cards} className="pipelines-list" aria-hidden={opened && true}>
        <PipelinesListView {...common} list={shown} onOpen={openSteadily} onMakeNew={makeNew} />
      </div>
      <Presence>
        {opened && (
          <BuilderSheet
            pipelineId={opened.pipelineId}
            name={list.pipelines.find(({ id }) => id === opened.pipelineId)?.name}
            covers={cards}
            cardOf={cardElementOf}
            arrives={!opened.replaces}
            access={list.access}
          >
            <PipelineBuilder
              {...common}
              key={opened.request}
              list={list}
              pipelineId={opened.pipelineId}
              startTab={opened.tab}
              onClose={close}
              onResumed={() => awaitPosts(opened.pipelineId)}
              onDeleted={name => {
                close()
                showToast(pipelineStateToast('delete', name))
              }}
            />
          </BuilderSheet>
        )}
      </Presence>
      {toast}
    </>
  )
}
