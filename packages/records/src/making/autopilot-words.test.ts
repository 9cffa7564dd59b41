import { expect, test } from 'vitest'
import {
  AUTOPILOT_WAIT_LINES,
  computerOffBellText,
  computerOffLine,
  EVENING_STOP_LINES,
  heldBackBellText,
  stopBellText,
  tiktokPickBellText,
} from './autopilot-words.ts'

const POST = { post: '"Monday tip"', slot: null }

test.each([
  [
    heldBackBellText({ ...POST, note: 'Check 3 did not pass' }),
    'Autopilot did not publish "Monday tip". Check 3 did not pass. It waits for your approval.',
  ],
  [
    heldBackBellText({ ...POST, note: 'It is black. (shot 2 (0.9 s))' }),
    'Autopilot did not publish "Monday tip". It is black (shot 2 (0.9 s)). It waits for your approval.',
  ],
  [
    heldBackBellText({ ...POST, slot: 'today 18:00', note: null }),
    'Autopilot did not publish "Monday tip". It needs a person. Approve it before today 18:00, and it still goes out on time.',
  ],
  [stopBellText({ pipeline: 'Tips', detail: null }), 'Tips is back to Approve first.'],
  [
    stopBellText({ pipeline: 'Tips', detail: EVENING_STOP_LINES.mixed }),
    'The Posts of Tips are no longer picked up in the evening. 2 Posts in a row were paid for and did not go out.',
  ],
  [
    computerOffBellText({ pipeline: 'Tips', slot: 'today 18:00', detail: null }),
    "The next Post of Tips goes out today 18:00 on Autopilot and isn't made yet. Your Computer is off. Turn it on to have the Post made in time.",
  ],
  [
    computerOffBellText({ pipeline: 'Tips', slot: null, detail: computerOffLine('Studio') }),
    'The next Post of Tips goes out on Autopilot and isn\'t made yet. Your Computer "Studio" is off. Turn it on to have the Post made in time.',
  ],
  [
    computerOffBellText({ pipeline: 'Tips', slot: null, detail: AUTOPILOT_WAIT_LINES.make_posts }),
    "The next Post of Tips goes out on Autopilot and isn't made yet. Your Computer makes no Posts for this Page. Turn that on under Members.",
  ],
  [
    tiktokPickBellText({ ...POST, slot: 'today 18:00', others: 'Instagram and Facebook' }),
    'Autopilot made "Monday tip". Instagram and Facebook go out on their own today 18:00. TikTok posts once you pick who can see it.',
  ],
  [
    tiktokPickBellText({ ...POST, others: 'Instagram' }),
    'Autopilot made "Monday tip". Instagram goes out on their own. TikTok posts once you pick who can see it.',
  ],
])('%s', (text, expected) => {
  expect(text).toBe(expected)
})
