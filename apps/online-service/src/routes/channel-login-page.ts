import { platformName } from '@vellora/records/channels/channel.ts'
import { fieldsOf, isOneOf, trimmedText } from '@vellora/records/core/parsed.ts'
import { t } from '@vellora/records/core/words.ts'
import { pageNameProblem } from '@vellora/records/people/page.ts'
import type { Service } from '../base/service-context.ts'
import { type ChannelLogin, finishLogin, openLogin } from '../domain/channel-logins.ts'
import { ACCOUNT_WAYS, type Channel, channels } from '../domain/channels.ts'
import type { Answer } from '../http/answer.ts'
import { browserPage, html, paragraph, spoken } from '../http/html.ts'
import type { Area, OpenCall } from '../http/route.ts'

export const CHANNEL_LOGIN_PATH = '/channel-logins'

const WAY_WORDS: Readonly<Record<Channel['account'], string>> = {
  posts: 'Posts go out',
  refuses: 'Posts are refused',
  login_ends: 'The login ends at the next Post',
}

/** Plays a platform's log-in: this service has no real platforms behind it. */
export const channelLoginPageArea: Area = {
  routes: [
    { method: 'GET', path: `${CHANNEL_LOGIN_PATH}/{token}`, access: 'open', answer: spoken(show) },
    { method: 'POST', path: `${CHANNEL_LOGIN_PATH}/{token}`, access: 'open', answer: spoken(logIn) },
  ],
}

function show({ service, path }: OpenCall): Answer {
  const login = openLogin(service, path('token'))
  return login ? loginForm(service, login) : endedLogin()
}

function logIn({ service, path, body }: OpenCall): Answer {
  const login = openLogin(service, path('token'))
  if (!login) return endedLogin()
  const { name: typed, account = 'posts' } = fieldsOf(body)
  const name = trimmedText(typed).replace(/^@\s*/, '')
  if (pageNameProblem(name) || !isOneOf(ACCOUNT_WAYS, account)) {
    return loginForm(service, login, t("Type the account's name, in at most 60 characters."))
  }
  finishLogin(service, login, { name, account })
  return browserPage(
    t('{name} is connected', { name: platformName(login.platform) }),
    paragraph(t('Close this page and go back to Vellora.')),
  )
}

function loginForm({ store }: Service, { pageId, platform }: ChannelLogin, problem?: string): Answer {
  const expired = store.find(channels, { pageId, platform, state: 'login_expired' })
  const ways = ACCOUNT_WAYS.map(way => html`<option value="${way}">${t(WAY_WORDS[way])}</option>`.html)
  const name = platformName(platform)
  return browserPage(
    t('Log in to {name}', { name }),
    html`${paragraph(t('This page stands in for {name}. Nothing is sent there, and no password is needed.', { name }))}
    <form method="post">
      ${problem === undefined ? '' : paragraph(problem)}
      <label>${t('Account name')} <input name="name" value="${expired?.name ?? ''}" dir="auto" maxlength="60" required autofocus></label>
      <label>${t('How the account behaves')} <select name="account">${{ html: ways.join('') }}</select></label>
      <button>${t('Allow Vellora to publish')}</button>
    </form>`,
    problem === undefined ? 200 : 400,
  )
}

function endedLogin(): Answer {
  return browserPage(
    t('This link does not work any more'),
    paragraph(t('Go back to Vellora and press Connect again.')),
    404,
  )
}
