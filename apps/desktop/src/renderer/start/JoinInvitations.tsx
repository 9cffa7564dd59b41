/*
 * Offers waiting Invitations on the Page step and accepts them. The rows come from the bell's
 * state, less those put off here. An accepted row reports its Page's id through `onJoined`, and
 * the caller moves the wizard on. As a hook of the wizard, it keeps its state while other steps
 * are shown.
 */
import { t } from '@vellora/records/core/words.ts'
import { type ReactNode, useEffect, useState } from 'react'
import { useBellState } from '../bell/use-bell-state.ts'
import { Button } from '../kit/controls/Button.tsx'
import { useNow } from '../kit/state/use-now.ts'
import { type JoinRow, joinInvitationRows } from '../logic/first-run.ts'
import { PageTile } from '../shared/pictures/PageTile.tsx'
import { StepProblem, useStepCall } from './step-parts.tsx'

/** The Invitations that the person can accept in place of making a Page; `null` when there are none. */
export function useJoinInvitations(
  isActive: boolean,
  pages: readonly { readonly id: string }[],
  onJoined: (pageId: string) => void,
): ReactNode {
  const bell = useBellState()
  const now = useNow()
  // Kept in memory only. "Not now" declines nothing, so the Invitation is offered again in a new
  // wizard.
  const [putOff, setPutOff] = useState<readonly string[]>([])
  const [pressed, setPressed] = useState<JoinRow>()
  const { run, isBusy, problem, clear } = useStepCall()
  // A bell that is not ready counts as no Invitations.
  const waiting = joinInvitationRows(bell.phase === 'ready' ? bell.invitations : [], now, pages)
  const listed = waiting.filter(({ id }) => !putOff.includes(id))
  // The bell drops an Invitation as soon as it is pressed.
  const rows =
    isBusy && pressed && !listed.some(({ id }) => id === pressed.id) ? [pressed, ...listed] : listed

  // Somebody on no Page has no live socket, which would announce a new Invitation.
  useEffect(() => {
    if (!isActive) return
    // A failed refresh is passed over: the rows stay as they are, and the next focus tries again.
    const refresh = () => void window.vellora.notifications.refresh().catch(() => {})
    refresh()
    window.addEventListener('focus', refresh)
    return () => window.removeEventListener('focus', refresh)
  }, [isActive])

  async function accept(row: JoinRow) {
    // Comes before the call, so that the row can be put back on top while busy. With a and b
    // listed and a pressed, the bell leaves only b, and the screen still shows a, b.
    setPressed(row)
    if (await run(() => window.vellora.notifications.acceptInvitation(row.id))) onJoined(row.page.id)
  }
  function putOffRow({ id }: JoinRow) {
    // A problem left standing would keep the block on screen after its last row is gone.
    clear()
    setPutOff([...putOff, id])
  }

  if (rows.length === 0 && !problem) return null
  return (
    <>
      {rows.map(row => (
        <section key={row.id} className="step-choice step-join vl-card" aria-label={row.title}>
          <PageTile {...row.page} page={row.page} large />
          <div className="step-choice-words">
            <b>{row.title}</b>
            <p className="vl-small vl-muted">
              {t('{invitedBy} invited you as {article}', { invitedBy: row.invitedBy, article: row.article })}{' '}
              <b>{row.access}</b>. {row.youWill} {row.expires}
            </p>
          </div>
          <div className="step-choice-end">
            <Button variant="ghost" size="sm" disabled={isBusy} onClick={() => putOffRow(row)}>
              {t('Not now')}
            </Button>
            <Button variant="primary" size="sm" disabled={isBusy} onClick={() => void accept(row)}>
              {isBusy && row.id === pressed?.id ? t('Joining…') : t('Accept and join')}
            </Button>
          </div>
        </section>
      ))}
      <StepProblem title={t('The Invitation was not accepted')} problem={problem} />
      <p className="step-or vl-small vl-muted">{t('or start your own')}</p>
    </>
  )
}
