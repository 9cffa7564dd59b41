import type { CheckResult } from '@vellora/records/core/parsed.ts'
import { type ProfileProblem, profileProblemText } from '@vellora/records/people/profile.ts'
import type { WindowCallAnswer } from '@vellora/records/window/window-call.ts'
import { type ChangeEvent, useState } from 'react'
import { useUnsavedEdits } from '../shared/frame/unsaved-edits.ts'
import { useCall } from '../shared/use-call.ts'

/** The profile editors' name at the unsaved-changes guard. */
export const PROFILE_EDITS = 'profile'

type Typed = Readonly<Partial<Record<ProfileProblem['field'], string>>>

type ProfileEditDeps<Values, Change, Saved> = {
  /** What the guard calls the edit. */
  readonly name: string
  readonly start: Values
  readonly check: (typed: Values) => CheckResult<Change, ProfileProblem>
  readonly isChanged: (typed: Values) => boolean
  /** Whether there is something to save; `isChanged` unless given. */
  readonly isWorthSaving?: (typed: Values) => boolean
  readonly saveLabel: (typed: Values) => string
  readonly send: (change: Change) => Promise<WindowCallAnswer<Saved>>
  readonly onSaved: (saved: Saved, change: Change) => void
}

/** One profile editor's typed values and save: `form` is for `EditForm`, `field(name)` for each `Field`. */
export function useProfileEdit<Values extends Typed, Change, Saved>(
  deps: ProfileEditDeps<Values, Change, Saved>,
) {
  const [typed, setTyped] = useState(deps.start)
  const [touched, setTouched] = useState<ReadonlySet<string>>(new Set())
  const saving = useCall()
  const check = deps.check(typed)
  const problems = check.ok ? [] : check.problems
  const saveLabel = deps.saveLabel(typed)
  const canSave = check.ok && (deps.isWorthSaving ?? deps.isChanged)(typed)

  async function save(): Promise<boolean> {
    if (!check.ok || !canSave) return false
    const answer = await saving.run(() => deps.send(check.value))
    if (answer) deps.onSaved(answer.value, check.value)
    return answer !== undefined
  }

  useUnsavedEdits({
    owner: PROFILE_EDITS,
    names: deps.isChanged(typed) ? [deps.name] : [],
    saveLabel,
    problem: problems.map(profileProblemText)[0],
    isSaving: saving.isBusy,
    save,
    discard: () => setTyped(deps.start),
  })

  function field(name: keyof Values & string) {
    const problem = touched.has(name) ? problems.find(found => found.field === name) : undefined
    return {
      error: problem && profileProblemText(problem),
      spellCheck: false,
      readOnly: saving.isBusy,
      onChange({ target }: ChangeEvent<HTMLInputElement>) {
        setTyped({ ...typed, [name]: target.value })
        setTouched(new Set([...touched, name]))
        saving.clear()
      },
      value: typed[name],
    }
  }

  return {
    typed,
    field,
    form: {
      saveLabel,
      canSave,
      isSaving: saving.isBusy,
      problem: saving.problem,
      onSubmit: () => void save(),
    },
  }
}
