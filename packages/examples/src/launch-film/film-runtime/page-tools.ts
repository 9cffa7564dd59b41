import type { FrameRange, ScheduledLine } from '@vellora/records/launch-film/film-schedule.ts'

export type PageTools = ReturnType<typeof pageTools>

/** What the film's layers are drawn with. */
export function pageTools(document: Document) {
  return {
    /** Adds an element with the mark that all of the runtime's own have. */
    add(parent: Element, tag: string, className: string, marks: Readonly<Record<string, string>> = {}) {
      const element = document.createElement(tag)
      element.className = className
      for (const [name, value] of Object.entries({ 'data-vf': '', ...marks })) {
        element.setAttribute(name, value)
      }
      parent.append(element)
      return element
    },
    isIn(ranges: readonly FrameRange[], frame: number) {
      return ranges.some(([from, end]) => frame >= from && frame < end)
    },
    /** As much of a line as is typed by a frame. */
    typed({ text, due }: ScheduledLine, frame: number) {
      return Array.from(text)
        .slice(0, due.filter(comes => comes <= frame).length)
        .join('')
    },
    /** How far a frame is through a range, from 0 to 1. */
    progress([from, end]: FrameRange, frame: number) {
      return Math.min(1, Math.max(0, (frame - from + 1) / (end - from)))
    },
  }
}
