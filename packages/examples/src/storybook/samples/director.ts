/**
 * Holds the texts and settings by which figures, living details and captions are placed on the
 * finished paintings. The layout prompt asks for the places, and the check prompt then shows the
 * drawn result and asks only for what has to change. Both leave names in single braces to be
 * filled in, while doubled braces come out as single ones and so keep the JSON examples intact.
 * Two sets of rules, for small captions in the sky and for a large word cloud, supply the wording
 * that depends on how the narration is shown. Everything is handed on as text by path.
 */
const LAYOUT_PROMPT = `You are the director of a Hollowfern reel. Its look is a storybook: painted backgrounds, on which one flat cream cartoon figure with a thick ink outline, a round head and dot eyes is drawn small, with living details that move. You decide where everything goes.

Some shots are marked as having their figures painted into the picture. Give those no figures: only their living details, kept off the painted figures, and a caption that stands clear above the painted heads.

{text_rule}

Look at the numbered paintings in {sheet}. A grid is drawn over each, a line every 0.1 of the frame: x goes from 0 at the left to 1 at the right, y from 0 at the top to 1 at the bottom. The paintings are final, so fit everything to what you see in them.

The shots:
{shots}

For every shot, look at its painting and give:
- "figures", in the order of the shot's own:
  - "x" and "y": the point under the feet, read off the grid, on something one can stand on. For a figure that sits on a seat it is the middle of the seat's top. Never on the riser of a step, a wall, a tree, water or the sky; in front of furniture, never behind, inside or under it.
  - "height": what a grown-up would measure at that very spot, as a share of the frame, judged by a door, a step, a bench, a fence or a wall beside it. The hero has at least 0.15: where that is too tall for the spot, choose a nearer one.
  - "on_steps": true when the feet are on stairs. "seat": true when it sits on something other than the ground.
  - "turn": "side", "back", "front", "front_3q" or "back_3q", as the shot's story has it look.
  - "walk_to", only for one that walks: the "x", "y" and "height" where the walk ends. A climb goes up the slope that is painted.
- "life": where each of the shot's living details goes, by its "kind":
  - smoke and steam: "x" and "y" of the chimney, fire, cup or pot that they rise from. Glow: "x", "y" and its radius "w", on the lamp or flame. Leave out one whose source is not in the painting.
  - rays: "x" and "y" of the light, and how far they fall as "h". Mist: the "y" of its band. Shimmer: "x", "y", "w" and "h" of a piece of water.
  - birds: "y" and "h" of a band of open sky that ends above every head.
  - snow, rain, petals, leaves, dust, fireflies and embers: "x", "y", "w" and "h" of a region clear of {text_area}.
  - clouds and light fill the painting and need no place.
- "caption_y": {caption_rule}
- "cover": {cover_rule}

Reply with only JSON:
{{"shots": [{{"n": 1, "figures": [{{"x": 0.42, "y": 0.83, "height": 0.17, "on_steps": false, "seat": true, "turn": "front_3q"}}], "life": [{{"kind": "steam", "x": 0.45, "y": 0.72}}, {{"kind": "birds", "y": 0.2, "h": 0.1}}], "caption_y": 0.3, "cover": []}}]}}
Give every shot, with its figures and living details in the order in which they are listed above.
{note}`

/** Asks for a second look at what was placed. */
const CHECK_PROMPT = `You are the director of a Hollowfern reel and look at your own work before it is drawn. {text_look}

The sheet {sheet} shows every shot as it will be, with its number. The shots:
{shots}

Go through them one by one and mend only what a viewer would notice:
- a figure that floats, sinks in, stands in a wall, on water or in the sky, or sits beside its seat;
- a figure far too large or small beside a door, a bench or another figure;
- smoke, steam or a glow without its source;
- anything that moves in front of {text_area};
- {text_check}

Reply with only JSON, the new values of what has to change and an empty list when nothing does:
{{"shots": [{{"n": 3, "figures": [{{"x": 0.5, "y": 0.86, "height": 0.16}}]}}]}}
{note}`

/**
 * Shared by both sets of rules, as it does not depend on how the narration is shown. It completes
 * the line that begins with "cover" in the layout prompt, hence the small first letter. The empty
 * list that it allows is also what the JSON example of that prompt shows.
 */
const COVER_RULE =
  'boxes over letters, words, signs, numbers or a signature that were painted into the picture, each as "x", "y", "w" and "h" and a little larger than what it hides. Only on plain sky, wall or ground, and never over any part of a figure. Most paintings need none: give an empty list.'

/**
 * The keys are names in braces in the two prompts, and WORD_CLOUD has the same six, so that either
 * set can fill both. Each value has to fit the sentence around it: text_area stands in the middle
 * of one in both prompts, so it is a bare phrase without a full stop, while text_rule and
 * text_look are whole sentences. The 0.3 in the JSON example of the layout prompt lies within the
 * range of caption_rule.
 */
const SKY_CAPTIONS = {
  text_look: 'One small sentence at a time stands in the calm sky of each painting.',
  text_area: 'the caption in the sky',
  text_rule:
    'The narration is shown as a small caption, one sentence at a time, in the calm sky of the painting. Figures and action stay below it.',
  caption_rule:
    'the middle of the calm, open area where the caption goes, from 0.18 to 0.4. Never over a face or a figure.',
  text_check: 'a caption that lies over a face, a figure or a busy part of the painting.',
  cover_rule: COVER_RULE,
}

/**
 * The range follows from WORD_CLOUD_LOOK: TOP_Y 340 of a height of 1920 is 0.177, told as 0.18,
 * and 340 + 600 for ANIMATED_TEXT_H is 940, or 0.49. Whoever moves the words there has to change
 * the numbers here too, in text_area as well as in text_rule. Figures stay below 0.5, which leaves
 * a gap of 0.01, about 19 pixels. caption_y is a fixed number here, because the layout prompt asks
 * for it with either set.
 */
const WORD_CLOUD = {
  text_look: "The narration's words appear large across the top of the frame, over the painting.",
  text_area: 'the words at the top of the frame (y 0.18 to 0.49)',
  text_rule:
    "The narration's words are added later, large, across the top of the frame, from y 0.18 to 0.49. Figures and action stay below y 0.5.",
  caption_rule: 'always 0.3.',
  text_check: 'a figure or an action that reaches above y 0.5, where the words will be.',
  cover_rule: COVER_RULE,
}

/**
 * Several values repeat what the prompts say and have to change together with them. HERO_MIN is
 * the 0.15 that the layout prompt gives as the hero's least height, 288 of 1920 pixels. The keys
 * of TURNS are the five words allowed for "turn", with degrees that run from side at 0 over front
 * at 90 to back at 270. GROUND_SIT leads from one pose to another, and its keys and values are all
 * poses of the picture samples. The first item of each pair in LIFE_HINTS is a kind of living
 * detail.
 */
const SETTINGS = {
  W: 1080,
  H: 1920,
  SAFE: { left: 140, right: 880, top: 340, bottom: 1380 },
  CAP_SIZE: 44,
  CAP_LINE: 58,
  CAP_TRACK: 1.2,
  VEIL_FROM: 0.06,
  VEIL_FULL: 0.22,
  HERO_MIN: 0.15,
  OTHER_MIN: 0.85,
  CHILD_MIN: 0.6,
  FIG_MIN: 0.11,
  AWAY_MIN: 0.07,
  GROUND_SIT: {
    crouch: 'sit_ground',
    sit: 'sit_ground',
    sit_hunch: 'sit_ground',
    sit_cup: 'sit_ground',
    sit_phone: 'sit_ground',
    sit_lookup: 'sit_ground_lookup',
  },
  TURNS: { side: 0, front_3q: 45, front: 90, back_3q: 315, back: 270 },
  LIFE_MIN: 3,
  LIFE_MAX: 5,
  LIFE_HINTS: [
    ['snow', ['snow', 'winter', 'frost']],
    ['rain', ['rain', 'drizzle', 'storm', 'shower']],
    ['petals', ['blossom', 'petal', 'spring', 'cherry', 'rose']],
    ['leaves', ['autumn', 'leaves', 'windswept', 'wind', 'oak', 'fig', 'olive', 'orchard', 'forest']],
    ['smoke', ['chimney', 'campfire', 'bonfire']],
    ['steam', ['kettle', 'tea', 'coffee', 'soup']],
    ['glow', ['lamp', 'lantern', 'candle', 'lit window', 'fireplace']],
    ['shimmer', ['sea', 'lake', 'river', 'pond', 'water', 'fountain']],
    ['mist', ['mist', 'fog', 'overcast', 'grey', 'haze']],
    ['fireflies', ['dusk', 'evening', 'night', 'twilight']],
    ['rays', ['window', 'sunbeam', 'golden']],
    ['birds', ['sky', 'cloud', 'cumulus']],
  ],
  INDOOR: ['interior', 'room', 'study', 'hall', 'indoors', 'kitchen', 'library', 'attic', 'inside'],
  // What follows is kept with the set; no step reads it.
  BURN_CAPTIONS: false,
  REPAINT_MAX: 0,
  SAME_PLACE: 0.85,
  CROWDED: 0.75,
  CROWDED_MAX: 0,
  NEAR_ENOUGH: 0.75,
  CAMERAS: ['push', 'drift_left', 'push', 'drift_right'],
}

/** Colours are written as subtitle files have them: alpha, blue, green, red. */
const WORD_CLOUD_LOOK = {
  W: 1080,
  H: 1920,
  FPS: 30,
  FILLER: 0.8,
  NORMAL: 1,
  KEY: 2.2,
  TRACKING: -0.05,
  LEADING: 0.9,
  MARGIN_L: 140,
  MARGIN_R: 200,
  TOP_Y: 340,
  ITALIC_PAD: 0.08,
  MEASURE_PAD: 0.08,
  EDGE: 3,
  RISE: 0.2,
  GRID_W: 54,
  GRID_H: 96,
  MIXED: 0.14,
  ANIMATED_TEXT_H: 600,
  WHITE: '&H00FFFFFF&',
  INK: '&H0030231B&',
  GOLD: '&H0044B5F2&',
  DEEP_GOLD: '&H001E9AD9&',
  CREAM: '&H00E6F3FA&',
  OPEN_Q: '“',
  CLOSE_Q: '”',
  GOLD_EDGE: String.raw`\bord4\3c&H0030231B&\3a&H20&`,
  STRONG_EDGE: String.raw`\bord5\3c&H0030231B&\3a&H10&`,
  HEADER: `[Script Info]
ScriptType: v4.00+
PlayResX: 1080
PlayResY: 1920
WrapStyle: 2
ScaledBorderAndShadow: yes

[V4+ Styles]
Format: Name, Fontname, Fontsize, PrimaryColour, SecondaryColour, OutlineColour, BackColour, Bold, Italic, Underline, StrikeOut, ScaleX, ScaleY, Spacing, Angle, BorderStyle, Outline, Shadow, Alignment, MarginL, MarginR, MarginV, Encoding
Style: Cloud,{font},100,&H00FFFFFF,&H00FFFFFF,&H70000000,&HD9000000,0,0,0,0,100,100,0,0,1,2.5,3,2,0,0,0,1

[Events]
Format: Layer, Start, End, Style, Name, MarginL, MarginR, MarginV, Effect, Text
`,
  STOPWORDS: (
    'a an the and or but of to in on at for with by from into onto out up as so than then if is was are were be ' +
    'been am i me my mine you your yours he him his she her it its we our they them their this that these those ' +
    'there here what when where who how not no do does did just only very too can will would could should ' +
    "i'm you're he's she's it's that's there's don't can't won't i've you've we're they're"
  ).split(' '),
}

/**
 * The prompts stay plain text and the rest becomes JSON, so comments inside the objects do not
 * reach the files. The backslashes that String.raw keeps in the edge styles are escaped by
 * JSON.stringify and come back whole when the file is parsed, as do the line breaks of HEADER.
 * STOPWORDS is a list of words in the file, not one string. By the colour order noted above, GOLD
 * has red F2, green B5 and blue 44. The resolution written in HEADER has to match W and H.
 */
export const DIRECTOR_SAMPLES = {
  'director/layout-prompt.txt': LAYOUT_PROMPT,
  'director/check-prompt.txt': CHECK_PROMPT,
  'director/text-rules-sky-captions.json': JSON.stringify(SKY_CAPTIONS),
  'director/text-rules-word-cloud.json': JSON.stringify(WORD_CLOUD),
  'director/settings.json': JSON.stringify(SETTINGS),
  'director/cover.json': JSON.stringify({ MAX_SHARE: 0.04, FEATHER: 10 }),
  'director/word-cloud.json': JSON.stringify(WORD_CLOUD_LOOK),
}
