import { Chip } from '../../kit/controls/Chip.tsx'
import type { IconName } from '../../kit/display/icons.ts'
import type { RecipeStepChip } from '../../logic/pipelines/recipe-steps.ts'

const ICONS: Readonly<Record<RecipeStepChip['tone'], IconName | undefined>> = {
  account: 'user',
  addon: 'addon',
  built_in: undefined,
}

/** Names what makes a step. */
export function StepChip({ chip: { name, tone } }: { readonly chip: RecipeStepChip }) {
  return <Chip icon={ICONS[tone]}>{name}</Chip>
}
