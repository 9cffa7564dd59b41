import {
  fieldsOf,
  isCount,
  isNotBlank,
  isRecord,
  isTime,
  isTimeOrNull,
  type ReadResult,
  type RuleResult,
  readEach,
  readList,
  unreadable,
} from '../core/parsed.ts'
import { isRecordId } from '../core/record-id.ts'
import { t } from '../core/words.ts'
import { INVITE_MEMBERS_ACCESS, type InvitationTarget } from './invitation.ts'
import type { NamedUser } from './named-user.ts'
import { accessAtLeast, isMemberAccess, type MemberAccess } from './page.ts'
import { readUserPhoto } from './user-photo.ts'

export const SEE_INVITATIONS_ACCESS = INVITE_MEMBERS_ACCESS
export const MAKE_POSTS_ACCESS = 'editor' satisfies MemberAccess
export const MANAGE_MEMBERS_ACCESS = 'manager' satisfies MemberAccess

export const ACCESS_WITH_ARTICLE: Readonly<Record<MemberAccess, string>> = {
  viewer: 'a Viewer',
  editor: 'an Editor',
  manager: 'a Manager',
}

export type Member = {
  readonly userId: string
  readonly username: string
  readonly displayName: string
  readonly photo: string | null
  readonly access: MemberAccess
  readonly joinedAt: string
  /** Whether this is the person looking. */
  readonly isYou: boolean
}

export type PagePeople = {
  readonly pageId: string
  readonly pageName: string
  readonly createdBy: string
  /** What the person looking may do. */
  readonly access: MemberAccess
  readonly members: readonly Member[]
}

/** An Invitation to a Page. */
export type Invitation = {
  readonly id: string
  readonly to: InvitationTarget
  readonly access: MemberAccess
  readonly state: 'pending' | 'lapsed'
  readonly sentBy: NamedUser | null
  readonly sentAt: string
  readonly expiresAt: string
  readonly resentAt: string | null
}

/** The Members screen's record. Only a Manager gets the Invitations, the newest first. */
export type MembersView = { readonly people: PagePeople; readonly invitations: readonly Invitation[] }

/** Who is on a Page, as far as the rules of its people need it. */
export type RosterEntry = { readonly userId: string; readonly access: MemberAccess }
export type RosterRefusal = 'forbidden' | 'no_such_access' | 'not_a_member' | 'last_manager'

export function canSeeInvitations(access: unknown): boolean {
  return accessAtLeast(access, SEE_INVITATIONS_ACCESS)
}

export function canMakePosts(access: unknown): boolean {
  return accessAtLeast(access, MAKE_POSTS_ACCESS)
}

/** A Page's Members, held against the Page that was asked for and against each other. */
export function readPageMembers(body: unknown, pageId: string): ReadResult<PagePeople> {
  const { page, access, members: listed } = fieldsOf(body)
  if (!Array.isArray(listed)) {
    return unreadable(t("The online service's answer does not list the Page's Members."))
  }
  const { id, name, createdBy } = fieldsOf(page)
  const own: string[] = []
  if (id !== pageId) own.push(t("The online service's answer is about another Page."))
  if (!isNotBlank(name)) own.push(t("The online service's answer does not name the Page."))
  if (!isRecordId(createdBy)) own.push(t("The online service's answer does not say who made the Page."))
  if (!isMemberAccess(access)) {
    own.push(t("The online service's answer does not say what the person may do on the Page."))
  }
  const members = readEach(listed, readMember, value =>
    t("Member {value} in the online service's answer is not a Member of the Page.", { value }),
  )
  const problems = [...own, ...members.problems]
  if (problems.length > 0 || !isNotBlank(name) || !isRecordId(createdBy) || !isMemberAccess(access)) {
    return { ok: false, problems }
  }
  const lookingProblems = problemsOfLooking(members.values, access)
  return lookingProblems.length > 0
    ? { ok: false, problems: lookingProblems }
    : { ok: true, value: { pageId, pageName: name, createdBy, access, members: members.values } }
}

export function readSentInvitations(body: unknown): ReadResult<readonly Invitation[]> {
  const { invitations } = fieldsOf(body)
  if (!Array.isArray(invitations)) {
    return unreadable(t("The online service's answer does not list the Page's Invitations."))
  }
  return readList(invitations, readPageInvitation, value =>
    t("Invitation {value} in the online service's answer is not an Invitation to the Page.", { value }),
  )
}

/** The answer to sending an Invitation, or sending it again. */
export function readSentInvitation(body: unknown): ReadResult<Invitation> {
  const invitation = readPageInvitation(fieldsOf(body).invitation)
  return invitation
    ? { ok: true, value: invitation }
    : unreadable(t("The online service's answer does not hold the Invitation."))
}

export function newestInvitationsFirst(invitations: readonly Invitation[]): readonly Invitation[] {
  return invitations.toSorted(
    (first, second) => lastSent(second) - lastSent(first) || (first.id < second.id ? -1 : 1),
  )
}

export function accessWithArticle(access: MemberAccess): string {
  return t(ACCESS_WITH_ARTICLE[access])
}

/** Whom an Invitation is for, as people write it and as the online service takes it. */
export function invitationTargetName(to: InvitationTarget): string {
  return to.kind === 'username' ? `@${to.username}` : to.email
}

export function isLastManager(members: readonly RosterEntry[], userId: string): boolean {
  const managers = members.filter(member => member.access === 'manager')
  return managers.length === 1 && managers[0]?.userId === userId
}

export function lastManagerText(isLeaving: boolean): string {
  return t('A Page always keeps at least one Manager. Make someone else Manager first{value}.', {
    value: isLeaving ? t(', or delete the Page') : '',
  })
}

export function checkAccessChange(
  roster: readonly RosterEntry[],
  askerId: string,
  memberId: string,
  to: unknown,
): RuleResult<{ readonly from: MemberAccess; readonly to: MemberAccess }, RosterRefusal> {
  if (!accessAtLeast(entryOf(roster, askerId)?.access, MANAGE_MEMBERS_ACCESS)) return refused('forbidden')
  if (!isMemberAccess(to)) return refused('no_such_access')
  const member = entryOf(roster, memberId)
  if (!member) return refused('not_a_member')
  if (to !== 'manager' && isLastManager(roster, memberId)) return refused('last_manager')
  return { ok: true, value: { from: member.access, to } }
}

/** Any Member may leave; only a Manager removes somebody else. */
export function checkRemoval(
  roster: readonly RosterEntry[],
  askerId: string,
  memberId: string,
): RuleResult<{ readonly leaving: boolean }, RosterRefusal> {
  const asker = entryOf(roster, askerId)
  const leaving = askerId === memberId
  if (!asker || !(leaving || accessAtLeast(asker.access, MANAGE_MEMBERS_ACCESS))) return refused('forbidden')
  if (!entryOf(roster, memberId)) return refused('not_a_member')
  return isLastManager(roster, memberId) ? refused('last_manager') : { ok: true, value: { leaving } }
}

export function readAccessChanged(body: unknown): ReadResult<RosterEntry> {
  const { userId, access } = fieldsOf(body)
  return isRecordId(userId) && isMemberAccess(access)
    ? { ok: true, value: { userId, access } }
    : unreadable(t("The online service's answer does not say whose access changed, and to what."))
}

/** How many Posts went back to Unclaimed with a removed Member. */
export function readRemoval(body: unknown): ReadResult<number> {
  const { unclaimed } = fieldsOf(body)
  return isCount(unclaimed)
    ? { ok: true, value: unclaimed }
    : unreadable(t("The online service's answer does not say how many Posts went back to Unclaimed."))
}

function readMember(value: unknown): Member | null {
  if (!isRecord(value)) return null
  const { userId, username, displayName, photo, access, joinedAt, isYou } = value
  if (!isRecordId(userId) || !isNotBlank(username) || typeof displayName !== 'string') return null
  if (!isMemberAccess(access) || !isTime(joinedAt) || typeof isYou !== 'boolean') return null
  return {
    userId,
    username,
    displayName: isNotBlank(displayName) ? displayName : username,
    photo: readUserPhoto(photo),
    access,
    joinedAt,
    isYou,
  }
}

function readPageInvitation(value: unknown): Invitation | null {
  if (!isRecord(value)) return null
  const { id, access, state, sentAt, expiresAt, resentAt } = value
  if (!isRecordId(id) || !isMemberAccess(access) || (state !== 'pending' && state !== 'lapsed')) return null
  if (!isTime(sentAt) || !isTime(expiresAt) || !isTimeOrNull(resentAt)) return null
  const to = readTarget(value.to)
  const sentBy = value.sentBy === null ? null : readSender(value.sentBy)
  return to && sentBy !== undefined ? { id, to, access, state, sentBy, sentAt, expiresAt, resentAt } : null
}

function readTarget(value: unknown): InvitationTarget | undefined {
  const { kind, username, email } = fieldsOf(value)
  if (kind === 'username' && isNotBlank(username)) return { kind, username }
  return kind === 'email' && isNotBlank(email) ? { kind, email } : undefined
}

function readSender(value: unknown): Invitation['sentBy'] | undefined {
  const { id, username } = fieldsOf(value)
  return isRecordId(id) && isNotBlank(username) ? { id, username } : undefined
}

function problemsOfLooking(members: readonly Member[], access: MemberAccess): readonly string[] {
  const [you, ...others] = members.filter(member => member.isYou)
  if (!you || others.length > 0) {
    return [t("The online service's answer does not point out the person looking, exactly once.")]
  }
  return you.access === access
    ? []
    : [t("The online service's answer gives the person an access that is not the one the list shows them.")]
}

function lastSent({ resentAt, sentAt }: Invitation): number {
  return Date.parse(resentAt ?? sentAt)
}

function entryOf(roster: readonly RosterEntry[], userId: string): RosterEntry | undefined {
  return roster.find(entry => entry.userId === userId)
}

function refused(rule: RosterRefusal): RuleResult<never, RosterRefusal> {
  return { ok: false, rule }
}
