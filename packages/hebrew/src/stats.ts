import type { WordTable } from '@vellora/records/core/words.ts'

/** The numbers of Posts. */
export const HEBREW_STATS: WordTable = {
  'Stats shows the last 7, 28 or 90 days, on all platforms or one.':
    'הנתונים מציגים את 7, 28 או 90 הימים האחרונים, בכל הרשתות או באחת.',
  'Stats has the tabs All, Feed and Stories.': 'בנתונים יש הלשוניות הכול, פיד וסטוריז.',
  'Last {days} days': '{days} הימים האחרונים',
  Period: 'תקופה',
  Platform: 'רשת',
  'All platforms': 'כל הרשתות',
  'Show all Pipelines': 'הצגת כל מסלולי התוכן',
  'Showing only {name}. Show all Pipelines': 'מוצג רק ״{name}״. הצגת כל מסלולי התוכן',
  'Updated just now': 'עודכן הרגע',
  'Updated {minutes} min ago': {
    by: 'minutes',
    when: { '1': 'עודכן לפני דקה', '2': 'עודכן לפני שתי דקות' },
    other: 'עודכן לפני {minutes} דק׳',
  },
  'Updated {hours} h ago': {
    by: 'hours',
    when: { '1': 'עודכן לפני שעה', '2': 'עודכן לפני שעתיים' },
    other: 'עודכן לפני {hours} שעות',
  },
  'Updated {count} days ago': {
    one: 'עודכן לפני יום',
    two: 'עודכן לפני יומיים',
    other: 'עודכן לפני {count} ימים',
  },
  "Views, likes, comments, shares, saves, watch time and followers are the platforms' own numbers. Engagement rate and Best times are worked out by Vellora from them, not given by YouTube, TikTok, Instagram or Facebook.":
    'צפיות, לייקים, תגובות, שיתופים, שמירות, זמן צפייה ועוקבים הם המספרים של הרשתות עצמן. את שיעור המעורבות ואת השעות הטובות Vellora מחשבת מהם, והם לא נמסרים על ידי YouTube, TikTok, Instagram או Facebook.',

  // The headline numbers
  'Headline numbers': 'המספרים העיקריים',
  'Opening Stats…': 'הנתונים נפתחים…',
  'The headline numbers did not open': 'המספרים העיקריים לא נפתחו',
  'The headline numbers did not update': 'המספרים העיקריים לא התעדכנו',
  'Compared with the {days} days before': 'בהשוואה ל-{days} הימים שלפני כן',
  'n/a': 'אין נתון',
  'not available': 'לא זמין',
  'not available. {why}': 'לא זמין. {why}',
  '{count} Stories published': { one: 'פורסם סטורי אחד', other: 'פורסמו {count} סטוריז' },
  follower: 'עוקב',
  followers: 'עוקבים',
  '{where} · {count} {viewers} now': '{where} · {count} {viewers} כעת',
  '{names} only. {rest}': '{names} בלבד. {rest}',
  'across {count} {channels}': 'ב-{count} {channels}',
  'on {platformName}': 'ב-{platformName}',
  'the period, platform, tab and Pipeline that were asked for': 'התקופה, הרשת, הלשונית ומסלול התוכן שביקשנו',
  'four numbers': 'ארבעה מספרים',
  'The answer is not the Stats of {what}.': 'התשובה אינה הנתונים של {what}.',
  Views: 'צפיות',
  'Engagement rate': 'שיעור מעורבות',
  'New followers': 'עוקבים חדשים',
  'Average watch time': 'זמן צפייה ממוצע',
  Replies: 'תשובות',
  Follows: 'עוקבים מהסטורי',

  // By Pipeline
  'Opening By Pipeline…': 'הנתונים לפי מסלול תוכן נפתחים…',
  'By Pipeline did not open': 'הנתונים לפי מסלול תוכן לא נפתחו',
  'By Pipeline did not update': 'הנתונים לפי מסלול תוכן לא התעדכנו',
  '{statsPostsEmptyLine} Show all Pipelines to go back.':
    '{statsPostsEmptyLine} כדי לחזור, הציגו את כל מסלולי התוכן.',
  "Views of each Pipeline's Stories.": 'הצפיות בסטוריז של כל מסלול תוכן.',
  "Engagement rate of each Pipeline's Posts.": 'שיעור המעורבות בפוסטים של כל מסלול תוכן.',
  'Press a Pipeline to see only its Stories.': 'לחצו על מסלול תוכן כדי לראות רק את הסטוריז שלו.',
  'Press a Pipeline to see only its Posts.': 'לחצו על מסלול תוכן כדי לראות רק את הפוסטים שלו.',
  'Press the Pipeline again to see all of them.': 'לחצו שוב על מסלול התוכן כדי לראות את כולם.',
  'Engagement rate not available': 'שיעור המעורבות לא זמין',
  '{share}% of Posts': '{share}% מהפוסטים',
  '{share}% of Stories': '{share}% מהסטוריז',
  'Best Post:': 'הפוסט המוביל:',
  "Doesn't post to {platformName}.": 'לא מפרסם ב-{platformName}.',
  "Times are on the Page's clock ({zone}).": 'השעות לפי השעון של העמוד ({zone}).',
  'No views read yet': 'עוד לא נקראו צפיות',
  ' · {rate} skipped': ' · {rate} דילגו',
  'the period, platform and tab that were asked for': 'התקופה, הרשת והלשונית שביקשנו',
  'Pipelines it can draw': 'מסלולי תוכן שאפשר להציג',
  'The answer is not the By Pipeline of {what}.': 'התשובה אינה הנתונים לפי מסלול תוכן של {what}.',

  // The Post table
  'Opening the Post table…': 'טבלת הפוסטים נפתחת…',
  'The Post table did not open': 'טבלת הפוסטים לא נפתחה',
  'The Post table did not update': 'טבלת הפוסטים לא התעדכנה',
  Posts: 'פוסטים',
  'Open the Post': 'פתיחת הפוסט',
  Likes: 'לייקים',
  Comments: 'תגובות',
  Shares: 'שיתופים',
  Saves: 'שמירות',
  'Watch time': 'זמן צפייה',
  'All numbers': 'כל המספרים',
  '{posts} ranked by {column}{order}': '{posts} לפי {column}{order}',
  ', lowest first': ', מהנמוך לגבוה',
  'No {posts}{pipeline} were published{platform} in the last {days} days.':
    'לא פורסמו {posts}{pipeline}{platform} ב-{days} הימים האחרונים.',
  ' of {pipelineName}': ' של ״{pipelineName}״',
  ' on {platform}': ' ב-{platform}',
  'Shared from a Reel': 'שיתוף של ריל',
  '{title} · Shared from a Reel': '\u200F\u2068{title}\u2069 · שיתוף של ריל',
  'Still counting': 'עדיין נספר',
  'Show the first {rows}': 'הצגת {rows} הראשונים',
  'Show all {rows} rows': 'הצגת כל {rows} השורות',

  // The export
  Export: 'ייצוא',
  'Exporting…': 'בייצוא…',
  'Export Stats': 'ייצוא הנתונים',
  'A report to read or print': 'דוח לקריאה או להדפסה',
  'Every number, to sort and add up': 'כל המספרים, למיון ולסיכום',
  'Stats saved': 'הנתונים נשמרו',
  'The Stats were not saved': 'הנתונים לא נשמרו',
  'save the Stats': 'לשמור את הנתונים',
  'Stats can be saved as a PDF or an Excel file.': 'אפשר לשמור את הנתונים כקובץ PDF או Excel.',
  'Those are not the Stats of a Page.': 'אלה אינם נתונים של עמוד.',
  '{pageName} Stats, last {days} days': 'נתוני {pageName}, {days} הימים האחרונים',
  'Made {date}': 'הופק: {date}',
  '{file} is in {folder}.': '{file} נמצא בתיקייה {folder}.',
  Summary: 'סיכום',
  Pipeline: 'מסלול תוכן',
  Format: 'פורמט',
  Number: 'נתון',
  Value: 'ערך',
  'Change (vs. before)': 'שינוי (לעומת התקופה הקודמת)',
  'What it is of': 'פירוט',
  'Best Post': 'הפוסט המוביל',
  'On each platform': 'בכל רשת',
  'Average watch time (seconds)': 'זמן צפייה ממוצע (שניות)',
  'Only the newest {rows} rows are listed.': 'מוצגות רק {rows} השורות החדשות ביותר.',
  'Views by platform': 'צפיות לפי רשת',
  'Views by Pipeline': 'צפיות לפי מסלול תוכן',
  'Most viewed Stories': 'הסטוריז הנצפים ביותר',
  'Most viewed Posts': 'הפוסטים הנצפים ביותר',

  // Best times
  'Opening Best times…': 'השעות הטובות נפתחות…',
  'Best times did not open': 'השעות הטובות לא נפתחו',
  '{platformName} Posts': 'פוסטים ב-{platformName}',
  '{kind} of this Pipeline': '{kind} של מסלול התוכן הזה',
  'this Page': 'העמוד הזה',
  'the period, platform and Pipeline that were asked for': 'התקופה, הרשת ומסלול התוכן שביקשנו',
  'a week of hours': 'שבוע של שעות',
  'The answer is not the Best times of {what}.': 'התשובה אינה השעות הטובות של {what}.',

  // Read after "the performance of": with the definite article.
  "this Pipeline's {kind}": 'ה{kind} של מסלול התוכן הזה',
  'your {kind}': 'ה{kind} שלכם',
  ' Your Slots are outlined.': ' המשבצות שלכם מסומנות במסגרת.',
  'No {posts} went out in the last {days} days, so there is nothing to show by hour yet.{slots}':
    'לא פורסמו {posts} ב-{days} הימים האחרונים, ולכן עוד אין מה להציג לפי שעה.{slots}',
  "How {posts} did, by the hour they went out on the Page's clock ({timeZone}). Empty squares had no Posts.":
    'הביצועים של {posts}, לפי שעת הפרסום בשעון העמוד ({timeZone}). בריבועים הריקים לא היו פוסטים.',
  'no Posts went out then.': 'לא פורסמו אז פוסטים.',
  'n/a. The {count} Posts that went out then have no Engagement rate yet.': {
    one: 'אין נתון. לפוסט שפורסם אז עוד אין שיעור מעורבות.',
    other: 'אין נתון. ל-{count} הפוסטים שפורסמו אז עוד אין שיעור מעורבות.',
  },
  'Engagement rate {rate}, from {posts}.': 'שיעור מעורבות {rate}, מתוך {posts}.',
  ' Best hour {rank} of {count}.': ' שעה טובה {rank} מתוך {count}.',
  ' {names} {verb} then.': ' ל-{names} {verb} בשעה הזאת.',
  'has a Slot': 'יש משבצת',
  'have Slots': 'יש משבצות',
  Lower: { by: 'sense', when: { card: 'למטה' }, other: 'נמוך' },
  'Higher Engagement rate': 'שיעור מעורבות גבוה',
  'Your Slots': 'המשבצות שלכם',
  'n/a: no Engagement rate yet': 'אין נתון: עוד אין שיעור מעורבות',
  'Best hours': 'השעות המובילות',
  'by Engagement rate': 'לפי שיעור מעורבות',
  'The best hours are numbered once a Post has an Engagement rate.':
    'השעות המובילות ימוספרו כשלפוסט יהיה שיעור מעורבות.',
  'Best hour {rank}': 'שעה טובה {rank}',
  ' · Your Slot: {slots}': ' · המשבצת שלכם: {slots}',

  // Lengths
  '{seconds}s': '{seconds} שנ׳',
  '{minutes}m {seconds}s': '{minutes}:{seconds} דק׳',

  // The table of Posts
  'Only Stories have this number.': 'הנתון הזה קיים רק בסטורי.',
  'a Page with a clock': 'עמוד עם אזור זמן',
  'Posts it can draw': 'פוסטים שאפשר להציג',
  'Posts of the tab that was asked for': 'פוסטים של הלשונית שביקשנו',
  'The answer is not the Post table of {what}.': 'התשובה אינה טבלת הפוסטים של {what}.',
  'Published under 3 days ago. Some platforms report numbers late, so these may still change.':
    'פורסם לפני פחות מ-3 ימים. חלק מהרשתות מדווחות באיחור, ולכן המספרים עוד יכולים להשתנות.',

  // The week
  '{count} views': { one: 'צפייה אחת', other: '{count} צפיות' },
  '{expired} Expired': { by: 'expired', when: { '1': 'אחד פג' }, other: '{expired} פגו' },
  '{failed} Failed': { by: 'failed', when: { '1': 'אחד נכשל' }, other: '{failed} נכשלו' },
  '{count} Posts published': {
    one: 'פורסם פוסט אחד',
    two: 'פורסמו שני פוסטים',
    other: 'פורסמו {count} פוסטים',
  },

  // The weekly summary
  'Nothing published': 'שום דבר לא התפרסם',

  // Why a number is not there
  'The first numbers come an hour after a Post goes out.': 'המספרים הראשונים מגיעים שעה אחרי שהפוסט מתפרסם.',
  'The platform does not tell this number.': 'הרשת לא מוסרת את הנתון הזה.',
  'X gives Vellora no numbers.': 'X לא מוסרת נתונים ל-Vellora.',
  "YouTube's numbers were deleted when it was disconnected.": 'הנתונים מ-YouTube נמחקו כשהערוץ נותק.',
  'Nobody has seen it yet.': 'עוד אף אחד לא צפה בו.',
  'Nothing went out in these days.': 'שום דבר לא התפרסם בימים האלה.',
  'Stories have no Engagement rate.': 'לסטורי אין שיעור מעורבות.',
  'Followers are counted for a whole Channel, not for one Pipeline.':
    'עוקבים נספרים לכל הערוץ, ולא למסלול תוכן אחד.',
  'No Channel is connected that counts followers.': 'לא מחובר אף ערוץ שסופר עוקבים.',
  'The other platforms do not tell how long people watch.': 'שאר הרשתות לא מוסרות כמה זמן אנשים צופים.',

  // The parts of the screen
  Stats: 'נתונים',
  'Post table': 'טבלת הפוסטים',
  'Best times': 'השעות הטובות',
  'By Pipeline': 'לפי מסלול תוכן',

  // Calls
  'read Stats': 'לקרוא את הנתונים',
  'Only a Member of the Page can read its Stats': 'רק חברי העמוד יכולים לקרוא את הנתונים שלו',
  'The online service sent something that is not the {name} of this Page: {problem}':
    'השירות המקוון שלח משהו שאינו הנתונים של העמוד הזה.',
}
