import { type ReactNode, useState } from 'react'
import { Button } from '../kit/controls/Button.tsx'
import { Notice } from '../kit/display/Notice.tsx'
import { Presence } from '../kit/motion/Presence.tsx'
import { lateBuildWords } from '../logic/pipelines/trial-words.ts'
import type { PanelProps } from './builder.ts'
import { Question } from './trial/Question.tsx'

/** A Build whose Pipeline was turned on without it: the person chooses whether it still counts. */
export function LateBuild({
  builder: { head, editable, build },
  children,
}: PanelProps & { readonly children: ReactNode }) {
  const [isAsking, setAsking] = useState(false)
  const words = lateBuildWords(head.format)
  return (
    <>
      <Notice
        lead={words.lead}
        action={
          editable &&
          !build.running && (
            <Button size="sm" disabled={build.built.accepting} onClick={() => setAsking(true)}>
              {words.leave}
            </Button>
          )
        }
      >
        {build.running ? words.whileBuilding : words.choice}
      </Notice>
      {children}
      <Presence>
        {isAsking && (
          <Question
            title={words.ask}
            paragraphs={[words.askBody]}
            keep={words.keep}
            confirm={words.remove}
            variant="danger"
            onKeep={() => setAsking(false)}
            onConfirm={() => {
              setAsking(false)
              build.built.leaveOut()
            }}
          />
        )}
      </Presence>
    </>
  )
}
