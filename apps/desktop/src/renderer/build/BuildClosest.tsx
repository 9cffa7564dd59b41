import type { BuildResult } from '@vellora/records/builds/build-result.ts'
import { Button } from '../kit/controls/Button.tsx'
import { buildClosestWords, leftProblems } from '../logic/agent/build-results.ts'
import { buildTakesWords } from '../logic/agent/build-takes.ts'
import { OfferedFixes, ProblemList, ResultCard, type ResultProps } from './ResultCard.tsx'

export function BuildClosest(props: ResultProps) {
  const { result, format, accepting, onKeep, change, onSeeMore } = props
  const words = buildClosestWords(result, format)
  const buttons = (
    <>
      {onSeeMore && (
        <Button variant="primary" size="lg" disabled={accepting} onClick={onSeeMore}>
          {buildTakesWords().seeMore}
        </Button>
      )}
      {change && (
        <Button size="lg" disabled={accepting} onClick={change.open}>
          {words.change}
        </Button>
      )}
      {onKeep && (
        <Button variant="ghost" size="lg" disabled={accepting} aria-busy={accepting} onClick={onKeep}>
          {words.useAnyway}
        </Button>
      )}
    </>
  )
  const stillWrong = leftProblems(result).still.map(({ sentence }) => sentence)
  return (
    <ResultCard {...props} words={words} stillWrong={stillWrong} buttons={buttons}>
      <header className="build-head">
        <h2 className="vl-title-2">{words.title}</h2>
        <p className="vl-muted">{words.line}</p>
      </header>
      <StillWrongList result={result} label={words.stillLabel} />
    </ResultCard>
  )
}

export function StillWrongList({ result, label }: { readonly result: BuildResult; readonly label: string }) {
  const { still, others } = leftProblems(result)
  return (
    <>
      <ProblemList label={label} lines={still} />
      <OfferedFixes lines={others} />
    </>
  )
}
