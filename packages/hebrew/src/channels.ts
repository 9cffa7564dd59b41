import type { WordTable } from '@vellora/records/core/words.ts'

/** A Page's Channels: connecting them, their logins, and the played log-in page of the online service. */
export const HEBREW_CHANNELS: WordTable = {
  'Channels · {pageName}': 'ערוצים · \u2068{pageName}\u2069',
  'Shared by every Member of this Page. The online service holds each login, so Posts publish even when every computer is off.':
    'הערוצים משותפים לכל חברי העמוד. השירות המקוון שומר כל התחברות, ולכן הפוסטים מתפרסמים גם כשכל המחשבים כבויים.',
  'Opening the Channels…': 'פותחים את הערוצים…',
  'The Channels did not open': 'הערוצים לא נפתחו',
  'Choose a Page in the switcher to see its Channels.': 'בחרו עמוד בבורר העמודים כדי לראות את הערוצים שלו.',
  'Make a Page, then connect the Channels it posts to here.':
    'צרו עמוד, ואז חברו כאן את הערוצים שבהם הוא מפרסם.',
  "You're {accessWithArticle} on {pageName}. Only Managers connect, reconnect and disconnect Channels.{named}":
    'ההרשאה שלכם בעמוד ״{pageName}״ היא {accessWithArticle}. רק מנהלים מחברים ומנתקים ערוצים.{named}',
  'No Channel connected': 'אין ערוץ מחובר',
  '{count} Channels connected': { one: 'ערוץ אחד מחובר', other: '{count} ערוצים מחוברים' },
  Connected: 'מחובר',
  'Not connected': 'לא מחובר',
  'Login expired': 'ההתחברות פגה',
  'Login expired just now': 'ההתחברות פגה ממש עכשיו',
  'Login expired yesterday': 'ההתחברות פגה אתמול',
  'Login expired {age} ago': 'ההתחברות פגה {age}',
  'Login expired on {age}': 'ההתחברות פגה ב{age}',
  Last: 'אחרון',
  'Not yet': 'עוד לא',
  Next: 'הבא',
  'Nothing scheduled': 'שום דבר לא מתוזמן',
  'Nothing publishes here until it is reconnected.': 'שום דבר לא יתפרסם כאן עד שהערוץ יחובר מחדש.',
  '{count} Posts will skip it unless it is reconnected.': {
    one: 'פוסט אחד ידלג על הערוץ אם הוא לא יחובר מחדש.',
    other: '{count} פוסטים ידלגו על הערוץ אם הוא לא יחובר מחדש.',
  },
  'Log in on {platform} again to mend it.': 'כדי לתקן את זה, התחברו שוב ל{platform}.',
  'A Manager has to reconnect it.': 'מנהל צריך לחבר אותו מחדש.',
  'X posts this month': 'פוסטים ב-X החודש',
  '{used} of {of} X posts used this month': 'נוצלו החודש {used} מתוך {of} פוסטים ב-X',
  '{count} X posts this month': { one: 'פוסט אחד ב-X החודש', other: '{count} פוסטים ב-X החודש' },
  'Reels, pictures and Stories': 'רילס, תמונות וסטוריז',
  'Videos for the For You feed': 'סרטונים לפיד ״בשבילך״',
  'Shorts and films': 'שורטס וסרטים',
  'Posts with a video or pictures': 'פוסטים עם סרטון או תמונות',
  'Reels, pictures and Stories on a Facebook page': 'רילס, תמונות וסטוריז בדף Facebook',
  'This channel is not verified yet, so YouTube picks the cover of each video itself.':
    'הערוץ הזה עוד לא מאומת, ולכן YouTube בוחרת בעצמה את תמונת השער של כל סרטון.',

  // Connecting
  Connect: 'לחבר',
  'Connect {name}': 'חיבור {name}',
  'Reconnect {name}': 'חיבור {name} מחדש',
  "{pageName}'s {name} account": 'חשבון ה-{name} של ״\u2068{pageName}\u2069״',
  "{name}'s own login opens in your browser. Sign in as {account} and allow Vellora to publish. Vellora never sees the password.":
    'דף ההתחברות של {name} ייפתח בדפדפן. התחברו בתור {account} ואשרו ל-Vellora לפרסם. Vellora לא רואה את הסיסמה אף פעם.',
  "{name}'s login is open in your browser. This closes by itself once you have signed in.":
    'דף ההתחברות של {name} פתוח בדפדפן. החלון הזה ייסגר מעצמו אחרי שתתחברו.',
  'Open {tilePlatformName} login': 'לפתוח את ההתחברות ל{tilePlatformName}',
  'Instagram lets apps publish only to a Business or Creator account.':
    'Instagram מאפשרת לאפליקציות לפרסם רק בחשבון עסקי או בחשבון יוצר.',
  'Log in with the Facebook account that manages the page, and choose that page.':
    'התחברו עם חשבון ה-Facebook שמנהל את הדף, ובחרו את הדף הזה.',
  'TikTok may ask you to confirm the login on your phone.': 'ייתכן ש-TikTok תבקש לאשר את ההתחברות בטלפון.',
  'If your Google account has several YouTube channels, choose the one to publish to.':
    'אם בחשבון Google שלכם יש כמה ערוצי YouTube, בחרו את זה שבו תרצו לפרסם.',
  'X may limit how many posts a Page sends in a month.': 'X עשויה להגביל את מספר הפוסטים שעמוד שולח בחודש.',
  "Connecting YouTube means you agree to the {terms}, and the {privacy} applies. You can take Vellora's access back in your {account}.":
    'חיבור YouTube הוא הסכמה ל{terms}, וחלה עליו {privacy}. אפשר לבטל את הגישה של Vellora דרך {account}.',
  'YouTube Terms of Service': 'תנאי השירות של YouTube',
  'Google Privacy Policy': 'מדיניות הפרטיות של Google',
  'Google Account': 'חשבון Google',
  '{name} is connected': 'ערוץ {name} מחובר',
  "Pick it in a Pipeline's Channels to start publishing there.":
    'בחרו אותו בערוצים של מסלול תוכן כדי להתחיל לפרסם בו.',
  '{name} is reconnected': 'ערוץ {name} חובר מחדש',
  '{count} waiting Posts': { one: 'פוסט ממתין אחד', other: '{count} פוסטים ממתינים' },
  'Its {plural} will publish on time.': 'מה שמחכה לו יתפרסם בזמן: {plural}.',
  'Connections shows which Pipelines publish there.': 'במסך החיבורים רואים אילו מסלולי תוכן מפרסמים בו.',
  '{names} are paused. Press Resume on each to publish there again.': {
    one: '{names} בהשהיה. לחצו בו על ״המשך״ כדי לפרסם שם שוב.',
    other: '{names} בהשהיה. לחצו בכל אחד מהם על ״המשך״ כדי לפרסם שם שוב.',
  },
  'Posts publish there again.': 'הפוסטים שוב מתפרסמים בו.',
  'Connecting {platform} again.': 'מחברים מחדש את {platform}.',
  'Its login is open in your browser. Sign in as {name} and the Channel is connected again.':
    'דף ההתחברות פתוח בדפדפן. התחברו בתור {name}, והערוץ יחובר מחדש.',
  'Connecting {names} and {last} again.': 'מחברים מחדש את {names} ואת {last}.',
  'Their logins are open in your browser. Sign in there and the Channels are connected again.':
    'דפי ההתחברות פתוחים בדפדפן. התחברו בהם, והערוצים יחוברו מחדש.',
  'Vellora cannot connect {platform} from the app yet, so it stays off until it can.':
    'Vellora עוד לא יכולה לחבר את {platform} מהאפליקציה, ולכן הערוץ יישאר מנותק עד אז.',

  // Disconnecting
  Disconnect: 'לנתק',
  'Disconnect {channel}?': 'לנתק את {channel}?',
  'Nothing publishes to {name} on {platform} right now.': 'כרגע שום דבר לא מתפרסם אל {name} ב{platform}.',
  "{names} can't publish to {name} on {platform}: its login expired.":
    'אי אפשר לפרסם מ{names} אל {name} ב{platform}: ההתחברות פגה.',
  '{names} stop{ending} publishing to {name} on {platform}.': 'הפרסום מ{names} אל {name} ב{platform} ייפסק.',
  '{count} Posts': { one: 'פוסט אחד', other: '{count} פוסטים' },
  ' {plural} still to go out skip it.': ' מה שעוד לא יצא ידלג עליו: {plural}.',
  '{names} have no other Channel, so they pause. Connect this one again, or choose another for each, then press Resume.':
    {
      one: 'ל{names} אין ערוץ אחר, ולכן הוא יושהה. חברו שוב את הערוץ הזה או בחרו לו אחר, ואז לחצו על ״המשך״.',
      other:
        'ל{names} אין ערוץ אחר, ולכן הם יושהו. חברו שוב את הערוץ הזה או בחרו אחר לכל אחד, ואז לחצו על ״המשך״.',
    },
  "Posts already published stay up on {platform}. Vellora takes back its login and deletes the channel's YouTube Stats and follower totals.":
    'פוסטים שכבר פורסמו נשארים ב{platform}.\u200f Vellora מבטלת את ההתחברות שלה ומוחקת את נתוני ה-YouTube ואת מספרי העוקבים של הערוץ.',
  "Posts already published stay up on {platform}. Vellora takes back its expired login and deletes the channel's YouTube Stats and follower totals.":
    'פוסטים שכבר פורסמו נשארים ב{platform}.\u200f Vellora מבטלת את ההתחברות שפגה ומוחקת את נתוני ה-YouTube ואת מספרי העוקבים של הערוץ.',
  'Posts already published stay up on {platform}. Vellora deletes the login it holds.':
    'פוסטים שכבר פורסמו נשארים ב{platform}.\u200f Vellora מוחקת את ההתחברות שהיא שומרת.',
  'Posts already published stay up on {platform}. Vellora deletes the expired login it holds.':
    'פוסטים שכבר פורסמו נשארים ב{platform}.\u200f Vellora מוחקת את ההתחברות שפגה.',
  'You can connect it again later.': 'אפשר לחבר אותו שוב אחר כך.',
  'Disconnecting did not work': 'הניתוק לא הצליח',
  '{platform} is disconnected': 'ערוץ {platform} נותק',
  '{pageName} no longer publishes to {name} on {platform}.':
    'העמוד ״\u2068{pageName}\u2069״ כבר לא מפרסם אל {name} ב{platform}.',
  '{names} are paused. Connect the Channel again, or choose another for each, then press Resume.': {
    one: 'מסלול התוכן {names} מושהה. חברו שוב את הערוץ או בחרו לו אחר, ואז לחצו על ״המשך״.',
    other: 'מסלולי התוכן {names} מושהים. חברו שוב את הערוץ או בחרו אחר לכל אחד, ואז לחצו על ״המשך״.',
  },

  // Refusals
  "read the Page's Channels": 'לקרוא את ערוצי העמוד',
  'Only a Member of the Page can see its Channels': 'רק חברי העמוד יכולים לראות את הערוצים שלו',
  'connect the Channel': 'לחבר את הערוץ',
  'connect {name}': 'לחבר את {name}',
  'start connecting {name}': 'להתחיל לחבר את {name}',
  'Only a Manager of the Page can connect its Channels': 'רק מנהל של העמוד יכול לחבר את הערוצים שלו',
  'Vellora cannot connect that platform yet.': 'Vellora עוד לא יכולה לחבר את הרשת הזאת.',
  'The online service sent an address that Vellora does not open.':
    'השירות המקוון שלח כתובת ש-Vellora לא פותחת.',
  'the way to log in to {name}': 'הדרך להתחבר ל{name}',
  'it has no address to log in at': 'אין בה כתובת להתחברות',
  "the Page's Channels": 'ערוצי העמוד',
  "the Page's Channels in a way": 'ערוצי העמוד',
  'disconnect the Channel': 'לנתק את הערוץ',
  'Only a Manager can disconnect a Channel': 'רק מנהל יכול לנתק ערוץ',
  "That is not a Channel of Vellora's.": 'זה לא ערוץ של Vellora.',
  "That Channel is not there any more. The screen shows the Page's Channels as they are now.":
    'הערוץ הזה כבר לא קיים. המסך מציג את ערוצי העמוד כפי שהם עכשיו.',

  // The log-in page
  'Log in to {name}': 'התחברות ל{name}',
  'This page stands in for {name}. Nothing is sent there, and no password is needed.':
    'הדף הזה ממלא את מקומה של {name}. שום דבר לא נשלח לשם, ואין צורך בסיסמה.',
  'Account name': 'שם החשבון',
  "Type the account's name, in at most 60 characters.": 'הקלידו את שם החשבון, עד 60 תווים.',
  'How the account behaves': 'איך החשבון מתנהג',
  'Posts go out': 'הפוסטים מתפרסמים',
  'Posts are refused': 'הפוסטים נדחים',
  'The login ends at the next Post': 'ההתחברות פגה בפוסט הבא',
  'Allow Vellora to publish': 'לאשר ל-Vellora לפרסם',
  'Close this page and go back to Vellora.': 'סגרו את הדף הזה וחזרו ל-Vellora.',
  'Go back to Vellora and press Connect again.': 'חזרו ל-Vellora ולחצו שוב על ״לחבר״.',

  // Logins
  'Publish now is for a Post that skipped a Channel because its login ended.':
    'אפשר לפרסם עכשיו רק פוסט שדילג על ערוץ כי ההתחברות לערוץ פגה.',
  'No Channel of this Post is waiting for its login any more.': 'אף ערוץ של הפוסט הזה כבר לא מחכה להתחברות.',
  'Connect the Channel again first.': 'קודם חברו את הערוץ מחדש.',
  'Connect {platformsNamed} again first. Then Publish now posts it.':
    'קודם חברו מחדש את {platformsNamed}. אחר כך אפשר לפרסם שם.',
  'Connect {platformsNamed} again first. A Manager does that on Connections, and then Publish now posts it.':
    'קודם צריך לחבר מחדש את {platformsNamed}. מנהל עושה את זה במסך החיבורים, ואחר כך אפשר לפרסם שם.',

  // Answers of the online service that do not read
  "The online service's answer is not the Page's Channels.": 'התשובה של השירות המקוון אינה הערוצים של העמוד.',
  "The online service's answer does not name the Page's Managers.":
    'בתשובה של השירות המקוון חסרים מנהלי העמוד.',
  "The online service's answer does not say how many X posts the Page has used this month.":
    'בתשובה של השירות המקוון לא כתוב כמה פוסטים העמוד כבר פרסם החודש ב-X.',

  // The X posts of a month
  '{who} used all its X posts this month. X Posts wait{until}. The other Channels keep posting.':
    '{who}: כל הפוסטים ל-X של החודש נוצלו. פוסטים ל-X מחכים{until}. שאר הערוצים ממשיכים לפרסם.',
  'This Page': 'העמוד הזה',
  ' for the 1st': ' ל-1 בחודש',
  ' for {until}': ' עד {until}',
  'This Post waited more than 30 days for X posts, so it was not sent to X.':
    'הפוסט הזה חיכה יותר מ-30 יום לפוסטים של X, ולכן לא נשלח ל-X.',
}
