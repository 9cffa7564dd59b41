import { TOOL_ACCOUNT_NAMES } from '@vellora/records/accounts/tool-accounts.ts'
import { t } from '@vellora/records/core/words.ts'
import { COST_TOOLS } from '@vellora/records/costs/cost-tools.ts'
import { useFrame } from '../frame/frame-context.ts'
import { RowList } from '../kit/Card.tsx'
import { SectionHead } from '../kit/PageHeader.tsx'
import { SummaryRow } from '../kit/SummaryRow.tsx'
import { ToolAccountLogo } from '../shared/AddonLogo.tsx'
import { toolUse } from './tool-account-words.ts'
import './Accounts.css'

/** A Post that waits for a sign-in or a key sends its Maker to Connections; the sheets are on the Add-ons page. */
export function PaidToolsSection() {
  const { openScreen } = useFrame()
  return (
    <section className="paid-tools">
      <SectionHead
        title={t('Paid tools')}
        lead={t('Your own accounts. They are listed with the rest on Add-ons.')}
      />
      <RowList>
        {COST_TOOLS.map(tool => (
          <SummaryRow
            key={tool}
            mark={<ToolAccountLogo tool={tool} size="sm" />}
            title={TOOL_ACCOUNT_NAMES[tool]}
            summary={toolUse(tool)}
            onOpen={() => openScreen('addons', { tool })}
          />
        ))}
      </RowList>
    </section>
  )
}
