import { promisify } from 'node:util'
import { constants, gzip } from 'node:zlib'
import { isCount, isRecord } from '@vellora/records/core/parsed.ts'
import { type Language, spokenIn } from '@vellora/records/core/words.ts'
import { messageOf } from '../../base/error-message.ts'
import type { BridgeReceiver, BridgeStart } from '../bridge-host.ts'
import { dataLines, dataText, readDataText } from '../plain-data.ts'
import type { DevToolsSession } from './devtools.ts'
import { behaveAsApplication } from './page-manners.ts'
import { type PageReport, readPageReport } from './page-reports.ts'
import type { Requests } from './requests.ts'

export type PageLinkDeps = {
  readonly targetId: string
  readonly session: DevToolsSession
  readonly start: Omit<BridgeStart, 'send'>
  /** The bridge script itself. */
  readonly bridge: string
  readonly requests: Pick<Requests, 'answer'>
  readonly onReport: (report: PageReport) => void
  /** For the texts that a message words only when it is read. */
  readonly language: () => Language
}

/** The binding to the main process. It is removed from each document before the page's own scripts run. */
const BINDING = 'velloraSend'

/**
 * The browser takes over 0.1 s for each megabyte of an argument, and blocks the page for most of it. A shorter one
 * takes less time than zipping it.
 */
const ZIP_FROM_LENGTH = 100_000
/** Between pieces, the page can scroll. */
const LONGEST_PIECE = 100_000

/**
 * Joins a window's page to the main process: its requests, its dropped files, its reports, and what is pushed to it.
 * A message for a page without a bridge is lost.
 */
export function linkPage(deps: PageLinkDeps) {
  const { targetId, session, start, bridge, requests, onReport, language } = deps
  const addresses = new Map<string, string>()
  const frames = new Map<number, string>()
  let page: number | undefined

  async function receive(payload: string, context: number) {
    const message = readDataText(payload)
    if (!isRecord(message)) return
    const { kind, ask, drop, channel, args } = message
    const frame = frames.get(context) ?? ''
    if (kind === 'ask' && isCount(ask) && typeof channel === 'string' && Array.isArray(args)) {
      await requests
        .answer({ frameAddress: addresses.get(frame) }, channel, args)
        .then(value =>
          answer(
            context,
            ask,
            spokenIn(language(), () => dataLines(value)),
          ),
        )
        .catch(error => call(context, 'failed', ask, messageOf(error)))
    } else if (kind === 'drop' && isCount(drop)) {
      await call(context, 'pathsKnown', drop, await droppedPaths(context, drop))
    } else if (frame === targetId) {
      const report = readPageReport(message)
      if (report) onReport(report)
    }
  }

  async function answer(context: number, ask: number, lines: readonly string[]) {
    const text = lines.join('\n')
    if (lines.length === 1 && text.length < ZIP_FROM_LENGTH) return call(context, 'answered', ask, text)
    const zipped = await promisify(gzip)(text, { level: constants.Z_BEST_SPEED })
    const letters = zipped.toString('base64')
    for (let at = 0; at < letters.length; at += LONGEST_PIECE) {
      await call(context, 'answeredPiece', ask, letters.slice(at, at + LONGEST_PIECE))
    }
    return call(context, 'answeredZipped', ask)
  }

  function call<Name extends keyof BridgeReceiver>(
    context: number,
    name: Name,
    ...args: Parameters<BridgeReceiver[Name]>
  ) {
    return session.ask('Runtime.callFunctionOn', {
      functionDeclaration: '(name, ...args) => window.velloraReceiver?.[name](...args)',
      executionContextId: context,
      arguments: [name, ...args].map(value => ({ value })),
    })
  }

  async function droppedPaths(context: number, drop: number): Promise<readonly string[]> {
    const { objectId } = (await call(context, 'droppedFiles', drop)).result
    if (!objectId) return []
    const { result } = await session.ask('Runtime.getProperties', { objectId, ownProperties: true })
    const files = result.flatMap(({ name, value }) =>
      /^\d+$/.test(name) && value?.objectId ? [value.objectId] : [],
    )
    return Promise.all(files.map(pathOfFile))
  }

  /** A picture dragged out of a web page has no local path. */
  async function pathOfFile(objectId: string): Promise<string> {
    return session.ask('DOM.getFileInfo', { objectId }).then(
      ({ path }) => path,
      () => '',
    )
  }

  session.on('Page.frameNavigated', ({ frame }) => addresses.set(frame.id, frame.url))
  session.on('Page.navigatedWithinDocument', ({ frameId, url }) => addresses.set(frameId, url))
  session.on('Runtime.executionContextsCleared', () => {
    frames.clear()
    page = undefined
  })
  session.on('Runtime.executionContextCreated', ({ context: { id, origin, auxData } }) => {
    frames.set(id, auxData.frameId)
    // The empty page that a window opens with has no bridge, and would read every message all the same.
    const isOurs = auxData.frameId === targetId && origin.startsWith('https:')
    if (isOurs && auxData.isDefault) page = id
  })
  session.on('Runtime.bindingCalled', ({ name, payload, executionContextId }) => {
    if (name === BINDING) receive(payload, executionContextId).catch(() => {})
  })
  session.send('Runtime.enable', {})
  session.send('DOM.enable', {})
  session.send('Runtime.addBinding', { name: BINDING })
  session.send('Page.addScriptToEvaluateOnNewDocument', { source: pageScript(start, bridge) })

  return {
    push(channel: string, message: unknown) {
      if (page === undefined) return
      const text = spokenIn(language(), () => dataText(message))
      call(page, 'pushed', channel, text).catch(() => {})
    },
  }
}

/**
 * On a busy computer, the empty page that a window opens with comes late enough to run this, too. It would ask before
 * it makes room for ours, which looks like a person closing the window.
 */
function pageScript(start: Omit<BridgeStart, 'send'>, bridge: string): string {
  return `{
    const send = window.${BINDING}
    delete window.${BINDING}
    if (window === window.top && location.protocol === 'https:') {
      (${behaveAsApplication})(${start.platform === 'darwin'}, send)
      window.velloraStart = { ...${JSON.stringify(start)}, send }
      ;(() => {${bridge}\n})()
    }
  }`
}
