import { PICTURE_CHECK_TITLES } from '@vellora/records/checks/steps/picture-and-story-checks.ts'
import { checkReasonWords } from '@vellora/records/checks/words/check-reason-words.ts'
import { t } from '@vellora/records/core/words.ts'
import type { Lesson } from '@vellora/records/lessons/lessons.ts'
import type { PostSheet } from '@vellora/records/post-sheet/post-sheet.ts'
import type { PostVersion } from '@vellora/records/post-sheet/post-version.ts'
import {
  POST_SHEET_CHECKS,
  type VersionCheck,
  worthKnowingSentences,
} from '@vellora/records/post-sheet/version-checks.ts'
import type { ReactNode } from 'react'
import { Icon } from '../../kit/display/Icon.tsx'
import { CheckProblemView } from '../../making/CheckProblemView.tsx'
import type { VersionRef } from '../../shared/posts/media-addresses.ts'
import type { KeptNotes } from '../actions/redo-actions.ts'
import { FilmContentsSection } from '../FilmContentsSection.tsx'
import { FixCard, FoldedFixCard } from './FixCard.tsx'
import { Fold } from './Fold.tsx'
import { MadeByTheSteps } from './MadeByTheSteps.tsx'
import { WorthKnowing } from './WorthKnowing.tsx'

type ChecksProps = {
  readonly post: PostSheet
  readonly version: PostVersion | undefined
  /** The card of what is left for a person. */
  readonly stuck: ReactNode
  readonly fixesAsked: number
  readonly keeping: KeptNotes | undefined
  readonly lessons: readonly Lesson[]
}

export function ChecksTab({ post, version, stuck, fixesAsked, keeping, lessons }: ChecksProps) {
  if (version?.madeFiles)
    return <MadeByTheSteps files={version.madeFiles} pageId={post.pageId} postId={post.id} />
  if (!version?.checks) {
    return (
      <p className="vl-muted">
        {t("The five Checks run on the Maker's computer once the Post is made, before anyone sees it.")}
      </p>
    )
  }
  const { checks, number, cover, platesReport, film } = version
  const titles = post.pictures ? PICTURE_CHECK_TITLES : POST_SHEET_CHECKS
  const video = cover && { pageId: post.pageId, postId: post.id, version: number }
  const allPassed = checks.every(({ passed }) => passed)
  const repairs = version.repairs?.filter(({ outcome }) => outcome === 'fixed') ?? []
  const fixes = { repairs, lessons, postId: post.id, madeHere: post.maker === 'you' }
  const lines = (
    <ol className="ps-stack ps-list">
      {titles.map(
        (title, index) =>
          checks[index] && (
            <CheckLine key={title} title={title} number={index + 1} check={checks[index]} video={video} />
          ),
      )}
    </ol>
  )
  return (
    <>
      {stuck}
      {repairs.length > 0 &&
        (stuck ? <FoldedFixCard {...fixes} fixesAsked={fixesAsked} /> : <FixCard {...fixes} />)}
      {repairs.length > 0 && allPassed ? (
        <PassedChecksFold count={checks.length}>{lines}</PassedChecksFold>
      ) : (
        lines
      )}
      {platesReport && (
        <p className="ps-report vl-well vl-small" dir="auto">
          {platesReport}
        </p>
      )}
      {film && <FilmContentsSection film={film} ask={video} />}
      <WorthKnowing
        notes={worthKnowingSentences(checks)}
        allPassed={allPassed}
        version={number}
        keeping={keeping}
      />
    </>
  )
}

function PassedChecksFold({ count, children }: { readonly count: number; readonly children: ReactNode }) {
  return (
    <Fold icon="check" title={t('All {count} Checks passed', { count })}>
      {children}
    </Fold>
  )
}

type LineProps = {
  readonly title: string
  readonly number: number
  readonly check: VersionCheck
  readonly video: VersionRef | undefined
}

function CheckLine({ title, number, check: { passed, notRun, reason, he, shots }, video }: LineProps) {
  const problems = !passed && reason ? checkReasonWords(reason, number, he) : undefined
  return (
    <li className="ps-check">
      <span className="ps-check-dot" data-tone={notRun ? 'neutral' : passed ? 'published' : 'failed'}>
        <Icon size={14} name={notRun ? 'minus' : passed ? 'check' : 'x'} />
      </span>
      <div className="ps-grows">
        {`${number}. ${t(title)}`}
        {notRun ? (
          <p className="vl-small vl-muted">
            {reason ? t('Not run. {reason}', { reason: t(reason) }) : t('Not run.')}
          </p>
        ) : (
          <span className="vl-unseen">{passed ? t(', passed') : t(', did not pass')}</span>
        )}
        {problems?.problems.map((words, place) => (
          <CheckProblemView
            key={`${words.summary} ${words.where}`}
            words={words}
            shots={place === 0 && shots && video ? { ask: video, moments: shots } : null}
          />
        ))}
        {problems?.more && <p className="vl-small vl-muted">{problems.more}</p>}
      </div>
    </li>
  )
}
