import { downloadTotalWords, standingOf } from '@vellora/records/addons/addons-page.ts'
import { t } from '@vellora/records/core/words.ts'
import { pipelinesUsing } from '@vellora/records/pipelines/pipeline-addons.ts'
import { Button } from '../kit/controls/Button.tsx'
import { Card } from '../kit/display/Card.tsx'
import { Notice } from '../kit/display/Notice.tsx'
import type { AddonSuggestion } from '../logic/addon-suggestions.ts'
import { type AddonsHere, type AddonsPageGroups, pulledAddonWords } from '../logic/addons.ts'
import { AddonLogo } from '../shared/tools/AddonLogo.tsx'
import type { PipelineUsingAddons } from '../shared/tools/use-addons.ts'
import { type OnAddonAction, progressOf } from './AddonCard.tsx'

type NoticesProps = {
  readonly groups: AddonsPageGroups
  readonly here: AddonsHere
  readonly pipelines: readonly PipelineUsingAddons[]
  readonly onAction: OnAddonAction
}

/** What there is to know of the Add-ons that the Member has. */
export function AddonNotices({ groups, here, pipelines, onAction }: NoticesProps) {
  const updates = groups.updates.filter(({ entry }) => !progressOf(standingOf(entry, here.standings)))
  return (
    <>
      {groups.cannotStart.map(({ entry, words }) => (
        <Notice key={entry.id} tone="failed">
          {words}
        </Notice>
      ))}
      {groups.pulledHere.map(entry => (
        <Notice
          key={entry.id}
          tone="waiting"
          icon="alert"
          lead={t('{toolName} was pulled from Add-ons.', { toolName: entry.name })}
        >
          {pulledAddonWords(entry, pipelinesUsing(entry.id, pipelines), here.entries)}
        </Notice>
      ))}
      {groups.limited.map(({ entry, words }) => (
        <Notice key={entry.id} tone="cost">
          {words}
        </Notice>
      ))}
      {updates.map(({ entry, from, to }) => (
        <Notice
          key={entry.id}
          icon="download"
          lead={t('{name} has an update.', { name: entry.name })}
          action={
            <Button size="sm" onClick={() => onAction(entry, 'update')}>
              {t('Update')}
              <span className="vl-unseen"> {entry.name}</span>
            </Button>
          }
        >
          {t('From {from} to {to}, a download of {size}.', {
            from,
            to,
            size: downloadTotalWords(entry, here.computer) ?? '',
          })}
        </Notice>
      ))}
    </>
  )
}

type SuggestionProps = Pick<NoticesProps, 'here' | 'onAction'> & {
  readonly suggestion: AddonSuggestion
  readonly onNotNow: () => void
}

export function SuggestionCard({ suggestion, here, onAction, onNotNow }: SuggestionProps) {
  const entry = here.entries.find(({ id }) => id === suggestion.addonId)
  if (!entry) return null
  return (
    <Card as="section" className="addon-suggestion" aria-label={t('Suggested Add-on')}>
      <AddonLogo id={entry.id} logo={entry.logo} name={entry.name} size="lg" linked={false} />
      <div className="addon-card-words">
        <b className="vl-title-3">{suggestion.saves}</b>
        <p className="vl-muted">{suggestion.reason}</p>
      </div>
      <Button variant="ghost" size="sm" onClick={onNotNow}>
        {t('Not now')}
      </Button>
      <Button variant="primary" size="sm" onClick={() => onAction(entry, 'install')}>
        {t('Install · {size}', { size: downloadTotalWords(entry, here.computer) ?? '' })}
      </Button>
    </Card>
  )
}
