/*
 * Draws the form for the TikTok choices of one Channel and holds no choices of its own. The draft,
 * the account's answer and the problem come in as props; each control sends just the fields it
 * changed to `onChange`, and the caller merges them and passes the new draft back. What the
 * account allows limits the privacy options and the interaction ticks. When the account could not
 * be read, a notice lets the user ask again.
 */
import { t } from '@vellora/records/core/words.ts'
import {
  isTiktokPrivacyLevel,
  TIKTOK_PRIVACY_LEVELS,
  TIKTOK_PRIVACY_NAMES,
} from '@vellora/records/posts/tiktok-choices.ts'
import { useEffect, useRef } from 'react'
import { Button } from '../../kit/controls/Button.tsx'
import { Badge } from '../../kit/controls/Chip.tsx'
import { TickBox } from '../../kit/controls/ChoiceRow.tsx'
import { Select } from '../../kit/controls/Select.tsx'
import { Notice } from '../../kit/display/Notice.tsx'
import { PlatformMark } from '../../kit/display/PlatformMark.tsx'
import { takeLostFocus } from '../../kit/focus/take-lost-focus.ts'
import {
  appliedPrivacy,
  type TiktokCreator,
  type TiktokInHand,
  type TiktokProblem,
} from '../../logic/posts/tiktok.ts'
import { COMMERCIAL_KINDS, interactionsOf } from './tiktok-words.ts'

type FormProps = {
  readonly label: string
  readonly draft: TiktokInHand
  readonly creator: TiktokCreator
  /**
   * `hard` picks between "Can't go to TikTok" and "Needs a choice", and the style of the text at
   * the foot. A `loading` problem shows its text but no badge.
   */
  readonly problem: TiktokProblem | null
  readonly aiMadeLabel: boolean
  readonly isPictures: boolean
  readonly busy: boolean
  /**
   * Gets the changed fields alone, so the caller has to lay them over the draft. The commercial
   * tick sends three at once: its own new state, and `yourBrand` and `brandedContent` as false, so
   * neither stays set behind a closed section.
   */
  readonly onChange: (changed: Partial<TiktokInHand>) => void
  readonly onAskAgain: () => void
  /**
   * Undefined leaves the Cancel button out.
   */
  readonly onCancel: (() => void) | undefined
}

export function TiktokForm({
  label,
  draft,
  creator,
  problem,
  aiMadeLabel,
  isPictures,
  busy,
  onChange,
  onAskAgain,
  onCancel,
}: FormProps) {
  // The section has `tabIndex={-1}` so that a script can focus it without making it a stop for the
  // Tab key.
  const form = useRef<HTMLElement>(null)
  // It takes the place of the Change button that opened it.
  useEffect(() => takeLostFocus(form.current), [])
  // Undefined in every state but `ready`. The form then shows no nickname and offers all of
  // `TIKTOK_PRIVACY_LEVELS` instead of the account's own options.
  const info = creator.kind === 'ready' ? creator.info : undefined
  // The select shows `appliedPrivacy`, which weighs the draft against the account's answer, and
  // not the bare draft. "Not picked yet" is an option only while the draft's privacy is null, and
  // it is disabled, so a user cannot go back to it once a level is picked.
  return (
    <section ref={form} tabIndex={-1} className="ps-stack ps-tiktok vl-well" aria-label={label}>
      <div className="ps-line">
        <PlatformMark platform="tiktok" decorative />
        <b>{label}</b>
        {info && <bdi className="vl-small vl-muted vl-truncate">{info.nickname}</bdi>}
        <span className="ps-line ps-end">
          {problem && problem.kind !== 'loading' && (
            <Badge small tone={problem.hard ? 'failed' : 'approval'}>
              {problem.hard ? t("Can't go to TikTok") : t('Needs a choice')}
            </Badge>
          )}
          {onCancel && (
            <Button variant="ghost" size="sm" disabled={busy} onClick={onCancel}>
              {t('Cancel')}
            </Button>
          )}
        </span>
      </div>
      <Select
        small
        label={t('Who can see it')}
        value={appliedPrivacy(draft.privacy, creator) ?? ''}
        disabled={busy}
        onChange={({ target: { value } }) => isTiktokPrivacyLevel(value) && onChange({ privacy: value })}
      >
        {draft.privacy === null && (
          <option value="" disabled>
            {t('Not picked yet')}
          </option>
        )}
        {(info?.privacyOptions ?? TIKTOK_PRIVACY_LEVELS).map(level => (
          <option key={level} value={level}>
            {t(TIKTOK_PRIVACY_NAMES[level])}
          </option>
        ))}
      </Select>
      <div className="ps-ticks">
        {interactionsOf(draft, creator, isPictures).map(({ key, ...check }) => (
          <TiktokCheck key={key} {...check} disabled={busy} onToggle={on => onChange({ [key]: on })} />
        ))}
      </div>
      <div className="ps-ticks">
        <TiktokCheck
          label={t('Commercial content')}
          on={draft.commercialOn}
          disabled={busy}
          onToggle={commercialOn => onChange({ commercialOn, yourBrand: false, brandedContent: false })}
        />
        {draft.commercialOn &&
          COMMERCIAL_KINDS.map(({ key, label }) => (
            <TiktokCheck
              key={key}
              label={t(label)}
              on={draft[key]}
              disabled={busy}
              onToggle={on => onChange({ [key]: on })}
            />
          ))}
      </div>
      {aiMadeLabel && <p className="vl-small vl-muted">{t('TikTok labels it as made with AI.')}</p>}
      {creator.kind === 'unavailable' && (
        <Notice
          action={
            <Button size="sm" onClick={onAskAgain}>
              {t('Try again')}
            </Button>
          }
        >
          {t(creator.text)}
        </Notice>
      )}
      {problem && (
        <p role="status" className={problem.hard ? 'vl-small ps-over' : 'vl-small vl-muted'}>
          {problem.text}
        </p>
      )}
    </section>
  )
}

type CheckProps = {
  readonly label: string
  readonly on: boolean
  readonly disabled: boolean
  /** The account does not allow it. It can still be reached, so that it is read out. */
  readonly off?: boolean
  /**
   * Gets the state the box should have next, so callers store it as it is and do not flip the old
   * one.
   */
  readonly onToggle: (on: boolean) => void
}

/**
 * `disabled` and `off` differ on purpose. `disabled` is passed on as it is, while `off` becomes
 * `aria-disabled` and is enforced in the handler: with `off` true, `off || onToggle(next)` stops
 * before the call and the tick stays. With `off` false or left out, the toggle goes through.
 */
function TiktokCheck({ label, on, disabled, off, onToggle }: CheckProps) {
  return (
    <TickBox checked={on} disabled={disabled} aria-disabled={off} onChange={next => off || onToggle(next)}>
      {label}
    </TickBox>
  )
}
