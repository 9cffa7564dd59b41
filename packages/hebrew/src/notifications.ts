import type { WordTable } from '@vellora/records/core/words.ts'

/** The bell, and what Notifications say. */
export const HEBREW_NOTIFICATIONS: WordTable = {
  'Mark read': 'סימון כנקרא',
  '{unread} unread': '{unread} לא נקראו',
  Unread: 'לא נקראה',
  'Show All Pages to mark everything read': 'כדי לסמן הכול כנקרא יש להציג את כל העמודים',
  'Mark all read': 'סימון הכול כנקרא',
  'Show Notifications from': 'הצגת התראות מתוך',
  'Opening your Notifications…': 'ההתראות שלכם נפתחות…',
  'Vellora could not reach the online service.': 'ל-Vellora אין חיבור לשירות המקוון.',
  'Nothing from {page}.': 'אין כלום מהעמוד ״{page}״.',
  'Nothing yet. What happens on your Pages shows up here.':
    'עדיין אין כלום. מה שקורה בעמודים שלכם יופיע כאן.',
  'This platform cannot be connected from here.': 'אי אפשר לחבר את הרשת הזאת מכאן.',

  // The bell
  '{by} invited you to join {name} as {accessWithArticle}.':
    'הוזמנתם על ידי \u2066{by}\u2069 להצטרף לעמוד ״{name}״ בתור {accessWithArticle}.',
  'Just now': 'ממש עכשיו',
  '{minutesAgo} min': {
    by: 'minutesAgo',
    when: { '1': 'לפני דקה', '2': 'לפני שתי דקות' },
    other: 'לפני {minutesAgo} דק׳',
  },
  '{hours} h': { by: 'hours', when: { '1': 'לפני שעה', '2': 'לפני שעתיים' }, other: 'לפני {hours} שעות' },
  'A Post': 'פוסט',
  '{name} on {platform}': '{name} ב{platform}',
  'A Channel': 'ערוץ',
  'A Pipeline': 'מסלול תוכן',
  '{done} by {person}': {
    by: 'person',
    when: { אתם: '{done} על ידיכם' },
    other: '{done} על ידי \u2066{person}\u2069',
  },
  someone: 'מישהו',
  you: 'אתם',
  Someone: 'מישהו',
  'Needed your approval': 'חיכה לאישור שלכם',
  'Needed a person': 'חיכה להחלטה שלכם',
  'Needed your pick': 'חיכה לבחירה שלכם',
  'Picked up': 'נאסף',
  Deleted: 'נמחק',
  Done: { by: 'sense', when: { editing: 'סיום' }, other: 'טופל' },
  'Needs your approval': 'מחכה לאישור שלכם',
  'Unclaimed Post': 'פוסט פנוי',
  'Post expired': 'הפוסט פג',
  'Autopilot switched itself off': 'הטייס האוטומטי כבה מעצמו',
  'The evening pick-up is off': 'האיסוף בערב כבוי',
  'A Clip was left out': 'קליפ אחד נשאר בחוץ',
  'Handoff folder not found': 'תיקיית ההעברה לא נמצאה',
  'Clip Pipeline is gone': 'מסלול התוכן של הקליפים כבר לא קיים',
  'Sent back with notes': 'הוחזר עם הערות',
  'Taken over': 'היוצר התחלף',
  'No computer can make it': 'אין מחשב שיכול ליצור אותו',
  'Failed to publish': 'הפרסום נכשל',
  'Failed to make': 'היצירה נכשלה',
  'Finish it in TikTok': 'מסיימים ב-TikTok',
  'Channel login expired': 'ההתחברות לערוץ פגה',
  'Pipeline paused': 'מסלול התוכן מושהה',
  'X posts used up': 'נגמרו הפוסטים ל-X',
  'Tool Account sign-in expired': 'ההתחברות לחשבון הכלי פגה',
  'HeyGen key expires soon': 'מפתח HeyGen עומד לפוג',
  'HeyGen key stopped working': 'מפתח HeyGen הפסיק לעבוד',
  'Tool Account not connected': 'חשבון הכלי לא מחובר',
  'AI Account signed out': 'חשבון ה-AI מנותק',
  'Invitation accepted': 'ההזמנה התקבלה',
  'Your access changed': 'ההרשאה שלכם השתנתה',
  'You were removed': 'הוסרתם מהעמוד',
  'Weekly summary': 'סיכום שבועי',
  'Autopilot report': 'דוח הטייס האוטומטי',
  'What Autopilot did on {page} since its last report:': 'מה הטייס האוטומטי עשה ב״{page}״ מאז הדוח האחרון:',
  '{count} Posts were held back and wait': {
    one: 'פוסט אחד עוכב ומחכה לכם',
    two: 'שני פוסטים עוכבו ומחכים לכם',
    other: '{count} פוסטים עוכבו ומחכים לכם',
  },
  Approved: 'אושר',
  Answered: 'נענה',
  Retried: 'נוסה שוב',
  Picked: 'נבחר',
  Accept: 'להצטרף',

  // Answers of the online service that do not read
  "The online service's answer does not list the person's Pages and Notifications.":
    'התשובה של השירות המקוון לא מפרטת את העמודים ואת ההתראות שלכם.',

  // What a person is told of
  "The online service's answer does not list the choices for email, pop-ups and phone pushes.":
    'בתשובה של השירות המקוון חסרות הבחירות לאימייל, להתראות במחשב ולהתראות בטלפון.',
  'The email choice for {event} is missing.': 'חסרה הבחירה לאימייל על {event}.',
  'The pop-up choice for {event} is missing.': 'חסרה הבחירה להתראה במחשב על {event}.',
  'The phone push choice for {event} is missing.': 'חסרה הבחירה להתראה בטלפון על {event}.',
  'Choose on or off.': 'בחרו אם להפעיל או לכבות.',
  'That kind of Notification is not sent by email.': 'התראות מהסוג הזה לא נשלחות באימייל.',
  'That kind of Notification does not pop up on this computer.': 'התראות מהסוג הזה לא קופצות במחשב.',
  'That kind of Notification is not pushed to your phone.': 'התראות מהסוג הזה לא נשלחות לטלפון.',
  'A Channel login that expired and Autopilot switching itself off always tell you, and so does a Post that failed on this computer and your phone, so they stay on.':
    'כשההתחברות לערוץ פגה, כשהטייס האוטומטי כבה מעצמו וכשפוסט נכשל, אתם תמיד מקבלים התראה במחשב הזה ובטלפון. לכן אי אפשר לכבות אותן.',
  'Post waiting for approval': 'פוסט מחכה לאישור',
  'Editors and Managers': 'עורכים ומנהלים',
  'Post sent back with notes': 'פוסט הוחזר עם הערות',
  'The Maker': 'היוצר',
  'Post failed': 'פוסט נכשל',
  'The Maker and Managers': 'היוצר והמנהלים',
  'Post waiting for your OK to its cost': 'פוסט מחכה לאישור העלות שלו',
  Managers: 'מנהלים',
  'Unclaimed reminder, 24 h before its Slot': 'תזכורת על פוסט פנוי, 24 שעות לפני המשבצת',
  'Editors and Managers · one email per Page per day': 'עורכים ומנהלים · אימייל אחד ביום לכל עמוד',
  'TikTok draft to finish': 'טיוטה ב-TikTok שצריך לסיים',
  'The Maker · the caption to copy on your phone': 'היוצר · הכיתוב להעתקה בטלפון',
  'The Maker · the next Autopilot Post is not made 12 h before its Slot':
    'היוצר · הפוסט הבא של הטייס האוטומטי לא מוכן 12 שעות לפני המשבצת',
  'Invitation received': 'קיבלתם הזמנה',
  'The invited person': 'מי שהוזמן',
  'Weekly summary, Sunday 09:00': 'סיכום שבועי, יום ראשון ב-09:00',
  'Every Member': 'כל חברי העמוד',
  'Autopilot report, daily then weekly': 'דוח הטייס האוטומטי, קודם יומי ואחר כך שבועי',
  'Editors and Managers · with the cover on Android': 'עורכים ומנהלים · עם תמונת השער ב-Android',
  'TikTok needs your pick on an Autopilot Post': 'בחירה שלכם ל-TikTok בפוסט של הטייס האוטומטי',
  "Pick up tonight's Post for Grok": 'לאסוף את הפוסט של הערב בשביל Grok',
  "The Pipeline's last Maker · when nobody said OK to picking it up by itself":
    'היוצר האחרון במסלול התוכן · כשאף אחד לא אישר איסוף אוטומטי',

  // Pop-ups
  "The online service's answer does not list the pop-ups to show.":
    'התשובה של השירות המקוון לא מפרטת את ההתראות שצריך להציג.',

  // What Notifications say
  '"{name}"': '״{name}״',
  '"{name}" of {pipeline}': '״{name}״ של ״{pipeline}״',
  '{post} is ready to approve.{when}': '{post} מוכן לאישור.{when}',
  '{post} has no Maker yet.{slotSentence}': 'ל{post} עוד אין יוצר.{slotSentence}',
  'A Clip for {pipeline} could not be read, so it was left out.':
    'אי אפשר היה לקרוא קליפ של {pipeline}, ולכן הוא נשאר בחוץ.',
  'A Clip for {pipeline} could not be read, so it was left out. {detail}':
    'אי אפשר היה לקרוא קליפ של {pipeline}, ולכן הוא נשאר בחוץ. {detail}',
  'Vellora cannot find the Handoff folder on your computer, so no Clips are being taken.':
    'Vellora לא מוצאת את תיקיית ההעברה במחשב שלכם, ולכן לא נלקחים קליפים.',
  'Vellora cannot find the Handoff folder on your computer ({detail}), so no Clips are being taken. They are taken again when it is there.':
    'Vellora לא מוצאת את תיקיית ההעברה במחשב שלכם (\u2066{detail}\u2069), ולכן לא נלקחים קליפים. כשהתיקייה תחזור, הם יילקחו שוב.',
  'Clips from Snipwell stopped: its Pipeline is gone. Choose another in Settings.':
    'הקליפים מ-Snipwell נעצרו: מסלול התוכן שלהם כבר לא קיים. בחרו מסלול אחר בהגדרות.',
  '{by} asked for changes to {post}.': 'התבקשו שינויים ב{post} על ידי \u2066{by}\u2069.',
  '{post} is live.': '{post} פורסם.',
  'Your Computer makes Posts again': 'המחשב שלכם שוב מכין פוסטים',
  '{by} set {pipeline} going again. Your Computer makes its Posts, and your accounts pay for them.':
    '{pipeline} הופעל שוב על ידי \u2066{by}\u2069. המחשב שלכם מכין את הפוסטים שלו, והחשבונות שלכם משלמים עליהם.',
  '{by} took over {post}.': '{post} נלקח על ידי \u2066{by}\u2069.',
  '{post} cannot be made: no online Computer has the accounts it needs.':
    'אי אפשר ליצור את {post}: אין מחשב פעיל עם החשבונות שצריך.',
  '{post} is paused until your AI Account has usage again.':
    '{post} מושהה עד שתתחדש המכסה של חשבון ה-AI שלכם.',
  '{post} is paused: a Tool Account is out of credits.': '{post} מושהה: נגמרו הקרדיטים בחשבון כלי.',
  '{post} is paused until you approve what the extra costs.': '{post} מושהה עד שתאשרו את העלות הנוספת.',
  '{post}: {detail}. Only you can OK it{when}.': '{post}: {detail}. רק אתם יכולים לאשר את זה{when}.',
  ', before {slot}': ', עד {slot}',
  '{post} is waiting as a draft for {channel}. The caption is one tap to copy from the Post: press Copy caption on its TikTok line. Finish it in the TikTok app: tap the inbox notification, paste the caption, and tap Post. TikTok takes only the video into a draft.{more}':
    '{post} מחכה בתור טיוטה ל{channel}. את הכיתוב אפשר להעתיק בלחיצה אחת: בפוסט, בשורה של TikTok, לחצו על העתקת הכיתוב. את השאר עושים באפליקציה של TikTok: פתחו את ההתראה בתיבת ההודעות, הדביקו את הכיתוב ופרסמו. לטיוטה ב-TikTok עובר רק הסרטון.{more}',
  '{channel} needs its login again before Posts can go out. Connect it again on Connections.':
    'צריך להתחבר שוב ל{channel} כדי שפוסטים יתפרסמו. חברו אותו מחדש במסך החיבורים.',
  'Your AI Account is signed out on your computer, so it cannot make Posts.':
    'חשבון ה-AI שלכם מנותק במחשב שלכם, ולכן הוא לא יכול ליצור פוסטים.',
  '{by} invited you to {page}.': 'הוזמנתם על ידי \u2066{by}\u2069 לעמוד \u2068{page}\u2069.',
  '{by} joined {page}.': 'ההזמנה לעמוד \u2068{page}\u2069 התקבלה על ידי \u2066{by}\u2069.',
  '{by} changed what you can do on {page}.':
    'ההרשאה שלכם בעמוד \u2068{page}\u2069 שונתה על ידי \u2066{by}\u2069.',
  '{by} removed you from {page}.': 'הוסרתם מהעמוד \u2068{page}\u2069 על ידי \u2066{by}\u2069.',
  'How {page} did this week.': 'כך היה השבוע בעמוד \u2068{page}\u2069.',
  'How {page} did this week: {detail}.': 'כך היה השבוע בעמוד \u2068{page}\u2069: {detail}.',
  ' Its Slot is {slot}.': ' המשבצת שלו: {slot}.',
  ' If nobody approves it, it is let go {slot}.': ' אם אף אחד לא יאשר אותו, הוא ישוחרר: {slot}.',
  '{post} was not published. {problem}': '{post} לא פורסם. {problem}',
  '{post} reached its Slot{slot} and was not published.{problem}':
    'המשבצת של {post} הגיעה{slot}, והוא לא פורסם.{problem}',
  ' Its Slot was {slot}.': ' המשבצת שלו הייתה: {slot}.',
  '{post} did not publish.{problem}': '{post} לא פורסם.{problem}',
  'Sign in to your Tool Account on Connections to keep making Posts.':
    'התחברו לחשבון הכלי שלכם במסך החיבורים כדי להמשיך ליצור פוסטים.',

  // What was pressed in the bell
  "That is not something in Vellora's bell.": 'אין דבר כזה בהתראות של Vellora.',
  'You are not signed in.': 'אתם לא מחוברים.',
  'You are signed out. Sign in again.': 'אתם כבר לא מחוברים. התחברו שוב.',
  'Vellora is not connected to the online service.': 'Vellora לא מחוברת לשירות המקוון.',
  'Vellora could not reach the online service. Try again.': 'Vellora לא הצליחה להגיע לשירות המקוון. נסו שוב.',
  'That Page already has its 3 people.': 'בעמוד הזה כבר יש 3 אנשים, ואין בו מקום לעוד.',
  'You are already on that Page.': 'אתם כבר בעמוד הזה.',
  'That invitation has run out. Ask for a new one.': 'תוקף ההזמנה פג. בקשו הזמנה חדשה.',
  'That invitation was cancelled.': 'ההזמנה בוטלה.',
  'That invitation was already used.': 'כבר השתמשו בהזמנה הזאת.',
  "That invitation can't be accepted any more.": 'כבר אי אפשר לקבל את ההזמנה הזאת.',
  'Vellora could not mark that read. Try again.': 'Vellora לא הצליחה לסמן את ההתראה כנקראה. נסו שוב.',
  'Vellora could not mark them read. Try again.': 'Vellora לא הצליחה לסמן את ההתראות כנקראו. נסו שוב.',
}
