import { t } from '@vellora/records/core/words.ts'
import type { CostOkReceipt } from '@vellora/records/costs/cost-ok.ts'
import type { TakeOverWay, TakeOverWayOffer } from '@vellora/records/making/take-over.ts'
import { useId } from 'react'
import { ChoiceRow } from '../kit/controls/ChoiceRow.tsx'
import { IconTile } from '../kit/display/IconTile.tsx'
import { Notice } from '../kit/display/Notice.tsx'
import { Row } from '../kit/display/Row.tsx'
import { CostToolLogo } from '../shared/tools/AddonLogo.tsx'

type ReceiptProps = { readonly receipt: CostOkReceipt }

export function CostOkReceiptView({ receipt }: ReceiptProps) {
  const { lines, free, standIns, ordered, downloads, overCaps, shortfalls, goesOn } = receipt
  return (
    <>
      {ordered?.map(({ paysAgain, isSure = true, text }) =>
        paysAgain ? (
          <Notice key={text} tone="cost" lead={t('This may be paid for twice.')}>
            {text}
          </Notice>
        ) : (
          <Notice key={text} icon={isSure ? 'check' : 'coin'}>
            {text}
          </Notice>
        ),
      )}
      {lines.length === 0 && (goesOn || !free) ? (
        <Notice role="status" tone="published" lead={goesOn ? t('Nothing more to pay') : t('Nothing to pay')}>
          {!goesOn && <p>{t('This Recipe has no paid step.')}</p>}
          {goesOn && standIns.length === 0 && <p>{t('Every paid step is already made.')}</p>}
        </Notice>
      ) : (
        <ReceiptRows receipt={receipt} />
      )}
      {standIns.map(({ stepId, lead, rest }) => (
        <Notice key={stepId} icon="undo">
          <b>{lead}</b>
          {rest}
        </Notice>
      ))}
      {downloads && <Notice icon="download">{downloads}</Notice>}
      {overCaps.map(({ tool, lead, rest }) => (
        <Notice key={tool} tone="cost" lead={lead}>
          {rest}
        </Notice>
      ))}
      {shortfalls.map(({ tool, lead, rest }) => (
        <Notice key={tool} tone="failed" lead={lead}>
          {rest}
        </Notice>
      ))}
    </>
  )
}

type TakeOverWaysProps = {
  readonly ways: readonly TakeOverWayOffer[]
  readonly chosen: TakeOverWay | undefined
  readonly disabled: boolean
  readonly onChoose: (way: TakeOverWay) => void
}

export function TakeOverWays({ ways, chosen, disabled, onChoose }: TakeOverWaysProps) {
  const group = useId()
  return (
    <div role="radiogroup" aria-label={t('How to take this Post over')} className="cost-ok-ways">
      {ways.map(({ way, name, note, cost, receipt, unavailable }) => (
        <ChoiceRow
          key={way}
          name={group}
          title={name}
          note={
            receipt ? (
              <>
                {note} <b>{cost}</b>
              </>
            ) : (
              unavailable
            )
          }
          checked={way === chosen}
          disabled={disabled || !receipt}
          onChange={() => onChoose(way)}
        />
      ))}
    </div>
  )
}

function ReceiptRows({ receipt: { lines, free, totals } }: ReceiptProps) {
  const fixes = lines.filter(line => line.fixes)
  const [firstFix] = fixes
  return (
    <div className="cost-ok-receipt">
      <ul className="vl-rows">
        {lines
          .filter(line => !line.fixes)
          .map(({ tool, toolName, step, job, amount, balance }) => (
            <Row
              as="li"
              key={`${tool} ${step}`}
              mark={<CostToolLogo tool={tool} />}
              title={`${toolName} · ${step}`}
              note={job}
            >
              <span className="cost-ok-amounts">
                <b>{amount}</b> <span className="vl-small vl-muted">{balance}</span>
              </span>
            </Row>
          ))}
        {firstFix && (
          <Row
            as="li"
            mark={<IconTile icon="wrench" iconSize={16} />}
            title={firstFix.step}
            note={firstFix.job}
          >
            <span className="cost-ok-amounts">
              {fixes.map(({ tool, toolName, amount }) => (
                <b key={tool}>{fixes.length > 1 ? `${toolName} ${amount}` : amount}</b>
              ))}
            </span>
          </Row>
        )}
        {free && (
          <Row as="li" mark={<IconTile icon="check" iconSize={16} />} title={free.title} note={free.steps}>
            <b className="cost-ok-amounts">{t('Free')}</b>
          </Row>
        )}
      </ul>
      {totals.map(({ tool, toolName, amount }, place) => (
        <p key={tool} className="cost-ok-total">
          <b>{place === 0 && t('Total')}</b> <b className="vl-tabular">{`${toolName} ${amount}`}</b>
        </p>
      ))}
    </div>
  )
}
