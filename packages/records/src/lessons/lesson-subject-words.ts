/** Notes are read in English and in Hebrew: these are the words by which they ask for what a Post is made of. */

export const PREFIX_LETTERS = 'והבלכמש'

/** What a Post can be made of. */
export const PART_NAMES = wordsIn(`
  music song songs track tracks soundtrack voice voices voiceover voiceovers narration narrator
  narrators vocals sfx footage clip clips video videos recording recordings shot shots scene scenes
  intro outro broll photo photos picture pictures image images logo logos screenshot screenshots
  sticker stickers animation animations graphic graphics caption captions subtitle subtitles lyrics
  מוזיקה מוסיקה שיר שירים קול קולות קריינות קריין קריינית סרטון סרטונים צילומים צילום קליפ קליפים
  תמונה תמונות לוגו כתוביות כתובית אינטרו אאוטרו סצנה סצנות
`)

/** Filler words that may stand between a request ("add") and the Part that it names. */
export const SMALL = wordsIn(`
  a an the any all some more much one two three background it את כל רקע
`)

export const ANOTHER = wordsIn(`
  extra another second third other new additional עוד נוסף נוספת נוספים שני שנייה שניה שלישי שלישית
  חדש חדשה אחר אחרת
`)

export const OWN_BEFORE = wordsIn(`
  my our own mine your
`)

export const OWN_AFTER = wordsIn(`
  שלי שלנו עצמי שלך
`)

export const ADDING = phrasesIn(`
  add, adds, adding, include, including, insert, inserting, put in, bring in, throw in, mix in,
  layer in, הוסף, תוסיף, להוסיף, הוסיף, שלב, תשלב, לשלב, כלול, תכלול, לכלול, הכנס, תכניס, להכניס
`)

export const REMOVING = phrasesIn(`
  remove, removing, delete, deleting, drop, dropping, skip, skipping, ditch, ditching, omit,
  take out, get rid of, leave out, stop using, no longer use, no longer using, never use, never add,
  never include, do not use, do not add, do not include, no, without, הסר, תסיר, להסיר, הוצא, תוציא,
  להוציא, מחק, תמחק, למחוק, בלי, ללא, אל תוסיף, אל תשתמש, אל תשלב
`)

export const SWAPPING = phrasesIn(`
  swap, swapping, replace, replacing, switch, switching, החלף, תחליף, להחליף
`)

export const USING = phrasesIn(`
  use, using, uses, השתמש, תשתמש, להשתמש
`)

export const WANTING = phrasesIn(`
  want, wanted, need, needed, give, get, רוצה, צריך, צריכה, תן, תני
`)

function wordsIn(list: string): ReadonlySet<string> {
  return new Set(list.trim().split(/\s+/))
}

function phrasesIn(list: string): readonly (readonly string[])[] {
  return list
    .trim()
    .split(/\s*,\s*/)
    .map(phrase => phrase.split(' '))
}
