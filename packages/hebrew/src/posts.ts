import type { WordTable } from '@vellora/records/core/words.ts'

/** A Post: what can be done with it, where and when it goes out, and why something is refused. */
export const HEBREW_POSTS: WordTable = {
  // The buttons below a Post
  'Save & schedule anyway': 'שמור ותזמן בכל זאת',
  'Save & schedule': 'שמור ותזמן',
  'Discard changes': 'מחק את השינויים',
  'Schedule anyway': 'תזמן בכל זאת',
  Schedule: 'תזמן',
  'Change the Recipe': 'שנה את המתכון',
  'Redo with notes': 'עשה מחדש עם הערות',
  'Start from scratch': 'התחל מאפס',
  'Save & approve anyway': 'שמור ואשר בכל זאת',
  'Save & post anyway': 'שמור ופרסם בכל זאת',
  'Save & post now': 'שמור ופרסם עכשיו',
  'Save & Approve': 'שמור ואשר',
  'Approve anyway': 'אשר בכל זאת',
  'Approve and post now': 'אשר ופרסם עכשיו',
  'Post now anyway': 'פרסם עכשיו בכל זאת',
  'Post as it is': 'פרסם כמו שהוא',
  'Publish now': 'לפרסם עכשיו',
  'Pick up': 'לאסוף',
  'Pick up and start making': 'לאסוף ולהתחיל ליצור',
  'Continue making': 'להמשיך ליצור',
  'Let it go': 'לשחרר אותו',
  'Make it': 'צור',
  Review: 'לבדוק',
  Retry: 'לנסות שוב',
  'Retry {names}': 'לנסות שוב ב{names}',
  Reconnect: 'לחבר מחדש',
  'Reconnect {names}': 'לחבר מחדש את {names}',
  'Retry step': 'לנסות את השלב שוב',
  'Order again anyway': 'להזמין שוב בכל זאת',
  'Raise Credit cap': 'להעלות את תקרת הקרדיטים',
  'Make a new Post': 'ליצור פוסט חדש',
  'Take over': 'לקחת את הפוסט',
  'Open the caption': 'לפתוח את הכיתוב',
  'Fix it': 'תקן',
  'Fix it · {cost}': 'תקן · {cost}',

  // What stands beside those buttons
  'Pick a Channel in Channels and times before approving.': 'לפני שמאשרים, בחרו ערוץ תחת ״ערוצים ושעות״.',
  'Tick at least one Channel': 'סמנו לפחות ערוץ אחד',
  'Post it now on {plural}, or schedule it for a new time.':
    'פרסמו אותו עכשיו ב{plural}, או תזמנו אותו לזמן חדש.',
  "It won't publish until it is fixed or someone approves it.":
    'הוא לא יתפרסם עד שיתוקן או עד שמישהו יאשר אותו.',
  'One approval covers {plural}.': 'אישור אחד מספיק ל{plural}.',
  'Saving approves it. Post it now, or schedule it for a new time.':
    'השמירה גם מאשרת אותו. פרסמו אותו עכשיו, או תזמנו אותו לזמן חדש.',
  "Saving approves it, so it isn't approved twice.": 'השמירה גם מאשרת אותו, ואין צורך לאשר שוב.',
  'Saving keeps it approved.': 'הוא יישאר מאושר גם אחרי השמירה.',
  'Saving keeps the changes on this Post.': 'השמירה שומרת את השינויים בפוסט הזה.',
  'Retry publishes only the Channel{ending} that failed.': {
    by: 'ending',
    when: { '': 'הניסיון הנוסף מפרסם רק בערוץ שנכשל.' },
    other: 'הניסיון הנוסף מפרסם רק בערוצים שנכשלו.',
  },
  '{count} Channels': { one: 'ערוץ אחד', two: 'שני ערוצים', other: '{count} ערוצים' },
  '{length} Channels': '{length} ערוצים',
  'all Channels': 'כל הערוצים',
  'Posting now on {plural}…': 'מתפרסם עכשיו ב{plural}…',
  'Publishes {postTime} on {plural}, {others}.': 'הפרסום: {postTime}, ב{plural}, {others}.',
  'Publishes {label} on {plural}.': 'הפרסום: {label}, ב{plural}.',
  "It carries on by itself once Grok's plates are ready.": 'היצירה תמשיך לבד כשהתמונות של Grok יהיו מוכנות.',
  "You're a Viewer on {pageName}.": 'אתם צופים בעמוד ״\u2068{pageName}\u2069״.',
  'It could not be Scheduled as it was made.': 'אי אפשר היה לתזמן אותו כפי שנוצר.',
  "Autopilot picks it up on its Maker's computer. Expires {slotLabel} if that computer is off.":
    'הטייס האוטומטי אוסף אותו במחשב של היוצר. אם המחשב הזה יהיה כבוי, הפוסט יפוג: {slotLabel}.',
  'Autopilot waits for an OK to what a Post costs now, under Autonomy and credits. Expires {slotLabel} without it.':
    'הטייס האוטומטי ממתין לאישור של מה שפוסט עולה עכשיו, תחת עצמאות וקרדיטים. בלי האישור הפוסט יפוג: {slotLabel}.',
  "Autopilot's Computer makes no Posts for this Page. Expires {slotLabel} unless that is turned on under Members.":
    'המחשב של הטייס האוטומטי לא יוצר פוסטים לעמוד הזה. אם לא מפעילים את זה תחת חברי צוות, הפוסט יפוג: {slotLabel}.',
  'You become its Maker. If nobody does by {slotLabel}, it needs approval as it was before.':
    'אתם תהיו היוצרים שלו. אם אף אחד לא יאסוף אותו עד {slotLabel}, הוא יחזור לחכות לאישור כמו שהיה.',
  'You become its Maker. Expires {slotLabel} if nobody does.':
    'אתם תהיו היוצרים שלו. אם אף אחד לא יאסוף אותו, הוא יפוג: {slotLabel}.',
  'Nothing to do yet. {comesBackLine}': 'עוד אין מה לעשות. {comesBackLine}',
  "It comes back for approval when it's {when}.": 'הפוסט יחזור לאישור כשיהיה {when}.',
  "It comes back to the {testPostName} when it's {when}.": 'הוא יחזור בתור פוסט הבדיקה כשיהיה {when}.',
  made: 'מוכן',
  remade: 'מוכן מחדש',
  'Its Maker makes it step by step. It is scheduled when they finish it.':
    'היוצר יוצר אותו שלב אחרי שלב. כשיסיים, הפוסט יתוזמן.',
  'Let it go and it is Unclaimed again.{more}': 'אם תשחררו אותו, הוא יהיה פנוי שוב.{more}',
  ' Expires {slot} if nobody picks it up.': ' אם אף אחד לא יאסוף אותו, הוא יפוג: {slot}.',
  'Uses your ElevenLabs credits for {redoWaitsPhrase}.':
    'זה ינצל קרדיטים שלכם ב-ElevenLabs בשביל {redoWaitsPhrase}.',
  'Only you can OK it: it is paid with your accounts.':
    'רק אתם יכולים לאשר את זה: התשלום הוא מהחשבונות שלכם.',
  'Only its Maker can OK it, on their computer.': 'רק היוצר שלו יכול לאשר את זה, במחשב שלו.',
  'Only its Maker can retry it, on their computer.': 'רק היוצר שלו יכול לנסות שוב, במחשב שלו.',
  'Its Maker is no longer on this Page, so nobody can OK it.':
    'היוצר שלו כבר לא בעמוד הזה, ולכן אף אחד לא יכול לאשר את זה.',
  'Its Maker is no longer on this Page, so nobody can carry it on.':
    'היוצר שלו כבר לא בעמוד הזה, ולכן אף אחד לא יכול להמשיך אותו.',
  'It carries on by itself once its Maker {verb} the tool on Connections.':
    'היצירה תמשיך לבד אחרי שהיוצר {verb} הכלי במסך החיבורים.',
  connects: 'יחבר את',
  'signs in to': 'יתחבר אל',
  'Show v{latest}': 'הצגת v{latest}',
  "You're looking at v{shown}. The latest Version is v{latest}.":
    'מוצגת v{shown}. הגרסה האחרונה היא v{latest}.',
  'The deleted Post stays deleted. A fresh one is made for its Slot.':
    'הפוסט שנמחק נשאר מחוק. למשבצת שלו נוצר פוסט חדש.',
  'You become its Maker and choose: carry on where they left off, or start over. It is made on this computer.':
    'אתם תהיו היוצרים שלו, ותבחרו אם להמשיך מהמקום שבו הוא נעצר או להתחיל מחדש. הוא ייווצר במחשב הזה.',
  "A {testPostName} is never approved. Look at it on its Pipeline's Overview, and turn the Pipeline on from there.":
    'פוסט בדיקה לא צריך אישור. הסתכלו עליו בסקירה של מסלול התוכן, ומשם הפעילו את המסלול.',
  credit: 'קרדיט',
  credits: 'קרדיטים',
  'Publish now posts {named}, {why}.': 'הלחיצה מפרסמת ב{named}, {why}.',
  'which was skipped because its login ended': 'ערוץ שהפוסט דילג עליו כי ההתחברות אליו פגה',
  'which were skipped because their logins ended': 'ערוצים שהפוסט דילג עליהם כי ההתחברות אליהם פגה',
  'Publish now posts {named}. {joined} still has to be connected again.':
    'הלחיצה מפרסמת ב{named}. את {joined} עוד צריך לחבר מחדש.',
  'Publish now posts {named}. {joined} still have to be connected again.':
    'הלחיצה מפרסמת ב{named}. את {joined} עוד צריך לחבר מחדש.',

  // A Post that failed in making
  'Its Maker is no longer on this Page, so nobody can make it again.':
    'היוצר שלו כבר לא בעמוד הזה, ולכן אף אחד לא יכול ליצור אותו שוב.',
  'Only its Maker can order it again, on their computer.': 'רק היוצר שלו יכול להזמין שוב, במחשב שלו.',
  'The tool charges for it again if it made the first.': 'אם הכלי כבר יצר את מה שהוזמן קודם, הוא יחייב שוב.',
  'The Credit cap is now {capAmount}. {made}': 'תקרת הקרדיטים היא עכשיו {capAmount}. {made}',
  'Raise the Credit cap first: {step} stopped at {cap} and would stop at the same call again.':
    'קודם העלו את תקרת הקרדיטים: השלב ״{step}״ נעצר ב{cap}, וייעצר שוב באותו מקום.',
  ", on its Maker's computer": ', במחשב של היוצר',
  'Makes only {step} again{onTheirs}. The steps that finished are kept.':
    'רק השלב ״{step}״ ייווצר שוב{onTheirs}. השלבים שהסתיימו נשמרים.',
  'Makes {step} again{onTheirs}, and the steps after it.':
    'השלב ״{step}״ ייווצר שוב{onTheirs}, וגם השלבים שאחריו.',
  'Its working files were deleted 7 days after it failed, so Retry step makes the whole Post again':
    'קובצי העבודה שלו נמחקו 7 ימים אחרי שנכשל, ולכן כל הפוסט ייווצר שוב',

  // What is left for a person to fix
  '{count} things left for you': {
    one: 'נשאר לכם דבר אחד',
    two: 'נשארו לכם שני דברים',
    other: 'נשארו לכם {count} דברים',
  },
  'Fixing it uses more ElevenLabs credits.': 'התיקון ינצל עוד קרדיטים ב-ElevenLabs.',
  'Vellora has a fix ready but did not run it by itself: it uses more ElevenLabs credits.':
    'ל-Vellora יש תיקון מוכן, אבל היא לא הפעילה אותו לבד כי הוא מנצל עוד קרדיטים ב-ElevenLabs.',
  'Vellora has a fix ready but did not run it by itself: it costs more than this Pipeline lets Vellora spend on fixes.':
    'ל-Vellora יש תיקון מוכן, אבל היא לא הפעילה אותו לבד כי הוא עולה יותר ממה שמותר לה להוציא על תיקונים במסלול התוכן הזה.',
  'Vellora already fixed it {count} times by itself. It has another fix ready.{uses}': {
    by: 'count',
    when: { 2: 'Vellora כבר תיקנה את זה לבד פעמיים. יש לה עוד תיקון מוכן.{uses}' },
    other: 'Vellora כבר תיקנה את זה לבד {count} פעמים. יש לה עוד תיקון מוכן.{uses}',
  },
  " It doesn't use ElevenLabs credits.": ' הוא לא מנצל קרדיטים ב-ElevenLabs.',
  'Vellora tried a fix and it stopped at the Higgsfield credit cap, so this is the video from before.{stopped} Raise the Higgsfield credit cap, and Fix it carries on from where it stopped.{voice}':
    'Vellora ניסתה לתקן, והתיקון נעצר בתקרת הקרדיטים של Higgsfield. לכן זה הסרטון הקודם.{stopped} העלו את התקרה של Higgsfield, והתיקון ימשיך מהמקום שבו נעצר.{voice}',
  "Vellora has a fix ready but there wasn't time to make it before the Post's time.{voice}":
    'ל-Vellora יש תיקון מוכן, אבל לא היה זמן ליצור אותו לפני השעה של הפוסט.{voice}',
  "Vellora tried a free fix and it stopped at today's free allowance, so this is the video from before.{stopped} Fix it carries on from where it stopped once the allowance is back.{voice}":
    'Vellora ניסתה תיקון חינמי, והוא נעצר כי המכסה החינמית של היום נגמרה. לכן זה הסרטון הקודם.{stopped} כשהמכסה תתחדש, התיקון ימשיך מהמקום שבו נעצר.{voice}',
  'Vellora wrote it again {count} times and it came back.': {
    by: 'count',
    when: { 2: 'Vellora כתבה את זה מחדש פעמיים, והבעיה חזרה.' },
    other: 'Vellora כתבה את זה מחדש {count} פעמים, והבעיה חזרה.',
  },
  'It is in the words that go out with the Post, which you can change.':
    'זה במילים שמתפרסמות עם הפוסט, ואתם יכולים לשנות אותן.',
  'Vellora could not fix it by itself.': 'Vellora לא הצליחה לתקן את זה לבד.',
  "This Post was approved, so it can't be sent back with a note.":
    'הפוסט הזה אושר, ולכן אי אפשר להחזיר אותו עם הערה.',
  'This Post Failed, so there is nothing to redo.': 'הפוסט הזה נכשל, ולכן אין מה לעשות מחדש.',
  "This Post was approved, so it can't be sent back for a fix.":
    'הפוסט הזה אושר, ולכן אי אפשר להחזיר אותו לתיקון.',
  'This Post Failed, so its fix can no longer be made.':
    'הפוסט הזה נכשל, ולכן כבר אי אפשר ליצור את התיקון שלו.',
  "Its Maker is no longer on this Page, so it can't be fixed.":
    'היוצר שלו כבר לא בעמוד הזה, ולכן אי אפשר לתקן אותו.',
  'Only its Maker can fix it, on their computer.': 'רק היוצר שלו יכול לתקן אותו, במחשב שלו.',

  // Times
  Yesterday: 'אתמול',
  Today: 'היום',
  Tomorrow: 'מחר',
  'in {minutes} min': {
    by: 'minutes',
    when: { '1': 'בעוד דקה', '2': 'בעוד שתי דקות' },
    other: 'בעוד {minutes} דקות',
  },
  'in {count} days': { one: 'בעוד יום', two: 'בעוד יומיים', other: 'בעוד {count} ימים' },

  // With minutes it is short, to fit under a small Post.
  'in {hours} h{rest}': {
    by: 'hours',
    when: {
      '1': 'בעוד שעה{rest}',
      '2': { by: 'rest', when: { '': 'בעוד שעתיים' }, other: 'בעוד 2 שע׳{rest}' },
    },
    other: 'בעוד {hours} שעות{rest}',
  },
  ' {rest} min': ' ו-{rest} דק׳',
  'The time to schedule the Post for is not a time (an ISO 8601 time in UTC).':
    'הזמן שנבחר לפוסט אינו זמן תקין (ISO 8601 ב-UTC).',
  'That time has passed. Pick a later one.': 'הזמן הזה כבר עבר. בחרו זמן מאוחר יותר.',

  // Captions
  '{platform} title': 'כותרת ל{platform}',
  '{platform} description': 'תיאור ל{platform}',
  '{platform} caption': 'כיתוב ל{platform}',
  '{label} Story': 'סטורי ב{label}',
  characters: 'תווים',
  bytes: 'בייטים',
  'The {label} is not text.': '{label}: זה לא טקסט.',
  "The {label} can't be empty.": '{label}: אי אפשר להשאיר ריק.',
  'The {label} has {count} {unit}; {platform} allows {limit}.':
    '{label}: יש {count} {unit}, וב{platform} אפשר עד {limit}.',
  'The {label} has {tags} hashtags; {platform} allows {tagsMax}.':
    '{label}: יש {tags} האשטאגים, וב{platform} אפשר עד {tagsMax}.',
  "This Post doesn't go to {platformName}.": 'הפוסט הזה לא מתפרסם ב{platformName}.',
  '{given} is not a platform Vellora posts to.': '{given} אינה רשת ש-Vellora מפרסמת בה.',
  'The captions to save are not a caption for each platform.': 'מה שנשלח לשמירה אינו כיתוב לכל רשת.',
  'The Credit is missing: the {platforms} caption does not name {creator}. Put the name back, then save it.':
    'חסר קרדיט: בכיתוב ל{platforms} לא מופיע השם {creator}. החזירו את השם ושמרו שוב.',
  'The Credit is missing: the {platforms} caption does not name {creator}. Put the name back, or approve anyway.':
    'חסר קרדיט: בכיתוב ל{platforms} לא מופיע השם {creator}. החזירו את השם, או אשרו בכל זאת.',
  "This Post is already approved, so its captions can't be changed any more.":
    'הפוסט הזה כבר אושר, ולכן אי אפשר לשנות את הכיתובים שלו.',
  'Captions can be changed only while a Post waits for approval.':
    'אפשר לשנות כיתובים רק כשהפוסט מחכה לאישור.',
  "This Post isn't made yet, so it has no captions to change.":
    'הפוסט הזה עוד לא נוצר, ולכן אין לו כיתובים לשנות.',
  'A newer Version of this Post was made while you were looking. Look at it before you change its captions.':
    'בזמן שהסתכלתם נוצרה גרסה חדשה של הפוסט. בדקו אותה לפני שתשנו את הכיתובים.',
  'Someone changed the captions of this Post while you were looking. Look at them again before you change them.':
    'בזמן שהסתכלתם מישהו שינה את הכיתובים של הפוסט. בדקו אותם שוב לפני שתשנו אותם.',

  'This Pipeline has no time left in its Cadence to post this Clip. Pick a time, or post it now.':
    'בקצב של מסלול התוכן הזה לא נשאר זמן לפרסם את הקליפ. בחרו זמן, או פרסמו אותו עכשיו.',
  'TikTok only lets Vellora post as Only me until its Direct Post audit passes, so this one went out as Only me.':
    'עד ש-TikTok תסיים לבדוק את Vellora, אפשר לפרסם שם רק פוסטים שרק אתם רואים. לכן גם הפוסט הזה יצא כך.',
  "YouTube keeps Vellora's uploads Private until Google has reviewed Vellora":
    'עד ש-Google תבדוק את Vellora, מה שהיא מעלה ל-YouTube נשאר פרטי',

  // Approving
  "This Post's publish time has come, so it can't be approved any more.":
    'הזמן של הפוסט הזה הגיע, ולכן כבר אי אפשר לאשר אותו.',
  'A newer Version of this Post was made while you were looking. Look at it before you approve.':
    'בזמן שהסתכלתם נוצרה גרסה חדשה של הפוסט. בדקו אותה לפני שתאשרו.',
  'Someone changed this Post while you were looking. Look at it again before you approve.':
    'בזמן שהסתכלתם מישהו שינה את הפוסט. בדקו אותו שוב לפני שתאשרו.',
  'Someone changed this Post while you were looking: {what}. Look at it again before you approve.':
    'בזמן שהסתכלתם מישהו שינה בפוסט את {what}. בדקו אותו שוב לפני שתאשרו.',
  'Someone changed this Post while you were looking: {what}. Look at it again before you schedule it.':
    'בזמן שהסתכלתם מישהו שינה בפוסט את {what}. בדקו אותו שוב לפני שתתזמנו אותו.',
  'its cover': 'תמונת השער',
  'its Channels': 'הערוצים',
  'its time': 'הזמן',
  'its choices for a platform': 'הבחירות לאחת הרשתות',
  'its music': 'המוזיקה',
  "This Post's time came while you were looking, so approving it posts it publicly right away. Look at it again before you approve.":
    'בזמן שהסתכלתם הזמן של הפוסט הגיע, ולכן אם תאשרו אותו הוא יתפרסם מיד, לעיני כולם. בדקו אותו שוב לפני שתאשרו.',
  'This Post changed while you were looking. Look at it again before you approve.':
    'הפוסט השתנה בזמן שהסתכלתם. בדקו אותו שוב לפני שתאשרו.',
  "This Clip's time moved while you were looking. Look at it again before you approve.":
    'בזמן שהסתכלתם הזמן של הקליפ הזה השתנה. בדקו אותו שוב לפני שתאשרו.',
  'Changed while you were looking: {what}.': 'השתנו בזמן שהסתכלתם: {what}.',
  'This Post is not waiting for approval.': 'הפוסט הזה לא מחכה לאישור.',
  "This Post was sent back for changes. It needs approval again once it's remade.":
    'הפוסט הזה הוחזר לתיקון. כשיהיה מוכן מחדש, צריך לאשר אותו שוב.',
  'This Post Expired: its time came before it was made or approved.':
    'הפוסט הזה פג: הזמן שלו הגיע לפני שנוצר או אושר.',
  'This Post Failed, so there is nothing to approve.': 'הפוסט הזה נכשל, ולכן אין מה לאשר.',
  "This Post isn't made yet, so there is nothing to approve.": 'הפוסט הזה עוד לא נוצר, ולכן אין מה לאשר.',
  'This Post is already approved.': 'הפוסט הזה כבר אושר.',
  '{name} approved this Post before you.': 'הפוסט הזה כבר אושר לפניכם על ידי {name}.',

  // Posting now
  'Approve and post now?': 'לאשר ולפרסם עכשיו?',
  'This approves "{pipelineName}" and posts it publicly right away, on:':
    'הפוסט של ״{pipelineName}״ יאושר ויתפרסם מיד, לעיני כולם, בערוצים:',
  'This posts "{pipelineName}" publicly right away, and not at its time, on:':
    'הפוסט של ״{pipelineName}״ יתפרסם מיד, לעיני כולם, ולא בזמן שלו, בערוצים:',
  'Its Slot stays empty then: {slot}.': 'המשבצת שלו תישאר ריקה: {slot}.',
  'Post now is for a Post that is approved and waiting for its time.':
    'אפשר לפרסם עכשיו רק פוסט שאושר ומחכה לזמן שלו.',
  'Every Channel of this Post is going out or has gone out already.':
    'הפוסט הזה כבר פורסם או מתפרסם עכשיו בכל הערוצים שלו.',
  'This Post is waiting for approval. Approve and post now approves it first.':
    'הפוסט הזה מחכה לאישור. כדי שיתפרסם עכשיו צריך קודם לאשר אותו.',
  'This Post has already gone out.': 'הפוסט הזה כבר פורסם.',
  'This Post failed, so there is nothing waiting to post. Retry publishes the Channels that failed.':
    'הפוסט הזה נכשל, ולכן שום דבר לא מחכה לפרסום. אפשר לנסות שוב בערוצים שנכשלו.',

  // Pulling a Post back, deleting it, and a new one for its Slot
  'A Manual Post is never approved, so it has no approval to take back. Delete it instead if it should not go out.':
    'פוסט שנוצר ידנית לא עובר אישור, ולכן אין אישור לבטל. אם הוא לא צריך לצאת, מחקו אותו.',
  "Part of this Post went out already, so it can't be deleted. Look at it again.":
    'חלק מהפוסט הזה כבר פורסם, ולכן אי אפשר למחוק אותו. בדקו אותו שוב.',
  "This Post isn't approved any more, so there is nothing to pull back. Look at it again.":
    'הפוסט הזה כבר לא מאושר, ולכן אין מה להוציא מהתזמון. בדקו אותו שוב.',
  "This Post won't go out already. Look at it again.": 'הפוסט הזה ממילא לא ייצא. בדקו אותו שוב.',
  "This Post isn't waiting to go out any more. Look at it again.":
    'הפוסט הזה כבר לא מחכה לפרסום. בדקו אותו שוב.',
  "This Post has gone out already, so it can't be stopped any more. Look at it again.":
    'הפוסט הזה כבר פורסם, ולכן אי אפשר לעצור אותו. בדקו אותו שוב.',
  "This Post has started going out, so it can't be stopped any more. Look at it again.":
    'הפוסט הזה כבר התחיל להתפרסם, ולכן אי אפשר לעצור אותו. בדקו אותו שוב.',
  'This Slot has a Post already. Look at it again.': 'במשבצת הזאת כבר יש פוסט. בדקו אותה שוב.',
  "This Slot's time has passed, so a new Post can't go out in it.":
    'הזמן של המשבצת הזאת עבר, ולכן פוסט חדש לא יכול לצאת בה.',
  'The time you picked has passed. Pick a later one.': 'הזמן שבחרתם כבר עבר. בחרו זמן מאוחר יותר.',
  "This Pipeline isn't making Posts now, so it can't make a new one for this Slot.":
    'מסלול התוכן הזה לא יוצר עכשיו פוסטים, ולכן הוא לא יכול ליצור פוסט חדש למשבצת.',
  'The Pipeline has no Slot at that time any more.': 'למסלול התוכן אין יותר משבצת בשעה הזאת.',

  // The Channels of a Post
  'Say which Channels to change.': 'ציינו אילו ערוצים לשנות.',
  'Change at most {most} Channels at once.': 'אפשר לשנות עד {most} ערוצים בבת אחת.',
  'A Channel is listed twice.': 'אחד הערוצים מופיע פעמיים.',
  'Channel {number} has no id.': 'לערוץ {number} אין מזהה.',
  'Channel {number} is neither ticked nor unticked.': 'לא כתוב אם ערוץ {number} מסומן.',
  "Channel {number}'s trial reel is neither ticked nor unticked.":
    'לא כתוב אם ריל הניסיון של ערוץ {number} מסומן.',
  "Channel {number}'s time is not a time (an ISO 8601 time in UTC).":
    'הזמן של ערוץ {number} אינו זמן תקין (ISO 8601 ב-UTC).',
  'Channel {number} has nothing to change.': 'אין מה לשנות בערוץ {number}.',
  "This Post's Channels can't be changed now.": 'אי אפשר לשנות עכשיו את הערוצים של הפוסט הזה.',
  "A Channel of this Post is already going out or has been tried, so it can't be changed any more. Look at the Post again.":
    'הפוסט כבר מתפרסם או ניסה להתפרסם באחד הערוצים, ולכן אי אפשר לשנות אותו. בדקו את הפוסט שוב.',
  'A Post goes to at least one Channel. Keep one ticked.':
    'פוסט מתפרסם בערוץ אחד לפחות. השאירו ערוץ אחד מסומן.',
  "This Post is published, so its Channels can't be changed any more.":
    'הפוסט הזה פורסם, ולכן כבר אי אפשר לשנות את הערוצים שלו.',
  "This Post Failed, so its Channels can't be changed. Retry the Channel that failed instead.":
    'הפוסט הזה נכשל, ולכן אי אפשר לשנות את הערוצים שלו. נסו שוב בערוץ שנכשל.',
  "This Post Expired, so its Channels can't be changed.": 'הפוסט הזה פג, ולכן אי אפשר לשנות את הערוצים שלו.',

  // Publishing again
  'This Post stopped in making and never reached its Channels, so there is nothing to publish again. Retry step makes it again.':
    'הפוסט הזה נעצר ביצירה ולא הגיע לערוצים, ולכן אין מה לפרסם שוב. כדי ליצור אותו, נסו את השלב שוב.',
  'No Channel failed on this Post, so there is nothing to publish again. Look at the Post again.':
    'הפוסט הזה לא נכשל באף ערוץ, ולכן אין מה לפרסם שוב. בדקו אותו שוב.',
  'That Channel did not fail, or it went out since you looked, so it is not published again. Look at the Post again.':
    'הפוסט לא נכשל בערוץ הזה, או שפורסם בו בינתיים, ולכן הוא לא מתפרסם בו שוב. בדקו את הפוסט שוב.',
  'This Post went out on every Channel since you looked, so there is nothing to publish again.':
    'הפוסט הזה פורסם בינתיים בכל הערוצים, ולכן אין מה לפרסם שוב.',
  'This Post is not Failed any more. Look at it again.': 'הפוסט הזה כבר לא מסומן כנכשל. בדקו אותו שוב.',
  'This Post is not Failed any more. Look at it again: it is {postStateInSentence}.':
    'הפוסט הזה כבר לא מסומן כנכשל. בדקו אותו שוב. המצב שלו עכשיו: {postStateInSentence}.',

  // The OK to an extra cost
  'This Post is not waiting for cost approval any more. Look at it again.':
    'הפוסט הזה כבר לא מחכה לאישור עלות. בדקו אותו שוב.',
  "Only this Post's Maker can OK the extra cost: it is paid on their computer, with their accounts.":
    'רק היוצר של הפוסט הזה יכול לאשר את העלות הנוספת: היא משולמת במחשב שלו, מהחשבונות שלו.',
  'This Post is not being made, so there is nothing to pause.': 'הפוסט הזה לא בהכנה, ולכן אין מה להשהות.',
  'What the Post waits for changed while you were looking. Look at it again before you OK it.':
    'בזמן שהסתכלתם השתנה מה שהפוסט מחכה לו. בדקו שוב לפני שתאשרו.',
  'This Post was let go. Pick it up to make it again.': 'הפוסט הזה שוחרר. אספו אותו כדי ליצור אותו שוב.',
  "This Post Expired: it reached its publish time before the extra was OK'd.":
    'הפוסט הזה פג: הזמן שלו הגיע לפני שאישרו את התוספת.',
  'This Post Failed, so there is nothing to OK.': 'הפוסט הזה נכשל, ולכן אין מה לאשר.',
  'This Post is already being made again. Look at it again.': 'הפוסט הזה כבר נוצר מחדש. בדקו אותו שוב.',

  // Sending a Post back: with a note, or for a fix
  'This Post changed while you looked at it. Look at it again.':
    'הפוסט הזה השתנה בזמן שהסתכלתם. בדקו אותו שוב.',
  "This Post was already sent back. It comes back to the {testPostName} once it's remade.":
    'הפוסט הזה כבר הוחזר לתיקון. הוא יחזור בתור פוסט הבדיקה כשיהיה מוכן מחדש.',
  "This Post was already sent back. It needs approval again once it's remade.":
    'הפוסט הזה כבר הוחזר לתיקון. כשיהיה מוכן מחדש, צריך לאשר אותו שוב.',
  "This Post isn't made yet, so there is nothing to fix.": 'הפוסט הזה עוד לא נוצר, ולכן אין מה לתקן.',
  'A newer Version of this Post was made while you were looking. Look at it before you fix it.':
    'בזמן שהסתכלתם נוצרה גרסה חדשה של הפוסט. בדקו אותה לפני שתתקנו.',
  'This Post has no fix waiting any more. Look at it again.': 'לפוסט הזה כבר אין תיקון שמחכה. בדקו אותו שוב.',
  "This Post's Maker is not on this Page any more, so nobody can fix it. You can still turn the Pipeline on from its Overview.":
    'היוצר של הפוסט הזה כבר לא בעמוד, ולכן אף אחד לא יכול לתקן אותו. עדיין אפשר להפעיל את מסלול התוכן מהסקירה שלו.',
  "This Post's Maker is not on this Page any more, so nobody can fix it. You can still post it anyway.":
    'היוצר של הפוסט הזה כבר לא בעמוד, ולכן אף אחד לא יכול לתקן אותו. עדיין אפשר לפרסם אותו כמו שהוא.',
  "Only this Post's Maker can fix it, on their computer.": 'רק היוצר של הפוסט הזה יכול לתקן אותו, במחשב שלו.',
  "This Post isn't made yet, so there is nothing to redo.": 'הפוסט הזה עוד לא נוצר, ולכן אין מה ליצור מחדש.',
  'A newer Version of this Post was made while you were looking. Look at it, then send your note again.':
    'בזמן שהסתכלתם נוצרה גרסה חדשה של הפוסט. בדקו אותה, ואז שלחו את ההערה שוב.',
  "This Post's Maker is not on this Page any more, so nobody can make a new version of it. You can still turn the Pipeline on from its Overview.":
    'היוצר של הפוסט הזה כבר לא בעמוד, ולכן אף אחד לא יכול ליצור לו גרסה חדשה. עדיין אפשר להפעיל את מסלול התוכן מהסקירה שלו.',
  "This Post's Maker is not on this Page any more, so nobody can make a new version of it. You can still post it anyway.":
    'היוצר של הפוסט הזה כבר לא בעמוד, ולכן אף אחד לא יכול ליצור לו גרסה חדשה. עדיין אפשר לפרסם אותו כמו שהוא.',
  'This Post is not being remade any more, so there is nothing to OK. Look at it again.':
    'הפוסט הזה כבר לא נוצר מחדש, ולכן אין מה לאשר. בדקו אותו שוב.',
  "This Post was remade already. Look at it on its Pipeline's Overview.":
    'הפוסט הזה כבר נוצר מחדש. הסתכלו עליו בסקירה של מסלול התוכן.',
  'This Post was remade already. It needs approval again.': 'הפוסט הזה כבר נוצר מחדש. צריך לאשר אותו שוב.',
  'A newer Version of this Post was made while you were looking. Look at it before you OK it.':
    'בזמן שהסתכלתם נוצרה גרסה חדשה של הפוסט. בדקו אותה לפני שתאשרו.',
  'Nobody asks for this Post to be made again any more. Look at it again.':
    'אף אחד כבר לא מבקש ליצור את הפוסט הזה מחדש. בדקו אותו שוב.',
  "This Post's Maker is not on this Page any more, so nobody can OK it.":
    'היוצר של הפוסט הזה כבר לא בעמוד, ולכן אף אחד לא יכול לאשר את זה.',
  "Only this Post's Maker can OK it: it is made on their computer, with their credits.":
    'רק היוצר של הפוסט הזה יכול לאשר את זה: הפוסט נוצר במחשב שלו, עם הקרדיטים שלו.',
  'This Post waits for no OK any more. Look at it again.':
    'הפוסט הזה כבר לא מחכה לאישור עלות. בדקו אותו שוב.',
  'Keep the note to {most} characters.': 'הערה יכולה להגיע ל{most} תווים לכל היותר.',
  'Say what should change.': 'כתבו מה לשנות.',

  // Letting a Post go
  "Only this Post's Maker can let it go: it is their Post, and they are the one making it.":
    'רק היוצר של הפוסט הזה יכול לשחרר אותו, כי הוא זה שיוצר אותו.',
  'This Post was let go already. Look at it again.': 'הפוסט הזה כבר שוחרר. בדקו אותו שוב.',
  'This Post is not being made by hand any more, so there is nothing to let go. Look at it again.':
    'הפוסט הזה כבר לא נוצר ידנית, ולכן אין מה לשחרר. בדקו אותו שוב.',

  // TikTok choices
  'Say the TikTok choices.': 'ציינו את הבחירות ל-TikTok.',
  "Who can see it is not one of TikTok's levels.": 'ב-TikTok אין אפשרות כזאת למי שיכול לראות את הפוסט.',
  '{words} is neither on nor off.': 'לא כתוב אם ״{words}״ פועל או כבוי.',
  "Say which Channel's TikTok choices to save.": 'ציינו לאיזה ערוץ לשמור את הבחירות ל-TikTok.',
  "Only an Editor or a Manager of the Page can change a Post's TikTok choices.":
    'רק עורך או מנהל של העמוד יכול לשנות את הבחירות ל-TikTok של פוסט.',
  'The Post is {state} now, so its TikTok choices cannot be changed. Look at the Post again.':
    'הפוסט כבר {state}, ולכן אי אפשר לשנות את הבחירות שלו ל-TikTok. בדקו את הפוסט שוב.',
  Expired: 'פג',
  Published: 'פורסם',
  'The Post is going out on TikTok, has gone out, or TikTok was skipped for it, so its TikTok choices cannot be changed. Look at the Post again.':
    'הפוסט מתפרסם ב-TikTok, כבר פורסם שם או דילג על TikTok, ולכן אי אפשר לשנות את הבחירות שלו. בדקו את הפוסט שוב.',
  'That is not a TikTok Channel this Post goes to.': 'הפוסט הזה לא מתפרסם בערוץ ה-TikTok הזה.',

  // Answers of the online service that do not read
  'The online service answered with another Post than the one asked for.':
    'השירות המקוון השיב על פוסט אחר מזה שביקשנו.',
  "The online service's answer is not an approval.": 'התשובה של השירות המקוון אינה אישור.',
  "The approval's captions are not a caption for each platform.": 'באישור אין כיתוב לכל רשת.',
  'The Post is not Scheduled in the answer.': 'לפי התשובה הפוסט לא מתוזמן.',
  'The approval does not say which Version it covers.': 'באישור לא כתוב לאיזו גרסה הוא.',
  'The approval has no time.': 'באישור לא כתוב מתי הוא ניתן.',
  'The approval does not say who approved.': 'באישור לא כתוב מי אישר.',
  "The online service's answer is not a caption save.": 'התשובה של השירות המקוון אינה שמירה של כיתובים.',
  'The answer does not say which Version the captions are on.': 'בתשובה לא כתוב לאיזו גרסה הכיתובים שייכים.',
  "The answer's captions are not a caption for each platform.": 'בתשובה אין כיתוב לכל רשת.',
  "The online service's answer is not the Post's Channels.": 'התשובה של השירות המקוון אינה הערוצים של הפוסט.',
  'Channel {number} of the answer cannot be read.': 'אי אפשר לקרוא את ערוץ {number} בתשובה.',
  'The online service did not say the Post carries on.': 'השירות המקוון לא אמר שהפוסט ממשיך.',
  'The online service did not say the Post was let go.': 'השירות המקוון לא אמר שהפוסט שוחרר.',
  "The online service's answer is not a fix.": 'התשובה של השירות המקוון אינה תיקון.',
  'The Post is not being remade in the answer.': 'לפי התשובה הפוסט לא נוצר מחדש.',
  "The answer does not say which Version's fix it is.": 'בתשובה לא כתוב לאיזו גרסה התיקון.',
  'The answer has no time.': 'בתשובה לא כתוב זמן.',
  'The answer does not say who started the fix.': 'בתשובה לא כתוב מי התחיל את התיקון.',
  'The Post is of a Format this app does not know.': 'האפליקציה לא מכירה את הסוג של הפוסט.',
  "The Post's range of pictures is one this app cannot read.":
    'האפליקציה לא יכולה לקרוא כמה תמונות יש בפוסט.',
  'The online service did not say the Post was deleted.': 'השירות המקוון לא אמר שהפוסט נמחק.',
  'The online service did not say the Post was pulled from the schedule.':
    'השירות המקוון לא אמר שהפוסט הוצא מהתזמון.',
  "The online service's answer is not a Post.": 'התשובה של השירות המקוון אינה פוסט.',
  'The Post has no Page name or Pipeline name.': 'לפוסט אין שם עמוד או שם מסלול תוכן.',
  "The Post's Page has no colour.": 'לעמוד של הפוסט אין צבע.',
  "The Post's Pipeline has no usable id.": 'למסלול התוכן של הפוסט אין מזהה תקין.',
  'The Post is in a state this app does not know.': 'הפוסט במצב שהאפליקציה לא מכירה.',
  'The Post has no Slot time.': 'למשבצת של הפוסט אין זמן.',
  "The Post's publish time is not a time.": 'זמן הפרסום של הפוסט אינו זמן תקין.',
  "The answer does not say what the person may do on the Post's Page.":
    'בתשובה לא כתוב מה מותר לכם לעשות בעמוד של הפוסט.',
  'The Post says it was approved by someone who cannot be named.':
    'אי אפשר להציג את השם של מי שאישר את הפוסט.',
  "The answer does not list the Post's Channels.": 'התשובה לא מפרטת את הערוצים של הפוסט.',
  'Channel {number} of the Post is not one this app can show.':
    'האפליקציה לא יכולה להציג את ערוץ {number} של הפוסט.',
  "The answer does not list the Post's Versions.": 'התשובה לא מפרטת את הגרסאות של הפוסט.',
  'Version {number} of the Post is not one this app can show.':
    'האפליקציה לא יכולה להציג את גרסה {number} של הפוסט.',
  "The Post's Versions are not in order.": 'הגרסאות של הפוסט לא לפי הסדר.',
  'The Post says its Maker is someone this app does not know how to name.':
    'האפליקציה לא יודעת להציג את היוצר של הפוסט.',
  'The Post says it waits for cost approval in a way this app cannot read.':
    'הפוסט מחכה לאישור עלות שהאפליקציה לא יכולה לקרוא.',
  'The Post says it is made by hand by someone this app does not know how to name.':
    'האפליקציה לא יודעת להציג את מי שיוצר את הפוסט ידנית.',
  'The online service did not answer about the Post that was retried.':
    'השירות המקוון לא השיב על הפוסט שניסיתם שוב.',
  'The online service said the Post is in a state this app does not know.':
    'לפי השירות המקוון הפוסט במצב שהאפליקציה לא מכירה.',
  'The online service did not say which Channels are tried again.':
    'השירות המקוון לא אמר באילו ערוצים מנסים שוב.',
  "The online service's answer is not a Redo.": 'התשובה של השירות המקוון אינה יצירה מחדש.',
  'The answer does not say which Version is being made.': 'בתשובה לא כתוב איזו גרסה נוצרת.',
  'The answer does not have the note.': 'ההערה חסרה בתשובה.',
  'The answer does not say who sent the Post back.': 'בתשובה לא כתוב מי החזיר את הפוסט לתיקון.',
  'The answer does not say whether the Maker has said OK.': 'בתשובה לא כתוב אם היוצר אישר.',
  'The answer does not say who makes the new Version.': 'בתשובה לא כתוב מי יוצר את הגרסה החדשה.',
  "The online service's answer is not an OK.": 'התשובה של השירות המקוון אינה אישור עלות.',
  'The answer does not say which Version it is for.': 'בתשובה לא כתוב לאיזו גרסה היא.',
  'The answer has no id for the Redo.': 'בתשובה אין מזהה ליצירה מחדש.',

  // What an AI answered about a Post
  "The Post's captions are not a caption for each platform.": 'בכיתובים של הפוסט אין כיתוב לכל רשת.',
  'The {platform} caption is not a caption with hashtags.': 'הכיתוב ל-{platform} אינו כיתוב עם האשטאגים.',
  'The {platform} hashtags are not a list of text.': 'ההאשטאגים ל-{platform} אינם רשימה של מילים.',
  'The cover pick is not an object.': 'הבחירה של תמונת השער אינה אובייקט.',
  'The reason for the cover pick is not text.': 'הסיבה לבחירה של תמונת השער אינה טקסט.',
  'The cover pick is not a frame number from 1 to {most}.': 'הבחירה של תמונת השער אינה מספר בין 1 ל-{most}.',
  'The cover facts are not an object.': 'הפרטים של תמונת השער אינם אובייקט.',
  "The answer does not hold the Version's cover.": 'בתשובה חסרה תמונת השער של הגרסה.',
}
