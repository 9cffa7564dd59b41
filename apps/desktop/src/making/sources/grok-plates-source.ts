import { fieldsOf } from '@vellora/records/core/parsed.ts'
import {
  GROK_DONE_FILE,
  type GrokAnswer,
  grokPickUpPath,
  readGrokAnswer,
} from '@vellora/records/steps/tools/grok-plates.ts'
import {
  grokPickUpRefusalText,
  grokSendRefusalText,
  readGrokPickUpRefused,
  readGrokSendRefused,
} from '@vellora/records/steps/tools/grok-refusals.ts'
import type { SourceDependencies } from '../../session/online-asker.ts'
import { onlineCalls } from '../../session/online-calls.ts'
import { mayReadLater } from '../../session/unreadable-answer.ts'
import { MAKES_ITS_POSTS } from '../../session/version-path.ts'
import { fileOfType, notAccepted, platesAnswered } from './plates-answers.ts'
import { readNotForThisPage } from './plates-page.ts'

const PICK_UP_TIMEOUT_MS = 3 * 60_000

const REPOSITORY_WORDS = new Map<unknown, string>([
  [
    'repo_not_allowed',
    "The Plates step names a repository that Vellora does not write to. Only the Pipeline's plates repository can be named.",
  ],
  [
    'not_installed',
    "Vellora's GitHub App is not installed on the plates repository yet, so the request cannot be left there. Ask Tavik to install it.",
  ],
])

/** A request to Grok for the plates of a Post. */
export type PlatesRequest = {
  readonly post: string
  /** The plates repository, "owner/name". */
  readonly via: string
  readonly request: string
  readonly content: string
  readonly step: { readonly id: string; readonly name: string }
}

/** A file that Grok may have left for a request. */
export type GrokFile = { readonly post: string; readonly request: string; readonly file: string }
export type CollectedFile =
  { readonly found: true; readonly bytes: Uint8Array<ArrayBuffer> } | { readonly found: false }

/** Leaves a request for Grok; the Post then waits for its plates. */
export function onlineGrokPlates(
  dependencies: SourceDependencies,
): (request: PlatesRequest) => Promise<GrokAnswer> {
  const online = onlineCalls(dependencies)
  const what = 'send the plates request to Grok'

  return request =>
    online.read(
      {
        method: 'POST',
        path: '/plates/grok',
        json: request,
        what,
        forbidden: MAKES_ITS_POSTS,
        refusals: {
          400: (body, answer) =>
            sendRefusal(body) ??
            notAccepted(
              'The online service did not accept the plates request Vellora built, so nothing was sent to Grok.',
              answer,
              what,
            ),
          403: body => readNotForThisPage(body) ?? sendRefusal(body),
          404: body =>
            sendRefusal(body) ?? 'The Post is not there any more, so its plates are not sent to Grok.',
        },
        otherwise: (body, answer) => sendRefusal(body) ?? platesAnswered(answer, what),
      },
      body => readGrokAnswer(body, request.request),
      mayReadLater('the answer to the plates request'),
    )
}

/** Collects one file that Grok left. */
export function onlineGrokFiles(
  dependencies: SourceDependencies,
): (file: GrokFile) => Promise<CollectedFile> {
  const online = onlineCalls(dependencies)
  const what = "collect Grok's plates"

  return async wanted => {
    const answer = await online.send({
      method: 'GET',
      path: grokPickUpPath(wanted.post, wanted.request, wanted.file),
      readsFile: true,
      timeoutMs: PICK_UP_TIMEOUT_MS,
      what,
      forbidden: MAKES_ITS_POSTS,
      reads: ['404 not_there'],
      refusals: {
        403: body => readNotForThisPage(body) ?? pickUpRefusal(body),
        '404 not_found': 'The Post is not there any more, so its plates are not collected from Grok.',
      },
      otherwise: (body, other) => pickUpRefusal(body) ?? platesAnswered(other, what, other.status === 404),
    })
    if (answer.status === 404) return { found: false }
    const type = wanted.file === GROK_DONE_FILE ? 'text/markdown' : 'image/png'
    const useless = 'The online service sent something that is not the file Grok left.'
    return { found: true, bytes: fileOfType(answer, type, what, useless).bytes }
  }
}

function sendRefusal(body: unknown): string | undefined {
  const refused = readGrokSendRefused(body)
  return refused ? grokSendRefusalText(refused.refusal) : REPOSITORY_WORDS.get(fieldsOf(body).error)
}

function pickUpRefusal(body: unknown): string | undefined {
  const refusal = readGrokPickUpRefused(body)
  return refusal ? grokPickUpRefusalText(refusal) : REPOSITORY_WORDS.get(fieldsOf(body).error)
}
