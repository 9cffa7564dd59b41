import type { ComputerSettings } from '@vellora/records/accounts/computer-settings.ts'
import { useState } from 'react'
import { answered, type ReadState } from '../kit/state/reader.ts'
import { useLocalCopy } from '../kit/state/use-local-copy.ts'
import { useRead } from '../kit/state/use-read.ts'
import { SETTINGS_CHANGED } from '../shared/change-notices.ts'
import { runListedAction } from '../shared/listed-action.ts'
import { usePending } from './use-pending.ts'

type SettingName = keyof ComputerSettings

export type ComputerSettingsView =
  | Exclude<ReadState<unknown>, { phase: 'ready' }>
  | {
      readonly phase: 'ready'
      readonly settings: ComputerSettings
      readonly saving: ReadonlySet<SettingName>
      readonly problem: string | undefined
      /** Shows at once, and is put back when it cannot be saved. */
      readonly change: <Name extends SettingName>(name: Name, value: ComputerSettings[Name]) => void
    }

export function useComputerSettings(): ComputerSettingsView {
  const read = useRead(() => window.vellora.settings.computer(), 'computer', { refreshOn: SETTINGS_CHANGED })
  const [settings, setSettings] = useLocalCopy(read.phase === 'ready' ? read.value : undefined)
  const { pending: saving, run } = usePending<SettingName>()
  const [problem, setProblem] = useState<string>()
  if (read.phase !== 'ready') return read
  const shown = settings ?? read.value

  async function save<Name extends SettingName>(name: Name, value: ComputerSettings[Name]) {
    const change = { [name]: value }
    setSettings(now => now && { ...now, ...change })
    setProblem(undefined)
    const answer = await answered(() =>
      runListedAction('change_computer_settings', {}, () => window.vellora.settings.changeComputer(change)),
    )
    if (answer.ok) return setSettings(answer.value)
    setSettings(now => now && { ...now, [name]: shown[name] })
    setProblem(answer.message)
  }

  return {
    phase: 'ready',
    settings: shown,
    saving,
    problem,
    change: (name, value) => void run([name], () => save(name, value)),
  }
}
