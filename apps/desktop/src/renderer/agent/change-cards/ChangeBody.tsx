import { escapeRegExp } from '@vellora/records/core/escape-reg-exp.ts'
import { hasHebrew } from '@vellora/records/core/has-hebrew.ts'
import { isText } from '@vellora/records/core/parsed.ts'
import { t, wordsLanguage } from '@vellora/records/core/words.ts'
import { createContext, Fragment, type ReactNode, use, useState } from 'react'
import { Button } from '../../kit/controls/Button.tsx'
import type { ChangeCardCost, ChangeCardRow, ChangeCardWords } from '../../logic/agent/change-cards.ts'
import { ChannelRowWords } from '../../shared/ChannelRowWords.tsx'

const FOLDED_LINES = 8

/** The names that people chose, among a card's texts. */
export const CardNames = createContext<readonly (string | undefined)[]>([])

/** Isolates the card's names, so that one in another direction does not scramble the sentence around it. */
export function NamedText({ text }: { readonly text: string }) {
  const allNames = use(CardNames)
  // Else the full stop of an English sentence would stand before it.
  if (wordsLanguage() === 'he' && !hasHebrew(text)) return <bdi>{text}</bdi>
  const names = allNames.filter(isText).sort((one, other) => other.length - one.length)
  if (names.length === 0) return text
  const parts = text.split(new RegExp(`(${names.map(escapeRegExp).join('|')})`))
  return keyed(parts, (part, place) => (place % 2 === 1 ? <bdi>{part}</bdi> : part))
}

/** `children` is what the card quotes from a Member or a platform. */
export function ChangeBody({
  words,
  children,
}: {
  readonly words: ChangeCardWords
  readonly children?: ReactNode
}) {
  const { intro, goesTo = [], rows, costs = [], facts = [], goingHead, going = [] } = words
  return (
    <>
      {intro && (
        <p className="ask-intro">
          <NamedText text={intro} />
        </p>
      )}
      {goesTo.length > 0 && (
        <ul className="ask-rows vl-rows">
          {keyed(goesTo, ({ place, when }) => (
            <li>
              <ChannelRowWords row={place} />
              {when && <span className="ask-amount vl-tabular">{when}</span>}
            </li>
          ))}
        </ul>
      )}
      <ChangeRows rows={rows} />
      {costs.length > 0 && (
        <ul className="ask-rows vl-rows">
          {keyed(costs, cost => (
            <CostRow {...cost} />
          ))}
        </ul>
      )}
      {children}
      {facts.length > 0 && (
        <div className="ask-facts">
          {keyed(facts, fact => (
            <p>
              <NamedText text={fact} />
            </p>
          ))}
        </div>
      )}
      {goingHead && (
        <div className="pipeline-going">
          <p>{goingHead}</p>
          <GoingLines lines={going} />
        </div>
      )}
    </>
  )
}

function GoingLines({ lines }: { readonly lines: readonly string[] }) {
  const [showsAll, setShowsAll] = useState(false)
  return (
    <>
      <ul>
        {keyed(showsAll ? lines : lines.slice(0, FOLDED_LINES), line => (
          <li>
            <NamedText text={line} />
          </li>
        ))}
      </ul>
      {lines.length > FOLDED_LINES && (
        <Button variant="ghost" size="sm" aria-expanded={showsAll} onClick={() => setShowsAll(!showsAll)}>
          {showsAll ? t('Show fewer') : t('Show all {length}', { length: lines.length })}
        </Button>
      )}
    </>
  )
}

/** Values before and after, then the plain lines that go with them. */
export function ChangeRows({ rows = [] }: { readonly rows?: readonly ChangeCardRow[] }) {
  const labelled = rows.filter(({ label }) => label !== undefined)
  const lines = rows.filter(({ label, to }) => label === undefined && to !== '')
  if (labelled.length + lines.length === 0) return null
  return (
    <div className="page-look">
      {labelled.length > 0 && (
        <dl>
          {keyed(labelled, row => (
            <BeforeAndAfter {...row} />
          ))}
        </dl>
      )}
      {keyed(lines, ({ to }) => (
        <p className="vl-muted">
          <NamedText text={to} />
        </p>
      ))}
    </div>
  )
}

function BeforeAndAfter({ label, from, to, colours }: ChangeCardRow) {
  return (
    <div>
      <dt>{label}</dt>
      <dd>
        {from !== undefined && (
          <>
            <span className="page-look-was" dir="auto">
              <Swatch colour={colours?.from} />
              {from}
            </span>
            <span className="vl-muted">{wordsLanguage() === 'he' ? '←' : '→'}</span>
          </>
        )}
        <span className="change-chip" dir="auto">
          <Swatch colour={colours?.to} />
          {to}
        </span>
      </dd>
    </div>
  )
}

function Swatch({ colour }: { readonly colour: string | undefined }) {
  return colour && <span className="page-look-swatch" style={{ background: colour }} />
}

function CostRow({ tool, what, amount, under }: ChangeCardCost) {
  return (
    <li>
      <span>
        <b>{tool}</b>
        {what && (
          <>
            {' · '}
            <span dir="auto">{what}</span>
          </>
        )}
      </span>
      <span className="ask-amount vl-tabular">
        <b>{amount}</b>
        {under && <span className="vl-muted">{under}</span>}
      </span>
    </li>
  )
}

/** Draws a list that never changes its order, and whose items may repeat. */
export function keyed<Item>(items: readonly Item[], draw: (item: Item, place: number) => ReactNode) {
  return items.map((item, place) => <Fragment key={place}>{draw(item, place)}</Fragment>)
}
