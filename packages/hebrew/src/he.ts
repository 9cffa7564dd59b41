import type { WordTable } from '@vellora/records/core/words.ts'
import { HEBREW_AGENT_ADDONS } from './he-agent-addons.ts'
import { HEBREW_AGENT_ASKS } from './he-agent-asks.ts'
import { HEBREW_AGENT_CALENDAR } from './he-agent-calendar.ts'
import { HEBREW_AGENT_CHANNELS } from './he-agent-channels.ts'
import { HEBREW_AGENT_COMPUTER } from './he-agent-computer.ts'
import { HEBREW_AGENT_LESSONS } from './he-agent-lessons.ts'
import { HEBREW_AGENT_MANUAL } from './he-agent-manual.ts'
import { HEBREW_AGENT_MEMBERS } from './he-agent-members.ts'
import { HEBREW_AGENT_PAGE } from './he-agent-page.ts'
import { HEBREW_AGENT_PAGE_LOOK } from './he-agent-page-look.ts'
import { HEBREW_AGENT_PIPELINES } from './he-agent-pipelines.ts'
import { HEBREW_BUILD_CARD } from './he-build-card.ts'
import { HEBREW_BUILD_CHANGE } from './he-build-change.ts'
import { HEBREW_BUILD_CHOICES } from './he-build-choices.ts'
import { HEBREW_BUILD_RESULT } from './he-build-result.ts'
import { HEBREW_BUILD_TAKES } from './he-build-takes.ts'
import { HEBREW_BUILD_WAIT } from './he-build-wait.ts'
import { HEBREW_CHAT_FILES } from './he-chat-files.ts'
import { HEBREW_CHECKED_LESSONS } from './he-checked-lessons.ts'
import { HEBREW_CHECKS } from './he-checks.ts'
import { HEBREW_DECLINED } from './he-declined.ts'
import { HEBREW_FRAME } from './he-frame.ts'
import { HEBREW_LESSONS } from './he-lessons.ts'
import { HEBREW_LIBRARY_FOLDERS } from './he-library-folders.ts'
import { HEBREW_LIBRARY_PICKING } from './he-library-picking.ts'
import { HEBREW_LYRIC_ROTATION } from './he-lyric-rotation.ts'
import { HEBREW_MAIN } from './he-main.ts'
import { HEBREW_MATERIALS } from './he-materials.ts'
import { HEBREW_OPERATOR } from './he-operator.ts'
import { HEBREW_PIPELINE_MENU } from './he-pipeline-menu.ts'
import { HEBREW_READING_CARD } from './he-reading-card.ts'
import { HEBREW_READING_RHYTHM } from './he-reading-rhythm.ts'
import { HEBREW_RECIPE_CHART } from './he-recipe-chart.ts'
import { HEBREW_RECIPE_STEPS } from './he-recipe-steps.ts'
import { HEBREW_REFERENCE_VIDEO } from './he-reference-video.ts'
import { HEBREW_SCREENS } from './he-screens.ts'
import { HEBREW_SHARED } from './he-shared.ts'
import { HEBREW_TALKING } from './he-talking.ts'
import { HEBREW_TIPS } from './he-tips.ts'
import { HEBREW_WORTH_KNOWING } from './he-worth-knowing.ts'
import { SCREEN_WORDS } from './screens/all.ts'

/** Every Hebrew text. Where two tables say one English text, the later one here holds. */
export const HEBREW: WordTable = {
  ...SCREEN_WORDS,
  ...HEBREW_MAIN,
  ...HEBREW_SHARED,
  ...HEBREW_SCREENS,
  ...HEBREW_OPERATOR,
  ...HEBREW_LYRIC_ROTATION,
  ...HEBREW_RECIPE_STEPS,
  ...HEBREW_LIBRARY_FOLDERS,
  ...HEBREW_LIBRARY_PICKING,
  ...HEBREW_TALKING,
  ...HEBREW_FRAME,
  ...HEBREW_CHAT_FILES,
  ...HEBREW_REFERENCE_VIDEO,
  ...HEBREW_READING_CARD,
  ...HEBREW_READING_RHYTHM,
  ...HEBREW_PIPELINE_MENU,
  ...HEBREW_AGENT_PAGE,
  ...HEBREW_AGENT_ASKS,
  ...HEBREW_AGENT_PAGE_LOOK,
  ...HEBREW_AGENT_CALENDAR,
  ...HEBREW_AGENT_PIPELINES,
  ...HEBREW_AGENT_CHANNELS,
  ...HEBREW_AGENT_ADDONS,
  ...HEBREW_AGENT_COMPUTER,
  ...HEBREW_AGENT_MEMBERS,
  ...HEBREW_AGENT_MANUAL,
  ...HEBREW_CHECKS,
  ...HEBREW_MATERIALS,
  ...HEBREW_RECIPE_CHART,
  ...HEBREW_DECLINED,
  ...HEBREW_BUILD_CARD,
  ...HEBREW_BUILD_CHOICES,
  ...HEBREW_BUILD_WAIT,
  ...HEBREW_BUILD_RESULT,
  ...HEBREW_BUILD_CHANGE,
  ...HEBREW_WORTH_KNOWING,
  ...HEBREW_TIPS,
  ...HEBREW_BUILD_TAKES,
  ...HEBREW_LESSONS,
  ...HEBREW_CHECKED_LESSONS,
  ...HEBREW_AGENT_LESSONS,
}
