import type { AddonInstalls } from '@vellora/records/addons/install-standings.ts'
import type { OtherTool, StepSheetOptions } from '@vellora/records/addons/routing/step-sheet.ts'
import type { StepTool } from '@vellora/records/addons/routing/step-tools.ts'
import type { ToolCost } from '@vellora/records/addons/tool-cost.ts'
import { ownValue } from '@vellora/records/core/own-value.ts'
import { t } from '@vellora/records/core/words.ts'
import type { ExampleId } from '@vellora/records/recipes/examples.ts'
import { stepName } from '@vellora/records/recipes/step-name.ts'
import { type ReactNode, useId } from 'react'
import { Button } from '../../kit/controls/Button.tsx'
import { Icon } from '../../kit/display/Icon.tsx'
import { Notice } from '../../kit/display/Notice.tsx'
import { SectionHead } from '../../kit/display/PageHeader.tsx'
import { Sheet } from '../../kit/layers/Sheet.tsx'
import { useRead } from '../../kit/state/use-read.ts'
import { reasonDirection, type ShownToolRow, toolReason } from '../../logic/pipelines/recipe-tools.ts'
import { FilledText } from '../FilledText.tsx'
import { ReadProblem } from '../ReadProblem.tsx'
import { InstallProgress, installProblem, ToolProblem } from './ToolAdvice.tsx'
import { ToolTile, tileOfRow } from './ToolTile.tsx'
import { useAddonInstalls } from './use-addons.ts'
import { useReloadOnInstall } from './use-tool-advice.ts'
import { beginInstall, useToolPresses } from './use-tool-presses.ts'
import './StepToolSheet.css'

export type RowWithTool = ShownToolRow & { readonly tool: StepTool }

type StepToolSheetProps = {
  readonly example: ExampleId
  readonly row: RowWithTool
  /** `chat` when it is opened from the agent panel. */
  readonly layer?: 'screen' | 'chat'
  readonly extra?: ReactNode
  /** Why the tool cannot be changed now. */
  readonly blocked: string | null
  /** Resolves to null when it was saved, else to why not. */
  readonly onUse: (toolId: string) => Promise<string | null>
  readonly onClose: () => void
}

const BEST_SCORE = 5
const QUALITY_TRENDS = { Better: 'up', 'As good': 'flat', 'A bit rougher': 'down', Rougher: 'down' } as const

export function hasTool(row: ShownToolRow): row is RowWithTool {
  return row.tool !== null
}

/** Why a step has its tool, and the other tools that could make it. Put it in a `Presence`. */
export function StepToolSheet({
  example,
  row,
  layer = 'screen',
  extra,
  blocked,
  onUse,
  onClose,
}: StepToolSheetProps) {
  const { tool } = row
  const reason = toolReason(tool)
  const installs = useAddonInstalls()
  const read = useRead(
    () => window.vellora.recipeStart.options(example, tool),
    `${example} ${tool.stepId} ${tool.tool}`,
  )
  useReloadOnInstall(read, installs)
  const { busy, problem, save, install } = useToolPresses()
  const label = t('{name} step', { name: stepName(row.name) })
  const others = read.phase === 'ready' ? read.value.others : undefined

  return (
    <Sheet
      className="step-sheet"
      data-layer={layer}
      aria-label={label}
      mark={<ToolTile tool={tileOfRow(row)} size="lg" />}
      title={t(row.toolName)}
      subtitle={label}
      footNote={t('Changing a step saves a new Recipe version. Vellora never changes it again by itself.')}
      onClose={onClose}
    >
      <section className="step-sheet-card vl-well">
        <h3>{tool.by === 'member' ? t('Why it is here') : t('Why Vellora picked it')}</h3>
        <p dir={reasonDirection(reason)}>{reason}</p>
        {read.phase === 'ready' && <Comparison tool={tool} options={read.value} />}
      </section>
      {extra}
      {tool.tool !== tool.standIn && (
        <section className="step-sheet-card vl-well">
          <h3>{t("If a Computer can't run it")}</h3>
          <p>
            <FilledText
              text={
                tool.cost === 'free'
                  ? t('Posts use {toolName} instead, free, and the cost OK says so once. Making never stops.')
                  : t(
                      'Posts use {toolName} instead, free, and the cost OK says so once. Only an ended sign-in makes them wait: sign in again, or sign out of that account.',
                    )
              }
              places={{ toolName: <b>{t(tool.standInName)}</b> }}
            />
          </p>
        </section>
      )}
      <section className="step-sheet-card">
        <SectionHead as="h3" size="card" title={t('Change')}>
          {others && <span className="vl-small vl-muted">{othersWords(others.length)}</span>}
        </SectionHead>
        {read.phase === 'loading' && (
          <p className="vl-muted" role="status" aria-busy="true">
            {t('Looking at the other tools for this step…')}
          </p>
        )}
        {read.phase === 'failed' && <ReadProblem read={read} />}
        {others?.length === 0 && (
          <p className="vl-muted">{t('Vellora has no other tool for this step yet.')}</p>
        )}
        {others && others.length > 0 && (
          <>
            {blocked && <Notice icon="lock">{blocked}</Notice>}
            <ul className="vl-rows">
              {others.map(other => (
                <OtherToolItem
                  key={other.tool.id}
                  other={other}
                  rowName={row.name}
                  installs={installs}
                  isSaving={busy === other.tool.id}
                  mayUse={!blocked && busy === undefined}
                  onUse={() => save(other.tool.id, () => onUse(other.tool.id))}
                  onInstall={addonId => install(() => beginInstall(addonId))}
                />
              ))}
            </ul>
          </>
        )}
        {problem && <Notice tone="failed">{problem}</Notice>}
      </section>
    </Sheet>
  )
}

function othersWords(count: number): string {
  if (count === 0) return t('Nothing else for this step yet')
  return count === 1
    ? t('{count} other for this step', { count })
    : t('{count} others for this step', { count })
}

function Comparison({
  tool,
  options: { score, costWords },
}: {
  readonly tool: StepTool
  readonly options: StepSheetOptions
}) {
  const needInSentence = tool.need.words.replace(/^(?:A|An|The)\b/, article => article.toLowerCase())
  return (
    <p className="vl-small vl-muted">
      {score === null ? (
        t('Vellora cannot score it for this step now')
      ) : (
        <>
          <b className="step-sheet-score vl-tabular">{t('{score} of {most}', { score, most: BEST_SCORE })}</b>{' '}
          <FilledText
            text={t('for {needInSentence}')}
            places={{ needInSentence: <bdi>{needInSentence}</bdi> }}
          />
        </>
      )}
      {' · '}
      <CostWords cost={tool.cost} words={costWords} />
    </p>
  )
}

function CostWords({ cost, words }: { readonly cost: ToolCost; readonly words: string }) {
  return <span className={cost === 'free' ? 'step-sheet-free' : undefined}>{words}</span>
}

type OtherToolItemProps = {
  readonly other: OtherTool
  readonly rowName: string
  readonly installs: AddonInstalls | undefined
  readonly isSaving: boolean
  readonly mayUse: boolean
  readonly onUse: () => void
  readonly onInstall: (addonId: string) => void
}

function OtherToolItem({ other, rowName, installs, isSaving, mayUse, onUse, onInstall }: OtherToolItemProps) {
  const noteId = useId()
  const { tool, quality, ready, action, size } = other
  const { addonId } = tool
  const working = installs && ownValue(installs.working, addonId ?? '')
  const trend = QUALITY_TRENDS[quality]

  return (
    <li className="other-tool">
      <ToolTile tool={{ addonId, name: tool.name, toolId: tool.id, rowName }} size="md" />
      <div className="vl-row-words">
        <b>{t(tool.name)}</b>
        <p className="vl-small">
          <b data-trend={trend}>
            {trend !== 'flat' && <Icon name={trend === 'up' ? 'arrowUp' : 'arrowDown'} size={12} />}
            {t(quality)}
          </b>
          {' · '}
          <CostWords cost={tool.cost} words={other.costWords} />
        </p>
        <p id={noteId} className="vl-row-note">
          {other.note}
        </p>
        <ToolProblem words={installProblem(installs, addonId)} />
      </div>
      {working ? (
        <InstallProgress addonId={addonId} progress={working} />
      ) : !ready && action === 'install' ? (
        <Button size="sm" aria-describedby={noteId} onClick={() => addonId !== null && onInstall(addonId)}>
          {size ? t('Install · {size}', { size }) : t('Install')}
        </Button>
      ) : (
        <Button
          size="sm"
          aria-describedby={noteId}
          aria-busy={isSaving}
          disabled={!ready || !mayUse}
          onClick={onUse}
        >
          {isSaving ? t('Saving') : t('Use this')}
        </Button>
      )}
    </li>
  )
}
