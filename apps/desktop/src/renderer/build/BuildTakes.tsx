import type { TakesView } from '@vellora/records/builds/build-takes.ts'
import { t } from '@vellora/records/core/words.ts'
import { type ComponentProps, useId, useState } from 'react'
import { Button } from '../kit/controls/Button.tsx'
import { Card } from '../kit/display/Card.tsx'
import { takeLostFocus } from '../kit/focus/take-lost-focus.ts'
import { buildTakesTerms, buildTakesWords } from '../logic/agent/build-takes.ts'
import type { TryDot } from '../logic/agent/build-wait.ts'
import { BuildBars } from './BuildBars.tsx'
import { BuildFactList } from './BuildFactList.tsx'
import { TakeCard } from './TakeCard.tsx'
import type { BuildTakesControl } from './use-build-takes.ts'
import './Build.css'

const FIRST_PLAYED = 2

type BuildTakesProps = {
  readonly takes: BuildTakesControl
  readonly arePictures: boolean
  readonly editable: boolean
  readonly onTellAgent?: () => void
}

type PhaseProps<Phase extends TakesView['phase']> = BuildTakesProps & {
  readonly view: Extract<TakesView, { readonly phase: Phase }>
}

export function BuildTakes(props: BuildTakesProps) {
  const { view } = props.takes
  if (!view) return null
  switch (view.phase) {
    case 'ask':
      return <TakesAsk {...props} view={view} />
    case 'making':
      return <TakesMaking {...props} view={view} />
    case 'made':
      return <TakesMade {...props} view={view} />
  }
}

export function TakesAsk({ view: { terms, failed }, takes, arePictures, editable }: PhaseProps<'ask'>) {
  const words = buildTakesWords(arePictures)
  return (
    <TakesSection
      phase="ask"
      title={failed ? words.failed : words.askTitle}
      line={failed ? words.failedLine : words.askLine}
    >
      <BuildFactList facts={buildTakesTerms(terms)} label={t('Before it starts')} />
      <div className="build-row">
        {editable && (
          <Button
            variant="primary"
            size="lg"
            disabled={takes.busy}
            aria-busy={takes.busy}
            onClick={takes.make}
          >
            {failed ? words.tryAgain : words.make}
          </Button>
        )}
        <Button variant="ghost" size="lg" onClick={takes.close}>
          {words.notNow}
        </Button>
      </div>
    </TakesSection>
  )
}

export function TakesMaking({ view: { made, of, stopping }, takes, editable }: PhaseProps<'making'>) {
  const words = buildTakesWords()
  const bars = Array.from({ length: of }, (_, place): TryDot => {
    if (place < made) return { state: 'done', fill: 1 }
    return place === made ? { state: 'now', fill: 0.4 } : { state: 'ahead', fill: 0 }
  })
  return (
    <TakesSection
      phase="making"
      title={words.making}
      line={stopping ? words.stopping : words.makingLine}
      aria-busy="true"
    >
      <BuildBars bars={bars} role="status">
        <b>{words.takeOf(Math.min(made + 1, of), of)}</b>
      </BuildBars>
      <p className="vl-small vl-muted">{words.leave}</p>
      {editable && (
        <div className="build-row">
          <Button size="lg" disabled={stopping} onClick={takes.stop}>
            {words.stop}
          </Button>
        </div>
      )}
    </TakesSection>
  )
}

export function TakesMade({ view, takes, arePictures, editable, onTellAgent }: PhaseProps<'made'>) {
  const words = buildTakesWords(arePictures)
  // Sound comes on with the Member's first choice.
  const [pressed, setPressed] = useState<number>()
  const chosen = pressed ?? (view.takes.find(({ n }) => n === FIRST_PLAYED) ?? view.takes[0])?.n
  return (
    <TakesSection phase="made" title={words.title} line={words.line}>
      <div className="takes-row">
        {view.takes.map(take => (
          <TakeCard
            key={take.n}
            take={take}
            chosen={take.n === chosen}
            sound={pressed !== undefined}
            busy={takes.busy}
            onChoose={() => setPressed(take.n)}
            onPick={editable ? () => takes.pick(take.n) : undefined}
          />
        ))}
      </div>
      <div className="build-row takes-foot">
        <p className="vl-muted">{words.none}</p>
        {onTellAgent && (
          <Button variant="ghost" icon="sparkles" onClick={onTellAgent}>
            {words.tellAgent}
          </Button>
        )}
        <Button variant="ghost" onClick={takes.close}>
          {words.back}
        </Button>
      </div>
    </TakesSection>
  )
}

type TakesSectionProps = ComponentProps<'div'> & {
  readonly phase: TakesView['phase']
  readonly title: string
  readonly line: string
}

function TakesSection({ phase, title, line, children, ...rest }: TakesSectionProps) {
  const titleId = useId()
  return (
    <Card as="section" className="takes" data-phase={phase} aria-labelledby={titleId} {...rest}>
      <header className="build-head">
        <h2 id={titleId} className="vl-title-2" ref={takeLostFocus} tabIndex={-1}>
          {title}
        </h2>
        <p className="vl-muted">{line}</p>
      </header>
      {children}
    </Card>
  )
}
