import {
  AI_ACCOUNT_NAMES,
  AI_ACCOUNTS,
  AI_EFFORTS,
  AI_MODELS,
  type ModelAndEffort,
  whyStepsAreOff,
} from '@vellora/records/accounts/ai-accounts.ts'
import {
  DEFAULT_FIX_CAP,
  FIX_CAP_NAMES,
  FIX_CAP_TEXT,
  FIX_CAPS,
  type FixCap,
} from '@vellora/records/checks/fixes/fix-cap.ts'
import { t } from '@vellora/records/core/words.ts'
import { type CapTool, isPaidInDollars } from '@vellora/records/costs/cost-tools.ts'
import { costNumber, costQuantity, creditsWord } from '@vellora/records/costs/cost-words.ts'
import { CREDIT_CAP_MAX, creditCapName } from '@vellora/records/costs/credit-caps.ts'
import type { PricedStep } from '@vellora/records/costs/paid-steps.ts'
import { type SpentByTool, spentOn } from '@vellora/records/costs/spent-by-tool.ts'
import { testPostName } from '@vellora/records/posts/pipeline-format.ts'
import { useId, useRef, useState } from 'react'
import { Chip } from '../../kit/controls/Chip.tsx'
import { ChoiceRow } from '../../kit/controls/ChoiceRow.tsx'
import { PickGroup } from '../../kit/controls/PickGroup.tsx'
import { moveAmongRadios } from '../../kit/controls/radio-keys.ts'
import { Icon } from '../../kit/display/Icon.tsx'
import { Notice } from '../../kit/display/Notice.tsx'
import { ProgressBar } from '../../kit/display/Progress.tsx'
import { describeModelAndEffort } from '../../logic/ai-account-words.ts'
import { trySpendOf } from '../../logic/balance-forecast.ts'
import { fixBudgetWords, mostPerPostLine } from '../../logic/costs.ts'
import { creditCapWords, FIX_CAP_SUMMARIES } from '../../logic/pipelines/setting-words.ts'
import type { ReadySettings } from './AutonomyBlock.tsx'
import './SpendingSheets.css'

type SheetProps = { readonly reader: ReadySettings; readonly editable: boolean }

const CAP_SLIDERS = {
  higgsfield: {
    reach: 200,
    step: 1,
    note: 'The most Higgsfield credits that making one Post may use. A Post that needs more waits for your OK.',
  },
  heygen: {
    reach: 50,
    step: 0.5,
    note: 'The most dollars that making one Post may use at HeyGen. A Post that needs more waits for your OK.',
  },
} as const

export function capPerPost(tool: CapTool, cap: number): string {
  return t('{creditCapWords} per Post', { creditCapWords: creditCapWords(tool, cap) })
}

export function CreditCapSheet({
  tool,
  reader,
  editable,
  trialCost,
}: SheetProps & { readonly tool: CapTool; readonly trialCost: SpentByTool | undefined }) {
  const noteId = useId()
  const [dragged, setDragged] = useState<number>()
  const sending = useRef<number>(undefined)
  const saved = reader.settings.creditCaps[tool]
  const cap = dragged ?? saved
  const { reach, step, note } = CAP_SLIDERS[tool]
  // A cap near the slider's end gets more room the next time the sheet opens.
  const [most] = useState(() => Math.min(CREDIT_CAP_MAX, Math.max(reach, Math.ceil(saved * 2))))
  const used = trialCost && spentOn(trialCost, tool)
  const test = testPostName(reader.settings.format)
  const trialLine =
    used === undefined
      ? t('The {testPostName} will show what a Post really costs.', { testPostName: test })
      : t('The {test} used {amount}.', { test, amount: costQuantity(tool, used) })

  async function send() {
    if (dragged === undefined || dragged === (sending.current ?? saved)) return
    sending.current = dragged
    await reader.change({ creditCaps: { [tool]: dragged } })
    if (sending.current === dragged) sending.current = undefined
    // The slider may have moved on meanwhile.
    setDragged(now => (now === dragged ? undefined : now))
  }

  return (
    <>
      <p className="credit-cap-figure" aria-hidden="true">
        <b className="vl-display vl-tabular">{costNumber(cap)}</b>{' '}
        <span className="vl-muted">{isPaidInDollars(tool) ? t('dollars') : creditsWord(cap)}</span>
      </p>
      <input
        type="range"
        className="credit-cap-slider"
        min={0}
        max={most}
        step={step}
        value={Math.min(cap, most)}
        aria-label={creditCapName(tool)}
        aria-valuetext={capPerPost(tool, cap)}
        aria-describedby={noteId}
        disabled={!editable}
        onChange={event => setDragged(event.currentTarget.valueAsNumber)}
        onPointerUp={send}
        onKeyUp={send}
        onBlur={send}
      />
      {used !== undefined && saved > 0 && <ProgressBar percent={(used / saved) * 100} tone="cost" />}
      <p id={noteId} className="vl-muted">
        {t(note)} {trialLine}
      </p>
    </>
  )
}

export function FixesSheet({
  reader,
  editable,
  steps,
}: SheetProps & { readonly steps: readonly PricedStep[] | undefined }) {
  const name = useId()
  const { fixCap: chosen } = reader.settings
  const spendsOf = (fixCap: FixCap) => {
    const spends = trySpendOf({ steps: steps ?? [], fixCap })
    return spends instanceof Error ? [] : spends
  }
  const most = mostPerPostLine(spendsOf(chosen))
  return (
    <>
      <div
        className="fix-choices"
        role="radiogroup"
        aria-label={t(FIX_CAP_TEXT.group)}
        onKeyDown={moveAmongRadios}
      >
        {FIX_CAPS.map(fixCap => (
          <ChoiceRow
            key={fixCap}
            name={name}
            checked={fixCap === chosen}
            disabled={!editable}
            onChange={() => reader.change({ fixCap })}
            title={
              <>
                {t(FIX_CAP_NAMES[fixCap])}{' '}
                {fixCap === DEFAULT_FIX_CAP && <Chip>{t(FIX_CAP_TEXT.starts)}</Chip>}
              </>
            }
            note={
              <>
                {t(FIX_CAP_SUMMARIES[fixCap])}
                {fixCap === chosen && <FixBudget lines={fixBudgetWords(spendsOf(fixCap))} />}
              </>
            }
          />
        ))}
      </div>
      {most && <p className="vl-strong">{most}</p>}
      <Notice>{t(FIX_CAP_TEXT.over)}</Notice>
    </>
  )
}

export function ModelAndEffortSheet({ reader, editable }: SheetProps) {
  return AI_ACCOUNTS.map(account => {
    const current = reader.settings.ai[account]
    const name = AI_ACCOUNT_NAMES[account]
    const offNote = whyStepsAreOff(account)
    const picking = (field: keyof ModelAndEffort) => (id: string) =>
      id !== current[field] && reader.change({ ai: { [account]: { [field]: id } } })
    return (
      <fieldset key={account} className="ai-choice" aria-label={t('{name} Model and effort', { name })}>
        <div className="vl-row-words">
          <b className="vl-title-3">{name}</b>
          <span className="vl-row-note">{describeModelAndEffort(account, current)}</span>
        </div>
        <PickGroup
          label={t('Model')}
          held={current.model}
          choices={AI_MODELS[account]}
          editable={editable}
          onPick={picking('model')}
        />
        <PickGroup
          label={t('Effort')}
          held={current.effort}
          choices={AI_EFFORTS[account]}
          editable={editable}
          onPick={picking('effort')}
        />
        {offNote && <Notice>{t(offNote)}</Notice>}
      </fieldset>
    )
  })
}

function FixBudget({ lines }: { readonly lines: readonly string[] }) {
  if (lines.length === 0) return null
  return (
    <span className="fix-budget vl-arrive">
      {t(FIX_CAP_TEXT.worked)}
      {lines.map(line => (
        <span key={line}>
          <Icon name="check" size={14} />
          {line}
        </span>
      ))}
    </span>
  )
}
