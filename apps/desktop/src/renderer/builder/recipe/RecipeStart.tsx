import { t } from '@vellora/records/core/words.ts'
import { EmptyBox } from '../../kit/display/StateBoxes.tsx'
import { RecipeStartPicker, type RecipeStartPickerProps } from './RecipeStartPicker.tsx'

/** What stands in the place of a Recipe that is not started yet. */
export function RecipeStartOrEmpty({
  editable,
  pageName,
  ...picker
}: RecipeStartPickerProps & { readonly editable: boolean; readonly pageName: string }) {
  if (editable) return <RecipeStartPicker {...picker} />
  return (
    <EmptyBox
      icon="pipeline"
      title={t('No Recipe yet')}
      text={t(
        "An Editor of {pageName} can start {pipelineName}'s Recipe from an Example or from another Pipeline's Recipe.",
        {
          pageName,
          pipelineName: picker.pipelineName,
        },
      )}
    />
  )
}
