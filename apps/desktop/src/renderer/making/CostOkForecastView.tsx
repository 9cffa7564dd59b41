import { t } from '@vellora/records/core/words.ts'
import { Icon } from '../kit/display/Icon.tsx'
import type { CostOkForecast } from './cost-ok-subject.ts'

const COVER_MARKS = { all: 'checkCircle', some: 'alert', none: 'cannot', unknown: 'info' } as const

export function CostOkForecastView({ forecast }: { readonly forecast: CostOkForecast }) {
  return (
    <div className="cost-ok-forecast vl-small">
      <h3 className="vl-label">{t('Balances for the next 30 days')}</h3>
      {forecast.kind === 'note' ? (
        <p>
          <Icon name="info" />
          {forecast.text}
        </p>
      ) : (
        forecast.lines.map(({ tool, toolName, cover, label, verdict, detail }) => (
          <p key={tool} data-cover={cover}>
            <Icon name={COVER_MARKS[cover]} label={label} />
            <span>
              <b>{toolName}:</b> {verdict} ({detail})
            </span>
          </p>
        ))
      )}
    </div>
  )
}
