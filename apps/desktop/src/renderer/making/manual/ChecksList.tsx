import { CHECKS, type ChecksReport } from '@vellora/records/checks/checks.ts'
import { t } from '@vellora/records/core/words.ts'
import { translated } from '@vellora/records/making/failure-words.ts'
import { classNames } from '../../kit/class-names.ts'
import { Icon } from '../../kit/display/Icon.tsx'
import { checksSummary, foundLines } from '../../logic/posts/manual-making.ts'
import { useManualScreen } from './manual-screen-state.ts'

export function ChecksList({ report }: { readonly report: ChecksReport }) {
  const { session } = useManualScreen()
  return (
    <>
      <p className={classNames('mk-checks-line', !report.passed && 'mk-checks-bad')}>
        {checksSummary(report, session.uploaded !== null)}
      </p>
      <ul className="mk-checks">
        {report.checks.map(outcome => {
          const { check, name, passed } = outcome
          return (
            <li key={check} className={classNames('mk-check-row', !passed && 'mk-check-fail')}>
              <Icon name={passed ? 'checkCircle' : 'alert'} />
              <div>
                <b>{t(name)}</b>
                <span className="vl-unseen">{passed ? t(', passed') : t(', did not pass')}</span>
                {foundLines(outcome).map(line => (
                  <p key={line}>{line}</p>
                ))}
              </div>
            </li>
          )
        })}
        {report.notRun?.map(({ check, why }) => (
          <li key={check} className="mk-check-row mk-check-skip">
            <span aria-hidden="true">–</span>
            <div>
              <b>{t(CHECKS[check - 1]?.name ?? 'Check {check}', { check })}</b>
              <span className="vl-unseen">{t(', not run')}</span>
              <p>{translated(why)}</p>
            </div>
          </li>
        ))}
      </ul>
    </>
  )
}
