/*
 * Puts a card with the look of talking Posts beside a Recipe's steps, when one of the steps has
 * such a style. The card sums the style up in a moving preview and a few facts, and opens a sheet
 * in which it can be changed. Changes travel from the sheet through the card's `onChange` into the
 * row the style came from; the card keeps no copy of the style.
 */
import { t } from '@vellora/records/core/words.ts'
import { talkingLookOf } from '@vellora/records/footage/talking/talking-looks.ts'
import {
  TALKING_PICTURE_MOVES,
  TALKING_SHOWS,
  type TalkingStyle,
} from '@vellora/records/footage/talking/talking-style.ts'
import { useState } from 'react'
import { Button } from '../../kit/controls/Button.tsx'
import { Presence } from '../../kit/motion/Presence.tsx'
import { PhoneFrame } from '../../shared/phone/PhoneFrame.tsx'
import { StepsList, type StepsListProps } from '../recipe/StepsList.tsx'
import { CaptionReel } from './CaptionReel.tsx'
import { LookSheet, PICTURE_SOURCE_NAMES } from './LookSheet.tsx'
import { useNewestVideoPicture } from './use-newest-video-picture.ts'
import './LookCard.css'

/** The steps, and beside them the look of a Recipe that makes talking Posts. */
export function StepsWithLook({ pageId, ...list }: StepsListProps & { readonly pageId: string }) {
  // The first row with a style decides, and edits go back to that row by its id. Without one the
  // steps stand alone.
  const row = list.rows.find(({ talkingStyle }) => talkingStyle)
  if (!row?.talkingStyle) return <StepsList {...list} />
  return (
    <div className="steps-with-look">
      <StepsList {...list} />
      <LookCard
        pageId={pageId}
        style={row.talkingStyle}
        editable={list.editable}
        onChange={talkingStyle => list.onChange(row.id, { talkingStyle })}
      />
    </div>
  )
}

type LookCardProps = {
  readonly pageId: string
  readonly style: TalkingStyle
  readonly editable: boolean
  readonly onChange: (style: TalkingStyle) => void
}

export function LookCard({ pageId, style, editable, onChange }: LookCardProps) {
  const [open, setOpen] = useState(false)
  const picture = useNewestVideoPicture(pageId)
  // An id that isn't in the list gives undefined, which `dotted` leaves out.
  const show = TALKING_SHOWS.find(({ id }) => id === style.show)?.name
  // With the pictures off there is nothing to move, so the fact names no move.
  const move =
    style.pictures === 'off' ? undefined : TALKING_PICTURE_MOVES.find(({ id }) => id === style.move)?.name
  const facts = [
    [t('Captions'), dotted(show, talkingLookOf(style.look).name)],
    [t('3D pictures'), dotted(PICTURE_SOURCE_NAMES[style.pictures], move)],
    [t('Music'), style.music ? t('Quiet, under your voice') : t('Off')],
  ]
  // The card's preview stands still while the sheet is open and runs again once it closes. Someone
  // who can't edit may still open the sheet, under another button text.
  return (
    <aside className="look-card vl-card vl-card-padded" aria-label={t('Look')}>
      <h3>{t('Look')}</h3>
      <PhoneFrame unit="0.56px">
        <CaptionReel style={style} picture={picture} still={open} />
      </PhoneFrame>
      <dl>
        {facts.map(([term, words]) => (
          <div key={term}>
            <dt className="vl-strong">{term}</dt>
            <dd className="vl-small vl-muted">{words}</dd>
          </div>
        ))}
      </dl>
      <Button onClick={() => setOpen(true)}>{editable ? t('Change the look') : t('See the look')}</Button>
      <Presence>
        {open && (
          <LookSheet
            style={style}
            picture={picture}
            editable={editable}
            onChange={onChange}
            onClose={() => setOpen(false)}
          />
        )}
      </Presence>
    </aside>
  )
}

/**
 * Translates the names itself, so they are passed in untranslated. A missing one takes its dot
 * with it: 'A' and undefined give just 'A'.
 */
function dotted(...names: readonly (string | undefined)[]): string {
  return names.flatMap(name => (name ? t(name) : [])).join(' · ')
}
