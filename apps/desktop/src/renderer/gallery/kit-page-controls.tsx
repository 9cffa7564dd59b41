/*
 * Lays the kit's controls out side by side in chosen states, from buttons and fields to toasts,
 * badges and icons. Nearly all of it is fixed: props are literals, handlers do nothing, and the
 * end date is the only state held here. Platform marks, badges and icons are drawn from
 * `PLATFORMS`, `BADGES` and `ICONS`, so a new entry there appears by itself, while variants of the
 * other controls are written out by hand.
 */
import { PLATFORMS } from '@vellora/records/channels/channel.ts'
import { useState } from 'react'
import { BellButton } from '../kit/controls/BellButton.tsx'
import { Button } from '../kit/controls/Button.tsx'
import { DateField } from '../kit/controls/DateField.tsx'
import { Field } from '../kit/controls/Field.tsx'
import { Icon } from '../kit/display/Icon.tsx'
import { ICONS, isIconName } from '../kit/display/icons.ts'
import { PlatformMark } from '../kit/display/PlatformMark.tsx'
import { Toast, ToastProgress } from '../kit/layers/Toast.tsx'

/**
 * Each key becomes the end of a class name, so `idea` is drawn with `vl-badge-idea`. A renamed or
 * added key needs a style of the same name, or the badge has only the shared `vl-badge` look. The
 * badges appear in the order written here.
 */
const BADGES = {
  idea: 'Idea',
  creating: 'Creating',
  approval: 'Needs approval',
  changes: 'Changes requested',
  approved: 'Approved',
  scheduled: 'Scheduled',
  publishing: 'Publishing',
  published: 'Published',
  failed: 'Failed',
  unclaimed: 'Unclaimed',
  expired: 'Expired',
  waiting: 'Waiting',
  cost: 'Cost OK',
}

/**
 * For callbacks whose outcome is of no interest here. A toast that is dismissed stays where it is,
 * because nothing changes in answer.
 */
const none = () => {}

/**
 * The marks are grouped by size, with the full row of platforms at "xl" first and at "sm" last.
 * Attention is asked for on one mark alone, TikTok at "md", so its other sizes show the plain look
 * beside it. `isIconName` is needed because `Object.keys` gives plain strings, which it narrows to
 * the names that `Icon` accepts.
 */
export function KitControls() {
  // Starts a week after the fixed "today" of 12 March and so well past `earliest`. The type is
  // written out because the first value alone would infer `string`, and a field without a date
  // holds `undefined`, as the disabled "Start date" does.
  const [day, setDay] = useState<string | undefined>('2026-03-19')
  return (
    <>
      <section>
        <h2>Buttons</h2>
        <div className="kit-row">
          <Button variant="primary" icon="check">
            Approve
          </Button>
          <Button icon="edit">Ask for changes</Button>
          <Button variant="ghost">Not now</Button>
          <Button variant="inverse">Save</Button>
          <Button variant="danger" icon="trash">
            Delete
          </Button>
          <Button variant="primary" disabled>
            Saving…
          </Button>
          <Button disabled>Redo</Button>
        </div>
        <div className="kit-row">
          <Button variant="primary" size="lg" iconRight="arrowRight">
            Continue
          </Button>
          <Button variant="primary" size="sm" icon="plus">
            New Pipeline
          </Button>
          <Button size="sm" icon="redo">
            Check again
          </Button>
          <Button variant="ghost" size="sm" icon="x" aria-label="Close" />
          <Button icon="sliders" aria-label="Filters" />
          <Button variant="ghost" icon="more" aria-label="More" />
        </div>
      </section>
      <section>
        <h2>Marks</h2>
        <div className="kit-row">
          {(['xl', 'lg', 'md', 'sm'] as const).map(size =>
            PLATFORMS.map(platform => (
              <PlatformMark
                key={`${size} ${platform}`}
                platform={platform}
                size={size}
                needsAttention={size === 'md' && platform === 'tiktok'}
              />
            )),
          )}
          <BellButton />
          <BellButton unread={3} />
          <BellButton unread={12} countLabel="12" />
        </div>
      </section>
      <section>
        <h2>Fields</h2>
        <div className="kit-columns">
          <Field label="Name" hint="People see it." placeholder="Morning Reels" />
          <Field
            label="Email"
            icon="mail"
            defaultValue="noa@"
            error="That does not look like an email address."
          />
          <DateField
            label="End date"
            hint="The last day it makes Posts for."
            value={day}
            onChange={setDay}
            today="2026-03-12"
            earliest="2026-03-10"
          />
          <Field label="Username" icon="lock" defaultValue="noa.levi" disabled />
          <Field label="Goal" placeholder="Two Reels a week about our new bakes" multiline />
          <DateField label="Start date" value={undefined} onChange={none} today="2026-03-12" disabled />
        </div>
      </section>
      <section>
        <h2>Toasts</h2>
        <div className="kit-columns">
          <Toast
            tone="success"
            title="Moved to Thursday, 18:30"
            action={{ label: 'Undo', onPress: none }}
            onDismiss={none}
          />
          <Toast
            tone="error"
            title="Vellora could not read the Channels"
            text="Check this computer's internet connection."
            action={{ label: 'Try again', onPress: none }}
            onDismiss={none}
          />
          <Toast title="Getting the captions Add-on" onDismiss={none}>
            <ToastProgress percent={62} words="62%" name="Download" />
          </Toast>
        </div>
      </section>
      <section>
        <h2>Post states</h2>
        <div className="kit-row">
          {Object.entries(BADGES).map(([state, words]) => (
            <span key={state} className={`vl-badge vl-badge-${state}`}>
              {words}
            </span>
          ))}
        </div>
      </section>
      <section>
        <h2>Type</h2>
        <h1>Good morning, Noa · בוקר טוב</h1>
        <h3>Card title · כותרת כרטיס</h3>
        <p>The default text, with a price of ₪120 · טקסט רגיל</p>
      </section>
      <section>
        <h2>Icons</h2>
        <div className="kit-row">
          {Object.keys(ICONS)
            .filter(isIconName)
            .map(name => (
              <span key={name} title={name}>
                <Icon name={name} size={20} />
              </span>
            ))}
        </div>
      </section>
    </>
  )
}
