import { join } from 'node:path'
import { fieldsOf, isCount, isOneOf, typedText } from '@vellora/records/core/parsed.ts'
import { TALKING_ICONS } from '@vellora/records/footage/talking/talking-icons.ts'
import { talkingTopicFile } from '@vellora/records/footage/talking/talking-pictures.ts'
import { isFile } from '../../../files/is-file.ts'
import { fluentIconFile } from '../../../first-use/kits.ts'

export type PlannedTopic = {
  readonly icon: string
  readonly what: string
  /** The word of the clip that it comes with. */
  readonly word: number | undefined
}

export function plannedTopics(plan: unknown): readonly PlannedTopic[] {
  const { topics } = fieldsOf(plan)
  return (Array.isArray(topics) ? topics : []).flatMap((topic: unknown) => {
    const { icon, word, what } = fieldsOf(topic)
    if (!isOneOf(TALKING_ICONS, icon)) return []
    return [{ icon, word: isCount(word) ? word : undefined, what: typedText(what) }]
  })
}

/** The file of a topic's own picture, else its icon's; none when the folder has neither. */
export function topicPictureIn(
  folder: string,
  { icon, word }: Pick<PlannedTopic, 'icon' | 'word'>,
): string | undefined {
  const own = word === undefined ? [] : [talkingTopicFile(word)]
  return [...own, fluentIconFile(icon)].map(name => join(folder, name)).find(isFile)
}
