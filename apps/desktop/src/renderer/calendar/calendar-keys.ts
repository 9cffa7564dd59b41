import type { KeyboardEvent } from 'react'
import { isRightToLeft } from '../kit/focus/presses.ts'

const POST = '[data-focus-key]'
const DAY = '.cal-column, .cal-cell'

/** Today's first Post, or else the first one shown. */
export function firstPost(): HTMLElement | null {
  const today = document.querySelector(`:is(${DAY}):has(.cal-now, [aria-current="date"]) ${POST}`)
  const post = today ?? document.querySelector(POST)
  return post instanceof HTMLElement ? post : null
}

/** On a Post, the arrow keys go to the next one of its day, and to the one beside it on the next day that has any. */
export function moveAmongPosts(event: KeyboardEvent<HTMLElement>): void {
  const { target, currentTarget, key } = event
  if (!(target instanceof HTMLElement) || !target.matches(POST)) return
  const days = [...currentTarget.querySelectorAll(DAY)].map(postsIn).filter(posts => posts.length > 0)
  const day = days.findIndex(posts => posts.includes(target))
  const place = days[day]?.indexOf(target) ?? 0
  const [onward, back] = isRightToLeft() ? ['ArrowLeft', 'ArrowRight'] : ['ArrowRight', 'ArrowLeft']
  const next = new Map([
    ['ArrowDown', days[day]?.[place + 1]],
    ['ArrowUp', days[day]?.[place - 1]],
    [onward, nearest(days[day + 1], target)],
    [back, nearest(days[day - 1], target)],
  ]).get(key)
  if (!next) return
  event.preventDefault()
  next.focus()
}

const postsIn = (day: Element) => [...day.querySelectorAll<HTMLElement>(POST)]

function nearest(posts: readonly HTMLElement[] = [], to: HTMLElement): HTMLElement | undefined {
  const distance = (post: HTMLElement) =>
    Math.abs(post.getBoundingClientRect().top - to.getBoundingClientRect().top)
  return posts.toSorted((one, other) => distance(one) - distance(other))[0]
}
