import type { Repair } from '@vellora/records/checks/fixes/repairs.ts'
import { t } from '@vellora/records/core/words.ts'
import { Button } from '../kit/controls/Button.tsx'
import { Chip } from '../kit/controls/Chip.tsx'
import { Icon } from '../kit/display/Icon.tsx'
import { buildPassedWords, leftProblems } from '../logic/agent/build-results.ts'
import { buildTakesWords } from '../logic/agent/build-takes.ts'
import { fixDoneWords } from '../logic/posts/post-redo.ts'
import { OfferedFixes, ResultCard, ResultList, type ResultProps } from './ResultCard.tsx'

type BuildPassedProps = ResultProps & {
  /** Whether a fix is kept as a Lesson. */
  readonly isKeptFix?: (fix: Repair) => boolean
}

export function BuildPassed({ isKeptFix, ...props }: BuildPassedProps) {
  const { result, format, accepting, onKeep, change, onSeeMore } = props
  const words = buildPassedWords(result, format)
  const buttons = (
    <>
      {onKeep && (
        <Button variant="primary" size="lg" disabled={accepting} aria-busy={accepting} onClick={onKeep}>
          {words.looksGood}
        </Button>
      )}
      {change && (
        <Button size="lg" disabled={accepting} onClick={change.open}>
          {words.change}
        </Button>
      )}
      {onSeeMore && (
        <Button variant="ghost" size="lg" disabled={accepting} onClick={onSeeMore}>
          {buildTakesWords().seeMore}
        </Button>
      )}
    </>
  )
  return (
    <ResultCard {...props} words={words} stillWrong={[]} buttons={buttons}>
      <p className="build-badge" data-tone="published">
        <Icon name="check" size={14} />
        {words.badge}
      </p>
      <header className="build-head">
        <h2 className="vl-title-2">{words.title}</h2>
        <p className="vl-muted">{words.line}</p>
      </header>
      {result.fixed.length > 0 && (
        <ResultList label={words.fixedLabel}>
          {result.fixed.map((fix, place) => (
            <FixedItem key={place} fix={fix} isKept={isKeptFix?.(fix) ?? false} />
          ))}
        </ResultList>
      )}
      <OfferedFixes lines={leftProblems({ ...result, stillWrongLines: [] }).others} />
    </ResultCard>
  )
}

function FixedItem({ fix, isKept }: { readonly fix: Repair; readonly isKept: boolean }) {
  return (
    <li data-tone="published" data-kept={isKept ? '' : undefined}>
      <Icon name="check" />
      <bdi>{fixDoneWords(fix).wrong}</bdi>
      {isKept && <Chip icon="book">{t('Kept for next time')}</Chip>}
    </li>
  )
}
