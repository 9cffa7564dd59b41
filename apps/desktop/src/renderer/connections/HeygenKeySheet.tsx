import {
  HEYGEN_BILLING_PAGE,
  HEYGEN_EXPIRY_WARNING_DAYS,
  HEYGEN_SCOPES,
  type HeygenScope,
  heygenKeyExpiry,
  heygenRefusalWords,
  parseHeygenKey,
} from '@vellora/records/accounts/heygen-key.ts'
import type { HeygenKeyResult } from '@vellora/records/accounts/tool-accounts-state.ts'
import { t } from '@vellora/records/core/words.ts'
import { type ReactNode, useEffect, useId, useRef, useState } from 'react'
import { Button } from '../kit/controls/Button.tsx'
import { Field } from '../kit/controls/Field.tsx'
import { Notice } from '../kit/display/Notice.tsx'
import { takeLostFocus } from '../kit/focus/take-lost-focus.ts'
import { Sheet } from '../kit/layers/Sheet.tsx'
import { answered } from '../kit/state/reader.ts'
import { OutsideLink } from '../shared/OutsideLink.tsx'
import { ToolAccountLogo } from '../shared/tools/AddonLogo.tsx'
import { keyEndDay } from './tool-account-words.ts'
import './HeygenKeySheet.css'

type HeygenKeySheetProps = {
  /** A key is kept already. */
  readonly changing: boolean
  readonly onClose: () => void
}

type Kept = Extract<HeygenKeyResult, { readonly ok: true }>
type Refused = Extract<HeygenKeyResult, { readonly ok: false }>

const HEYGEN_API_PAGE = 'https://app.heygen.com/developers/api'
const HEYGEN_MIN_TOP_UP_USD = 5

const SCOPE_USES: Readonly<Record<HeygenScope, () => string>> = {
  'videos:write': () => t('makes your videos and collects them'),
  'avatars:read': () => t('lists your avatars'),
  'voices:read': () => t('lists your voices'),
  'assets:write': () => t('uploads a picture or a voice file'),
  'account:read': () => t('reads your balance and plan'),
}

/** The typed key lives only as long as this sheet, and is never answered back. */
export function HeygenKeySheet({ changing, onClose }: HeygenKeySheetProps) {
  const formId = useId()
  // Keeping a first key must not retitle the open sheet.
  const [isChange] = useState(changing)
  const [typed, setTyped] = useState('')
  const [answer, setAnswer] = useState<HeygenKeyResult | 'checking'>()
  const isChecking = answer === 'checking'
  const kept = typeof answer === 'object' && answer.ok ? answer : undefined
  const refusal = typeof answer === 'object' && !answer.ok ? refusalWords(answer) : undefined
  const key = parseHeygenKey(typed)
  const typo = key.ok || typed === '' ? undefined : key.problems.join(' ')

  async function submitHeygenKey() {
    if (!key.ok || isChecking) return
    setAnswer('checking')
    const result = await answered(
      () => window.vellora.toolAccounts.addHeygenKey(typed),
      value => t('Vellora could not ask: {problem}', { problem: value }),
    )
    if (result.ok) setTyped('')
    setAnswer(result)
  }

  const submit = (
    <Button variant="primary" type="submit" form={formId} aria-disabled={!key.ok || isChecking}>
      {isChecking ? t('Checking your key') : t('Check and keep key')}
    </Button>
  )
  return (
    <Sheet
      title={isChange ? t('Change your HeyGen key') : t('Add your HeyGen key')}
      size="wide"
      mark={<ToolAccountLogo tool="heygen" size="md" />}
      foot={kept ? <DoneButton onPress={onClose} /> : submit}
      onClose={onClose}
    >
      {kept ? (
        <KeptNotice {...kept} />
      ) : (
        <HowToMakeKey>
          <form
            id={formId}
            onSubmit={event => {
              event.preventDefault()
              void submitHeygenKey()
            }}
          >
            <Field
              label={t('HeyGen key')}
              hint={t('Kept on this computer only.')}
              error={typo}
              type="password"
              dir="ltr"
              autoComplete="off"
              value={typed}
              readOnly={isChecking}
              onChange={event => {
                setTyped(event.target.value)
                setAnswer(undefined)
              }}
            />
          </form>
          {refusal && (
            <Notice tone="failed" ref={reveal}>
              {refusal}
            </Notice>
          )}
          <WhereKeyIsKept />
        </HowToMakeKey>
      )}
    </Sheet>
  )
}

/** Worded here, since only the window joins lists in its own language. */
function refusalWords({ refusal, message }: Refused): string {
  return refusal ? heygenRefusalWords(refusal) : message
}

/** `children` are the last step's. */
function HowToMakeKey({ children }: { readonly children: ReactNode }) {
  return (
    <>
      <p>
        {t(
          'HeyGen makes your talking presenter. Make a key in your own HeyGen account and paste it here. It stays on this computer.',
        )}
      </p>
      <ol className="heygen-steps">
        <li>
          <p>
            <OutsideLink href={HEYGEN_API_PAGE}>{t("Open HeyGen's API page")}</OutsideLink>
            {t('. Sign in to HeyGen if it asks.')}
          </p>
        </li>
        <li>
          <b>{t('Make a new key with these five scopes')}</b>
          <Scopes />
        </li>
        <li>
          <b>{t('Pick when it expires')}</b>
          <p className="vl-muted">
            {t(
              '90d is a good choice. Vellora tells you {heygenExpiryWarningDays} days before it ends, so that no Post stops without warning.',
              { heygenExpiryWarningDays: HEYGEN_EXPIRY_WARNING_DAYS },
            )}
          </p>
        </li>
        <li>
          <b>{t('Put money in your API balance')}</b>
          <p className="vl-muted">
            {t(
              // biome-ignore lint/suspicious/noTemplateCurlyInString: a dollar sign before a place
              "HeyGen's API has a balance of its own, apart from your plan's credits. It can wait until a Post needs a presenter video. The least you can add is ${heygenMinTopUpUsd}",
              { heygenMinTopUpUsd: HEYGEN_MIN_TOP_UP_USD },
            )}
            . <OutsideLink href={HEYGEN_BILLING_PAGE}>{t("Open HeyGen's API balance page")}</OutsideLink>
          </p>
        </li>
        <li>
          <b>{t('Paste the key here')}</b>
          {children}
        </li>
      </ol>
    </>
  )
}

function Scopes() {
  const [isExplained, setExplained] = useState(false)
  return (
    <>
      <ul className="heygen-scopes" aria-label={t('The five scopes')} data-explained={isExplained}>
        {HEYGEN_SCOPES.map(scope => (
          <li key={scope}>
            <code dir="ltr">{scope}</code>{' '}
            {isExplained && <span className="vl-muted">{SCOPE_USES[scope]()}</span>}
          </li>
        ))}
      </ul>
      <Button
        variant="ghost"
        size="sm"
        aria-expanded={isExplained}
        onClick={() => setExplained(!isExplained)}
      >
        {isExplained ? t('Hide what each is for') : t('What each is for')}
      </Button>
    </>
  )
}

function WhereKeyIsKept() {
  const [isOpen, setOpen] = useState(false)
  return (
    <>
      <Button variant="ghost" size="sm" aria-expanded={isOpen} onClick={() => setOpen(!isOpen)}>
        {isOpen ? t('Hide') : t('More')}
      </Button>
      {isOpen && (
        <p className="vl-small vl-muted" ref={reveal}>
          {t(
            "The key is checked with HeyGen and then kept for you alone on this computer, in its own password store. It is never saved in Vellora's settings or logs and never sent to Vellora's online service. Each computer you make Posts on needs its own key.",
          )}
        </p>
      )}
    </>
  )
}

function KeptNotice({ expiresAt, fullAccess }: Kept) {
  return (
    <>
      <Notice role="status" tone="published" lead={t('Your HeyGen key is kept.')}>
        {keyEndWords(expiresAt)}
      </Notice>
      {fullAccess && (
        <Notice>
          {t('This key can do everything in your HeyGen account. Vellora needs only five scopes.')}
        </Notice>
      )}
    </>
  )
}

function keyEndWords(expiresAt: string | null): string {
  if (expiresAt === null) return t('This key does not expire.')
  const day = keyEndDay(expiresAt)
  return heygenKeyExpiry(expiresAt, Date.now()).state === 'fine'
    ? t('This key ends on {day}. Vellora tells you {days} days before.', {
        day,
        days: HEYGEN_EXPIRY_WARNING_DAYS,
      })
    : t('This key ends on {day}. Make one that lasts longer before then.', { day })
}

function DoneButton({ onPress }: { readonly onPress: () => void }) {
  const button = useRef<HTMLButtonElement>(null)
  useEffect(() => takeLostFocus(button.current), [])
  return (
    <Button ref={button} variant="primary" onClick={onPress}>
      {t('Done', { sense: 'editing' })}
    </Button>
  )
}

/** The last step lies below the fold in a low window. */
function reveal(element: HTMLElement | null): void {
  element?.scrollIntoView({ block: 'nearest' })
}
