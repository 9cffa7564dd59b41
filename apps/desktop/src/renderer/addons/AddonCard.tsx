import { closedToVelloraWords } from '@vellora/records/accounts/tool-accounts.ts'
import type { AddonEntry } from '@vellora/records/addons/addon-entry.ts'
import {
  type AddonProgress,
  type AddonStanding,
  downloadTotalWords,
  priceWord,
  standingOf,
} from '@vellora/records/addons/addons-page.ts'
import { installBlockHere } from '@vellora/records/addons/routing/router-candidates.ts'
import { t, tn } from '@vellora/records/core/words.ts'
import { type Ref, useRef } from 'react'
import { Button } from '../kit/controls/Button.tsx'
import { Badge } from '../kit/controls/Chip.tsx'
import { Card } from '../kit/display/Card.tsx'
import { ProgressBar } from '../kit/display/Progress.tsx'
import { type AddonAction, type AddonsHere, addonCardButton, installBlockWords } from '../logic/addons.ts'
import { AddonLogo } from '../shared/tools/AddonLogo.tsx'
import { StopDownload } from '../shared/tools/ToolAdvice.tsx'

export type OnAddonAction = (entry: AddonEntry, action: AddonAction) => void

type AddonProps = Pick<AddonsHere, 'standings' | 'computer'> & {
  readonly entry: AddonEntry
  readonly onAction: OnAddonAction
}

type AddonCardProps = AddonProps & {
  readonly isNew?: boolean
  /** Why its last job failed, in English. */
  readonly failure?: string
  readonly onOpen: (id: string) => void
}

export function AddonCard({ isNew, failure, onOpen, ...addon }: AddonCardProps) {
  const { entry, standings, computer } = addon
  const standing = standingOf(entry, standings)
  const progress = progressOf(standing)
  const block = installBlockHere(entry, addon)
  const size = standing.state === 'none' && downloadTotalWords(entry, computer)
  const nameButton = useRef<HTMLButtonElement>(null)
  const act: OnAddonAction = (_, action) => {
    // The button gives way to a progress bar, and would take the focus with it.
    if (standing.state === 'none') nameButton.current?.focus()
    addon.onAction(entry, action)
  }
  return (
    <Card as="li" className="addon-card" data-addon={entry.id}>
      <div className="addon-card-top">
        <AddonLogo id={entry.id} logo={entry.logo} name={entry.name} linked={false} />
        <div className="addon-card-words">
          <button
            ref={nameButton}
            type="button"
            className="addon-card-name vl-title-3"
            title={entry.name}
            onClick={() => onOpen(entry.id)}
          >
            <bdi>{entry.name}</bdi>
          </button>
          <p className="vl-muted">{t(entry.oneLine)}</p>
        </div>
        {isNew && <Badge tone="idea">{t('New today')}</Badge>}
      </div>
      {standing.state === 'none' && standing.closed && (
        <p className="addon-card-problem vl-small">{closedToVelloraWords(entry.name)}.</p>
      )}
      {failure && <p className="addon-card-problem vl-small">{failure}</p>}
      <div className="addon-card-foot">
        {progress && <AddonWorking entry={entry} progress={progress} />}
        {block && <p className="vl-small vl-muted">{installBlockWords(block)}</p>}
        {!progress && !block && (
          <p className="addon-card-price">
            <b>{priceWord(entry)}</b> {size && <bdi className="vl-muted vl-tabular">{size}</bdi>}
          </p>
        )}
        <AddonButton {...addon} small onAction={act} />
      </div>
    </Card>
  )
}

type AddonButtonProps = AddonProps & { readonly ref?: Ref<HTMLButtonElement>; readonly small?: boolean }

/** An Add-on's one button, when it has one. */
export function AddonButton({ ref, entry, onAction, small, ...here }: AddonButtonProps) {
  const button = addonCardButton(entry, standingOf(entry, here.standings))
  if (!button || installBlockHere(entry, here)) return null
  const { action, label, variant } = button
  return (
    <Button ref={ref} size={small ? 'sm' : 'md'} variant={variant} onClick={() => onAction(entry, action)}>
      {label}
      {action !== 'add_key' && <span className="vl-unseen"> {entry.name}</span>}
    </Button>
  )
}

type AddonWorkingProps = { readonly entry: AddonEntry; readonly progress: AddonProgress }

export function AddonWorking({ entry: { id, name }, progress }: AddonWorkingProps) {
  const { label: words } = progress
  const percent = progress.fraction === null ? null : Math.round(progress.fraction * 100)
  return (
    <>
      <div className="addon-working">
        <span className="vl-small vl-muted vl-tabular">{words}</span>
        <ProgressBar percent={percent} label={name} words={words} />
      </div>
      <StopDownload addonId={id} progress={progress} />
    </>
  )
}

export function progressOf(standing: AddonStanding): AddonProgress | undefined {
  if (standing.state === 'working') return standing
  return standing.state === 'ready' ? standing.updating : undefined
}

export function ReadyAddons({
  ready,
  onOpen,
}: Pick<AddonCardProps, 'onOpen'> & { readonly ready: readonly AddonEntry[] }) {
  return (
    <Card className="addons-ready">
      <div className="addons-ready-logos">
        {ready.map(({ id, name, logo }) => (
          <button key={id} type="button" title={name} aria-label={name} onClick={() => onOpen(id)}>
            <AddonLogo id={id} logo={logo} name={name} size="sm" linked={false} />
          </button>
        ))}
      </div>
      <p className="vl-muted">
        <b>{tn(ready.length, '1 Add-on is ready', '{count} Add-ons are ready')}</b> ·{' '}
        {t('Vellora picks the best one for each step of a Recipe.')}
      </p>
    </Card>
  )
}
