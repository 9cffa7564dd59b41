/*
 * Lists the computers of one Member, with the accounts on them and whether they make Posts for the
 * Page. The computers come with the `making` switch, which the owner holds. `MemberComputers`
 * picks out this Member's and draws a `ComputerCard` for each, where just the computer in use can
 * be switched.
 */
import type { PageComputer } from '@vellora/records/accounts/computers.ts'
import { t } from '@vellora/records/core/words.ts'
import type { Member } from '@vellora/records/people/members.ts'
import { Chip, StateDot } from '../kit/controls/Chip.tsx'
import { Switch } from '../kit/controls/Switch.tsx'
import { Icon } from '../kit/display/Icon.tsx'
import { computerToolChips } from '../logic/connections.ts'
import { computerAiWords, computerTitle } from '../logic/members.ts'
import type { MakingSwitch } from './use-making-switch.ts'

type MemberComputersProps = {
  readonly member: Member
  readonly making: MakingSwitch
  readonly now: number
  readonly timeZone: string
}

export function MemberComputers({ member, making, now, timeZone }: MemberComputersProps) {
  const { computers, isSaving, setMaking } = making
  // A failed read replaces this list alone; the rest of the Member's details stay usable.
  if (computers.phase === 'failed') return <p className="vl-muted">{computers.message}</p>
  // This computer comes first: comparing another (0) with this one (1) gives 1 - 0 = 1, which
  // moves this one ahead. The others compare as 0 and keep their order, as the sort is stable.
  const theirs = computers.value
    .filter(({ userId }) => userId === member.userId)
    .toSorted((first, second) => Number(second.isThis) - Number(first.isThis))
  if (theirs.length === 0) return <p className="vl-muted">{t('No computer is signed in yet.')}</p>
  return theirs.map(computer => (
    <ComputerCard
      key={computer.id}
      computer={computer}
      title={computerTitle(computer, theirs.length, now, timeZone)}
      saving={isSaving}
      onSwitch={isOn => void setMaking(isOn)}
    />
  ))
}

type ComputerCardProps = {
  readonly computer: PageComputer
  readonly title: string
  /**
   * Every card gets the same flag, but just the card with the switch uses it.
   */
  readonly saving: boolean
  readonly onSwitch: (isOn: boolean) => void
}

/**
 * `onSwitch` carries no computer id and so cannot name another machine. For that reason any
 * computer but this one shows a plain On or Off.
 */
export function ComputerCard({ computer, title, saving, onSwitch }: ComputerCardProps) {
  const ai = computerAiWords(computer.accounts)
  // `none` holds the words to show when there are no chips. A chip's text is also its key, so the
  // texts must differ within one computer.
  const { chips, none } = computerToolChips(computer.accounts)
  return (
    <div className="computer-card vl-well">
      <h4 className="vl-small vl-muted vl-truncate">{title}</h4>
      <div className="computer-making">
        <Icon name="monitor" />
        <b>{t('Makes Posts for this Page')}</b>
        {computer.isThis ? (
          <Switch
            on={computer.making}
            label={t('Make Posts on this computer')}
            busy={saving}
            onChange={onSwitch}
          />
        ) : (
          <span className="vl-muted">{computer.making ? t('On') : t('Off')}</span>
        )}
      </div>
      <dl className="vl-small">
        <dt>{t('AI Account')}</dt>
        <dd>
          <StateDot tone={ai.tone} />
          {ai.words}
        </dd>
        <dt>{t('Tool Accounts')}</dt>
        <dd>{chips.length === 0 ? none : chips.map(chip => <Chip key={chip}>{chip}</Chip>)}</dd>
      </dl>
    </div>
  )
}
