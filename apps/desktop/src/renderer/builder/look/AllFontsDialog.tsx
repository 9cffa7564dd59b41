/*
 * Lets a person pick a font, from a short row of suggestions or from a searchable dialog with all
 * of them. Both show the same radio rows and report a pick through the same `onPick`; the chosen
 * font itself is held by the parent. The app's language decides which fonts are suggested, which
 * kind the dialog opens on and whether names get a Hebrew sample.
 */
import { fill, t } from '@vellora/records/core/words.ts'
import {
  POST_FONT_CATEGORIES,
  POST_FONTS,
  type PostFont,
  postFont,
} from '@vellora/records/text-style/post-fonts.ts'
import { useId, useRef, useState } from 'react'
import { Button } from '../../kit/controls/Button.tsx'
import { ToggleChip } from '../../kit/controls/Chip.tsx'
import { ChoiceRow } from '../../kit/controls/ChoiceRow.tsx'
import { Field } from '../../kit/controls/Field.tsx'
import { Dialog } from '../../kit/layers/Dialog.tsx'
import { Presence } from '../../kit/motion/Presence.tsx'
import { postFontStyle } from './post-font-faces.ts'
import './AllFontsDialog.css'

type FontProps = {
  readonly chosen: string
  /** The font that is used when none is chosen. */
  readonly own: string
  /** Translated, with its `{note}` place left open. */
  readonly ownNote: string
  /**
   * When false the radios are disabled, but the dialog can still be opened to look through the
   * fonts.
   */
  readonly editable: boolean
  /**
   * Called as soon as a row is picked, in the dialog as well, whose Done button only closes it.
   */
  readonly onPick: (id: string) => void
}

/**
 * 'all' and 'hebrew' are no categories of a font, so `isOfKind` treats them apart. `as const`
 * keeps the literal ids that `Kind` is made from.
 */
const KINDS = [{ id: 'all', name: 'All' }, { id: 'hebrew', name: 'Hebrew' }, ...POST_FONT_CATEGORIES] as const
type Kind = (typeof KINDS)[number]['id']

const HEBREW_SAMPLE = 'שלום'
const FONTS_OFFERED = 3

/** A few fonts, the chosen one among them, and the way to all the others. */
export function FontChoice(props: FontProps) {
  const [showsAll, setShowsAll] = useState(false)
  const suggested = POST_FONTS.filter(font => !speaksHebrew() || font.hebrew).map(({ id }) => id)
  // The own font comes first, and the Set drops its second mention if it is also among the
  // suggestions.
  const offered = [...new Set([props.own, ...suggested])].slice(0, FONTS_OFFERED)
  // A chosen font outside the offer takes the last place, so the row doesn't grow: [own, a, b]
  // with x chosen becomes [own, a, x]. `with` would throw on an empty array, but `own` is always
  // in it.
  const ids = offered.includes(props.chosen) ? offered : offered.with(-1, props.chosen)
  return (
    <div className="font-choice">
      <span className="vl-field-label">{t('Font')}</span>
      <FontRadios {...props} fonts={ids.map(postFont)} />
      <Button size="sm" icon="search" onClick={() => setShowsAll(true)}>
        {t('All fonts')}
      </Button>
      <Presence>{showsAll && <AllFontsDialog {...props} onClose={() => setShowsAll(false)} />}</Presence>
    </div>
  )
}

export function AllFontsDialog({ onClose, ...props }: FontProps & { readonly onClose: () => void }) {
  const [search, setSearch] = useState('')
  const [kind, setKind] = useState<Kind>(speaksHebrew() ? 'hebrew' : 'all')
  const searchField = useRef<HTMLInputElement>(null)
  const sought = search.trim().toLowerCase()
  // A font has to pass both the kind and the search. The note is searched untranslated and
  // translated, so either wording finds it.
  const fonts = POST_FONTS.filter(
    font =>
      isOfKind(font, kind) && [font.name, font.note, t(font.note)].join(' ').toLowerCase().includes(sought),
  )
  // When nothing is editable the disabled radios can't take focus, so the list itself becomes a
  // tab stop.
  return (
    <Dialog
      wide
      className="all-fonts"
      title={t('All fonts')}
      initialFocus={searchField}
      onClose={onClose}
      foot={
        <Button variant="primary" onClick={onClose}>
          {t('Done', { sense: 'editing' })}
        </Button>
      }
    >
      <Field
        ref={searchField}
        type="search"
        icon="search"
        maxLength={40}
        aria-label={t('Find a font')}
        placeholder={t('Find a font')}
        value={search}
        onChange={event => setSearch(event.currentTarget.value)}
      />
      <fieldset className="vl-chips" aria-label={t('Kinds of font')}>
        {KINDS.map(({ id, name }) => (
          <ToggleChip key={id} pressed={id === kind} onClick={() => setKind(id)}>
            {t(name, { sense: 'font' })}
          </ToggleChip>
        ))}
      </fieldset>
      <div className="all-fonts-list" tabIndex={props.editable ? undefined : 0}>
        {fonts.length > 0 ? (
          <FontRadios {...props} fonts={fonts} />
        ) : (
          <p className="vl-muted">{t('No font by that name.')}</p>
        )}
      </div>
    </Dialog>
  )
}

function FontRadios({
  fonts,
  chosen,
  own,
  ownNote,
  editable,
  onPick,
}: FontProps & { readonly fonts: readonly PostFont[] }) {
  // The short row stays mounted behind the dialog, so each set of radios needs a name of its own;
  // with a shared one the browser would treat both as one group.
  const group = useId()
  return (
    <fieldset className="font-radios" aria-label={t('Font')} disabled={!editable}>
      {fonts.map(font => (
        <ChoiceRow
          key={font.id}
          name={group}
          checked={font.id === chosen}
          onChange={() => onPick(font.id)}
          title={
            <span className="font-name" style={postFontStyle(font)}>
              <bdi>{font.name}</bdi> {speaksHebrew() && font.hebrew && HEBREW_SAMPLE}
            </span>
          }
          note={font.id === own ? fill(ownNote, { note: t(font.note) }) : t(font.note)}
        />
      ))}
    </fieldset>
  )
}

/**
 * Hebrew is a flag that cuts across the categories, and a font may lack it, hence the comparison
 * with true.
 */
function isOfKind(font: PostFont, kind: Kind): boolean {
  return kind === 'all' || (kind === 'hebrew' ? font.hebrew === true : font.category === kind)
}

function speaksHebrew(): boolean {
  return window.vellora.language === 'he'
}
