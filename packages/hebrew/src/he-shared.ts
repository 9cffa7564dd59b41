import type { WordTable } from '@vellora/records/core/words.ts'
import { HEBREW_ACCOUNTS } from './shared/accounts.ts'
import { HEBREW_ADDONS } from './shared/addons.ts'
import { HEBREW_AI_TOOLS } from './shared/ai-tools.ts'
import { HEBREW_BLUEPRINT } from './shared/blueprint.ts'
import { HEBREW_CALENDAR } from './shared/calendar.ts'
import { HEBREW_CHANNELS } from './shared/channels.ts'
import { HEBREW_CHECK_STEPS } from './shared/checks.ts'
import { HEBREW_COSTS } from './shared/costs.ts'
import { HEBREW_DRAWN } from './shared/drawn.ts'
import { HEBREW_FOOTAGE } from './shared/footage.ts'
import { HEBREW_LAUNCH_FILM } from './shared/launch-film.ts'
import { HEBREW_LIBRARY } from './shared/library.ts'
import { HEBREW_MAKING } from './shared/making.ts'
import { HEBREW_NOTIFICATIONS } from './shared/notifications.ts'
import { HEBREW_PIPELINES } from './shared/pipelines.ts'
import { HEBREW_PLANNING } from './shared/planning.ts'
import { HEBREW_POSTS } from './shared/posts.ts'
import { HEBREW_RECIPES } from './shared/recipes.ts'
import { HEBREW_STATS } from './shared/stats.ts'
import { HEBREW_STEP_FAILURES } from './shared/step-failures.ts'
import { HEBREW_STEP_NOTES } from './shared/step-notes.ts'

/** What the shared records say on several screens. */
export const HEBREW_SHARED: WordTable = {
  ...HEBREW_ADDONS,
  ...HEBREW_LAUNCH_FILM,
  ...HEBREW_PLANNING,
  ...HEBREW_STATS,
  ...HEBREW_RECIPES,
  ...HEBREW_BLUEPRINT,
  ...HEBREW_CHECK_STEPS,
  ...HEBREW_DRAWN,
  ...HEBREW_PIPELINES,
  ...HEBREW_NOTIFICATIONS,
  ...HEBREW_LIBRARY,
  ...HEBREW_COSTS,
  ...HEBREW_CHANNELS,
  ...HEBREW_CALENDAR,
  ...HEBREW_ACCOUNTS,
  ...HEBREW_AI_TOOLS,
  ...HEBREW_FOOTAGE,
  ...HEBREW_MAKING,
  ...HEBREW_STEP_NOTES,
  ...HEBREW_STEP_FAILURES,
  ...HEBREW_POSTS,
  // Numbers and lists
  '{amount} {unit}': '\u2066{amount} {unit}\u2069',
  '{value} and {value2}': '{value} ו{value2}',
  '{count}st': '{count}',
  '{count}nd': '{count}',
  '{count}rd': '{count}',
  '{count}th': '{count}',

  // Sign-up
  'Use at least {USERNAME_MIN} characters.': 'השתמשו ב-{USERNAME_MIN} תווים לפחות.',
  'Use at most {USERNAME_MAX} characters.': 'השתמשו ב-{USERNAME_MAX} תווים לכל היותר.',
  'Use only {usernameCharacterWords}.': 'השתמשו רק ב{usernameCharacterWords}.',
  'letters, numbers, dots and underscores': 'אותיות באנגלית, מספרים, נקודות וקווים תחתונים',
  'Choose a username.': 'בחרו שם משתמש.',
  'Enter your email.': 'הקלידו את האימייל שלכם.',
  'That does not look like an email address.': 'זו לא נראית כתובת אימייל.',
  'Use at least {PASSWORD_MIN} characters.': 'השתמשו ב-{PASSWORD_MIN} תווים לפחות.',
  'Use at most {PASSWORD_MAX} characters.': 'השתמשו ב-{PASSWORD_MAX} תווים לכל היותר.',
  'Choose a password.': 'בחרו סיסמה.',
  'Paste your Invitation: the link in its email, or its code.':
    'הדביקו את ההזמנה: את הקישור שבאימייל, או את הקוד.',
  'This computer': 'המחשב הזה',

  // Profile
  'Use at most {DISPLAY_NAME_MAX} characters.': 'השתמשו ב-{DISPLAY_NAME_MAX} תווים לכל היותר.',
  "A name can't hold a line break or a character that does not show.":
    'בשם לא יכולים להיות מעבר שורה או תו שלא רואים.',
  'Type your name.': 'הקלידו את השם שלכם.',
  'Type your password, to show it is you.': 'הקלידו את הסיסמה, כדי שנדע שזה אתם.',
  'Choose a password you do not have yet.': 'בחרו סיסמה אחרת מזו שיש לכם עכשיו.',
  "The online service's answer does not say who the person is now.":
    'התשובה של השירות המקוון לא אומרת מי מחובר עכשיו.',

  // Photos and logos
  'A photo has to be a PNG, JPG or WebP picture. Pick one of those, or save the picture as one of them first.':
    'תמונת פרופיל צריכה להיות קובץ PNG, JPG או WebP. בחרו קובץ כזה, או שמרו קודם את התמונה באחד מהם.',
  'A logo has to be a PNG, JPG or SVG picture. Pick one of those, or save the picture as one of them first.':
    'לוגו צריך להיות קובץ PNG, JPG או SVG. בחרו קובץ כזה, או שמרו קודם את התמונה באחד מהם.',
  'That file is empty. Pick the picture again.': 'הקובץ ריק. בחרו את התמונה שוב.',
  'That file is {describeFileSize}, and a photo can be at most {describeFileSize2}. Pick a smaller file, or save the picture again at a smaller size.':
    'גודל הקובץ {describeFileSize}, ותמונת פרופיל יכולה להגיע ל-{describeFileSize2} לכל היותר. בחרו קובץ קטן יותר, או שמרו את התמונה שוב בגודל קטן יותר.',
  'That file is {describeFileSize}, and a logo can be at most {describeFileSize2}. Pick a smaller file, or save the picture again at a smaller size.':
    'גודל הקובץ {describeFileSize}, ולוגו יכול להגיע ל-{describeFileSize2} לכל היותר. בחרו קובץ קטן יותר, או שמרו את התמונה שוב בגודל קטן יותר.',
  'That picture is {width} by {height} pixels. A photo needs at least {USER_PHOTO_PICTURE_MIN_SIDE} by {USER_PHOTO_PICTURE_MIN_SIDE2} to stay sharp. Pick a bigger picture.':
    'גודל התמונה {width} על {height} פיקסלים. כדי שתמונת פרופיל תהיה חדה צריך לפחות {USER_PHOTO_PICTURE_MIN_SIDE} על {USER_PHOTO_PICTURE_MIN_SIDE2}. בחרו תמונה גדולה יותר.',
  'That picture is {width} by {height} pixels. A logo needs at least {PAGE_LOGO_SIDE_MIN} by {PAGE_LOGO_SIDE_MIN2} to stay sharp. Pick a bigger picture.':
    'גודל התמונה {width} על {height} פיקסלים. כדי שלוגו יהיה חד צריך לפחות {PAGE_LOGO_SIDE_MIN} על {PAGE_LOGO_SIDE_MIN2}. בחרו תמונה גדולה יותר.',
  'That picture is {width} by {height} pixels, more than Vellora can open. Save it again with no more than {USER_PHOTO_PICTURE_MAX_SIDE} pixels on a side.':
    'גודל התמונה {width} על {height} פיקסלים, יותר ממה ש-Vellora יכולה לפתוח. שמרו אותה שוב עם {USER_PHOTO_PICTURE_MAX_SIDE} פיקסלים לכל היותר בכל צד.',
  'That picture is {width} by {height} pixels, more than Vellora can open. Save it again with no more than {PAGE_LOGO_PICTURE_MAX_SIDE} pixels on a side, or as an SVG.':
    'גודל התמונה {width} על {height} פיקסלים, יותר ממה ש-Vellora יכולה לפתוח. שמרו אותה שוב עם {PAGE_LOGO_PICTURE_MAX_SIDE} פיקסלים לכל היותר בכל צד, או כקובץ SVG.',
  'Vellora could not make a square of that picture. Pick it again.':
    'Vellora לא הצליחה לחתוך את התמונה לריבוע. בחרו אותה שוב.',
  'A logo has to be square. Pick the picture again: Vellora crops it to a square from the middle.':
    'לוגו צריך להיות ריבועי. בחרו את התמונה שוב: Vellora חותכת ממנה ריבוע מהאמצע.',
  'Vellora could not open that picture. Pick another file, or save the picture again as a PNG.':
    'Vellora לא הצליחה לפתוח את התמונה. בחרו קובץ אחר, או שמרו את התמונה שוב כקובץ PNG.',

  // Pages
  "A Page's name can be at most {PAGE_NAME_MAX} characters.":
    'שם של עמוד יכול להגיע ל-{PAGE_NAME_MAX} תווים לכל היותר.',
  "A Page's name can't hold a line break or a character that does not show.":
    'בשם של עמוד לא יכולים להיות מעבר שורה או תו שלא רואים.',
  'Give the Page a name.': 'תנו לעמוד שם.',
  'Pick one of the colours.': 'בחרו אחד מהצבעים.',
  'First Pipeline': 'מסלול התוכן הראשון',

  // Answers of the online service that do not read
  "The online service's answer is not a Page's settings.": 'התשובה של השירות המקוון אינה הגדרות של עמוד.',
  'The online service answered with another Page than the one asked for.':
    'השירות המקוון השיב על עמוד אחר מזה שביקשנו.',
  'The Page has no name.': 'לעמוד אין שם.',
  'The Page has no colour.': 'לעמוד אין צבע.',
  'The Page has no time zone.': 'לעמוד אין אזור זמן.',
  'The Page has no time it was created.': 'לעמוד אין מועד יצירה.',
  'The Page does not say who created it.': 'לא כתוב מי יצר את העמוד.',
  "The answer does not list the Page's Managers.": 'התשובה לא מפרטת את מנהלי העמוד.',
  'Manager {value} of the Page is not a person this app can show.':
    'אי אפשר להציג את המנהל במקום {value} ברשימה של העמוד.',
  'The Page lists no Manager.': 'לעמוד אין אף מנהל.',
  "The Page's count of {key} is not a number.": 'הכמות של {key} בעמוד אינה מספר.',
  "The online service's answer is not a Page.": 'התשובה של השירות המקוון אינה עמוד.',
  'The online service answered with another Page than the one changed.':
    'השירות המקוון השיב על עמוד אחר מזה ששיניתם.',
  "The online service's answer does not say what the Page's name and colour are now.":
    'התשובה של השירות המקוון לא אומרת מה השם והצבע של העמוד עכשיו.',
  "The online service's answer does not list the person's Pages.":
    'התשובה של השירות המקוון לא מפרטת את העמודים שלכם.',
  "Page {value} in the online service's answer is not a Page with the person's access to it.":
    'בתשובה של השירות המקוון, העמוד במקום {value} אינו עמוד שיש לכם גישה אליו.',
  "The online service's answer is not a Pipeline.": 'התשובה של השירות המקוון אינה מסלול תוכן.',
  'The online service answered with a Pipeline of another Page than the one asked for.':
    'השירות המקוון השיב על מסלול תוכן של עמוד אחר מזה שביקשנו.',
  "The online service's answer does not say what the Pipeline is.":
    'התשובה של השירות המקוון לא אומרת מהו מסלול התוכן.',
  "The online service's answer does not list the Page's Channels.":
    'התשובה של השירות המקוון לא מפרטת את הערוצים של העמוד.',
  "Channel {value} in the online service's answer is not a Channel of this Page.":
    'בתשובה של השירות המקוון, הערוץ במקום {value} אינו ערוץ של העמוד הזה.',

  // Members
  'a Viewer': 'צופה',
  'an Editor': 'עורך',
  'a Manager': 'מנהל',
  'A Page always keeps at least one Manager. Make someone else Manager first{value}.':
    'לעמוד תמיד יש לפחות מנהל אחד. קודם מנו מישהו אחר למנהל{value}.',
  ', or delete the Page': ', או מחקו את העמוד',
  "The online service's answer does not list the Page's Members.":
    'התשובה של השירות המקוון לא מפרטת את חברי העמוד.',
  "The online service's answer is about another Page.": 'התשובה של השירות המקוון היא על עמוד אחר.',
  "The online service's answer does not name the Page.": 'בתשובה של השירות המקוון אין שם לעמוד.',
  "The online service's answer does not say who made the Page.":
    'התשובה של השירות המקוון לא אומרת מי יצר את העמוד.',
  "The online service's answer does not say what the person may do on the Page.":
    'התשובה של השירות המקוון לא אומרת מה מותר לכם לעשות בעמוד.',
  "Member {value} in the online service's answer is not a Member of the Page.":
    'בתשובה של השירות המקוון, האדם במקום {value} אינו חבר בעמוד.',
  "The online service's answer does not list the Page's Invitations.":
    'התשובה של השירות המקוון לא מפרטת את ההזמנות לעמוד.',
  "Invitation {value} in the online service's answer is not an Invitation to the Page.":
    'בתשובה של השירות המקוון, ההזמנה במקום {value} אינה הזמנה לעמוד.',
  "The online service's answer does not hold the Invitation.": 'בתשובה של השירות המקוון אין הזמנה.',
  "The online service's answer does not say whose access changed, and to what.":
    'התשובה של השירות המקוון לא אומרת של מי ההרשאה שהשתנתה, ולמה היא השתנתה.',
  "The online service's answer does not say how many Posts went back to Unclaimed.":
    'התשובה של השירות המקוון לא אומרת כמה פוסטים חזרו להיות פנויים.',
  "The online service's answer does not point out the person looking, exactly once.":
    'התשובה של השירות המקוון לא מסמנת אתכם ברשימה פעם אחת בדיוק.',
  "The online service's answer gives the person an access that is not the one the list shows them.":
    'התשובה של השירות המקוון נותנת לכם הרשאה אחרת מזו שברשימה.',
  "The online service's answer does not list the Invitations.":
    'התשובה של השירות המקוון לא מפרטת את ההזמנות.',
  "Invitation {value} in the online service's answer is not an Invitation to Vellora.":
    'בתשובה של השירות המקוון, ההזמנה במקום {value} אינה הזמנה ל-Vellora.',
  "The online service's answer is not the list of your phones.":
    'התשובה של השירות המקוון אינה רשימת הטלפונים שלכם.',
  "Phone {value} in the online service's list is not one this version of Vellora can read.":
    'הגרסה הזאת של Vellora לא יכולה לקרוא את הטלפון במקום {value} ברשימה.',
  "The online service's answer is not a code for your phone.":
    'התשובה של השירות המקוון אינה קוד לטלפון שלכם.',

  // AI Accounts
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
  '{value} is not an AI Account. The AI Accounts are {value2}.':
    '{value} אינו חשבון AI. חשבונות ה-AI הם {value2}.',
  'That is not a Model {name} offers.': '{name} לא מציע את המודל הזה.',
  'That is not an effort {name} offers.': '{name} לא מציע את רמת המאמץ הזאת.',
  'Pick a Model or an effort to keep.': 'בחרו מודל או רמת מאמץ.',

  // Computers
  "The online service's answer does not list the Page's Computers.":
    'התשובה של השירות המקוון לא מפרטת את המחשבים של העמוד.',
  "Computer {value} in the online service's answer is not a Computer of a Member of the Page.":
    'בתשובה של השירות המקוון, המחשב במקום {value} אינו של מישהו מחברי העמוד.',
  "The online service's answer points at more than one Computer as the person's own.":
    'התשובה של השירות המקוון מסמנת יותר ממחשב אחד בתור המחשב הזה.',
  "The online service's answer is not the list of your computers.":
    'התשובה של השירות המקוון אינה רשימת המחשבים שלכם.',
  '`ai` is not a list of AI Accounts.': '`ai` אינו רשימה של חשבונות AI.',
  '`tools` is not a list of Tool Accounts.': '`tools` אינו רשימה של חשבונות כלים.',
  'AI Account {value}': 'חשבון AI {value}',
  'Tool Account {value}': 'חשבון כלי {value}',
  '{where} is not {value}.': '{where} אינו {value}.',
  '{where} is not one of {value}.': '{where} אינו אחד מאלה: {value}.',
  '{where} names {account} twice.': '{where} חוזר על {account}.',
  '{where} names {tool} twice.': '{where} חוזר על {tool}.',
  '{where} ({account}) has a state Vellora does not know.': '{where} ({account}) במצב ש-Vellora לא מכירה.',
  '{where} ({tool}) has a state Vellora does not know.': '{where} ({tool}) במצב ש-Vellora לא מכירה.',
  '{where} ({account}) does not say whether it is the default.':
    '{where} ({account}) לא אומר אם הוא ברירת המחדל.',
  '{where} ({account}) has no Model that can be given to its CLI.':
    'ל{where} ({account}) אין מודל שאפשר למסור לתוכנה שלו.',
  '{where} ({account}) has no effort that can be given to its CLI.':
    'ל{where} ({account}) אין רמת מאמץ שאפשר למסור לתוכנה שלו.',
  '{where} ({account}) is not allowed and gives no reason.': '{where} ({account}) לא מורשה, ולא כתוב למה.',
  'The AI Accounts do not point at exactly one default.': 'בחשבונות ה-AI לא מסומנת בדיוק ברירת מחדל אחת.',

  // The online service's emails and browser pages
  '{title} · Vellora': '{title} · Vellora',
  'Your username or email': 'שם המשתמש או האימייל שלכם',
  'Send me a link': 'שלחו לי קישור',
  'Look at your email': 'בדקו את האימייל',
  'If that is somebody on Vellora, a link to choose a new password is on its way.':
    'אם יש חשבון כזה ב-Vellora, קישור לבחירת סיסמה חדשה כבר בדרך.',
  'Choose a new password': 'בחירת סיסמה חדשה',
  'New password': 'סיסמה חדשה',
  'Your password is changed': 'הסיסמה שלכם הוחלפה',
  'Sign in with it in Vellora.': 'התחברו איתה ל-Vellora.',
  'Your email is confirmed': 'האימייל שלכם אושר',
  'Go back to Vellora and sign in.': 'חזרו ל-Vellora והתחברו.',
  'This link does not work any more': 'הקישור הזה כבר לא עובד',
  'Ask for a new one.': 'בקשו קישור חדש.',
  "You're invited": 'הוזמנתם',
  'You are invited to join Vellora.': 'הוזמנתם להצטרף ל-Vellora.',
  '@{username} invited you to join {page} as {access}.':
    '⁦@{username}⁩ מזמין אתכם להצטרף לעמוד {page} בתור {access}.',
  'Open Vellora, choose Sign up and paste the address of this page as your Invitation.':
    'פתחו את Vellora, בחרו ״הרשמה״ והדביקו את הכתובת של הדף הזה בתור הזמנה.',
  'Open Vellora: the Invitation is in the bell.': 'פתחו את Vellora: ההזמנה מחכה בפעמון.',
  "You're invited to {page}": 'הוזמנתם לעמוד {page}',
  '@{username} invited you to join {page} as {access}.\n\nOpen Vellora: the Invitation is in the bell.':
    '⁦@{username}⁩ מזמין אתכם להצטרף לעמוד {page} בתור {access}.\n\nפתחו את Vellora: ההזמנה מחכה בפעמון.',
  '@{username} invited you to join {page} as {access}.\n\nOpen this link to go on:\n{link}':
    '⁦@{username}⁩ מזמין אתכם להצטרף לעמוד {page} בתור {access}.\n\nכדי להמשיך, פתחו את הקישור:\n{link}',
  "You're invited to Vellora": 'הוזמנתם ל-Vellora',
  'Open this link to go on:\n{link}': 'כדי להמשיך, פתחו את הקישור:\n{link}',
  'Confirm your email for Vellora': 'אישור האימייל שלכם ל-Vellora',
  'Hello {username},\n\nOpen this link to confirm your email:\n{link}\n\nIt works for 3 days.':
    'שלום {username},\n\nכדי לאשר את האימייל, פתחו את הקישור:\n{link}\n\nהוא עובד שלושה ימים.',
  'Choose a new password for Vellora': 'בחירת סיסמה חדשה ל-Vellora',
  'Hello {username},\n\nOpen this link to choose a new password:\n{link}\n\nIt works for an hour. If you did not ask for it, do nothing.':
    'שלום {username},\n\nכדי לבחור סיסמה חדשה, פתחו את הקישור:\n{link}\n\nהוא עובד שעה. אם לא ביקשתם אותו, אין צורך לעשות דבר.',
}
