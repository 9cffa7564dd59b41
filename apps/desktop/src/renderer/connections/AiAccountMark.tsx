import type { AiAccount } from '@vellora/records/accounts/ai-accounts.ts'
import { IconTile } from '../kit/display/IconTile.tsx'
import type { IconName } from '../kit/display/icons.ts'

const ICONS: Readonly<Record<AiAccount, IconName>> = { claude: 'sparkles', codex: 'terminal' }

export function AiAccountMark({ account }: { readonly account: AiAccount }) {
  return <IconTile icon={ICONS[account]} />
}
