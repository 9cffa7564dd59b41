import type { AddonShown } from '@vellora/records/agent/changes/agent-addons.ts'
import type { ComputerShown } from '@vellora/records/agent/changes/agent-computer.ts'
import type { ComputerLine } from '@vellora/records/agent/changes/computer-lines.ts'
import { ownValue } from '@vellora/records/core/own-value.ts'
import { computerSettingsCardWords } from '../../logic/agent/change-cards.ts'
import { addonChangeCardWords } from '../../logic/agent/change-cards-addons.ts'
import { settingsChangedNotice } from '../../shared/change-notices.ts'
import { useAddonInstalls } from '../../shared/tools/use-addons.ts'
import { ChangeCard } from './ChangeCard.tsx'

export function ComputerSettingsCard({ block }: { readonly block: ComputerShown }) {
  return (
    <ChangeCard
      block={block}
      words={computerSettingsCardWords(block, window.vellora.platform)}
      names={block.lines.flatMap(namesIn)}
      tile={{ icon: 'sliders' }}
      onChanged={settingsChangedNotice}
      undoAfterFailure
    />
  )
}

export function AddonChangeCard({ block }: { readonly block: AddonShown }) {
  const { id, name } = block.addon
  const installs = useAddonInstalls()
  const fraction = (installs && ownValue(installs.working, id)?.fraction) ?? null
  const percent = fraction === null ? null : Math.round(fraction * 100)
  const words = addonChangeCardWords(block, percent ?? undefined)
  const isRemoval = block.action === 'remove_addon'
  return (
    <ChangeCard
      block={block}
      words={words}
      names={[name, ...(isRemoval ? block.remove.usedBy : [])]}
      tile={isRemoval ? { icon: 'trash', tone: 'warn' } : { icon: 'download' }}
      progress={isRemoval ? undefined : { percent, label: words.doing }}
      failsPartWay
    />
  )
}

function namesIn(line: ComputerLine): readonly (string | undefined)[] {
  if (line.setting === 'making') return [line.pageName]
  return line.setting === 'clips'
    ? [line.from, line.to].flatMap(clips => [clips?.folder, clips?.pipelineName])
    : []
}
