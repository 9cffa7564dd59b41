import { randomUUID } from 'node:crypto'
import { fieldsOf } from '@vellora/records/core/parsed.ts'
import { normalizeInvitationToken } from '@vellora/records/people/invitation.ts'
import { checkSignIn, type SignIn } from '@vellora/records/people/session.ts'
import { checkSignUp } from '@vellora/records/people/user.ts'
import type { Store } from '../base/database.ts'
import type { Limit } from '../base/limits.ts'
import { refuse, valid } from '../base/refusal.ts'
import { hashPassword, hashToken, inOwnLane } from '../base/secrets.ts'
import type { Service } from '../base/service-context.ts'
import {
  hasRoom,
  type Invitation,
  invitations,
  joinPage,
  type OperatorInvitation,
  operatorInvitations,
  waits,
} from '../domain/people/invitations.ts'
import { forgetLinks, forgetOldLinks, MAILS, mailConfirmation } from '../domain/people/mailed-tokens.ts'
import {
  forgetOtherSignUps,
  isLanguage,
  isPasswordOf,
  LINKS_END_WITH_SERVICE,
  ONLY_CONFIRMED_EMAILS_ARE_HELD,
  PEOPLE_TABLES,
  type Person,
  people,
  personByLogin,
  personWithAddress,
  userOf,
} from '../domain/people/people.ts'
import {
  CODES_END_WITH_SESSIONS,
  type Computer,
  computers,
  endSessions,
  machineOf,
  ownComputer,
  PHONES_IN_BROWSERS,
  SESSION_TABLES,
  SESSIONS_BY_COMPUTER,
  SHARED_MACHINE_TABLE,
  sessions,
  sharedMachines,
  startSession,
} from '../domain/people/sessions.ts'
import { PICTURE_TABLES } from '../domain/pictures.ts'
import { type Answer, created, done, ok } from '../http/answer.ts'
import type { Area, OpenCall, PersonCall } from '../http/route.ts'
import { waitForTry } from './sign-in-tries.ts'

/** Vellora signs in right after a sign-up. That refusal must not send the same mail again. */
const JUST_MAILED: Limit = { error: 'just_mailed', most: 1, withinMs: 60_000 }

export const sessionArea: Area = {
  routes: [
    { method: 'GET', path: '/sign-up/status', access: 'open', answer: signUpStatus },
    { method: 'POST', path: '/users', access: 'open', answer: signUp },
    { method: 'POST', path: '/sessions', access: 'open', answer: signIn },
    { method: 'GET', path: '/session', access: 'person', answer: whoIsSignedIn },
    { method: 'DELETE', path: '/session', access: 'person', answer: signOut },
  ],
  migrations: {
    area: 'people',
    scripts: [
      PEOPLE_TABLES + SESSION_TABLES + PICTURE_TABLES,
      CODES_END_WITH_SESSIONS,
      SHARED_MACHINE_TABLE,
      ONLY_CONFIRMED_EMAILS_ARE_HELD,
      LINKS_END_WITH_SERVICE,
      PHONES_IN_BROWSERS,
      SESSIONS_BY_COMPUTER,
    ],
  },
  timePasses: forgetOldLinks,
}

function signUpStatus({ service }: OpenCall): Answer {
  return ok({ open: service.settings().signUpOpen })
}

function signUp(call: OpenCall): Promise<Answer> {
  const token = normalizeInvitationToken(fieldsOf(call.body).invitationToken)
  const answer = () => signUpWith(call, token)
  return token === null ? answer() : inOwnLane(token, call.request, answer)
}

async function signUpWith(call: OpenCall, token: string | null): Promise<Answer> {
  const { service, body } = call
  const { store } = service
  const { username, email, password } = valid(checkSignUp(body))
  const { language } = fieldsOf(body)
  const findInvitation = () => invitationFor(service, token, email)
  const isInvited = findInvitation() !== undefined
  // Without an Invitation, strangers could look through all names this fast.
  if (isInvited && store.find(people, { username })?.letIn) refuse(409, 'taken')
  const passwordHash = await hashPassword(password, isInvited ? 'by_link' : 'anybody')

  const waiting = await whoNeverGotIn(call, username, password)
  // Somebody may have used it meanwhile.
  const invitation = findInvitation()
  const id = waiting?.id ?? randomUUID()
  const namesake = store.find(people, { username })
  // Who was invited at this address has shown that it is theirs.
  const givesWay = invitation && namesake?.email === email && !namesake.letIn
  const isNameTaken = namesake && namesake.id !== id && !givesWay
  if (isNameTaken || personWithAddress(service, email)) refuse(409, 'taken')
  if (!invitation) service.limits.take(MAILS, email)
  const person: Person = {
    id,
    username,
    email,
    heldEmail: invitation ? email : id,
    displayName: username,
    passwordHash,
    language: isLanguage(language) ? language : 'en',
    photo: null,
    emailConfirmedAt: invitation ? new Date(service.now()).toISOString() : null,
    letIn: invitation !== undefined,
  }
  store.transaction(() => {
    if (invitation) forgetOtherSignUps(store, email, id)
    if (waiting) {
      store.change(people, { id: person.id }, person)
      forgetLinks(service, person)
    } else store.insert(people, person)
    if (invitation) acceptInvitation(service, invitation, person)
    else mailConfirmation(service, person)
  })
  if (!invitation) {
    service.limits.clear(JUST_MAILED, person.id)
    service.limits.take(JUST_MAILED, person.id)
  }
  return { status: 202, json: {} }
}

/** Whoever mistyped their address got no link, and signs up again with the right one. */
async function whoNeverGotIn(
  call: OpenCall,
  username: string,
  password: string,
): Promise<Person | undefined> {
  const { store } = call.service
  const holder = store.find(people, { username })
  if (!holder || holder.letIn) return undefined
  const login = { kind: 'username', value: username } as const
  const takeBackTry = await waitForTry(call, holder, { login, computerId: null })
  if (!(await isPasswordOf(store, holder, password))) return undefined
  takeBackTry()
  const now = store.find(people, { id: holder.id })
  return now?.letIn ? undefined : now
}

/** An Invitation that was mailed to this very address lets its person in, and shows that the address is theirs. */
function invitationFor(service: Service, token: string | null, email: string) {
  if (token === null) {
    if (!service.settings().signUpOpen) refuse(403, 'invitation_required')
    return undefined
  }
  const tokenHash = hashToken(token)
  const toPage = service.store.find(invitations, { tokenHash })
  const invitation = toPage ?? service.store.find(operatorInvitations, { tokenHash })
  if (!invitation) refuseInvitation('unknown')
  if (invitation.ended !== null) refuseInvitation(invitation.ended)
  if (!waits(service, invitation)) refuseInvitation('lapsed')
  if (invitation.email !== email) refuseInvitation('wrong_email')
  if (toPage && !hasRoom(service, toPage.pageId, toPage.id)) refuseInvitation('page_full')
  return invitation
}

function refuseInvitation(reason: string): never {
  refuse(403, 'invitation_refused', { reason })
}

/** The operator sees who joined, also by a Page's Invitation. */
function acceptInvitation(
  service: Service,
  invitation: Invitation | OperatorInvitation,
  person: Person,
): void {
  if ('pageId' in invitation) joinPage(service, invitation, person)
  service.store.change(operatorInvitations, { email: person.email, ended: null }, { ended: 'used' })
}

async function signIn(call: OpenCall): Promise<Answer> {
  const { service, body } = call
  const typed = valid(checkSignIn(body))
  const person = await personWithPassword(call, typed)
  return service.store.transaction(() => {
    const { id, name } = computerOf(service, person, typed)
    const token = startSession(service, person, { computerId: id })
    return created({ token, user: userOf(person), computer: { id, name } })
  })
}

/** Lets whoever mistypes often wait, and refuses whoever has yet to open the link in their mail. */
async function personWithPassword(call: OpenCall, typed: SignIn): Promise<Person> {
  const { service } = call
  const { store, limits } = service
  const { login, password } = typed
  const takeBackTry = await waitForTry(call, personByLogin(store, login), typed)
  const person = await inOwnLane(`${login.kind} ${login.value}`, call.request, async () => {
    const found = personByLogin(store, login)
    return (await isPasswordOf(store, found, password)) ? found : undefined
  })
  if (!person) refuse(401, 'invalid_credentials')
  takeBackTry()
  if (!person.letIn) {
    if (!limits.allows(JUST_MAILED, person.id)) limits.clear(JUST_MAILED, person.id)
    else if (limits.allows(MAILS, person.email)) {
      mailConfirmation(service, person)
      limits.take(MAILS, person.email)
    }
    refuse(403, 'email_not_confirmed')
  }
  return person
}

/** `computerId` is the Computer of whoever signed in there last. A person who comes back finds their own again, and its Posts. */
function computerOf({ store, now }: Service, person: Person, typed: SignIn): Computer {
  const { computerId } = typed
  const lastSeenAt = new Date(now()).toISOString()
  const known = ownComputer(store, person.id, computerId)
  const name = ownNameFor(store, person.id, typed.computerName, known)
  const computer = { id: known?.id ?? randomUUID(), personId: person.id, name, lastSeenAt }
  if (known) {
    store.change(computers, { id: known.id }, { name, lastSeenAt })
    return computer
  }
  store.insert(computers, computer)
  if (computerId !== null) {
    store.insert(sharedMachines, { computerId: computer.id, machine: machineOf(store, computerId) })
  }
  return computer
}

/** A phone offers a person's Computers by their names, and each has tools of its own. So a number once given stays. */
function ownNameFor(store: Store, personId: string, name: string, own: Computer | undefined): string {
  const isOther = ({ id }: Computer) => id !== own?.id && store.count(sessions, { computerId: id }) > 0
  const taken = store.list(computers, { personId }).filter(isOther)
  const isFree = (wanted: string) => taken.every(other => other.name !== wanted)
  const isNumbered = (had: string) => had.startsWith(name) && /^ \d+$/.test(had.slice(name.length))
  const given = [own?.name ?? ''].filter(isNumbered)
  const numbered = taken.map((_, place) => `${name} ${place + 2}`)
  return [...given, name, ...numbered].find(isFree) ?? name
}

function whoIsSignedIn({ service, person, session }: PersonCall): Answer {
  const computer = session.computerId ? service.store.find(computers, { id: session.computerId }) : undefined
  return ok({ user: userOf(person), computer: computer ? { id: computer.id, name: computer.name } : null })
}

function signOut({ service, session }: PersonCall): Answer {
  endSessions(service, [session])
  return done()
}
