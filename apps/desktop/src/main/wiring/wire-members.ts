import { onlineMembers } from '../../members/members-source.ts'
import { onlineOperatorInvitations } from '../../members/operator-invitations-source.ts'
import { serveMembers, serveOperatorInvitations } from '../handlers/members.ts'
import type { WiringContext } from './context.ts'

export function wireMembers({ link, fromOnline }: WiringContext): void {
  serveMembers(link, fromOnline(onlineMembers))
  serveOperatorInvitations(link, fromOnline(onlineOperatorInvitations))
}
