import { AI_ACCOUNT_NAMES, AI_ACCOUNTS } from '@vellora/records/accounts/ai-accounts.ts'
import { FIX_CAP_NAMES, FIX_CAP_TEXT } from '@vellora/records/checks/fixes/fix-cap.ts'
import { t } from '@vellora/records/core/words.ts'
import type { CapTool } from '@vellora/records/costs/cost-tools.ts'
import { creditCapName } from '@vellora/records/costs/credit-caps.ts'
import type { PricedStep } from '@vellora/records/costs/paid-steps.ts'
import type { SpentByTool } from '@vellora/records/costs/spent-by-tool.ts'
import { type ReactNode, useState } from 'react'
import { guideTarget } from '../../guides/guide-targets.ts'
import { RowList } from '../../kit/display/Card.tsx'
import { Notice } from '../../kit/display/Notice.tsx'
import { SummaryRow } from '../../kit/display/SummaryRow.tsx'
import { SideSheet } from '../../kit/layers/SideSheet.tsx'
import { Presence } from '../../kit/motion/Presence.tsx'
import { describeModelAndEffort } from '../../logic/ai-account-words.ts'
import { trySpendOf } from '../../logic/balance-forecast.ts'
import { TabGroup } from '../TabPieces.tsx'
import type { ReadySettings } from './AutonomyBlock.tsx'
import { CreditCapSheet, capPerPost, FixesSheet, ModelAndEffortSheet } from './SpendingSheets.tsx'

export type SpendingFacts = {
  readonly editable: boolean
  /** What the test Post really cost. */
  readonly trialCost: SpentByTool | undefined
  readonly forecast: ReactNode
  /** Those that the Recipe uses; `undefined` while there is no Recipe to tell. */
  readonly capTools: readonly CapTool[] | undefined
  readonly recipeSteps: readonly PricedStep[] | undefined
}

type SheetId = 'fixes' | 'ai' | CapTool

export function SpendingAndAiRows({
  reader,
  editable,
  trialCost,
  forecast,
  capTools,
  recipeSteps,
}: SpendingFacts & { readonly reader: ReadySettings }) {
  const [open, setOpen] = useState<SheetId>()
  const { fixCap, creditCaps, ai } = reader.settings
  const shownTools = capTools ?? ['higgsfield']
  const spends = recipeSteps && trySpendOf({ steps: recipeSteps, fixCap })
  const isFree = Array.isArray(spends) && spends.length === 0
  const aiLines = AI_ACCOUNTS.map(
    account => `${AI_ACCOUNT_NAMES[account]}: ${describeModelAndEffort(account, ai[account])}`,
  )

  function sheetOf(id: SheetId) {
    if (id === 'fixes') {
      return {
        title: t(FIX_CAP_TEXT.title),
        lead: t(FIX_CAP_TEXT.lead),
        body: <FixesSheet reader={reader} editable={editable} steps={recipeSteps} />,
      }
    }
    if (id === 'ai') {
      return {
        title: t('Model and effort'),
        lead: t(
          "What this Pipeline's AI steps think with, for each AI Account. A step of the Recipe can choose its own.",
        ),
        body: <ModelAndEffortSheet reader={reader} editable={editable} />,
      }
    }
    return {
      title: creditCapName(id),
      body: <CreditCapSheet tool={id} reader={reader} editable={editable} trialCost={trialCost} />,
    }
  }
  const sheet = open && sheetOf(open)

  return (
    <>
      {!(isFree && shownTools.length === 0) && (
        <TabGroup title={t('Spending')}>
          <RowList>
            {!isFree && (
              <SummaryRow
                icon="wrench"
                title={t(FIX_CAP_TEXT.title)}
                summary={t(FIX_CAP_NAMES[fixCap])}
                onOpen={() => setOpen('fixes')}
                {...guideTarget('builder.fixes')}
              />
            )}
            {shownTools.map((tool, place) => (
              <SummaryRow
                key={tool}
                icon="coin"
                title={creditCapName(tool)}
                summary={capPerPost(tool, creditCaps[tool])}
                onOpen={() => setOpen(tool)}
                {...(place === 0 && guideTarget('builder.cap'))}
              />
            ))}
          </RowList>
        </TabGroup>
      )}
      {forecast}
      <TabGroup title={t('AI')}>
        <RowList>
          <SummaryRow
            icon="agent"
            title={t('Model and effort')}
            summary={aiLines.join('; ')}
            onOpen={() => setOpen('ai')}
          />
        </RowList>
      </TabGroup>
      <Presence>
        {sheet && (
          <SideSheet key={open} title={sheet.title} lead={sheet.lead} onClose={() => setOpen(undefined)}>
            {reader.problem && (
              <Notice tone="failed" lead={t('That change was not kept')}>
                <p>{reader.problem}</p>
              </Notice>
            )}
            {sheet.body}
          </SideSheet>
        )}
      </Presence>
    </>
  )
}
