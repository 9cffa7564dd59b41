import { t } from '@vellora/records/core/words.ts'
import { TALKING_LOOKS, talkingLookOf } from '@vellora/records/footage/talking/talking-looks.ts'
import {
  TALKING_PICTURE_MOVES,
  TALKING_PICTURE_SOURCES,
  TALKING_SHOWS,
  type TalkingPictureSource,
  type TalkingStyle,
  talkingEntranceOf,
  talkingEntrancesFor,
  talkingFontOf,
} from '@vellora/records/footage/talking/talking-style.ts'
import { Switch } from '../../kit/controls/Switch.tsx'
import { Row } from '../../kit/display/Row.tsx'
import { SideSheet } from '../../kit/layers/SideSheet.tsx'
import { PhoneFrame } from '../../shared/phone/PhoneFrame.tsx'
import { FontChoice } from './AllFontsDialog.tsx'
import { CaptionReel, CaptionSample } from './CaptionReel.tsx'
import { ChoiceChips, ColourSwatches } from './LookChoices.tsx'

type LookSheetProps = {
  readonly style: TalkingStyle
  readonly picture: string | undefined
  readonly editable: boolean
  readonly onChange: (style: TalkingStyle) => void
  readonly onClose: () => void
}

export const PICTURE_SOURCE_NAMES: Readonly<Record<TalkingPictureSource, string>> = {
  icons: '3D icons',
  models: '3D models',
  made: 'Made for each Post',
  off: 'Off',
}

export function LookSheet({ style, picture, editable, onChange, onClose }: LookSheetProps) {
  const change = (next: Partial<TalkingStyle>) => onChange({ ...style, ...next })
  const entrances = talkingEntrancesFor(style.show)
  const ownFont = talkingLookOf(style.look).font
  return (
    <SideSheet wide title={t('Look')} onClose={onClose}>
      <div className="look-editor">
        <PhoneFrame unit="0.78px">
          <CaptionReel style={style} picture={picture} />
        </PhoneFrame>
        <div className="look-controls">
          <ChoiceChips
            title={t('How the captions show')}
            choices={TALKING_SHOWS.map(show => ({
              ...show,
              sample: <CaptionSample style={{ ...style, show: show.id }} />,
            }))}
            current={style.show}
            editable={editable}
            onPick={show => change({ show })}
          />
          {entrances.length > 0 && (
            <ChoiceChips
              title={t('How the words come in')}
              choices={entrances}
              current={talkingEntranceOf(style.show, style.entrance).id}
              editable={editable}
              onPick={entrance => change({ entrance })}
            />
          )}
          <ChoiceChips
            title={t('Caption look')}
            choices={TALKING_LOOKS.map(({ id, name }) => ({
              id,
              name,
              sample: <CaptionSample still style={{ ...style, look: id }} />,
            }))}
            current={style.look}
            editable={editable}
            onPick={look => change({ look })}
          />
          <FontChoice
            chosen={talkingFontOf(style)}
            own={ownFont}
            ownNote={t("The look's own. {note}")}
            editable={editable}
            onPick={font => change({ font: font === ownFont ? null : font })}
          />
          <ColourSwatches
            title={t('Colour')}
            current={style.colour}
            editable={editable}
            onPick={colour => change({ colour })}
          />
          {style.show === 'key_words' && (
            <ColourSwatches
              title={t('Colour of the key words')}
              current={style.keyColour}
              editable={editable}
              onPick={keyColour => change({ keyColour })}
            />
          )}
          <ChoiceChips
            title={t('3D pictures')}
            choices={TALKING_PICTURE_SOURCES.map(id => ({ id, name: PICTURE_SOURCE_NAMES[id] }))}
            current={style.pictures}
            editable={editable}
            onPick={pictures => change({ pictures })}
          />
          {style.pictures !== 'off' && (
            <ChoiceChips
              title={t('How the pictures come in')}
              choices={TALKING_PICTURE_MOVES}
              current={style.move}
              editable={editable}
              onPick={move => change({ move })}
            />
          )}
          <Row title={t('Music')} note={t('Quiet, under your voice')}>
            <Switch
              label={t('Music')}
              on={style.music}
              disabled={!editable}
              onChange={music => change({ music })}
            />
          </Row>
        </div>
      </div>
    </SideSheet>
  )
}
