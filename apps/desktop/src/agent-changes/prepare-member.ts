import type { ChangeRefusal } from '@vellora/records/agent/changes/agent-change-frame.ts'
import {
  ACCESS_CHANGED_SINCE,
  type MemberChangeAsked,
  type MemberShown,
  memberRuleRefusal,
  prepareMemberChange,
  readMemberPutBack,
} from '@vellora/records/agent/changes/agent-members.ts'
import { REFUSAL_STEER } from '@vellora/records/agent/tools/agent-tools.ts'
import { lastManagerLine } from '@vellora/records/people/roster-change.ts'
import { MEMBERS_CHANNELS } from '../members/window-calls.ts'
import {
  answerValue,
  type ChangePreparer,
  oneStep,
  type PrepareContext,
  type PreparedRefusal,
  type PutBack,
  readFirst,
  refusedByList,
  stepAt,
} from './prepared-change.ts'

export const prepareMember: ChangePreparer<MemberChangeAsked> = async (asked, context) => {
  const { page, call } = context
  const view = await readFirst("the Page's Members", answerValue(call(MEMBERS_CHANNELS.read, page.id)))
  if (!view.ok) return view
  const prepared = prepareMemberChange(asked, view.value, page.id, Date.now())
  if (!prepared.ok) return refusedMember(prepared, context)

  const { card, step, back } = prepared
  const steps = oneStep(async () => {
    switch (step.call) {
      case 'invite': {
        const { id } = await answerValue(
          call(MEMBERS_CHANNELS.invite, page.id, { to: step.to, access: step.access }),
        )
        return { invitationId: id }
      }
      case 'resend':
        return answerValue(call(MEMBERS_CHANNELS.resend, page.id, step.invitationId))
      case 'cancel':
        return answerValue(call(MEMBERS_CHANNELS.cancel, page.id, step.invitationId))
      case 'remove':
        return answerValue(call(MEMBERS_CHANNELS.remove, page.id, step.userId, false))
      case 'change_access':
        await answerValue(call(MEMBERS_CHANNELS.changeAccess, page.id, step.userId, step.access))
        return back
    }
  })
  // The id that takes an invitation back is known once it is sent.
  return { ok: true, card, steps, planned: step.call === 'invite' ? [] : back && [back] }
}

export const memberPutBack: PutBack<MemberShown> = (putBack, card, call) => async index => {
  const step = stepAt(readMemberPutBack(putBack, card, 1), index)
  if ('invitationId' in step)
    return answerValue(call(MEMBERS_CHANNELS.cancel, card.pageId, step.invitationId))
  const { people } = await answerValue(call(MEMBERS_CHANNELS.read, card.pageId))
  const access = people.members.find(({ userId }) => userId === step.userId)?.access
  if (access !== step.to) throw new Error(ACCESS_CHANGED_SINCE)
  return answerValue(call(MEMBERS_CHANNELS.changeAccess, card.pageId, step.userId, step.from))
}

function refusedMember(refusal: ChangeRefusal, context: PrepareContext): PreparedRefusal {
  if (refusal.why === 'leave') return refusedByList('leave_page', refusal, context)
  if (refusal.why !== 'rule') return refusal
  return {
    ok: false,
    agent: `Refused. Vellora shows the Member this sentence itself, in their language, as a card under your reply: ${lastManagerLine('en')} ${REFUSAL_STEER}`,
    refused: memberRuleRefusal(context.page.id, context.language),
  }
}
