import type { Refused } from '@vellora/records/pipelines/pipeline-answers.ts'
import type { WindowCallAnswer } from '@vellora/records/window/window-call.ts'
import { useState } from 'react'
import { useOneAtATime } from '../shared/use-one-at-a-time.ts'

export type BarLine = { readonly text: string; readonly isProblem: boolean }

type DraftDeps<Value, Saved> = {
  /** The list that `listed` comes from; what a save answered is shown until a newer one arrives. */
  readonly list: object
  readonly listed: Value
  readonly same: (first: Value, second: Value) => boolean
  /** Brings an edit in line with what changed around it. */
  readonly fit?: (value: Value) => Value
  readonly send: (
    basedOn: Value,
    value: Value,
  ) => Promise<WindowCallAnswer<{ readonly saved: Saved } | Refused<string>>>
  /** For a failure that has no words of its own. */
  readonly notSaved: string
  /** Answers what is stored now. */
  readonly onSaved: (saved: Saved) => Value
  readonly onChanged: () => void
}

type Draft<Value> = {
  readonly value: Value
  readonly dirty: boolean
  /** Somebody else saved since the edit began. */
  readonly moved: boolean
  readonly saving: boolean
  readonly problem: string | undefined
  readonly edit: (change: (value: Value) => Value) => void
  readonly discard: () => void
  readonly save: () => Promise<boolean>
}

/** An edit of something in the Pipelines list, held until it is saved together with what it was based on. */
export function useDraft<Value, Saved>(deps: DraftDeps<Value, Saved>): Draft<Value> {
  const { list, same, fit = value => value } = deps
  const [draft, setDraft] = useState<{ readonly basedOn: Value; readonly value: Value }>()
  const [saved, setSaved] = useState<{ readonly list: object; readonly value: Value }>()
  const [problem, setProblem] = useState<string>()
  const { running, run } = useOneAtATime<'save'>()

  const stored = saved?.list === list ? saved.value : deps.listed
  const value = draft ? fit(draft.value) : stored
  const dirty = !same(value, stored)
  // While a save runs, what was changed back is a change to what it saves.
  if (draft && !dirty && running === undefined) setDraft(undefined)

  async function save() {
    setProblem(undefined)
    const answer = await deps.send(stored, value)
    if (!answer.ok) {
      setProblem(answer.message || deps.notSaved)
      return false
    }
    const result = answer.value
    if ('refused' in result) setProblem(result.text)
    else {
      const savedValue = deps.onSaved(result.saved)
      setSaved({ list, value: savedValue })
      // A change made while the save ran is still unsaved.
      setDraft(now => (now && now !== draft ? { basedOn: savedValue, value: now.value } : undefined))
    }
    deps.onChanged()
    return 'saved' in result
  }

  const moved = draft !== undefined && dirty && !same(fit(draft.basedOn), stored)
  return {
    ...{ value, dirty, moved, problem },
    saving: running !== undefined,
    edit(change) {
      setProblem(undefined)
      setDraft(last => ({ basedOn: last?.basedOn ?? stored, value: change(last ? fit(last.value) : stored) }))
    },
    discard() {
      setDraft(undefined)
      setProblem(undefined)
      deps.onChanged()
    },
    save: async () => dirty && !moved && ((await run('save', save)) ?? false),
  }
}
