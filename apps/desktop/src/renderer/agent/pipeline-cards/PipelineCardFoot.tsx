import { t } from '@vellora/records/core/words.ts'
import type { BuildTerms } from '@vellora/records/planning/build-terms.ts'
import { BuildFactList } from '../../build/BuildFactList.tsx'
import { Button } from '../../kit/controls/Button.tsx'
import { Icon } from '../../kit/display/Icon.tsx'
import { buildFacts } from '../../logic/agent/agent.ts'

export function BuildTermsList({ terms }: { readonly terms: BuildTerms }) {
  return (
    <BuildFactList
      className="pcard-terms pcard-facts vl-small"
      facts={buildFacts(terms)}
      label={t('Before it starts')}
      iconSize={14}
    />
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
        {problem}
      </p>
    )
  )
}
