import { checkReasonWords } from '@vellora/records/checks/check-reason-words.ts'
import { PICTURE_CHECKS } from '@vellora/records/checks/picture-checks.ts'
import { t } from '@vellora/records/core/words.ts'
import type { PostSheet } from '@vellora/records/posts/sheet/post-sheet.ts'
import type { PostVersion } from '@vellora/records/posts/sheet/post-version.ts'
import { POST_SHEET_CHECKS } from '@vellora/records/posts/sheet/version-checks.ts'
import { Icon } from '../../kit/Icon.tsx'
import { CheckProblemView } from '../../making/CheckProblemView.tsx'

export function ChecksTab({
  post,
  version,
}: {
  readonly post: PostSheet
  readonly version: PostVersion | undefined
}) {
  if (!version?.checks) {
    return (
      <p className="vl-muted">
        {t("The five Checks run on the Maker's computer once the Post is made, before anyone sees it.")}
      </p>
    )
  }
  const titles = post.pictures ? PICTURE_CHECKS.map(({ title }) => title) : POST_SHEET_CHECKS
  const ask = { pageId: post.pageId, postId: post.id, version: version.number }
  return (
    <>
      <ol className="ps-stack ps-list">
        {titles.map((title, index) => {
          const check = version.checks?.[index]
          if (!check) return null
          const { passed, notRun, reason, he, shots } = check
          const problems = !passed && reason ? checkReasonWords(reason, index + 1, he) : undefined
          return (
            <li key={title} className="ps-check">
              <span className="ps-check-dot" data-tone={notRun ? 'neutral' : passed ? 'published' : 'failed'}>
                <Icon size={14} name={notRun ? 'minus' : passed ? 'check' : 'x'} />
              </span>
              <div>
                {`${index + 1}. ${t(title)}`}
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
                    shots={place === 0 && shots && version.cover ? { ask, moments: shots } : null}
                  />
                ))}
                {problems?.more && <p className="vl-small vl-muted">{problems.more}</p>}
              </div>
            </li>
          )
        })}
      </ol>
      {version.platesReport && <p className="vl-small vl-muted">{version.platesReport}</p>}
    </>
  )
}
