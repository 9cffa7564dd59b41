import { t } from '@vellora/records/core/words.ts'
import { FailedBox } from '../kit/display/StateBoxes.tsx'
import type { RecipeReader } from './use-recipe.ts'

export function RecipeFailed({ recipe }: { readonly recipe: RecipeReader & { readonly phase: 'failed' } }) {
  return (
    <FailedBox
      title={t('The Recipe did not open')}
      message={recipe.message}
      onRetry={recipe.retryable ? recipe.reload : undefined}
    />
  )
}
