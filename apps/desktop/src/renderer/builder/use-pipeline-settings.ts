/*
 * Reads a Pipeline's settings and sends changes to them through a queue. The answer to a change is
 * shown at once from a local copy, and a reload then fetches what is stored. The ref called latest
 * carries the newest settings from one queued change to the next, since each was made in a render
 * that may be out of date by the time it runs. Until the read is ready, the hook answers with the
 * read itself.
 */
import { t } from '@vellora/records/core/words.ts'
import type { SwitchRefused } from '@vellora/records/making/manual/manual-switch.ts'
import { pausedPosts } from '@vellora/records/pipelines/paused-posts.ts'
import type {
  PipelineSettings,
  PipelineSettingsChange,
} from '@vellora/records/pipelines/pipeline-settings.ts'
import type { PipelineEntry } from '@vellora/records/pipelines/pipelines-list.ts'
import { useLayoutEffect, useRef, useState } from 'react'
import { answered } from '../kit/state/reader.ts'
import { useLocalCopy } from '../kit/state/use-local-copy.ts'
import { type ReadState, useRead } from '../kit/state/use-read.ts'
import { settingsChangeWords } from '../logic/pipelines/pipeline-settings.ts'
import { PIPELINES_CHANGED } from '../shared/change-notices.ts'
import { type ActionPage, runListedAction } from '../shared/listed-action.ts'

/** A read that has no value yet: loading, or failed. */
export type NotReady = Exclude<ReadState<never>, { readonly phase: 'ready' }>

export type ReadySettings = {
  readonly phase: 'ready'
  readonly settings: PipelineSettings
  readonly problem: string | undefined
  /** The settings that the failed change named. */
  readonly problemAbout: readonly string[]
  /**
   * A refused switch is kept apart from other failures: it sets neither problem nor problemAbout.
   */
  readonly switchRefused: SwitchRefused | undefined
  /** Resolves once the change is kept or has failed. */
  readonly change: (change: PipelineSettingsChange) => Promise<void>
  readonly reload: () => void
}

export type SettingsReader = NotReady | ReadySettings

type SettingsDeps = {
  readonly pageId: string
  readonly page: ActionPage
  readonly pipelineId: string
  readonly posts: PipelineEntry['posts']
  readonly onSaved: (words: string | undefined) => void
}

/** A Pipeline's settings. Changes are sent one after another, in the order they were made. */
export function usePipelineSettings({
  pageId,
  page,
  pipelineId,
  posts,
  onSaved,
}: SettingsDeps): SettingsReader {
  const { pipelineSettings } = window.vellora
  const read = useRead(() => pipelineSettings.read(pageId, pipelineId), `${pageId}/${pipelineId}`, {
    refreshOnFocus: true,
    refreshOn: PIPELINES_CHANGED,
  })
  const stored = read.phase === 'ready' ? read.value : undefined
  const [settings, showSettings] = useLocalCopy(stored)
  const [failed, setFailed] = useState<{ readonly problem: string; readonly about: readonly string[] }>()
  const [refusal, setRefusal] = useState<{
    readonly refused: SwitchRefused
    /**
     * What was stored when the refusal came. As soon as a read brings another object, the two no
     * longer match and the refusal is not shown.
     */
    readonly against: typeof stored
  }>()
  // Starts out resolved, so the first change has nothing to wait for.
  const queue = useRef(Promise.resolve())
  const latest = useRef({ settings, stored })
  // Brings the ref up to date after each drawing that changed either value. It must stay above the
  // early return below, as hooks have to run in the same order at each render.
  useLayoutEffect(() => {
    latest.current = { settings, stored }
  }, [settings, stored])

  if (read.phase !== 'ready') return read

  const send = async (change: PipelineSettingsChange) => {
    // Taken when the change starts, not when it was queued. With two changes waiting, the second
    // is compared with the first one's answer, so its words name only its own effect.
    const before = latest.current.settings
    const postsBefore = pausedPosts(posts)
    const answer = await answered(
      () =>
        runListedAction('change_pipeline_settings', page, () =>
          pipelineSettings.change(pageId, pipelineId, change),
        ),
      value => t("Vellora could not change the Pipeline's settings: {problem}", { problem: value }),
    )
    // Only another try at the autonomy clears a refused switch; a change to some other setting
    // leaves it standing.
    if (change.autonomy !== undefined) setRefusal(undefined)
    setFailed(undefined)
    if (answer.ok) {
      // The next change in the queue may start before this one is drawn.
      latest.current = { ...latest.current, settings: answer.value }
      showSettings(answer.value)
      // With no earlier settings to compare, onSaved is still called, but with undefined instead
      // of words.
      onSaved(before && settingsChangeWords(before, answer.value, postsBefore))
      read.reload()
    } else if (answer.switchRefused)
      setRefusal({ refused: answer.switchRefused, against: latest.current.stored })
    else setFailed({ problem: answer.message || t('The change was not kept.'), about: Object.keys(change) })
  }

  return {
    phase: 'ready',
    settings: settings ?? read.value,
    problem: failed?.problem,
    problemAbout: failed?.about ?? [],
    switchRefused: refusal?.against === stored ? refusal?.refused : undefined,
    change(change) {
      // The longer chain replaces the old one, so a third change waits for the second and not just
      // for the first. The caller gets the promise that ends with its own change.
      queue.current = queue.current.then(() => send(change))
      return queue.current
    },
    reload: read.reload,
  }
}
