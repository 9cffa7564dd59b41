import { t } from '@vellora/records/core/words.ts'
import { LAUNCH_FILM_CAPTURE } from '@vellora/records/launch-film/launch-film-capture.ts'
import { useId, useState } from 'react'
import { Field } from '../../kit/controls/Field.tsx'
import { productAddressProblem } from '../../logic/pipelines/recipe-fields.ts'
import type { RecipeStepRow, StepTuning } from '../../logic/pipelines/recipe-steps.ts'
import { DemoSignInForm } from './DemoSignInForm.tsx'

type WebsiteStepEditProps = {
  readonly row: RecipeStepRow
  readonly pipelineId: string
  readonly editable: boolean
  readonly onChange: (change: StepTuning) => void
}

export function WebsiteStepEdit({ row, pipelineId, editable, onChange }: WebsiteStepEditProps) {
  const idPrefix = useId()
  const [address, setAddress] = useState(row.address ?? '')
  const [more, setMore] = useState(false)

  return (
    <>
      <Field
        label={t('Web address')}
        dir="ltr"
        maxLength={LAUNCH_FILM_CAPTURE.addressChars}
        disabled={!editable}
        autoComplete="off"
        spellCheck={false}
        placeholder="https://app.example.com"
        hint={t(
          "Vellora goes through this page in its own browser and captures each feature. Leave it empty to use the screenshots in this Pipeline's Library.",
        )}
        error={productAddressProblem(address)}
        value={address}
        onChange={({ currentTarget: { value } }) => {
          setAddress(value)
          if (!productAddressProblem(value)) onChange({ address: value })
        }}
      />
      <DemoSignInForm
        idPrefix={idPrefix}
        pipelineId={pipelineId}
        address={address}
        editable={editable}
        more={more}
        onMore={() => setMore(!more)}
      />
    </>
  )
}
