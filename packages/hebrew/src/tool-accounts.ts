import type { WordTable } from '@vellora/records/core/words.ts'

/** The Member's own accounts at outside tools. */
export const HEBREW_TOOL_ACCOUNTS: WordTable = {
  'Paid tools': 'כלים בתשלום',
  'Your own accounts. They are listed with the rest on Add-ons.':
    'החשבונות שלכם. הם מופיעים עם כל השאר במסך התוספים.',

  // A Tool Account's sheet
  'Sign-in ended': 'ההתחברות פגה',
  'Out of credits': 'נגמרו הקרדיטים',
  'Closed to Vellora': 'סגור בפני Vellora',
  'No key yet': 'עוד אין מפתח',
  'Key stopped working': 'המפתח הפסיק לעבוד',
  'API balance is empty': 'יתרת ה-API נגמרה',
  'Waiting for your browser': 'מחכה לדפדפן',
  'Used for': 'משמש בשביל',
  'Painted pictures': 'תמונות מצוירות',
  'Voices and music': 'קולות ומוזיקה',
  'Pictures and video clips from many models': 'תמונות וקטעי וידאו ממודלים רבים',
  'Icons and illustrations': 'סמלים ואיורים',
  'Video clips that look filmed': 'קטעי וידאו שנראים מצולמים',
  'Pictures from your own templates': 'תמונות מהתבניות שלכם',
  'Videos of a talking presenter': 'סרטונים של מגיש מדבר',
  '{tool} is open in your browser. Finish signing in there, and this shows it by itself.':
    'הדף של {tool} פתוח בדפדפן. סיימו שם את ההתחברות, וזה יופיע כאן לבד.',
  Why: 'למה',
  Balance: 'יתרה',
  Plan: 'תוכנית',
  'Free plan': 'תוכנית חינמית',
  'Paid plan': 'תוכנית בתשלום',
  Key: { by: 'sense', when: { card: 'מילת מפתח' }, other: 'מפתח' },
  'Kept on this computer only': 'נשמר רק במחשב הזה',
  Ends: 'סיום',
  'Does not end, or HeyGen did not say': 'אין תאריך סיום, או ש-HeyGen לא מסר אותו',
  'within a day': 'תוך יום',
  'Until you reconnect, steps that use {name} are made the free Built-in way.':
    'עד שתתחברו מחדש, שלבים שמשתמשים ב-{name} נעשים בדרך המובנית והחינמית.',
  'Until you reconnect, Posts that use {name} wait.': 'עד שתתחברו מחדש, פוסטים שמשתמשים ב-{name} מחכים.',
  'Until you top up your {name} plan, Posts that use {name} wait.':
    'עד שתוסיפו קרדיטים לתוכנית שלכם ב-{name}, פוסטים שמשתמשים ב-{name} מחכים.',
  'Until you add a new key, Posts that use {name} wait.':
    'עד שתוסיפו מפתח חדש, פוסטים שמשתמשים ב-{name} מחכים.',
  "{name} is used with a key you made in your own {name} account, kept on this computer only. Its API has a balance of its own, apart from your plan's credits.":
    'עובדים עם {name} בעזרת מפתח שיצרתם בחשבון שלכם ב-{name}, והוא נשמר רק במחשב הזה. ל-API יש יתרה משלו, בנפרד מהקרדיטים של התוכנית.',
  'Signing in opens {name} in your browser. It is on your own {name} plan, with no cost per Post.':
    'ההתחברות פותחת את {name} בדפדפן. השימוש כלול בתוכנית שלכם ב-{name}, בלי תשלום לכל פוסט.',
  'Signing in opens {name} in your browser. Its credits come from your own {name} plan.':
    'ההתחברות פותחת את {name} בדפדפן. הקרדיטים באים מהתוכנית שלכם ב-{name}.',

  // Adding a HeyGen key
  'Change your HeyGen key': 'להחליף את המפתח של HeyGen',
  'HeyGen makes your talking presenter. Make a key in your own HeyGen account and paste it here. It stays on this computer.':
    'המגיש המדבר שלכם נוצר ב-HeyGen. צרו מפתח בחשבון שלכם ב-HeyGen והדביקו אותו כאן. הוא נשאר במחשב הזה.',
  "Open HeyGen's API page": 'פתחו את דף ה-API של HeyGen',
  '. Sign in to HeyGen if it asks.': '. התחברו ל-HeyGen אם תתבקשו.',
  'Make a new key with these five scopes': 'צרו מפתח חדש עם חמש ההרשאות האלה',
  'The five scopes': 'חמש ההרשאות',
  'What each is for': 'בשביל מה כל אחת',
  'Hide what each is for': 'להסתיר את ההסברים',
  'makes your videos and collects them': 'יוצרת את הסרטונים ואוספת אותם',
  'lists your avatars': 'מציגה את האווטארים שלכם',
  'lists your voices': 'מציגה את הקולות שלכם',
  'uploads a picture or a voice file': 'מעלה תמונה או קובץ קול',
  'reads your balance and plan': 'קוראת את היתרה ואת התוכנית',
  'Pick when it expires': 'בחרו מתי יפוג התוקף',
  '90d is a good choice. Vellora tells you {heygenExpiryWarningDays} days before it ends, so that no Post stops without warning.':
    'כדאי לבחור 90d. תקבלו מ-Vellora הודעה {heygenExpiryWarningDays} ימים לפני הסיום, כדי שאף פוסט לא ייעצר בלי אזהרה.',
  'Put money in your API balance': 'טענו כסף ליתרת ה-API',
  "HeyGen's API has a balance of its own, apart from your plan's credits. It can wait until a Post needs a presenter video. The least you can add is ${heygenMinTopUpUsd}":
    'ל-API של HeyGen יש יתרה משלו, בנפרד מהקרדיטים של התוכנית. אפשר לחכות עם זה עד שפוסט יצטרך סרטון מגיש. הטעינה הקטנה ביותר היא {heygenMinTopUpUsd} דולר',
  "Open HeyGen's API balance page": 'לפתוח את דף יתרת ה-API של HeyGen',
  'Paste the key here': 'הדביקו כאן את המפתח',
  'HeyGen key': 'מפתח של HeyGen',
  "The key is checked with HeyGen and then kept for you alone on this computer, in its own password store. It is never saved in Vellora's settings or logs and never sent to Vellora's online service. Each computer you make Posts on needs its own key.":
    'המפתח נבדק מול HeyGen ואז נשמר רק בשבילכם במחשב הזה, במאגר הסיסמאות שלו. הוא אף פעם לא נשמר בהגדרות או ביומנים של Vellora ולא נשלח לשירות המקוון שלה. כל מחשב שבו אתם יוצרים פוסטים צריך מפתח משלו.',
  'Check and keep key': 'לבדוק ולשמור את המפתח',
  'Checking your key': 'המפתח בבדיקה',
  'Your HeyGen key is kept.': 'המפתח של HeyGen נשמר.',
  'This key does not expire.': 'למפתח הזה אין תאריך תפוגה.',
  'This key ends on {day}. Make one that lasts longer before then.':
    'המפתח הזה בתוקף עד {day}. צרו לפני כן מפתח שתקף לזמן ארוך יותר.',
  'This key ends on {day}. Vellora tells you {days} days before.':
    'המפתח הזה בתוקף עד {day}. תקבלו מ-Vellora הודעה {days} ימים לפני כן.',
  'This key can do everything in your HeyGen account. Vellora needs only five scopes.':
    'המפתח הזה יכול לעשות הכול בחשבון שלכם ב-HeyGen. ל-Vellora מספיקות חמש הרשאות.',
  "Vellora could not keep the key in this computer's password store, so nothing was kept. Try again.":
    'Vellora לא הצליחה לשמור את המפתח במאגר הסיסמאות של המחשב, ולכן לא נשמר כלום. נסו שוב.',
  'Vellora cannot keep a HeyGen key on this computer.': 'Vellora לא יכולה לשמור מפתח של HeyGen במחשב הזה.',

  // Signing in and out
  'You did not allow the sign-in, so Vellora did not sign in. Sign in again when you are ready.':
    'לא אישרתם את ההתחברות, ולכן Vellora לא התחברה. התחברו שוב כשתרצו.',
  'The sign-in page could not finish the sign-in. Try again.':
    'דף ההתחברות לא הצליח לסיים את ההתחברות. נסו שוב.',
  'The browser did not come back to Vellora in time. Sign in again when you are ready.':
    'הדפדפן לא חזר ל-Vellora בזמן. התחברו שוב כשתרצו.',
  'Vellora could not open your browser to sign in to {name}. Check that this computer has a default web browser, then try again.':
    'Vellora לא הצליחה לפתוח את הדפדפן כדי להתחבר ל-{name}. בדקו שיש במחשב דפדפן ברירת מחדל, ואז נסו שוב.',
  'Its answer was not one this version of Vellora can use.':
    'הגרסה הזו של Vellora לא יכולה להשתמש בתשובה שהתקבלה.',
  '{name} is added with a key from your {name} account. Use Add your {name} key.':
    'את {name} מוסיפים עם מפתח מהחשבון שלכם ב-{name}. לחצו על ״להוסיף את המפתח של {name}״.',
  'Vellora is still looking at your Tool Accounts. Try again in a moment.':
    'Vellora עדיין בודקת את חשבונות הכלים שלכם. נסו שוב עוד רגע.',
  'Vellora could not read your {name} sign-in on this computer.':
    'Vellora לא הצליחה לקרוא את ההתחברות שלכם ל-{name} במחשב הזה.',
  'Vellora could not sign you out of {name}: {words}': 'Vellora לא הצליחה לנתק אתכם מ-{name}: {words}',
  '{name} is busy. Try again in a minute.': '{name} עמוס. נסו שוב בעוד דקה.',
  '{name} has no room left on its disk. Try again later.':
    'לא נשאר מקום בדיסק של {name}. נסו שוב מאוחר יותר.',
  '{name} would not accept Vellora.': '{name} לא מקבל את Vellora.',
  'Something went wrong.': 'משהו השתבש.',

  // Balances
  'Vellora is not signed in to {name}, so it cannot see your balance. Sign in to {name}, then pick this Post up.':
    'Vellora לא מחוברת ל-{name}, ולכן היא לא רואה את היתרה שלכם. התחברו ל-{name}, ואז קחו את הפוסט.',
  'Vellora is not signed in to {name}, which this Post needs. Sign in to {name}, then pick this Post up.':
    'Vellora לא מחוברת ל-{name}, והפוסט הזה צריך אותו. התחברו ל-{name}, ואז קחו את הפוסט.',
  'Your {name} sign-in has ended. Sign in to {name} again.': 'ההתחברות שלכם ל-{name} פגה. התחברו שוב.',
  'Vellora could not read your {name} balance just now. Try again in a moment.':
    'Vellora לא הצליחה לקרוא כרגע את היתרה שלכם ב-{name}. נסו שוב עוד רגע.',
  'Vellora has no HeyGen key on this computer, so it cannot see your HeyGen API balance. Add your HeyGen key on Connections, then pick this Post up.':
    'אין במחשב הזה מפתח של HeyGen, ולכן Vellora לא רואה את יתרת ה-API שלכם. הוסיפו את המפתח במסך החיבורים, ואז קחו את הפוסט.',
  'Your HeyGen key has expired. Add a new HeyGen key on Connections.':
    'פג התוקף של מפתח HeyGen שלכם. הוסיפו מפתח חדש במסך החיבורים.',
  'HeyGen is not accepting your HeyGen key. Add a new HeyGen key on Connections.':
    'HeyGen לא מקבל את המפתח שלכם. הוסיפו מפתח חדש במסך החיבורים.',
  'Vellora could not read your HeyGen API balance just now (the top-up page is {page}). Try again in a moment.':
    'Vellora לא הצליחה לקרוא כרגע את יתרת ה-API שלכם ב-HeyGen (דף הטעינה הוא \u2066{page}\u2069). נסו שוב עוד רגע.',

  'Canva could not make these pictures ({said}), so they were made the free Built-in way.':
    'Canva לא הצליח ליצור את התמונות האלה ({said}), ולכן הן נוצרו בדרך המובנית, בחינם.',

  // A presenter video
  'Vellora could not reach HeyGen.': 'Vellora לא הצליחה להגיע ל-HeyGen.',
  'HeyGen did not accept the HeyGen key.': 'HeyGen לא קיבל את המפתח.',
  'HeyGen is too busy just now.': 'HeyGen עמוס מדי כרגע.',
  'HeyGen had a problem answering.': 'ל-HeyGen הייתה תקלה בתשובה.',
  'HeyGen would not do that.': 'HeyGen סירב לעשות את זה.',
  'HeyGen answered in a way Vellora could not read.': 'Vellora לא הצליחה לקרוא את התשובה של HeyGen.',
  'HeyGen has the video in line': 'הסרטון מחכה בתור ב-HeyGen',
  'The video is paid for. Retry step collects it.': 'על הסרטון כבר שולם. נסו את השלב שוב כדי לקבל אותו.',
  'HeyGen no longer has the video that was paid for.': 'הסרטון שכבר שולם עליו לא נמצא יותר ב-HeyGen.',
  'HeyGen is making the video': 'HeyGen יוצר את הסרטון',
  'HeyGen could not make the video: {said}': 'HeyGen לא הצליח ליצור את הסרטון: \u2068{said}\u2069',
  'HeyGen would not make the video ({said})': 'HeyGen סירב ליצור את הסרטון (\u2068{said}\u2069)',
  '{call} answered {status}.': 'התשובה על \u2066{call}\u2069 הייתה \u2066{status}\u2069.',
  'HeyGen says the video is ready but gave no address for it.':
    'לפי HeyGen הסרטון מוכן, אבל לא נמסרה כתובת שלו.',
  'HeyGen did not answer when Vellora asked it to make the video, so the video may have been started. Press Retry step: Vellora asks again in a way that cannot make it twice.':
    'HeyGen לא ענה כש-Vellora ביקשה את הסרטון, וייתכן שהיצירה כבר התחילה. נסו שוב את השלב: Vellora תבקש שוב בדרך שלא יכולה ליצור אותו פעמיים.',
  'An earlier try asked HeyGen to make the video and Vellora never heard its answer, and that was too long ago for HeyGen to say which video it was. Look at your videos in HeyGen before making it again.':
    'ניסיון קודם ביקש מ-HeyGen את הסרטון ולא קיבל תשובה, ועבר יותר מדי זמן כדי ש-HeyGen יגיד איזה סרטון זה היה. בדקו את הסרטונים שלכם ב-HeyGen לפני שתיצרו אותו שוב.',

  // The HeyGen key
  'Paste your HeyGen key.': 'הדביקו את המפתח של HeyGen.',
  'That is too long to be a HeyGen key. Paste only the key.':
    'זה ארוך מדי בשביל מפתח של HeyGen. הדביקו רק את המפתח.',
  'A HeyGen key has no spaces in it. Paste only the key.': 'במפתח של HeyGen אין רווחים. הדביקו רק את המפתח.',
  "HeyGen's answer about the key had no details in it.": 'בתשובה של HeyGen על המפתח לא היו פרטים.',
  "HeyGen's answer about the key did not list its scopes.": 'בתשובה של HeyGen על המפתח לא היו ההרשאות שלו.',
  'there is no HeyGen key on this computer': 'אין במחשב הזה מפתח של HeyGen',
  'HeyGen is not accepting the HeyGen key on this computer': 'HeyGen לא מקבל את המפתח שבמחשב הזה',
  '{step} needs HeyGen, but ': 'השלב ״{step}״ צריך את HeyGen, אבל ',
  '{sentence}. Add a new HeyGen key on Connections: making carries on by itself.':
    '{sentence}. הוסיפו מפתח חדש של HeyGen במסך החיבורים, והיצירה תמשיך לבד.',
  'HeyGen did not accept this key. Copy the whole key from HeyGen again, or make a new one.':
    'HeyGen לא קיבל את המפתח הזה. העתיקו שוב את כל המפתח מ-HeyGen, או צרו מפתח חדש.',
  'Vellora could not reach HeyGen to check the key. Try again in a moment.':
    'Vellora לא הצליחה להגיע ל-HeyGen כדי לבדוק את המפתח. נסו שוב עוד רגע.',
  "Vellora could not read HeyGen's answer about the key, so the key was not added. Try again in a moment.":
    'Vellora לא הצליחה לקרוא את התשובה של HeyGen על המפתח, ולכן המפתח לא נוסף. נסו שוב עוד רגע.',
  'This key does not allow {missing}. Make a new key in HeyGen that allows {scopesWords}, and paste that one.':
    'למפתח הזה חסרות הרשאות: {missing}. צרו ב-HeyGen מפתח חדש עם ההרשאות {scopesWords}, והדביקו אותו.',
  today: 'היום',
  tomorrow: 'מחר',
  'in {days} days': { by: 'days', when: { '2': 'בעוד יומיים' }, other: 'בעוד {days} ימים' },
  'Your HeyGen key expires {inDays}. Make a new key in HeyGen and use Change key on Connections before then, or Posts that use HeyGen will wait.':
    'התוקף של מפתח HeyGen שלכם נגמר {inDays}. צרו מפתח חדש ב-HeyGen והחליפו אותו במסך החיבורים לפני כן, אחרת פוסטים שצריכים את HeyGen יחכו.',

  // Tool Accounts
  '{given} is not a Tool Account. The Tool Accounts are {known}.':
    '{given} אינו חשבון כלי. חשבונות הכלים הם {known}.',
  "{toolName} isn't letting Vellora in right now": '{toolName} לא נותן ל-Vellora להתחבר כרגע',
  'Steps that would use {toolName} are made the free Built-in way, and your Posts carry on.':
    'שלבים שצריכים את {toolName} ייווצרו בדרך המובנית, בחינם, והפוסטים שלכם ימשיכו.',

  // Signing in, and calls that fail
  'sign in to {name}': 'להתחבר ל{name}',
  'sign in': 'להתחבר',
  'finish signing in': 'לסיים את ההתחברות',
  "Vellora could not reach {name}. Check this computer's internet connection, then try again.":
    'Vellora לא הצליחה להגיע אל {name}. בדקו את החיבור של המחשב לאינטרנט ונסו שוב.',
  "{name}'s {what} is not an address.": 'אי אפשר לפתוח את {what} מ{name}: זו לא כתובת.',
  "{name}'s {what} is not an https address ({shown}), and Vellora does not use plain http.":
    'Vellora לא פתחה את {what} מ{name} (\u2066{shown}\u2069), כי היא פותחת רק כתובות https.',
  'MCP address': 'כתובת ה-MCP',
  'token endpoint': 'כתובת החידוש של ההתחברות',
  'address for the narration': 'הכתובת של הקריינות',
  'address for the music': 'הכתובת של המוזיקה',
  'address for the video': 'הכתובת של הסרטון',
  'address for the plate': 'הכתובת של התמונה',
  'address for the picture': 'הכתובת של התמונה',
  'Try again; if it keeps happening, update Vellora.': 'נסו שוב, ואם זה חוזר, עדכנו את Vellora.',
  'Its sign-in page could not be found.': 'דף ההתחברות לא נמצא.',
  "The sign-in that answered was not {name}'s own, so Vellora stopped.":
    'דף ההתחברות שענה אינו של {name}, ולכן Vellora עצרה.',
  'Its sign-in is missing a safety check that Vellora needs.': 'בהתחברות חסרה בדיקת בטיחות ש-Vellora צריכה.',
  'Its sign-in pointed Vellora to an address that is not safe to use.':
    'ההתחברות הפנתה את Vellora לכתובת לא בטוחה.',
  '{name} has to fix its sign-in on its side; if this keeps happening, update Vellora.':
    'רק {name} יכול לתקן את זה. אם זה חוזר, עדכנו את Vellora.',
  'Vellora could not renew its sign-in to {name} just now. Try again in a moment.':
    'Vellora לא הצליחה לחדש עכשיו את ההתחברות ל{name}. נסו שוב עוד רגע.',
  "{name} did not accept Vellora's sign-in. Sign in to {name} again.":
    '{name} לא קיבל את ההתחברות של Vellora. התחברו אליו שוב.',
  "{name}'s answer to {call} was not JSON: {said}": 'Vellora לא יכולה לקרוא את התשובה של {name}.',
  "{name}'s answer from {call} was not JSON: {said}": 'Vellora לא יכולה לקרוא את התשובה של {name}.',
  "{name}'s answer from {call} was not a result.": 'Vellora לא יכולה לקרוא את התשובה של {name}.',
  '{name} ended its answer to {call} without answering it.': 'התשובה של {name} נקטעה באמצע.',
  '{name} could not run {call}: {said}': '{name} לא הצליח למלא את הבקשה של Vellora: \u2068{said}\u2069',
  '{name} refused {call}: {said}': '{name} סירב לבקשה של Vellora: \u2068{said}\u2069',
}
