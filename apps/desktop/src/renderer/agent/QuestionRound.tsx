import { t, tn } from '@vellora/records/core/words.ts'
import type { PlanRound, RoundPicks } from '@vellora/records/planning/agent-plan.ts'
import { useEffect, useState } from 'react'
import { Button } from '../kit/controls/Button.tsx'
import { chatDraft } from './composer/chat-draft.ts'
import { inOrder } from './in-order.tsx'
import { Unfold } from './Unfold.tsx'

type QuestionRoundProps = {
  readonly round: PlanRound
  /** The answers that were sent. */
  readonly picks: RoundPicks | undefined
  readonly open: boolean
  readonly answeredInWords: boolean
  readonly onSend: (picks: RoundPicks) => void
}

export function QuestionRound({ round, picks, open, answeredInWords, onSend }: QuestionRoundProps) {
  const { questions, about } = round
  const [tapped, setTapped] = useState<RoundPicks>(() => questions.map(() => null))
  useEffect(() => {
    if (!open) return
    const answers = questions.flatMap(({ suggestions }, at) => {
      const answer = suggestions[tapped[at] ?? -1]
      if (answer === undefined) return []
      return questions.length > 1 ? `${at + 1}. ${answer}` : answer
    })
    chatDraft.set({ tapped: answers })
    return () => chatDraft.set({ tapped: [] })
  }, [open, questions, tapped])
  const isInWords = !picks && !open && answeredInWords
  const shown = picks ?? (isInWords ? [] : tapped)
  function tagOf(isPicked: boolean, index: number): string {
    if (isPicked) return t('Picked')
    if (index === 0 && about !== 'video') return t('Suggested')
    return open ? t('Tap') : ''
  }

  return (
    <fieldset
      className="round chat-card"
      aria-label={tn(questions.length, '{count} question', '{count} questions')}
    >
      {isInWords && <p className="vl-label">{t('Answered in words')}</p>}
      {inOrder(questions, ({ ask, suggestions }, place) => (
        <fieldset className="round-question" aria-label={ask}>
          <b dir="auto">{ask}</b>
          {inOrder(suggestions, (suggestion, index) => {
            const isPicked = shown[place] === index
            return (
              <button
                type="button"
                className="round-answer"
                aria-pressed={isPicked}
                disabled={!open}
                onClick={() => setTapped(tapped.with(place, isPicked ? null : index))}
              >
                <bdi>{suggestion}</bdi> <span className="vl-small vl-muted">{tagOf(isPicked, index)}</span>
              </button>
            )
          })}
        </fieldset>
      ))}
      <Unfold open={open}>
        <div className="round-foot chat-row">
          <span className="vl-small vl-muted">{t('Or write your answer below.')}</span>
          <Button
            variant="primary"
            size="sm"
            disabled={tapped.every(pick => pick === null)}
            onClick={() => onSend(tapped)}
          >
            {t('Send answers')}
          </Button>
        </div>
      </Unfold>
    </fieldset>
  )
}
