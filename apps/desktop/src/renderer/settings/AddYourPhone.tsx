/*
 * Shows a code that signs a phone in, and the phones already signed in, with a button to remove
 * each. A keeper outside React's state holds the code, the list, the running removals and the last
 * problem; `AddYourPhone` starts it on mount, stops it on unmount and passes each state to
 * `PhonesCard`. The card only draws, and sends removals and retries back to the keeper.
 */
import { t } from '@vellora/records/core/words.ts'
import { PHONE_PAGE_URL, type Phone, phoneCodeMinutes } from '@vellora/records/people/phone.ts'
import { useEffect, useState, useSyncExternalStore } from 'react'
import { Button } from '../kit/controls/Button.tsx'
import { Card } from '../kit/display/Card.tsx'
import { Icon } from '../kit/display/Icon.tsx'
import { SectionHead } from '../kit/display/PageHeader.tsx'
import { Row } from '../kit/display/Row.tsx'
import { LoadingLine } from '../kit/display/StateBoxes.tsx'
import { useFocusAfterRemoval } from '../kit/focus/use-focus-after-removal.ts'
import { useNow } from '../kit/state/use-now.ts'
import { localTimeZone, shortDateInZone } from '../logic/dates.ts'
import { OutsideLink } from '../shared/OutsideLink.tsx'
import { createPhonesKeeper, type PhonesState } from './phones-keeper.ts'
import { QrCode } from './QrCode.tsx'
import { Problem } from './SettingsProblem.tsx'

/**
 * Used for both the CSS box and the QR code, so the box already has its final size before the code
 * arrives and the words beside it do not jump.
 */
const CODE_SIZE = 184

export function AddYourPhone() {
  // Made once per mount. A keeper made on each render would lose its state and make
  // `useSyncExternalStore` subscribe anew every time.
  const [keeper] = useState(() => createPhonesKeeper(window.vellora.settings))
  const state = useSyncExternalStore(keeper.subscribe, keeper.state)
  const now = useNow()
  useEffect(() => {
    keeper.start()
    // React calls this on unmount, so the keeper does not go on working for a card that is gone.
    return keeper.stop
  }, [keeper])
  return <PhonesCard state={state} now={now} onRemove={id => void keeper.remove(id)} onRetry={keeper.retry} />
}

type Removing = { readonly now: number; readonly onRemove: (id: string) => void }

/**
 * `row` gathers `now` and `onRemove`, which the card does not use itself but spreads into each
 * `PhoneRow`.
 */
export function PhonesCard({
  state,
  onRetry,
  ...row
}: Removing & { readonly state: PhonesState; readonly onRetry: () => void }) {
  // `here` becomes the address only when the code does not start with `PHONE_PAGE_URL`. The card
  // then leaves out the QR code and shows a link to open on this computer instead.
  const { code, phones, removing, problem } = state
  // A local online service puts its own address in front of the code.
  const here = code && !code.address.startsWith(PHONE_PAGE_URL) && code.address
  // The count is undefined until the list is read. The section takes the returned ref and has
  // `tabIndex={-1}`, so it can receive focus when the button that had it goes away with its row.
  const section = useFocusAfterRemoval(phones?.length)
  // An undefined list and an empty one mean different things: the first shows the loading line,
  // unless reading the phones failed, and the second shows "None yet". A failed removal gets no
  // retry button here, since `onRetry` carries no phone id; the row's own Remove button does.
  return (
    <section ref={section} tabIndex={-1} aria-label={t('Add your phone')}>
      <SectionHead
        title={t('Add your phone')}
        lead={t('Needs you and the bell, on your phone')}
        size="card"
      />
      <Card className="phones">
        {!here && (
          <div className="phones-code" style={{ '--size': `${CODE_SIZE}px` }}>
            {code && (
              <QrCode text={code.address} size={CODE_SIZE} label={t('QR code that signs your phone in')} />
            )}
          </div>
        )}
        <div className="phones-words">
          {here ? (
            <p>
              {t(
                'This online service answers its own computer alone, so no phone reaches it yet. You can see here what a phone would show:',
              )}{' '}
              <OutsideLink href={here}>{t('Open the Phone page')}</OutsideLink>
            </p>
          ) : (
            <HowToAdd />
          )}
          <span className="vl-label vl-muted">{t('Phones signed in')}</span>
          {!phones && problem?.about !== 'phones' && (
            <LoadingLine>{t('Looking for your phones…')}</LoadingLine>
          )}
          {phones?.length === 0 && <p className="vl-muted">{t('None yet')}</p>}
          {phones?.map(phone => (
            <PhoneRow key={phone.id} {...row} phone={phone} isRemoving={removing.includes(phone.id)} />
          ))}
        </div>
      </Card>
      <Problem
        message={problem?.message}
        onRetry={problem?.retryable && problem.about !== 'remove' ? onRetry : undefined}
      />
    </section>
  )
}

function HowToAdd() {
  return (
    <>
      <p>
        {t(
          "Point your phone's camera at this code. It signs the phone in as you and opens the Phone page. The code changes every {phoneCodeMinutes} minutes and works once.",
          { phoneCodeMinutes },
        )}
      </p>
      <p className="vl-small vl-muted">
        {t('Or open')} <b dir="ltr">{PHONE_PAGE_URL.replace('https://', '')}</b>{' '}
        {t('and sign in with your email')}
      </p>
    </>
  )
}

export function PhoneRow({
  phone,
  now,
  isRemoving,
  onRemove,
}: Removing & { readonly phone: Phone; readonly isRemoving: boolean }) {
  const { id, addedAt } = phone
  const name = t(phone.name)
  // `aria-disabled` in place of `disabled` lets the button keep focus while its phone is being
  // removed. `bdi` stops a name in another script from disturbing the text around it.
  return (
    <Row
      mark={<Icon name="smartphone" />}
      title={<bdi>{name}</bdi>}
      note={t('Added {date}', { date: shortDateInZone(addedAt, now, localTimeZone()) })}
    >
      <Button
        size="sm"
        aria-label={t('Remove {name}', { name })}
        aria-disabled={isRemoving}
        onClick={() => onRemove(id)}
      >
        {t('Remove')}
      </Button>
    </Row>
  )
}
