import { t } from '@vellora/records/core/words.ts'
import type { BuildTerms } from '@vellora/records/planning/build-terms.ts'
import { Button } from '../kit/Button.tsx'
import { Icon } from '../kit/Icon.tsx'
import { buildFacts, chatProblemWords } from '../logic/agent/agent.ts'

const FACT_ICONS = { clock: 'clock', tries: 'redo', spark: 'sparkles' } as const

export function BuildTermsList({ terms }: { readonly terms: BuildTerms }) {
  return (
    <ul className="pcard-terms pcard-facts vl-well vl-small" aria-label={t('Before it starts')}>
      {buildFacts(terms).map(({ icon, strong, rest }) => (
        <li key={icon}>
          <Icon name={FACT_ICONS[icon]} size={14} />
          <span>
            <b>{strong}</b>
            {rest}
          </span>
        </li>
      ))}
    </ul>
  )
}

/** What became of a card that was pressed. */
export function CardDone({
  words,
  onOpen,
}: {
  readonly words: string
  readonly onOpen: (() => void) | undefined
}) {
  return (
    <div className="pcard-state pcard-state-ok">
      <Icon name="checkCircle" />
      <p role="status">{words}</p>
      {onOpen && (
        <Button size="sm" onClick={onOpen}>
          {t('Open')}
        </Button>
      )}
    </div>
  )
}

export function CardProblem({ problem }: { readonly problem: string | undefined }) {
  return (
    problem && (
      <p className="pcard-problem chat-problem" role="alert">
        <Icon name="alert" size={14} />
        {chatProblemWords(problem)}
      </p>
    )
  )
}
