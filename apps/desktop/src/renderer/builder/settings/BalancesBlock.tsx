import { capitalised } from '@vellora/records/core/capitalised.ts'
import { t } from '@vellora/records/core/words.ts'
import { guideTarget } from '../../guides/guide-targets.ts'
import { Badge } from '../../kit/controls/Chip.tsx'
import { Card } from '../../kit/display/Card.tsx'
import { FailedBox, LoadingLine } from '../../kit/display/StateBoxes.tsx'
import type { Tone } from '../../kit/display/tone.ts'
import type { Cover, ForecastLine } from '../../logic/balance-forecast.ts'
import { CostToolLogo } from '../../shared/tools/AddonLogo.tsx'
import { useAccountsView } from '../../shared/tools/use-accounts-view.ts'
import { RecipeFailed } from '../RecipeFailed.tsx'
import { TabGroup } from '../TabPieces.tsx'
import { type ForecastInputs, pipelineForecast } from './autopilot-forecast.ts'
import './BalancesBlock.css'

const COVER_TONES: Readonly<Record<Cover, Tone>> = {
  all: 'approved',
  some: 'cost',
  none: 'failed',
  unknown: 'expired',
}

export function BalancesBlock(inputs: ForecastInputs) {
  const { recipe, settings } = inputs
  const { view, reload } = useAccountsView(window.vellora.toolAccounts)

  function body() {
    if (recipe.phase === 'loading') return <LoadingLine>{t('Opening the Recipe…')}</LoadingLine>
    if (recipe.phase === 'failed') return <RecipeFailed recipe={recipe} />
    if (!recipe.rows)
      return (
        <Line>{t('No Recipe yet, so there is no cost to forecast. A Recipe starts from an Example.')}</Line>
      )
    if (view.phase === 'failed') {
      return (
        <FailedBox
          title={t('Vellora could not look at your Tool Accounts')}
          message={view.message}
          onRetry={reload}
        />
      )
    }
    if (settings.phase === 'failed') {
      return (
        <Line>
          {t(
            "Vellora could not read this Pipeline's Credit caps, so it cannot say what the next 30 days may cost.",
          )}
        </Line>
      )
    }
    if (settings.phase === 'loading')
      return <LoadingLine>{t("Vellora is looking at this Pipeline's Credit caps…")}</LoadingLine>
    const { empty, lead, lines, resume } = pipelineForecast(
      inputs,
      settings.settings,
      view.phase === 'ready' ? view.statuses : {},
      true,
    )
    return (
      <>
        {empty && <Line>{empty}</Line>}
        {lead && <p className="vl-small vl-muted">{lead}</p>}
        {lines.length > 0 && <ForecastCards lines={lines} />}
        {resume.length > 0 && (
          <ul className="vl-small vl-muted">
            {[...new Set(resume)].map(line => (
              <li key={line}>{line}</li>
            ))}
          </ul>
        )}
      </>
    )
  }

  return (
    <TabGroup
      title={<span {...guideTarget('builder.balances')}>{t('Balances for the next 30 days')}</span>}
      aria-busy={view.phase === 'looking' || settings.phase === 'loading'}
    >
      {body()}
    </TabGroup>
  )
}

export function ForecastCards({ lines }: { readonly lines: readonly ForecastLine[] }) {
  return (
    <div className="forecast-cards">
      {lines.map(({ tool, toolName, cover, label, verdict, detail }) => (
        <Card as="article" key={tool} data-tool={tool} data-cover={cover}>
          <div className="forecast-head">
            <CostToolLogo tool={tool} />
            <b>{toolName}</b>
            <Badge tone={COVER_TONES[cover]}>{label}</Badge>
          </div>
          <p>{verdict}</p>
          <p className="vl-small vl-muted">{capitalised(detail)}</p>
        </Card>
      ))}
    </div>
  )
}

function Line({ children }: { readonly children: string }) {
  return <Card className="vl-muted">{children}</Card>
}
