import { PROMPT_BREAK } from '@vellora/records/agent/chat/agent-prompt.ts'
import type { Agent } from './conversation.ts'

/** A chat turn as the stand-in understands it. */
export type ChatTurn = Agent & {
  readonly prompt: string
  /** What the Member wrote just now. */
  readonly message: string
  /** Chooses the words in the language that the prompt asks for. */
  readonly inLanguage: (english: string, hebrew: string) => string
}

export function chatTurn(prompt: string, agent: Agent): ChatTurn {
  const message = prompt.split(PROMPT_BREAK).findLast(part => part.startsWith('Person: ')) ?? prompt
  const isHebrew =
    prompt.includes('Answer in Hebrew') || /\p{Script=Hebrew}/u.test(message.split('\n')[0] ?? '')
  return {
    ...agent,
    prompt,
    message: message.replace(/^Person: /, ''),
    inLanguage: (english, hebrew) => (isHebrew ? hebrew : english),
  }
}

/** The Page that the Member looks at, else the one that they name, else their first. */
export async function pageOf({ prompt, message, call }: ChatTurn): Promise<string | undefined> {
  const onScreen = /the Page with id ([\w-]+)/.exec(prompt)?.[1]
  if (onScreen) return onScreen
  const pages: { id: string; name: string }[] =
    jsonIn((await call('library', { read: 'list_pages' })).text) ?? []
  return (pages.find(({ name }) => mentions(message, name)) ?? pages[0])?.id
}

/** The value in a read's answer that is not in words, without the marks around quoted material. */
export function jsonIn(answer: string) {
  const json = /^[[{].*/ms.exec(answer)?.[0]
  return json === undefined ? undefined : JSON.parse(unquoted(json))
}

function unquoted(text: string): string {
  return text.replace(/[⟦⟧]/g, '')
}

export function mentions(message: string, name: string): boolean {
  return message.toLowerCase().includes(name.toLowerCase())
}
