import { ACCESS_ORDER } from '../../people/page.ts'

/** What each change of a Page's Members takes. */
export const MEMBER_CHANGE_INPUTS = {
  invite_member: ['page', 'who', 'access'],
  resend_invitation: ['page', 'who'],
  cancel_invitation: ['page', 'who'],
  change_access: ['page', 'who', 'access'],
  remove_member: ['page', 'who'],
} as const

/** How those inputs are described to the agent. */
export const MEMBER_INPUT_SCHEMA = {
  who: {
    type: 'string',
    description:
      "For the Members changes: a @username or email to invite, else the Invitation's or Member's id from read_members.",
  },
  access: { type: 'string', enum: ACCESS_ORDER },
} as const
