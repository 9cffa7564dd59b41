import type { IncomingMessage } from 'node:http'
import type { MemberAccess } from '@vellora/records/people/page.ts'
import type { AreaWork, Service } from '../base/service-context.ts'
import type { Page } from '../domain/pages.ts'
import type { Person } from '../domain/people/people.ts'
import type { Computer, Session } from '../domain/people/sessions.ts'
import type { Answer } from './answer.ts'

/** What a handler knows of its call. */
export type OpenCall = {
  readonly service: Service
  /** A named place of the route's path: `path('pageId')`. */
  readonly path: (name: string) => string
  readonly url: URL
  /** The JSON body or the fields of a form; `undefined` when none came. */
  readonly body: unknown
  /** The raw body, on routes whose `body` is a number of bytes. */
  readonly bytes: Buffer
  readonly request: IncomingMessage
}

export type PersonCall = OpenCall & { readonly person: Person; readonly session: Session }
export type ComputerCall = PersonCall & { readonly computer: Computer }
export type PageCall = PersonCall & { readonly page: Page; readonly access: MemberAccess }

type Handler<Call> = (call: Call) => Answer | Promise<Answer>

/**
 * Who may call: anybody; anybody with a signed link; who is signed in; who is signed in on a Computer; or, where the
 * path names {pageId}, a Member of that Page with at least this access.
 */
type Asked =
  | { readonly access: 'open' | 'signed_link'; readonly answer: Handler<OpenCall> }
  | { readonly access: 'person'; readonly answer: Handler<PersonCall> }
  | { readonly access: 'computer'; readonly answer: Handler<ComputerCall> }
  | { readonly access: MemberAccess; readonly answer: Handler<PageCall> }

export type Route = Asked & {
  readonly method: 'GET' | 'POST' | 'PUT' | 'DELETE'
  /** Such as "/pages/{pageId}/members/{userId}". */
  readonly path: string
  /**
   * JSON when not given, as much as `access-table.ts` says; raw bytes up to a number of them; or a stream that the
   * handler reads itself.
   */
  readonly body?: number | 'stream'
}

/** What one part of the service brings along; `areas.ts` lists them all. */
export type Area = AreaWork & { readonly routes: readonly Route[] }
