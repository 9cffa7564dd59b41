/*
 * Asks before a Member is removed or leaves, and tells the last Manager that they cannot go.
 * `kind` picks the form: `last_manager` gets a notice with one button, the other two share a
 * dialog that differs in words. Closing and confirming are left to the owner.
 */
import { entryWords } from '@vellora/records/actions/action-list.ts'
import { t } from '@vellora/records/core/words.ts'
import { canMakePosts, lastManagerText, type Member } from '@vellora/records/people/members.ts'
import { Button } from '../kit/controls/Button.tsx'
import { Notice } from '../kit/display/Notice.tsx'
import { Dialog } from '../kit/layers/Dialog.tsx'

/**
 * For `leave` and `last_manager` the Member is the person themselves.
 */
export type RemoveAsking = { readonly kind: 'remove' | 'leave' | 'last_manager'; readonly member: Member }

type RemoveDialogProps = {
  readonly asking: RemoveAsking
  readonly pageName: string
  readonly busy: boolean
  readonly onClose: () => void
  readonly onConfirm: () => void
}

export function RemoveDialog({
  asking: { kind, member },
  pageName,
  busy,
  onClose,
  onConfirm,
}: RemoveDialogProps) {
  // Returns before the shared dialog, so `onConfirm` cannot be reached from here; OK just closes.
  if (kind === 'last_manager') {
    return (
      <Dialog
        title={t("You're the last Manager")}
        text={lastManagerText(true)}
        onClose={onClose}
        foot={
          <Button variant="primary" onClick={onClose}>
            {t('OK')}
          </Button>
        }
      />
    )
  }
  // `leave` labels the button that backs out, not the one that leaves the Page: in `leaveWords` it
  // reads "Stay" and `button` reads "Leave".
  const { title, text, leave, button } =
    kind === 'leave' ? leaveWords(pageName) : removeWords(member, pageName)
  return (
    <Dialog
      className="remove-dialog"
      title={title}
      text={text}
      busy={busy}
      onClose={onClose}
      foot={
        <>
          <Button variant="ghost" disabled={busy} onClick={onClose}>
            {leave}
          </Button>
          <Button variant="danger" disabled={busy} onClick={onConfirm}>
            {button}
          </Button>
        </>
      }
    >
      {kind === 'remove' && canMakePosts(member.access) && (
        <Notice icon="play">
          {t('The Posts they are still making go back to Unclaimed, so another Editor can pick them up.')}
        </Notice>
      )}
    </Dialog>
  )
}

function leaveWords(pageName: string) {
  return {
    title: t('Leave {pageName}?', { pageName }),
    text: t('You lose access right away. A Manager can invite you back.'),
    leave: t('Stay'),
    button: t('Leave'),
  }
}

/**
 * The labels of both buttons come from the action list's entry. `title` and `text` must stay after
 * the spread, so that the ones naming the Member and the Page win.
 */
function removeWords({ username, displayName }: Member, pageName: string) {
  return {
    ...entryWords('remove_member'),
    title: t('Remove @{username}?', { username }),
    text: t('{displayName} loses access to {pageName} right away and is told.', { displayName, pageName }),
  }
}
