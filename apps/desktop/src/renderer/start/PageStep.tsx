/*
 * Makes a Page from a name, a colour and an optional logo, or shows the Page that the person
 * already has. The form edits a draft held by the parent, so leaving the step loses nothing. On
 * sending, the Page is made first and its logo stored after it, and both outcomes reach the parent
 * in one `MadePage`. The parent then hands back `page`, which turns the form into the finished
 * view.
 */
import { t } from '@vellora/records/core/words.ts'
import { FIRST_RUN_COLOURS } from '@vellora/records/people/first-run.ts'
import type { MyPage } from '@vellora/records/people/my-pages.ts'
import { pageLogoProblemText } from '@vellora/records/people/page-logo.ts'
import { checkPageEdit, PAGE_COLOURS, pageEditProblemText } from '@vellora/records/people/page-settings.ts'
import { type Dispatch, type FormEvent, type ReactNode, type SetStateAction, useMemo, useState } from 'react'
import { Button } from '../kit/controls/Button.tsx'
import { Field, FieldNote } from '../kit/controls/Field.tsx'
import { Card } from '../kit/display/Card.tsx'
import { Notice } from '../kit/display/Notice.tsx'
import { answered } from '../kit/state/reader.ts'
import { accessWords } from '../logic/access-words.ts'
import { ColourChoice } from '../shared/ColourChoice.tsx'
import { LogoFileButton } from '../shared/pictures/LogoFileButton.tsx'
import { PageTile } from '../shared/pictures/PageTile.tsx'
import { pictureAddress, preparePageLogo } from '../shared/pictures/prepare-page-logo.ts'
import { storePageLogo } from '../shared/pictures/store-page-logo.ts'
import type { Call } from '../shared/use-call.ts'
import { StepHeading } from './FirstRunFrame.tsx'
import { ContinueButton, StepButtons, StepProblem, useStepCall } from './step-parts.tsx'

/** `logoNote` says why the Page's logo could not be stored. */
export type MadePage = { readonly page: MyPage; readonly logoNote?: string }

/** What is typed into the form. */
export type PageDraft = Pick<MyPage, 'name' | 'colour'> & { readonly logo?: Uint8Array | undefined }

/**
 * An empty name does not blame the person at once: the error waits until the form is sent.
 */
export const NEW_PAGE: PageDraft = { name: '', colour: PAGE_COLOURS[0].colour }

type PageStepProps = {
  /** The Page that was made or joined; without one the step is a form. */
  readonly page: MyPage | undefined
  /**
   * Changes only the words of the finished view: someone who joined is not told that they made the
   * Page.
   */
  readonly joined?: boolean
  readonly joinRows?: ReactNode
  /**
   * Undefined both when the logo was stored and when none was chosen.
   */
  readonly logoNote: string | undefined
  /** The person has a Page already and makes one more. */
  readonly another?: boolean
  readonly draft: PageDraft
  /**
   * Takes an updater as well as a value. The form relies on this, because a logo can be ready
   * after the name has changed.
   */
  readonly onDraft: Dispatch<SetStateAction<PageDraft>>
  readonly onMade: (made: MadePage) => void
  readonly onBack: () => void
  readonly onContinue: () => void
}

/**
 * With a `page` and no call under way it shows the finished view, else the form. Someone who comes
 * back to this step therefore finds their Page and cannot make it twice.
 */
export function PageStep(props: PageStepProps) {
  const { page, joined, joinRows, logoNote, another, onBack, onContinue } = props
  // Held above the form because it also decides which view is shown. If the listed Page replaced
  // the form during the call, the finished view would appear before `onMade` had brought the note
  // about the logo.
  const making = useStepCall()
  // One more Page is made outside the wizard's count, so the heading leaves out its "Step 1 of …"
  // line.
  const step = another ? undefined : 'page'

  // The new Page is listed a moment before its logo is stored.
  if (!page || making.isBusy) {
    return (
      <div className="step">
        <StepHeading
          step={step}
          title={another ? t('Make another Page') : t('Make your Page')}
          lede={t('A Page is one brand or project, with its own Channels, Pipelines, Library and Members.')}
        />
        {joinRows}
        <PageForm {...props} making={making} />
      </div>
    )
  }
  return (
    <div className="step">
      <StepHeading
        step={step}
        title={joined ? t("You're on {name}", { name: page.name }) : t('{name} is made', { name: page.name })}
        lede={
          joined
            ? t('Its Managers look after its Channels and Members.')
            : t('You can change its name, colour and logo in Page settings.')
        }
      />
      <LogoNote note={logoNote} />
      <div className="step-choice vl-card">
        <PageTile {...page} page={page} large />
        <div className="step-choice-words">
          <b>
            <bdi>{page.name}</bdi>
          </b>
          <p className="vl-small vl-muted">{accessWords(page.access)}</p>
        </div>
      </div>
      <StepButtons onBack={onBack}>
        <ContinueButton onClick={onContinue} />
      </StepButtons>
    </div>
  )
}

/**
 * Shows nothing without a note, so callers can pass it whatever they have.
 */
export function LogoNote({ note }: { readonly note: string | undefined }) {
  return (
    note && (
      <Notice tone="waiting" icon="image" role="status" lead={t('The Page was made without its logo.')}>
        {note} {t('Add it later in Page settings.')}
      </Notice>
    )
  )
}

/**
 * Only the draft belongs to the parent. The logo problem and whether the form was sent are kept
 * here and start afresh with each visit.
 */
function PageForm({ making, draft, onDraft, onMade, onBack }: PageStepProps & { readonly making: Call }) {
  const { name, colour, logo } = draft
  const [logoProblem, setLogoProblem] = useState<string>()
  const [wasSent, setSent] = useState(false)
  // Worked out again only for a new logo, not at each letter typed into the name.
  const picture = useMemo(() => logo && pictureAddress(logo), [logo])
  const check = checkPageEdit({ name })
  // Only the first problem is shown, and a good name leaves this undefined. The check runs at each
  // render, so after a first try the error goes as soon as the name is right.
  const [nameProblem] = check.ok ? [] : check.problems.map(pageEditProblemText)

  // A file that cannot be used leaves the earlier logo in the draft and only sets the problem; a
  // good one clears it.
  async function chooseLogo(file: File) {
    const prepared = await preparePageLogo(file)
    // Preparing takes time. The updater adds the logo to the draft as it is by then, where
    // spreading this render's `draft` would bring back an older name.
    if (prepared.ok) onDraft(now => ({ ...now, logo: prepared.png }))
    setLogoProblem(prepared.ok ? undefined : pageLogoProblemText(prepared.problem))
  }

  async function submit(event: FormEvent<HTMLFormElement>) {
    event.preventDefault()
    // Set before the check, so that a refused try makes the name's error visible.
    setSent(true)
    // The form has `noValidate`, so this is what stops a bad name. It must stay ahead of the first
    // `await`, as `currentTarget` is only set while the event is being handled.
    if (nameProblem) return event.currentTarget.querySelector('input')?.focus()
    const made = await making.run(() => makePage({ name, colour }, logo))
    // Nothing is reported after a failed call: the draft stays and `StepProblem` says why.
    if (made) onMade(made.value)
  }

  return (
    <form className="step" noValidate onSubmit={event => void submit(event)}>
      <Card className="step">
        <Field
          label={t('Page name')}
          placeholder={t('The name your followers know')}
          error={wasSent && nameProblem}
          dir={name ? 'auto' : undefined}
          autoFocus
          autoComplete="off"
          value={name}
          onChange={({ target: { value } }) => onDraft(now => ({ ...now, name: value }))}
        />
        <ColourChoice
          colours={FIRST_RUN_COLOURS}
          value={colour}
          onChange={chosen => onDraft(now => ({ ...now, colour: chosen }))}
        />
        <div className="vl-field">
          <span className="vl-field-label">{t('Logo')}</span>
          <div className="step-logo">
            <PageTile name={name} colour={colour} picture={picture} large />
            <LogoFileButton size="sm" aria-describedby="logo-note" onFile={file => void chooseLogo(file)}>
              {logo ? t('Replace logo') : t('Upload logo')}
            </LogoFileButton>
            {logo && (
              <Button variant="ghost" size="sm" onClick={() => onDraft(now => ({ ...now, logo: undefined }))}>
                {t('Remove logo')}
              </Button>
            )}
          </div>
          <div aria-live="polite">
            <FieldNote
              id="logo-note"
              hint={t('Optional. Without one, the Page shows its initials.')}
              error={logoProblem}
            />
          </div>
        </div>
      </Card>
      <StepProblem title={t('The Page was not made')} problem={making.problem} />
      <StepButtons onBack={onBack} busy={making.isBusy}>
        <ContinueButton type="submit" disabled={making.isBusy}>
          {making.isBusy ? t('Making Page…') : t('Make Page')}
        </ContinueButton>
      </StepButtons>
    </form>
  )
}

/** A logo that cannot be stored does not undo the Page. */
async function makePage(typed: Pick<MyPage, 'name' | 'colour'>, logo: Uint8Array | undefined) {
  // The Page has to come first, because the logo is stored under its id.
  const made = await window.vellora.firstRun.makePage(typed)
  // Only this failure fails the whole call. From here on the Page exists, and an error would
  // invite the person to make a second one.
  if (!made.ok) return made
  const page = made.value
  const stored = logo && (await answered(() => storePageLogo(page.id, logo)))
  // Three outcomes: a stored logo goes into the page, a failed one leaves its message as
  // `logoNote`, and with no logo `stored` is undefined and so is the note.
  const value: MadePage = stored?.ok
    ? { page: { ...page, logo: stored.value } }
    : { page, logoNote: stored?.message }
  // Says ok even when the logo failed, so that `onMade` is told of the Page.
  return { ok: true as const, value }
}
