import {
  type AccountsReport,
  type PageComputer,
  readPageComputers,
} from '@vellora/records/accounts/computers.ts'
import { fieldsOf, isRecord, isText } from '@vellora/records/core/parsed.ts'
import { isRecordId } from '@vellora/records/core/record-id.ts'
import type { Language } from '@vellora/records/core/words.ts'
import { onlineAnswered } from '../session/failure-sentences.ts'
import { LibraryCacheError } from '../session/library-cache-error.ts'
import type { SourceDependencies } from '../session/online-asker.ts'
import { onlineCalls, PAGE_GONE, PAGE_GONE_REFUSALS } from '../session/online-calls.ts'
import { unreadableAnswer, unreadableAs } from '../session/unreadable-answer.ts'

/** What this Computer tells the online service every minute. */
export type HeartbeatReport = AccountsReport & {
  readonly appVersion: string
  readonly language?: Language
  readonly timeZone?: string
  readonly vulkan?: boolean
  /** "nvidia:12" or "none". */
  readonly graphicsCard?: string
  readonly addons?: readonly { readonly id: string; readonly version: string }[]
}

/** No call names this Computer: the online service knows it by the session. */
export type ComputersSource = {
  readonly read: (pageId: string) => Promise<readonly PageComputer[]>
  readonly setMaking: (pageId: string, making: boolean) => Promise<boolean>
  readonly heartbeat: (report: HeartbeatReport) => Promise<void>
}

const OTHER_FORMAT =
  "The online service sent the Page's Computers in a way this version of Vellora cannot read ({problem}). Update Vellora; if it is up to date, the online service is at fault."

export const READ_COMPUTERS = "read the Page's Computers"
export const SET_MAKING = "change whether this computer makes the Page's Posts"

export function onlineComputers(deps: SourceDependencies): ComputersSource {
  const online = onlineCalls(deps)
  return {
    read: async pageId =>
      online.read(
        {
          method: 'GET',
          path: `${pagePath(pageId)}/computers`,
          what: READ_COMPUTERS,
          forbidden: 'Only a Member of the Page can see its Computers',
          refusals: PAGE_GONE_REFUSALS,
        },
        readPageComputers,
        (problem, body) =>
          isRecord(body)
            ? unreadableAs(OTHER_FORMAT, false)(problem)
            : unreadableAnswer(body, problem, "the Page's Computers"),
      ),

    async setMaking(pageId, making) {
      const { status, body } = await online.send({
        method: 'POST',
        path: `${pagePath(pageId)}/making`,
        json: { making },
        what: SET_MAKING,
        forbidden: 'Only an Editor or a Manager of the Page makes Posts',
        refusals: { 404: PAGE_GONE },
      })
      const kept = fieldsOf(body).making
      if (typeof kept !== 'boolean') throw onlineAnswered(status, SET_MAKING)
      return kept
    },

    async heartbeat(report) {
      const what = 'tell the online service this computer is online'
      await online.send({
        method: 'POST',
        path: '/computer/heartbeat',
        json: report,
        what,
        forbidden: 'This computer is not allowed to report',
        success: [204],
        otherwise(body, { status }) {
          const { problems } = fieldsOf(body)
          const why = Array.isArray(problems) ? ` (${problems.filter(isText).join(' ')})` : ''
          const detail = `the online service answered ${status} to this computer's heartbeat${why}`
          return onlineAnswered(status, what, false, detail)
        },
      })
    },
  }
}

function pagePath(pageId: string): string {
  if (!isRecordId(pageId)) throw new LibraryCacheError("That is not a Page of Vellora's.", false)
  return `/pages/${pageId}`
}
