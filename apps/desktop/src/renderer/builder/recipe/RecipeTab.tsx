import { toolRows } from '@vellora/records/addons/routing/recipe-tools.ts'
import type { StandInUse } from '@vellora/records/addons/routing/stand-in-making.ts'
import type { StepTool } from '@vellora/records/addons/routing/step-tools.ts'
import { t } from '@vellora/records/core/words.ts'
import type { ExampleId } from '@vellora/records/recipes/examples.ts'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import { stepName } from '@vellora/records/recipes/step-name.ts'
import { type ReactNode, useId, useState } from 'react'
import { Button } from '../../kit/controls/Button.tsx'
import { SectionHead } from '../../kit/display/PageHeader.tsx'
import { Presence } from '../../kit/motion/Presence.tsx'
import { answered } from '../../kit/state/reader.ts'
import {
  clipToolRows,
  freshToolRows,
  isClipsRecipe,
  recipeVersionLine,
  type ShownToolRow,
  withStandInRows,
} from '../../logic/pipelines/recipe-tools.ts'
import { hasTool, type RowWithTool, StepToolSheet } from '../../shared/tools/StepToolSheet.tsx'
import { ToolAdvice } from '../../shared/tools/ToolAdvice.tsx'
import { useAddonInstalls } from '../../shared/tools/use-addons.ts'
import { useToolAdvice } from '../../shared/tools/use-tool-advice.ts'
import { beginInstall } from '../../shared/tools/use-tool-presses.ts'
import { ToolRowGroups } from './ToolRows.tsx'
import './RecipeTab.css'

type ToolsOfVersion = {
  readonly version: number
  readonly steps: readonly Step[]
  readonly tools: readonly StepTool[]
}

type RecipeTabProps = ToolsOfVersion & {
  readonly pageId: string
  readonly pipelineId: string
  readonly example: ExampleId
  /** The Recipe was built fresh, and has only its Format in common with `example`. */
  readonly fresh?: boolean
  readonly editable: boolean
  /** The steps hold an edit that is not saved yet. */
  readonly unsaved: boolean
  readonly needs?: ReactNode
  readonly intro?: boolean
  /** The full list of steps, shown on request and while one of them is being edited. */
  readonly every: ReactNode
  readonly editing: boolean
  readonly standIns?: readonly StandInUse[]
  readonly sheetExtra?: (row: ShownToolRow) => ReactNode
  /** `text` is for a toast. */
  readonly onSaved: (saved: ToolsOfVersion & { readonly text: string }) => void
  readonly onStale: () => void
}

/** A saved Recipe's steps with the tool that makes each. */
export function RecipeTab(props: RecipeTabProps) {
  const { pageId, pipelineId, example, version, steps, tools, editing, intro = true, standIns = [] } = props
  const everyId = useId()
  const [openKey, setOpenKey] = useState<string>()
  const [showsEvery, setShowsEvery] = useState(false)
  const installs = useAddonInstalls()
  const advice = useToolAdvice(pipelineId, example, tools, installs)
  const isClips = isClipsRecipe(steps)
  const rows = withStandInRows(rowsOf(props), standIns)
  const open = rows.filter(hasTool).find(({ key }) => key === openKey)
  const blocked = blockedWords(props)
  const isEveryShown = showsEvery || editing

  async function changeTool(row: RowWithTool, toolId: string, savedWords: string): Promise<string | null> {
    const change = { stepId: row.tool.stepId, toolId, basedOn: version }
    const answer = await window.vellora.recipeStart.useTool(pageId, pipelineId, change)
    if (!answer.ok) return answer.message
    const used = answer.value
    if ('refused' in used) {
      if (used.refused === 'stale') props.onStale()
      return used.text
    }
    setOpenKey(undefined)
    const next = used.saved.version
    const text = t(savedWords, {
      stepName: stepName(row.name),
      toolName: t(used.tool.toolName),
      version: next,
    })
    props.onSaved({ version: next, steps: used.steps, tools: used.tools, text })
    return null
  }

  function standInLine({ key }: ShownToolRow) {
    const use = standIns.find(({ stepId }) => stepId === key)
    return use && <p className="vl-small vl-muted">{use.line}</p>
  }

  function adviceLine(row: ShownToolRow) {
    const stepAdvice = hasTool(row) && advice.of(row.tool.stepId)
    if (!stepAdvice) return undefined
    return (
      <ToolAdvice
        advice={stepAdvice}
        installs={installs}
        stepName={stepName(row.name)}
        blocked={blocked}
        onInstall={beginInstall}
        onSwitch={({ toolId }) =>
          changeTool(row, toolId, 'Switched to {toolName}. Saved as Recipe version {version}.')
        }
        onKeep={({ key }) => {
          advice.answered(key)
          void answered(() => window.vellora.recipeStart.answerOffer(pipelineId, key))
        }}
      />
    )
  }

  return (
    <>
      <div className="recipe-side">
        {props.needs}
        <section className="recipe-tools vl-card">
          <SectionHead size="card" title={t('Steps')} lead={intro && leadWords(isClips, tools.length > 0)} />
          <ToolRowGroups
            rows={rows}
            onOpen={({ key }) => setOpenKey(key)}
            extra={standInLine}
            advice={adviceLine}
          />
          {isClips && <p className="recipe-clips-cost vl-small vl-muted">{clipsCostLine()}</p>}
          <div className="recipe-tools-foot">
            <span className="vl-small vl-muted">{recipeVersionLine(version, rows)}</span>
            {!editing && (
              <Button
                variant="ghost"
                size="sm"
                aria-expanded={showsEvery}
                aria-controls={everyId}
                onClick={() => setShowsEvery(!showsEvery)}
              >
                {showsEvery ? t('Hide every step') : t('Show every step')}
              </Button>
            )}
          </div>
        </section>
      </div>
      <div id={everyId} className="recipe-every" hidden={!isEveryShown}>
        {isEveryShown && props.every}
      </div>
      <Presence>
        {open && (
          <StepToolSheet
            key={open.key}
            example={example}
            row={open}
            blocked={blocked}
            extra={
              <>
                {standInLine(open)}
                {props.sheetExtra?.(open)}
                {adviceLine(open)}
              </>
            }
            onUse={toolId =>
              changeTool(open, toolId, '{stepName} now uses {toolName}. Saved as Recipe version {version}.')
            }
            onClose={() => setOpenKey(undefined)}
          />
        )}
      </Presence>
    </>
  )
}

/** A Pipeline made from Clips that has no saved Recipe goes through the same steps. */
export function ClipSteps() {
  const nothing = () => undefined
  return (
    <section className="recipe-tools vl-card">
      <SectionHead size="card" title={t('Steps')} />
      <ToolRowGroups rows={clipToolRows()} onOpen={nothing} extra={nothing} advice={nothing} />
      <p className="recipe-tools-foot vl-small vl-muted">{clipsCostLine()}</p>
    </section>
  )
}

function rowsOf({ example, steps, tools, fresh }: RecipeTabProps): readonly ShownToolRow[] {
  if (isClipsRecipe(steps)) return clipToolRows(steps)
  return fresh && tools.length === 0 ? freshToolRows(steps) : toolRows(example, tools, steps)
}

function clipsCostLine(): string {
  return t("A Clip costs no credits: Vellora's steps run on your Computer and your AI Account.")
}

function blockedWords({ editable, unsaved }: RecipeTabProps): string | null {
  if (!editable) return t('You can look at this step. Only an Editor can change it.')
  return unsaved
    ? t('Save or discard your change to the steps first. A tool is changed on the Recipe as it is saved.')
    : null
}

function leadWords(isClips: boolean, hasTools: boolean): string {
  if (isClips) {
    return t(
      "The steps every Clip goes through, from Snipwell on your Computer to the Upload, with the tool that does each and what it costs. Show every step to read or tune Vellora's.",
    )
  }
  return hasTools
    ? t('Vellora picked a tool for each step. Tap a step to see why, or to change it.')
    : t('These are the tools this Recipe was started with. Nothing was picked for them.')
}
