import type { Blueprint } from '@vellora/records/blueprint/blueprint.ts'
import { t } from '@vellora/records/core/words.ts'
import { partChoices } from '@vellora/records/planning/compose/part-choices.ts'
import { useLayoutEffect, useRef, useState } from 'react'
import { useFrame } from '../../shared/frame/frame-context.ts'
import { addChartPart, chooseChartPart, type OpenRecipe } from '../recipe-saves.ts'
import type { OpenChoices } from './PartChoicesPopover.tsx'
import type { ChartEditor } from './RecipeChart.tsx'

type OpenPart = Omit<OpenChoices, 'choices'> & { readonly part: string }

/** Saves the chart's choices at once, which it cannot while the steps hold an unsaved edit. */
export function useChartEditor(
  recipe: OpenRecipe,
  blueprint: Blueprint,
  hasUnsavedSteps: boolean,
): ChartEditor {
  const { openChatOn } = useFrame()
  const [open, setOpen] = useState<OpenPart>()
  const [adding, setAdding] = useState<string>()
  const isSaving = useRef(false)
  const { wordsPlaced, current } = recipe
  const choices = open && partChoices(blueprint, open.part, { steps: current.steps, wordsPlaced })
  const saveFirst = t('Save or discard your change to the steps first.')
  const hasUnsavedNow = useRef(hasUnsavedSteps)
  useLayoutEffect(() => {
    hasUnsavedNow.current = hasUnsavedSteps
  })
  /** Undo saves a new version too, over which steps that were edited since could not be saved any more. */
  const undoable: OpenRecipe = {
    ...recipe,
    toast: (text, undo) =>
      recipe.toast(text, undo && (() => (hasUnsavedNow.current ? recipe.toast(saveFirst) : undo()))),
  }

  return {
    open: open && choices && { ...open, choices },
    adding,
    onOpen: part => setOpen({ part }),
    onClose: () => setOpen(undefined),

    async onChoose(choiceId) {
      if (!open || isSaving.current) return
      const { part } = open
      if (hasUnsavedSteps) return setOpen({ part, problem: saveFirst })
      isSaving.current = true
      setOpen({ part, saving: choiceId })
      const problem = await chooseChartPart(undoable, blueprint, part, choiceId)
      isSaving.current = false
      setOpen(now => (now?.part !== part ? now : problem === undefined ? undefined : { part, problem }))
      if (problem === undefined) focusPart(part)
    },

    async onAdd(part) {
      if (isSaving.current) return
      if (hasUnsavedSteps) return recipe.toast(saveFirst)
      isSaving.current = true
      setAdding(part)
      await addChartPart(undoable, blueprint, part)
      isSaving.current = false
      setAdding(undefined)
      focusPart(part)
    },

    onTellAgent() {
      setOpen(undefined)
      openChatOn()
    },
  }
}

/** Once the chart is drawn anew; a Part that was taken out hands the focus to what adds it back. */
function focusPart(part: string) {
  requestAnimationFrame(() => {
    const entry = `.ch-part[data-part="${CSS.escape(part)}"]:not([data-slide-gone])`
    const target =
      document.querySelector<HTMLElement>(entry) ?? document.querySelector<HTMLElement>('.ch-add')
    target?.focus({ preventScroll: true })
  })
}
