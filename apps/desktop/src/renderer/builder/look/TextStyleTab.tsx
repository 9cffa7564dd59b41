import { RECIPE_FONTS, RECIPE_LOOKS } from '@vellora/records/compositions/drawn-text-style.ts'
import { sameJson } from '@vellora/records/core/same-json.ts'
import { t } from '@vellora/records/core/words.ts'
import type { Recipe } from '@vellora/records/recipes/recipe.ts'
import { placedByChart } from '@vellora/records/steps/chart-answers.ts'
import { drawnColours } from '@vellora/records/steps/own-colours.ts'
import { postFont } from '@vellora/records/text-style/post-fonts.ts'
import { readableLetters, TEXT_LOOKS, TEXT_SIZES } from '@vellora/records/text-style/text-look.ts'
import {
  DEFAULT_TEXT_STYLE,
  type DrawnTextKind,
  TEXT_ANIMATIONS,
  type TextStyle,
} from '@vellora/records/text-style/text-style.ts'
import { useState } from 'react'
import { PickGroup } from '../../kit/controls/PickGroup.tsx'
import { Switch } from '../../kit/controls/Switch.tsx'
import { Row } from '../../kit/display/Row.tsx'
import { LoadingLine } from '../../kit/display/StateBoxes.tsx'
import { SummaryRow } from '../../kit/display/SummaryRow.tsx'
import { SideSheet } from '../../kit/layers/SideSheet.tsx'
import { Presence } from '../../kit/motion/Presence.tsx'
import { textStyleLine } from '../../logic/pipelines/pipeline-settings.ts'
import { ReadFailed } from '../TabPieces.tsx'
import { FontChoice } from './AllFontsDialog.tsx'
import { ColourSwatches } from './LookChoices.tsx'
import { TextSample, type TextSampleProps } from './TextSample.tsx'
import { animationsOn, changedTextStyle, RECIPE_BOXES, type TextStyleChange } from './text-style-edit.ts'
import { UnsavedLookBar } from './UnsavedLookBar.tsx'
import { type LookProps, useLookEdit } from './use-look-edit.ts'
import { useOwnColours } from './use-own-colours.ts'

/** The row of the fonts and animations, with its sheet and its save bar. */
export function TextStyleTab({
  kind,
  recipe,
  ...props
}: LookProps & { readonly kind: DrawnTextKind; readonly recipe: Recipe }) {
  const [open, setOpen] = useState(false)
  const edit = useLookEdit(props, {
    kind: 'textStyle',
    family: window.vellora.textStyle,
    editedOf: ({ pageId: _page, pipelineId: _pipeline, ...style }) => style,
    same: sameJson,
    words: {
      name: t('the fonts and animations'),
      saved: t('Fonts and animations saved for {pipelineName}. New Posts use them.', {
        pipelineName: props.pipelineName,
      }),
      notSaved: t('The fonts and animations were not saved.'),
      threw: value => t('Vellora could not save the fonts and animations: {problem}', { problem: value }),
    },
  })
  const { read, value, change } = edit
  const colours = useOwnColours(props.pageId, props.pipelineId)
  return (
    <>
      <SummaryRow
        icon="font"
        title={t('Fonts and animations')}
        summary={value ? textStyleLine(kind, value) : t('Looking…')}
        problem={read.phase === 'failed' ? read.message : null}
        onOpen={() => setOpen(true)}
      />
      <Presence>
        {open && (
          <SideSheet wide title={t('Fonts and animations')} onClose={() => setOpen(false)}>
            {read.phase === 'loading' && <LoadingLine>{t('Looking…')}</LoadingLine>}
            {read.phase === 'failed' && (
              <ReadFailed title={t('The fonts and animations did not open')} read={read} />
            )}
            {value && (
              <TextStyleEditor
                kind={kind}
                style={value}
                drawn={drawnColours(recipe.steps, colours)}
                ownBox={placedByChart(DEFAULT_TEXT_STYLE, recipe).box ?? RECIPE_BOXES[kind]}
                editable={props.editable}
                onChange={next => change(changedTextStyle(kind, value, next))}
              />
            )}
          </SideSheet>
        )}
      </Presence>
      <UnsavedLookBar
        edit={edit}
        kind="text_style"
        label={t('Unsaved fonts and animations')}
        text={t('You changed the fonts and animations. New Posts use them once you save.')}
      />
    </>
  )
}

type TextStyleEditorProps = Pick<TextSampleProps, 'drawn' | 'ownBox'> & {
  readonly kind: DrawnTextKind
  readonly style: TextStyle
  readonly editable: boolean
  readonly onChange: (change: TextStyleChange) => void
}

function TextStyleEditor({ kind, style, drawn, ownBox, editable, onChange }: TextStyleEditorProps) {
  const font = style.font ?? RECIPE_FONTS[kind]
  const look = style.look ?? RECIPE_LOOKS[kind]
  const on = animationsOn(kind, style.animations)
  return (
    <div className="look-editor">
      <TextSample
        {...style}
        drawn={drawn}
        ownBox={ownBox}
        kind={kind}
        font={postFont(font)}
        animations={on}
        look={look}
        onBox={editable ? box => onChange({ box }) : undefined}
      />
      <div className="look-controls">
        <FontChoice
          chosen={font}
          own={RECIPE_FONTS[kind]}
          ownNote={t("The Recipe's own. {note}")}
          editable={editable}
          onPick={font => onChange({ font })}
        />
        <ColourSwatches
          title={t('Colour')}
          current={style.colour}
          editable={editable}
          note={
            drawn &&
            style.colour !== null &&
            readableLetters(style.colour, drawn.ground, drawn.letters) !== style.colour &&
            t('Hard to read on these colours, so the words have another there.')
          }
          onPick={colour => onChange({ colour })}
        />
        <PickGroup
          label={t('Size')}
          held={style.size}
          choices={TEXT_SIZES}
          editable={editable}
          onPick={size => onChange({ size })}
        />
        <PickGroup
          label={t('Style')}
          held={look}
          choices={TEXT_LOOKS}
          editable={editable}
          onPick={look => onChange({ look })}
        />
        {kind !== 'kinetic' && (
          <Row title={t('Capitals')}>
            <Switch
              label={t('Capitals')}
              on={style.capitals}
              disabled={!editable}
              onChange={capitals => onChange({ capitals })}
            />
          </Row>
        )}
        <fieldset>
          <legend className="vl-field-label">{t('Animations')}</legend>
          {TEXT_ANIMATIONS[kind].map(({ id, name, note }) => (
            <Row key={id} title={t(name)} note={t(note)}>
              <Switch
                label={t(name)}
                on={on.includes(id)}
                disabled={!editable || (on.length === 1 && on.includes(id))}
                onChange={isOn => onChange({ on: isOn ? [...on, id] : on.filter(other => other !== id) })}
              />
            </Row>
          ))}
        </fieldset>
      </div>
    </div>
  )
}
