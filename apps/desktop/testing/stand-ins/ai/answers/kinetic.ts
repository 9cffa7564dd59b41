/*
 * Answers the step that asks for a kinetic beat sheet. A reel is chosen for the prompt, its line
 * is cut into beats, and each beat gets a move by its place, with the last one set apart as the
 * close. The words for the Post travel with the reel and are added by `postWords`, so the picture
 * and the copy tell the same story.
 */
import { type AnswerKind, asksFor, choiceOf } from './answer-kind.ts'
import { type PostCopy, postWords } from './post-words.ts'

/** `beats` is the line, with a bar between its beats. The cover shows the longest beat. */
type Reel = PostCopy & { readonly beats: string; readonly palette: string; readonly mood: string }

/**
 * Dealt out by position, so beats next to each other differ in their move. Keep that in mind when
 * changing the list: the remainder also puts its last entry before its first in a long line.
 */
const MOVES = ['slam', 'whip', 'slam', 'flip', 'whip', 'slam', 'flip']

/**
 * Six English reels and two Hebrew ones. A test counts the different English answers, so adding or
 * removing a reel changes the number that it expects. Titles have to stay unique there, because
 * they mark a reel as used. A palette should be one that the Recipe offers, or `choiceOf` replaces
 * it and the reel loses its own colours.
 */
const REELS: readonly Reel[] = [
  {
    beats: 'Flour.|Water.|Salt.|And one|more thing:|a whole night.',
    palette: 'ember',
    mood: 'driving',
    suits: /good bread|sourdough|patien|slow/i,
    title: 'The fourth ingredient',
    caption: 'Three things go in the bowl. The fourth cannot be bought.',
    story:
      'Our dough is mixed in the afternoon and left alone until morning. That long, cool wait is where the flavour comes from. You can taste the night in it.',
    tease: 'Wait for the last ingredient.',
    tags: 'sourdough slowbread realbread bakery',
  },
  {
    beats: 'At four|the street|is asleep.|The oven|is already|wide awake.',
    palette: 'orchid',
    mood: 'dark',
    suits: /four|night|nobody sees|oven/i,
    title: 'Four in the morning',
    caption: 'One window on the street is lit, and it smells of bread.',
    story:
      'Most of our day is over before yours begins. The first trays go in at four, with the radio low and the door ajar. Come by at seven and see how it went.',
    tease: 'What happens while you sleep.',
    tags: 'bakerslife nightshift freshbread behindthescenes',
  },
  {
    beats: 'Good bread|never|shouts.|Hold|it close.|Hear it sing.',
    palette: 'cobalt',
    mood: 'uplifting',
    suits: /good bread|crust|crumb|sound/i,
    title: 'Listen to the crust',
    caption: 'A cooling loaf crackles. Bakers call it singing.',
    story:
      'For a few minutes after the oven, the crust shrinks and crackles all over. It is the best sound we know. Ask for a warm one and have a listen.',
    tease: 'Did you know that bread makes a sound?',
    tags: 'crust freshbread breadlovers bakery',
  },
  {
    beats: 'Too hot|to cook?|Good.|Tomatoes,|oil,|bread.|Dinner is done.',
    palette: 'mint',
    mood: 'uplifting',
    suits: /summer|hot|light|recipe/i,
    title: 'Dinner without a stove',
    caption: 'We had the oven on so that you do not have to.',
    story:
      'Some evenings are too warm for pans. Rub a thick slice with a ripe tomato, add oil and salt, and eat it outside. We will take care of the bread.',
    tease: 'The two-minute summer dinner.',
    tags: 'summerfood easydinner bread tomatoes',
  },
  {
    beats: 'Our first|loaf|was|a real brick.|We baked|another.',
    palette: 'ember',
    mood: 'driving',
    suits: /first|fail|new|old|diary/i,
    title: 'Our first loaf was a brick',
    caption: 'Every good baker has a few doorstops behind them.',
    story:
      'It was flat, pale and heavy enough to hold the door open. We ate it anyway and mixed a new dough that night. If yours went wrong today, you are in good company.',
    tease: 'It did not start well.',
    tags: 'keepgoing homebaking sourdough smallbusiness',
  },
  {
    beats: 'Emails|can wait.|Calls|can wait.|Warm bread|cannot wait.',
    palette: 'cobalt',
    mood: 'playful',
    suits: /morning|butter|warm|guest/i,
    title: 'Some things cannot wait',
    caption: 'The inbox will still be there. The warm loaf will not.',
    story:
      'There are about twenty minutes in which butter melts into a slice by itself. We think that is worth planning a morning around. The first batch is out at seven.',
    tease: 'This has a twenty-minute deadline.',
    tags: 'breadandbutter breakfast freshbread mornings',
  },
  {
    beats: 'קמח.|מים.|מלח.|והמרכיב|הרביעי?|לילה שלם.',
    palette: 'ember',
    mood: 'driving',
    title: 'המרכיב הרביעי',
    caption: 'שלושה דברים נכנסים לקערה. את הרביעי אי אפשר לקנות.',
    story: 'את הבצק אנחנו לשים אחר הצהריים ועוזבים עד הבוקר. מההמתנה הזאת בא כל הטעם. בואו לטעום.',
    tease: 'חכו למרכיב האחרון.',
    tags: 'מחמצת לחם מאפייה אפייה',
  },
  {
    beats: 'בארבע|הרחוב|עוד ישן.|אצלנו|ב-Hollow|התנור כבר ער.',
    palette: 'orchid',
    mood: 'dark',
    suits: /לילה|ארבע|תנור/,
    title: 'ארבע לפנות בוקר',
    caption: 'חלון אחד מואר ברחוב, ויש לו ריח של לחם.',
    story: 'רוב היום שלנו נגמר לפני ששלכם מתחיל. המגשים הראשונים נכנסים בארבע. בואו בשבע לראות מה יצא.',
    tease: 'מה קורה כשאתם ישנים.',
    tags: 'מאפייה לחםטרי בוקר אופים',
  },
]

export const KINETIC: AnswerKind = {
  name: 'kinetic',
  fits: asksFor('line', 'beats', 'palette'),
  // Traced for the first reel: six beats give the moves slam, whip, slam, flip, whip and then
  // extrude, and the line reads "Flour. Water. Salt. And one more thing: a whole night."
  answer({ schema, choose }) {
    // `copy` keeps what is not about the drawing, such as the title and the caption, for
    // `postWords`.
    const { beats, palette, mood, ...copy } = choose(REELS)
    // The line and the beats both come from this one cut, so they cannot disagree about the words.
    // A bar therefore stands where a space belongs, with no space beside it, or the joined line
    // would show two.
    const cut = beats.split('|')
    return {
      line: cut.join(' '),
      beats: cut.map((words, at) =>
        at === cut.length - 1
          ? { words, move: 'extrude', hold: 2 }
          : { words, move: MOVES[at % MOVES.length] },
      ),
      palette: choiceOf(schema, 'palette', palette),
      mood,
      ...postWords(copy),
    }
  },
}
