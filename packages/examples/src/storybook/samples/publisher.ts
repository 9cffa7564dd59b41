/**
 * Holds the texts and limits for judging a finished reel and choosing its cover, gathered in one
 * object that maps a file path to that file's content. The prompts go in as plain text, the lists
 * and numbers as JSON. In a prompt, single braces such as {quote} mark a place to fill, and
 * doubled braces come out as one literal brace in Python's format rules, so the JSON examples must
 * keep them doubled. The reply is keyed by check id, which ties the ids below to the prompt: its
 * example uses C8 for a baker with three arms, so C8 has to stay the check on wrong drawing.
 */
const PROMPT = `You are the publisher of a Page with narrated storybook reels. A reel is finished, and you decide whether it may go out. Be fair: most reels are good, and one that is sent back costs money. Fail a check only for something that you can point to.

Look at every one of these sheets of its frames before you judge. Each frame carries the number of its shot and its second:
{sheets}

What the voice says, with the second at which each sentence starts:
{lines}

The Post's words:
- Quote: {quote}
- Author: {author}
- Title: {title}
- Caption: {caption}
- Hashtags: {hashtags}

The plan of the shots, as it was given to the painter:
{shots}
{history}
Judge the pictures by:
{picture}

Judge the words and the story by:
{script}

Reply with only JSON: under "checks" a verdict for every check above, by its id. One that holds is {{"pass": true}}. One that fails has "pass" false, what the schema of the answer asks for, and:
- "problem": what is wrong, in one sentence that somebody understands who has not seen the reel.
- "where": the shots by their numbers, such as "shot 4" or "shots 4 and 7", or the sentence, when it is about the words.
- "fix": what to do about it, so exactly that it can be done without asking.
- "owner": "script" when the plan of the shots has to change, "director" when something only has to be placed otherwise.
- "repaint": true when only a new painting helps.
For example:
{{"checks": {{"C1": {{"pass": true}}, "C8": {{"pass": false, "problem": "The baker has three arms.", "where": "shot 4", "fix": "Paint the baker again with two arms, both holding the tray.", "owner": "director", "repaint": true}}}}}}`

/** C8 is the one that the look is reminded of for broken bodies and paintings. */
const PICTURE_CHECKS = {
  C1: 'Every word on the screen can be read at a glance on a phone: large enough, against a calm background, whole, and not over a face.',
  C2: 'The words on the screen are the words that are said, spelt right, and there while they are said.',
  C3: 'The hero is the same in every shot: a cream cartoon figure with dot eyes and a red scarf. Nobody else wears red.',
  C4: 'All shots look painted by one hand: the same brushwork, colours that belong together, no photograph and no 3D.',
  C5: 'Figures belong in their places: they stand on ground or sit on seats, at a size that fits the doors, benches and trees beside them.',
  C6: 'Nothing written was painted into a picture: no letters, numbers, signs or signatures.',
  C7: 'What moves has its reason: smoke and steam rise from a source, rain and snow stay outdoors, birds fly in the sky.',
  C8: 'Nothing is drawn wrong: every figure has one head, two arms and two legs, nobody is there twice, no painting is cut off or has a seam, and every room could be stood in.',
}

/**
 * The ids start with D because the reply puts the verdicts on pictures and words into one "checks"
 * object, where a second C1 would overwrite the first. D2 has to say that a story without an
 * author passes: the prompt asks for a verdict on every check, and the writer's prompt allows a
 * tale that names no author.
 */
const SCRIPT_CHECKS = {
  D1: 'The first sentence makes a stranger want the second one.',
  D2: 'The quote is really by its author, in the words it is known by, and is said whole. A story without an author quotes nobody, and passes.',
  D3: 'The reel tells one story and teaches one lesson, which it shows before it says it.',
  D4: 'Each shot shows what its line means: somebody who watches without sound can follow the story.',
  D5: 'The shots make one film: places that belong to one world, no two neighbours alike, and a last shot that answers the first.',
  D6: 'The narration sounds like somebody who speaks: plain words, no preaching, nothing said twice.',
  D7: 'The title, the caption and the hashtags fit the reel, promise nothing that it does not keep, and have no mistakes.',
}

/**
 * Numbers that depend on each other have to change together. SAFE lies inside the frame of W by H:
 * 880 - 140 leaves 740 of the 1080 pixels across, and 1380 - 340 leaves 1040 of the 1920 down.
 * TILE is a quarter of the frame each way (1080 / 4 = 270, 1920 / 4 = 480), and STRIP keeps nearly
 * the same shape, so frames are not distorted. Twelve strip columns of 110 pixels make 1320
 * across. At 30 FPS, a MIN_SHOT of 1.8 seconds is 54 frames.
 */
export const PUBLISHER_SAMPLES = {
  'publisher/prompt.txt': PROMPT,
  'publisher/measured-checks.json': JSON.stringify({
    W: 1080,
    H: 1920,
    FPS: 30,
    MIN_SECONDS: 15,
    MAX_SECONDS: 90,
    MAX_MB: 100,
    HOLD_MIN: 0.8,
    HOLD_MAX: 2,
    MIN_SHOT: 1.8,
    MIN_AVERAGE_SHOT: 2.5,
    LOUDNESS: -14,
    LOUDNESS_TOLERANCE: 1,
    MAX_TRUE_PEAK: -1,
    SAFE: { left: 140, right: 880, top: 340, bottom: 1380 },
  }),
  'publisher/picture-checks.json': JSON.stringify(PICTURE_CHECKS),
  'publisher/script-checks.json': JSON.stringify(SCRIPT_CHECKS),
  // No sheet is larger than an AI sees it, not even the strip of a reel of 90 seconds.
  'publisher/contact-sheets.json': JSON.stringify({
    TILE: [270, 480],
    SHOTS_PER_SHEET: 3,
    STRIP: [110, 196],
    STRIP_COLS: 12,
  }),
  'cover/prompt.txt': `Choose the cover of a Hollowfern reel: the picture that people see before they decide to watch it. These are the blocks of text on its screen, each with the number of its shot:
{blocks}

Which one says best what the reel is about and would make somebody tap? Short ones that leave a question open beat those that give the answer away.

Reply with only JSON: {{"shot": 3}}`,
}
