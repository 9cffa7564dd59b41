/*
 * Lists the other computers signed in as this person and lets each be signed out. The read fills a
 * local copy, and a sign-out that succeeds takes its row out of that copy without reading again. A
 * failed read replaces the whole list and offers a retry, while a failed sign-out shows below the
 * list and leaves the row in place.
 */
import { t } from '@vellora/records/core/words.ts'
import { useState } from 'react'
import { Button } from '../kit/controls/Button.tsx'
import { RowList } from '../kit/display/Card.tsx'
import { Icon } from '../kit/display/Icon.tsx'
import { SectionHead } from '../kit/display/PageHeader.tsx'
import { Row } from '../kit/display/Row.tsx'
import { LoadingLine } from '../kit/display/StateBoxes.tsx'
import { useFocusAfterRemoval } from '../kit/focus/use-focus-after-removal.ts'
import { answered } from '../kit/state/reader.ts'
import { useLocalCopy } from '../kit/state/use-local-copy.ts'
import { useNow } from '../kit/state/use-now.ts'
import { useRead } from '../kit/state/use-read.ts'
import { localTimeZone, onlineAgoWords } from '../logic/dates.ts'
import { Problem } from './SettingsProblem.tsx'
import { usePending } from './use-pending.ts'

export function OtherComputers() {
  const read = useRead(() => window.vellora.settings.otherComputers(), 'other-computers')
  // Undefined means not read yet and shows the loading line, while an empty list means that only
  // this computer is signed in. The two must stay apart.
  const [computers, setComputers] = useLocalCopy(read.phase === 'ready' ? read.value : undefined)
  // Keyed by computer id, so signing one out marks only its own button as disabled.
  const { pending, run } = usePending<string>()
  const [problem, setProblem] = useState<string>()
  const now = useNow()
  // Signing out removes the row that held the pressed button, so the section is there to take the
  // focus. The length is undefined until the list has been read.
  const section = useFocusAfterRemoval(computers?.length)

  async function signOut(id: string) {
    // Clears the last failure first, so an old message doesn't stand beside a new try.
    setProblem(undefined)
    const answer = await answered(() => window.vellora.settings.signOutComputer(id))
    // Filters the latest list, not the one from the press, so two sign-outs that overlap both take
    // effect.
    if (answer.ok) setComputers(list => list?.filter(computer => computer.id !== id))
    else setProblem(answer.message)
  }

  return (
    <section ref={section} tabIndex={-1} aria-label={t('Your other computers')}>
      <SectionHead title={t('Your other computers')} lead={t('Signed in as you')} size="card" />
      {read.phase === 'failed' ? (
        <Problem message={read.message} onRetry={read.reload} />
      ) : (
        <RowList>
          {!computers && (
            <LoadingLine className="vl-row">{t('Looking for your other computers…')}</LoadingLine>
          )}
          {computers?.length === 0 && (
            <p className="vl-row vl-muted">{t('Only this computer is signed in')}</p>
          )}
          {computers?.map(({ id, name, lastSeenAt }) => (
            <Row
              key={id}
              mark={<Icon name="monitor" />}
              title={<bdi>{name}</bdi>}
              note={onlineAgoWords(lastSeenAt, now, localTimeZone())}
            >
              <Button
                size="sm"
                aria-label={t('Sign out {name}', { name })}
                aria-disabled={pending.has(id)}
                onClick={() => void run([id], () => signOut(id))}
              >
                {t('Sign out')}
              </Button>
            </Row>
          ))}
        </RowList>
      )}
      <Problem message={problem} />
    </section>
  )
}
