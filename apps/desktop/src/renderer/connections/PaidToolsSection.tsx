import { TOOL_ACCOUNT_NAMES } from '@vellora/records/accounts/tool-accounts.ts'
import { t } from '@vellora/records/core/words.ts'
import { COST_TOOLS, type CostTool } from '@vellora/records/costs/cost-tools.ts'
import { useRef } from 'react'
import { RowList } from '../kit/display/Card.tsx'
import { SectionHead } from '../kit/display/PageHeader.tsx'
import { SummaryRow } from '../kit/display/SummaryRow.tsx'
import { returnTo } from '../kit/focus/return-to.ts'
import { useFrame, useScreenTarget } from '../shared/frame/frame-context.ts'
import { ToolAccountLogo } from '../shared/tools/AddonLogo.tsx'
import { useAccountsView } from '../shared/tools/use-accounts-view.ts'
import { toolAccountBadge, toolUse } from './tool-account-words.ts'
import './Accounts.css'

/** A Post that waits for a sign-in or a key sends its Maker to Connections; the sheets are on the Add-ons page. */
export function PaidToolsSection() {
  const { openScreen } = useFrame()
  const { view } = useAccountsView(window.vellora.toolAccounts)
  const section = useRef<HTMLElement>(null)

  // Back from its sheet.
  useScreenTarget(({ tool }) => {
    const row = section.current?.querySelector<HTMLElement>(`[data-tool="${tool}"]`)
    if (row) returnTo(row)
  })

  function summaryOf(tool: CostTool): string {
    if (view.phase !== 'ready') return toolUse(tool)
    const { label } = toolAccountBadge(tool, view.statuses[tool], view.signingIn.includes(tool))
    return `${toolUse(tool)} · ${label}`
  }

  return (
    <section ref={section} className="paid-tools">
      <SectionHead
        title={t('Paid tools')}
        lead={t('Your own accounts. They are listed with the rest on Add-ons.')}
      />
      <RowList>
        {COST_TOOLS.map(tool => (
          <SummaryRow
            key={tool}
            data-tool={tool}
            mark={<ToolAccountLogo tool={tool} size="sm" />}
            title={TOOL_ACCOUNT_NAMES[tool]}
            summary={summaryOf(tool)}
            onOpen={() => openScreen('addons', { tool, back: 'connections' })}
          />
        ))}
      </RowList>
    </section>
  )
}
