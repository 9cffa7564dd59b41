import { t } from '@vellora/records/core/words.ts'
import type { AutopilotLock, AutopilotStop } from '@vellora/records/making/autopilot.ts'
import { useState } from 'react'
import { Button } from '../../kit/controls/Button.tsx'
import { Notice } from '../../kit/display/Notice.tsx'
import { autopilotReadiness, autopilotStopWords } from '../../logic/pipelines/autopilot.ts'
import { type AutonomyFacts, PostLines } from './AutonomyBlock.tsx'

type AutopilotStopStripProps = AutonomyFacts & {
  readonly stop: AutopilotStop
  readonly lock: AutopilotLock | undefined
}

export function AutopilotStopStrip({
  stop,
  lock,
  now,
  pageTimeZone,
  editable,
  onOpenPost,
  onSwitchOnAutopilot,
}: AutopilotStopStripProps) {
  const [showsPosts, setShowsPosts] = useState(false)
  const words = autopilotStopWords(stop, now, pageTimeZone)
  const readiness = editable && onSwitchOnAutopilot && lock && autopilotReadiness(lock)
  return (
    <Notice
      className="autonomy-note"
      role="group"
      aria-label={words.title}
      data-reason={stop.reason}
      tone="approval"
      icon="alert"
      lead={words.title}
    >
      <p>{words.text}</p>
      <div className="vl-chips">
        {words.seePosts && (
          <Button size="sm" aria-expanded={showsPosts} onClick={() => setShowsPosts(!showsPosts)}>
            {words.seePosts}
          </Button>
        )}
        {readiness && (
          <Button
            size="sm"
            icon={readiness.unlocked ? undefined : 'lock'}
            disabled={!readiness.unlocked}
            onClick={onSwitchOnAutopilot}
          >
            {readiness.unlocked ? words.again : readiness.line}
          </Button>
        )}
      </div>
      {showsPosts && <PostLines posts={words.posts} openLabel={t('Open the Post')} onOpenPost={onOpenPost} />}
    </Notice>
  )
}
