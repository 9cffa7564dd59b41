import type { WordTable } from '@vellora/records/core/words.ts'

/** Claude Code and Codex on this Computer: their models, sign-ins and failed turns. */
export const HEBREW_AI_ACCOUNTS: WordTable = {
  // Models and efforts
  'Most capable, for the hardest work. Heaviest on your usage':
    'המודל החזק ביותר, לעבודה הקשה ביותר. צורך הכי הרבה מהמכסה',
  'Deepest thinking. Best for planning and Recipes': 'חושב הכי לעומק. הטוב ביותר לתכנון ולמתכונים',
  'Fast and strong for most chats': 'מהיר וחזק, מתאים לרוב הצ׳אטים',
  'Quickest, lightest on your usage': 'המהיר ביותר, צורך הכי מעט מהמכסה',
  'Strong all-round model': 'מודל חזק לכל מטרה',
  'Quicker, lighter on your usage': 'מהיר יותר, צורך פחות מהמכסה',
  Low: 'נמוך',
  Medium: 'בינוני',
  High: 'גבוה',
  Extra: 'גבוה מאוד',
  Max: 'מרבי',
  'Codex steps are off for now: Vellora needs Codex to read only the folder a step gives it, and Codex on Windows cannot do that yet. Posts are made on Claude.':
    'שלבים ב-Codex כבויים בינתיים: Vellora צריכה ש-Codex יקרא רק את התיקייה שהשלב נותן לו, וב-Windows הוא עוד לא יודע לעשות את זה. הפוסטים נוצרים ב-Claude.',
  'Makes no Posts yet': 'עוד לא יוצר פוסטים',
  'Posts are made on {name}, which is not connected on this computer yet.':
    'הפוסטים נוצרים ב-{name}, והוא עוד לא מחובר במחשב הזה.',
  'Connect Claude first.': 'קודם חברו את Claude.',
  'Vellora makes Posts with it, and it is not connected on this computer.':
    'Vellora יוצרת איתו את הפוסטים, והוא לא מחובר במחשב הזה.',
  '{given} is not an AI Account. The AI Accounts are {known}.':
    '{given} אינו חשבון AI. חשבונות ה-AI הם {known}.',
  'That is not a Model {name} offers.': '{name} לא מציע את המודל הזה.',
  'That is not an effort {name} offers.': '{name} לא מציע את רמת המאמץ הזאת.',
  'Pick a Model or an effort to keep.': 'בחרו מודל או רמת מאמץ.',

  // What a tool says of its sign-in
  'an API key': 'מפתח API',
  'an API key helper': 'תוכנית עזר למפתח API',
  'a token': 'אסימון',
  'a cloud account': 'חשבון ענן',
  'a sign in Vellora does not know ({method})': 'התחברות ש-Vellora לא מכירה ({method})',
  'none named': 'בלי שם',
  ' (it said: {said})': ' (הוא אמר: \u2068{said}\u2069)',
  'Claude Code did not say whether it is signed in{said}.': 'Claude Code לא אמר אם הוא מחובר{said}.',
  'Claude Code did not say whether it is signed in.': 'Claude Code לא אמר אם הוא מחובר.',
  'Codex did not say whether it is signed in.': 'Codex לא אמר אם הוא מחובר.',
  'Vellora could not start {app}: {problem}': 'Vellora לא הצליחה להפעיל את {app}: {problem}',
  'Codex did not say whether it is signed in{said}.': 'Codex לא אמר אם הוא מחובר{said}.',
  'Claude Code is signed in with {how}, which would bill that and not your Claude subscription. Vellora runs on your subscription: sign in with it instead.':
    'Claude Code מחובר באמצעות {how}, ולכן החיוב לא יהיה על המנוי שלכם ל-Claude.\u200f Vellora עובדת על המנוי: התחברו איתו במקום.',
  'Codex is signed in with an API key, so its calls would bill the API and not your ChatGPT plan. Vellora runs on your plan: sign in with ChatGPT instead.':
    'Codex מחובר עם מפתח API, ולכן החיוב יהיה על ה-API ולא על המנוי שלכם ל-ChatGPT.\u200f Vellora עובדת על המנוי: התחברו עם ChatGPT במקום.',
  'Vellora could not look at {app}.': 'Vellora לא הצליחה לבדוק את {app}.',
  '{app} had not answered after {time}, so Vellora stopped asking.':
    '{app} לא ענה אחרי {time}, ולכן Vellora הפסיקה לשאול.',
  'Vellora was still looking for {app} on this computer after {time}, so it stopped looking.':
    'Vellora לא מצאה את {app} במחשב הזה גם אחרי {time}, ולכן הפסיקה לחפש.',

  // Choices and signing in
  'Vellora is still looking at your AI Accounts. Try again in a moment.':
    'Vellora עדיין בודקת את חשבונות ה-AI שלכם. נסו שוב עוד רגע.',
  'Vellora could not read the choices kept on this computer, so it did not replace them. Try again in a moment.':
    'Vellora לא הצליחה לקרוא את הבחירות ששמורות במחשב הזה, ולכן לא החליפה אותן. נסו שוב עוד רגע.',
  'Vellora could not keep that choice on this computer. Try again in a moment.':
    'Vellora לא הצליחה לשמור את הבחירה במחשב הזה. נסו שוב עוד רגע.',
  '{name} is already signed in.': '{name} כבר מחובר.',
  'Install {app} first, then check again.': 'קודם התקינו את {app}, ואז בדקו שוב.',
  'Vellora cannot open the sign in on this kind of computer. Run it yourself in a terminal, then check again.':
    'Vellora לא יכולה לפתוח את ההתחברות במחשב מהסוג הזה. הריצו אותה בעצמכם בטרמינל, ואז בדקו שוב.',
  'Vellora cannot open the sign in because the path to the program has a character it cannot pass on safely ({program}). Run the sign in yourself in a terminal, then check again.':
    'Vellora לא יכולה לפתוח את ההתחברות, כי בנתיב של התוכנה יש תו שאי אפשר להעביר בבטחה (\u2068{program}\u2069). הריצו את ההתחברות בעצמכם בטרמינל, ואז בדקו שוב.',
  'Vellora could not open Terminal for the sign in. Run it yourself in a terminal, then check again.':
    'Vellora לא הצליחה לפתוח את הטרמינל להתחברות. הריצו אותה בעצמכם בטרמינל, ואז בדקו שוב.',

  // A turn that failed
  'Claude is not signed in on this Computer. Open Connections, choose Claude and press Sign in, then send the message again.':
    'Claude לא מחובר במחשב הזה. פתחו את מסך החיבורים, בחרו ב-Claude ולחצו על ״התחברות״, ואז שלחו את ההודעה שוב.',
  'Claude Code is not installed on this Computer. Open Connections, choose Claude and see how to get it.':
    'Claude Code לא מותקן במחשב הזה. פתחו את מסך החיבורים, בחרו ב-Claude וראו איך משיגים אותו.',
  '{reason} The message was not sent.': '{reason} ההודעה לא נשלחה.',
  'Vellora could not check that Claude Code is signed in, so the message was not sent. {reason}':
    'Vellora לא הצליחה לבדוק ש-Claude Code מחובר, ולכן ההודעה לא נשלחה. {reason}',
  'Claude could not be started: {reason}': 'אי אפשר היה להפעיל את Claude: {reason}',
  'Claude could not be started: {reason} Is Claude Code installed on this Computer?':
    'אי אפשר היה להפעיל את Claude: {reason} האם Claude Code מותקן במחשב הזה?',
  'Claude Code is using an API key ({source}), which would bill that and not your Claude subscription. Vellora stopped it before it answered. Sign in to Claude with your subscription in Connections.':
    'Claude Code משתמש במפתח API ({source}), ולכן החיוב לא יהיה על המנוי שלכם ל-Claude.\u200f Vellora עצרה אותו לפני שענה. התחברו ל-Claude עם המנוי במסך החיבורים.',
  'the Model it chose for this chat': 'המודל שהוא בחר לצ׳אט הזה',
  'Claude Code did not accept {named}. It may not be on your Claude plan. Pick another Model with the button under the box, then try again.':
    'Claude Code לא קיבל את {named}. אולי הוא לא כלול במנוי שלכם ל-Claude. בחרו מודל אחר בכפתור שמתחת לתיבה, ונסו שוב.',
  'Claude stopped: {reason}': 'Claude נעצר: \u2068{reason}\u2069',
  'Claude finished without a reply.': 'Claude סיים בלי לענות.',
  'Claude had not answered after {time}, so Vellora stopped it.':
    'Claude לא ענה אחרי {time}, ולכן Vellora עצרה אותו.',
  'Claude Code could not be found on this Computer.': 'Claude Code לא נמצא במחשב הזה.',
  'Vellora could not make the folder the agent works in on this Computer. The disk may be full. Try again.':
    'Vellora לא הצליחה ליצור במחשב הזה את התיקייה שהסוכן עובד בה. אולי הדיסק מלא. נסו שוב.',
  'Vellora could not start its own tools for the agent. Try again.':
    'Vellora לא הצליחה להפעיל את הכלים שלה בשביל הסוכן. נסו שוב.',
  "Claude could not reach Vellora's own tools, so Vellora stopped it before it answered. Try again.":
    'Claude לא הצליח להגיע לכלים של Vellora, ולכן היא עצרה אותו לפני שענה. נסו שוב.',
}
