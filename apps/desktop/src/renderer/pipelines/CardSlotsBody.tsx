import { t } from '@vellora/records/core/words.ts'
import type { ReactNode } from 'react'
import type { BuilderTabId } from '../builder/builder-tab-list.ts'
import { guideTarget } from '../guides/guide-targets.ts'
import { Button } from '../kit/controls/Button.tsx'
import { Icon } from '../kit/display/Icon.tsx'
import { DraftMeter, SlotsMeter } from '../shared/pipelines/SlotsMeter.tsx'
import { SlotTiles, type SlotTilesProps } from '../shared/pipelines/SlotTiles.tsx'

type CardSlotsBodyProps = SlotTilesProps & {
  readonly guided?: boolean
  readonly making?: ReactNode
  readonly onSetCadence?: () => void
  /** Opens the builder on the tab where the next thing to set up is done. */
  readonly onNext?: (tab: BuilderTabId) => void
}

export function CardSlotsBody({
  guided = false,
  making,
  onSetCadence,
  onNext,
  ...strip
}: CardSlotsBodyProps) {
  const { body, card } = strip
  // A Cadence whose end date comes first has no Slots either, but lacks nothing.
  const lacksCadence = !card.hasCadence && body.slots.every(({ kind }) => kind === 'none')
  const next = body.kind === 'setup' && onNext ? () => onNext(body.progress.tab) : undefined
  const meter = { pipelineId: card.id, body, onNext: next, ...(guided && guideTarget('pipelines.slots')) }
  return (
    <>
      <div className="pipeline-card-body">
        {making}
        {lacksCadence ? (
          <div className="pipeline-card-notice vl-dashed">
            <Icon name="clockOff" />
            <b>{t('No Slots until it has a Cadence')}</b>
            {onSetCadence && (
              <Button size="sm" onClick={onSetCadence}>
                {t('Set a Cadence')}
              </Button>
            )}
          </div>
        ) : (
          <SlotTiles {...strip} />
        )}
      </div>
      {card.state === 'draft' ? <DraftMeter format={card.format} {...meter} /> : <SlotsMeter {...meter} />}
    </>
  )
}
