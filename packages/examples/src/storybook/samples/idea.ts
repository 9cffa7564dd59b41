/** The kinds of reel. The search terms are for people who look for footage by hand. */
const LANES = {
  wanderer: {
    look: 'people in the middle of an ordinary day, in a different place each time: a night bus, a laundrette, a harbour before dawn, a kitchen after the guests have gone',
    voice:
      'first person and reflective, like somebody thinking aloud on the way home, who noticed something small and cannot stop turning it over',
    footage_terms: ['person on a night bus', 'laundrette at night', 'harbour at dawn', 'quiet kitchen'],
  },
  forest: {
    look: 'a slow parable in nature: a clearing, a river crossing, an old tree through its seasons, with one small figure in a wide land',
    voice:
      'a gentle teller of parables, unhurried and plain, who trusts the listener to see what the story means',
    footage_terms: ['old tree in fog', 'river in a forest', 'path through woods', 'first snow'],
  },
  proof: {
    look: 'rooms where something was done against the odds: workshops, desks, laboratories, practice halls, and the years that passed in them',
    voice:
      'sure and exact, like somebody who lays out a case: real lives, true facts, one after the other, and then the turn that makes them ours',
    footage_terms: ['old workshop', 'desk by a window', 'empty practice room', 'archive shelves'],
  },
  classic: {
    look: 'the black-and-white world of classic silent cinema: a lamplighter, a railway platform, a boarding house, a park bench, a small man in a large city',
    voice: 'warm and timeless, with a smile in it, like a grandparent who remembers the film and the street',
    footage_terms: ['silent film street scene', 'steam train platform', 'old cinema', 'lamplighter'],
  },
}

/** What reels are about: moments that a person knows, by what they are part of. */
const SUBJECTS = {
  love: [
    'saying I love you first',
    'the song two people never called theirs',
    'loving somebody who is always late',
    'a marriage kept in small habits',
    'the letter that was never sent',
    'falling in love again with the same person',
  ],
  family: [
    'calling a parent for no reason',
    'the recipe nobody wrote down',
    'a brother who shows it by mending things',
    'the first holiday with an empty chair',
    'hearing your mother in your own voice',
    'being the one who drives everybody home',
  ],
  friendship: [
    'a friend who stayed',
    'picking up where you left off after years',
    'the friend who tells you the truth',
    'drifting apart without a quarrel',
    'making a friend late in life',
  ],
  grief: [
    'keeping a voicemail',
    'the coat that still hangs by the door',
    'laughing for the first time afterwards',
    'missing somebody on an ordinary Tuesday',
    'a garden that somebody else planted',
  ],
  wonder: [
    'looking up on the way to the car',
    'the first snow seen by a child',
    'a stranger who stops to watch the swifts',
    'how old the light of a star is',
    'the smell after rain',
    'a whole street listening to one violin',
  ],
  joy: [
    'dancing while the kettle boils',
    'an afternoon without a plan',
    'laughing until it hurts',
    'the last swim of the summer',
    'singing badly in the car',
    'good news with somebody to tell it to',
  ],
  kindness: [
    'a seat given up without a word',
    'the neighbour who clears two paths',
    'kindness nobody sees',
    'the stranger who walked you home',
    'being gentle with somebody in a hurry',
  ],
  'self-worth': [
    'keeping a promise to yourself',
    'taking a compliment',
    'eating at a table laid for one',
    'no longer making yourself small',
    'forgiving an old photograph of you',
  ],
  courage: [
    'the second try',
    'asking for help',
    'raising a hand with a shaking voice',
    'leaving the party that is wrong for you',
    'telling the truth when a lie is easier',
  ],
  change: [
    'the last box in an empty flat',
    'starting over in a town without friends',
    'a job that ends on a Friday',
    'growing out of an old dream',
    'the year that went otherwise',
  ],
  presence: [
    'a meal without a phone',
    'waiting without filling the wait',
    'the slow way home',
    'listening without preparing an answer',
    'a morning before anybody is up',
  ],
  healing: [
    'the first good day after many bad ones',
    'a scar that became a story',
    'sleeping through the night again',
    'going back to the place where it happened',
    'letting somebody take care of you',
  ],
  forgiveness: [
    'an apology that came ten years late',
    'putting down an old anger',
    'forgiving a father who tried',
    'being the first to write again',
  ],
  'wisdom of age': [
    'what a grandmother no longer hurries for',
    'old hands that still know the work',
    'the advice you only understood later',
    'two old men and their chessboard',
    'what is left when nothing has to be proved',
  ],
  curiosity: [
    'taking the other road to work',
    'learning something with no use for it',
    'a question asked by a child',
    'opening the book again at sixty pages',
    'talking to the person beside you',
  ],
  gratitude: [
    'hot water on a cold morning',
    'thanking a teacher after years',
    'the ordinary day you will miss',
    'people who work while you sleep',
    'a body that carried you here',
  ],
  home: [
    'the sound of keys in the hall',
    'a light somebody left on',
    'finding home in a person',
    'the street you grew up in after twenty years',
    'making a rented room yours',
  ],
  purpose: [
    'work that nobody applauds',
    'planting a tree you will not sit under',
    'being needed by one person',
    'the thing you would do for nothing',
    'doing a small job well',
  ],
  perseverance: ['the hundredth page', 'one more winter', 'learning to walk again'],
}

/**
 * The whole calendar is one JSON file, so the lanes and subjects above reach a reader only through
 * this text. JSON.stringify keeps the order in which lanes, groups and moments are written. The
 * key in RARE has to be spelled exactly like a group of SUBJECTS, since nothing here ties the two
 * together: renaming "perseverance" above would leave this entry pointing at no group. It is also
 * the smallest group, with three moments where the others have four to six. In all there are 96
 * moments in 19 groups, so adding or removing some changes how much choice there is beside the
 * cooldowns.
 */
export const IDEA_SAMPLES = {
  'brief/calendar.json': JSON.stringify({
    LANES,
    MOODS: ['quiet', 'hopeful', 'sober', 'warm', 'resolute'],
    SUBJECTS,
    THEME_COOLDOWN: 90,
    FAMILY_COOLDOWN: 6,
    RARE: { perseverance: 21 },
  }),
}
