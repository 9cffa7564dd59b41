import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { POST_STATE_NAMES } from '@vellora/records/calendar/calendar.ts'
import { MINUTE_MS } from '@vellora/records/core/calendar-days.ts'
import { hasHebrew } from '@vellora/records/core/has-hebrew.ts'
import { t, wordsLanguage } from '@vellora/records/core/words.ts'
import { clipSlotLabel } from '@vellora/records/home/home-cards.ts'
import { inLanguage } from '@vellora/records/making/failure-words.ts'
import { accessAtLeast } from '@vellora/records/people/page.ts'
import { homeSlotLabel } from '@vellora/records/posts/slot-label.ts'
import type { Service } from '../base/service-context.ts'
import { type Page, pagesOf } from '../domain/pages.ts'
import { type Computer, computers, makingOff } from '../domain/people/sessions.ts'
import { type PhoneAsk, phoneAsks } from '../domain/phone-asks.ts'
import { pipelines } from '../domain/pipelines.ts'
import { isOffline } from '../domain/posts/makers.ts'
import { pipelineOfPost } from '../domain/posts/post-sheet.ts'
import { nextFreeSlot } from '../domain/posts/post-slots.ts'
import { goesOutAt } from '../domain/posts/post-times.ts'
import { type Post, posts } from '../domain/posts/posts.ts'
import type { Answer } from '../http/answer.ts'
import { browserPage, type Html, html, paragraph, spoken } from '../http/html.ts'
import type { Area, PersonCall } from '../http/route.ts'
import { approvalOnPhone } from './phone-approval.ts'

const AMOUNT_FORMS = ['about {words}', 'up to {words}', '{amount} credits']
/** How long a Post stays on the page after it was approved, so that the press is seen to have worked. */
const APPROVED_SHOWN_MS = 2 * MINUTE_MS

const STYLE = readFileSync(join(import.meta.dirname, 'phone-page.css'), 'utf8')
/** In JavaScript, since the service's types are those of Node.js alone. */
const SCRIPT = readFileSync(join(import.meta.dirname, 'phone-script.js'), 'utf8')

/** The page on which a phone starts and approves Posts. */
export const phonePageArea: Area = {
  routes: [
    { method: 'GET', path: '/phone', access: 'open', answer: spoken(phonePage) },
    { method: 'GET', path: '/phone/posts', access: 'person', answer: spoken(postList) },
  ],
}

function phonePage(): Answer {
  const diskFull = t("Vellora's online service has no room left on its disk. Try again later.")
  return browserPage(
    t('Needs you'),
    html`<style>${{ html: STYLE }}</style>
      <form data-note="signed-out" hidden>
        ${paragraph(t('This phone is not signed in. In Vellora on your computer, open Settings, then This computer, and scan a new code. Or sign in here.'))}
        <label>${t('Username or email')} <input name="login" autocomplete="username" autocapitalize="none" required></label>
        <label>${t('Password')} <input name="password" type="password" autocomplete="current-password" required></label>
        <p data-refusal="invalid_credentials" role="alert" hidden>${t('Check the username and the password, then try again.')}</p>
        <p data-refusal="email_not_confirmed" role="alert" hidden>${t('We sent you a new link. Open it, then sign in here.')}</p>
        <p data-refusal="too_many_attempts" role="alert" hidden>${t('Too many tries. Wait a few seconds, then try again.')}</p>
        <p data-refusal="disk_full" role="alert" hidden>${diskFull}</p>
        <button>${t('Sign in')}</button>
      </form>
      <p data-note="unreachable" role="alert" hidden>${t('Vellora cannot be reached just now. This page keeps trying.')}</p>
      <p data-note="disk_full" role="alert" hidden>${diskFull}</p>
      <div id="posts"></div>
      <script type="module">${{ html: SCRIPT }}</script>`,
  )
}

/** The Posts that the person may approve or pick up and those that they just did, the first to go out first. */
function postList(call: PersonCall): Answer {
  const { store, now } = call.service
  const asks = new Map(store.list(phoneAsks, { personId: call.person.id }).map(ask => [ask.postId, ask]))
  const isFree = ({ state, autonomy, clip }: Post) =>
    state === 'unclaimed' && autonomy === 'approve_first' && !clip
  const isJustApproved = ({ approved }: Post) =>
    approved?.by === call.person.id && now() - Date.parse(approved.at) < APPROVED_SHOWN_MS
  const sql = `SELECT * FROM posts WHERE pageId = ? AND NOT trial
    AND (state IN ('unclaimed', 'needs_approval', 'scheduled') OR id IN (SELECT postId FROM phoneAsks))`
  const entries = pagesOf(store, call.person.id)
    .filter(({ access }) => accessAtLeast(access, 'editor'))
    .flatMap(({ page }) => store.select(posts, sql, page.id).map(post => ({ page, post })))
    .filter(
      ({ post }) =>
        isFree(post) || post.state === 'needs_approval' || isJustApproved(post) || asks.has(post.id),
    )
    .toSorted((one, other) => one.post.slotAt.localeCompare(other.post.slotAt))
    .map(({ page, post }) => entry(call, page, post, asks.get(post.id)))
  const list = entries.length > 0 ? all(entries) : paragraph(t('Nothing needs you right now.'))
  return { status: 200, bytes: list.html, type: 'text/html; charset=utf-8' }
}

function entry(call: PersonCall, page: Page, post: Post, ask: PhoneAsk | undefined): Html {
  const { store } = call.service
  const name = store.find(pipelines, { id: post.pipelineId })?.name ?? ''
  return html`<article data-post="${post.id}">
    <h2><bdi>${name}</bdi></h2>
    <p><bdi>${page.name}</bdi> · ${timeLine(call.service, page, post)}</p>
    ${nextStep(call, post, ask)}
  </article>`
}

function timeLine(service: Service, { timeZone }: Page, post: Post): string {
  const { store, now } = service
  return post.clip && post.state === 'needs_approval'
    ? clipSlotLabel(nextFreeSlot(service, pipelineOfPost(store, post), post.id)?.at, now(), timeZone)
    : homeSlotLabel(goesOutAt(store, post), now(), timeZone)
}

function nextStep(call: PersonCall, post: Post, ask: PhoneAsk | undefined): Html {
  if (post.state === 'needs_approval') return approvalOnPhone(call.service, post)
  if (post.state !== 'unclaimed') return html`<p><b>${t(POST_STATE_NAMES[post.state])}</b></p>`
  if (!ask || ask.askedAt < post.since) return startButtons(call, post)
  if (ask.refused !== null)
    return html`<p dir="auto"><b>${inLanguage(ask.refused) ?? ask.refused}</b></p>${startButtons(call, post)}`
  const computer = call.service.store.find(computers, { id: ask.computerId })?.name ?? ''
  if (ask.ok) return paragraph(t('{computer} is picking it up.', { computer }))
  const cancel = button(post, '/cancel', {}, t('Cancel'), 'quiet')
  if (!ask.receipt) return all([paragraph(t('Asking {computer} what it costs.', { computer })), cancel])
  const { canOk, hebrew } = ask.receipt
  const { lines, totals = [] } = (wordsLanguage() === 'he' && hebrew) || ask.receipt
  const costs =
    lines.length === 0 && canOk
      ? paragraph(t('Nothing to pay for this Post'))
      : html`<ul>${all(lines.map(receiptLine))}${all(totals.map(receiptTotal))}</ul>`
  return all([
    costs,
    ...(canOk ? [button(post, '/ok', { askedAt: ask.askedAt }, t('OK, pick up'))] : []),
    cancel,
  ])
}

function startButtons({ service, person }: PersonCall, post: Post): Html {
  const { store } = service
  const makes = ({ id }: Computer) =>
    !isOffline(service, id) && store.count(makingOff, { computerId: id, pageId: post.pageId }) === 0
  const ready = store.list(computers, { personId: person.id }, 'name, id').filter(makes)
  if (ready.length === 0) return paragraph(t('None of your computers is on and making Posts for this Page.'))
  return all(
    ready.map(({ id, name }) =>
      button(post, '', { computerId: id }, t('Start on {computer}', { computer: name }), 'quiet'),
    ),
  )
}

function receiptLine(line: string): Html {
  const words = receiptWords(line)
  return html`<li dir="${directionOf(words)}">${words}</li>`
}

function receiptTotal(total: string): Html {
  return html`<li><b>${t('Total')}</b> <bdi>${receiptWords(total)}</bdi></li>`
}

/** An older Computer sends its own language alone, which may be English where the phone's is not. */
function receiptWords(line: string): string {
  const pieces = line.split(/( · |: |, )/)
  return pieces.map(piece => inLanguage(piece, AMOUNT_FORMS) ?? piece).join('')
}

/** A line in Hebrew may begin with a tool's name. */
function directionOf(line: string): 'rtl' | 'ltr' {
  return hasHebrew(line) ? 'rtl' : 'ltr'
}

function button({ pageId, id }: Post, step: string, json: object, label: string, look = ''): Html {
  const path = `/pages/${pageId}/posts/${id}/phone-ask${step}`
  return html`<button class="${look}" data-path="${path}" data-json="${JSON.stringify(json)}">${label}</button>`
}

function all(pieces: readonly Html[]): Html {
  return { html: pieces.map(piece => piece.html).join('') }
}
