/**
 * Holds the words of the order book in two languages, from which the pages and their script take
 * their text. The English set defines the shape that the Hebrew one must follow. Lists are matched
 * by position: the counts go with the figures on the page, the ovens with the grid's rows, and the
 * batches with the page's table of times. Adding or moving an entry here therefore calls for the
 * same change there. The cells of a book row follow the order of the columns: customer, order,
 * pick-up.
 */
const ENGLISH = {
  signIn: {
    title: 'Sign in',
    user: 'Email',
    password: 'Password',
    refused: 'That email or password is wrong.',
  },
  orders: 'Orders',
  bakePlan: 'Bake plan',
  signOut: 'Sign out of all devices',
  day: 'Friday at Hollow Bakery',
  search: 'Find a customer',
  newOrder: 'New order',
  customer: 'Customer',
  fullName: 'Full name',
  saveOrder: 'Save order',
  markReady: 'Mark ready',
  notified: 'Ready, message sent',
  justAdded: 'Just added',
  buildPlan: 'Build from orders',
  noPlan: 'Nothing is planned for Friday yet.',
  counts: ['orders today', 'loaves to bake', 'first pick-up'],
  columns: { what: 'Order', when: 'Pick-up' },
  usual: '2 country loaves',
  book: [
    ['Noam Adler', '3 challahs', '7:30'],
    ['Tess Okafor', '1 rye, 6 cardamom buns', '8:00'],
    ['Cafe Juniper', '24 croissants', '8:15'],
    ['Ravi Menon', '2 seeded loaves', '9:00'],
    ['Dana Weiss', '1 apple cake', '10:30'],
    ['Omar Haddad', '4 baguettes', '12:00'],
  ],
  ovens: ['Deck oven', 'Small oven', 'Fan oven'],
  batches: ['Country and rye', 'Baguettes', 'Challahs', 'Seeded loaves', 'Croissants', 'Buns', 'Apple cake'],
}

/**
 * The type makes a missing or misspelt key a compile error. It does not check the length of a
 * list, since the English ones are typed as plain arrays; a missing batch would appear on the page
 * as "undefined".
 */
const HEBREW: typeof ENGLISH = {
  signIn: { title: 'כניסה', user: 'אימייל', password: 'סיסמה', refused: 'האימייל או הסיסמה שגויים.' },
  orders: 'הזמנות',
  bakePlan: 'תוכנית אפייה',
  signOut: 'התנתקות',
  day: 'יום שישי במאפייה',
  search: 'חיפוש לקוח',
  newOrder: 'הזמנה חדשה',
  customer: 'שם הלקוח',
  fullName: 'שם מלא',
  saveOrder: 'שמירת ההזמנה',
  markReady: 'סימון כמוכן',
  notified: 'מוכן, נשלחה הודעה',
  justAdded: 'נוסף עכשיו',
  buildPlan: 'בנייה מההזמנות',
  noPlan: 'עוד אין תוכנית ליום שישי.',
  counts: ['הזמנות היום', 'כיכרות לאפות', 'איסוף ראשון'],
  columns: { what: 'הזמנה', when: 'איסוף' },
  usual: '2 לחמי כפר',
  book: [
    ['נועם אדלר', '3 חלות', '7:30'],
    ['תמר אוחיון', 'לחם שיפון, 6 לחמניות הל', '8:00'],
    ['קפה ערער', '24 קרואסונים', '8:15'],
    ['רוני מנור', '2 לחמי גרעינים', '9:00'],
    ['דנה וייס', 'עוגת תפוחים', '10:30'],
    ['עומר חדד', '4 בגטים', '12:00'],
  ],
  ovens: ['תנור אבן', 'תנור קטן', 'תנור טורבו'],
  batches: ['כפר ושיפון', 'בגטים', 'חלות', 'לחמי גרעינים', 'קרואסונים', 'לחמניות', 'עוגת תפוחים'],
}

/**
 * The pages look words up by language code, so a new language needs an entry here before a page
 * can be built in it.
 */
export const PRODUCT_WORDS = { en: ENGLISH, he: HEBREW }

/**
 * Stands in the page's title and beside the mark in the sign-in card and the navigation.
 */
export const PRODUCT_NAME = 'Loaflist'

/** A scored loaf on a tile. */
export const PRODUCT_MARK = `<svg viewBox="0 0 64 64" aria-hidden="true"><rect width="64" height="64" rx="17" fill="#d9531e"/><path d="M11 39c0-11 9-19 21-19s21 8 21 19c0 4-3 6-6 6H17c-3 0-6-2-6-6z" fill="#fff4e4"/><path d="M25 27l-3 8M34 26l-3 9M43 28l-3 8" stroke="#d9531e" stroke-width="3" stroke-linecap="round"/></svg>`
