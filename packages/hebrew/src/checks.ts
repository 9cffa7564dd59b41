import type { WordTable } from '@vellora/records/core/words.ts'

/**
 * What the Checks find, and where. Quotes keep straight marks, and sizes and levels are set apart from left to right:
 * a sentence is shown only when all other words in it are Hebrew.
 */
export const HEBREW_CHECKS: WordTable = {
  // The Checks
  'Plan and sources': 'התוכנית והמקורות',
  'The finished video': 'הסרטון המוכן',
  'Sound and captions': 'הקול והכתוביות',
  Rules: 'הכללים',
  'Agent review': 'הבדיקה של הסוכן',
  'The plan fits the audio and every source exists': 'התוכנית מתאימה לקול, וכל הקבצים נמצאים',
  'Right size, frame rate and length, has sound, no black frames or long stills':
    'הגודל, הקצב והאורך נכונים, יש קול, ושום דבר לא שחור או תקוע',
  "Right loudness, every word on screen while it's said, captions in the safe area":
    'העוצמה נכונה, כל מילה על המסך בזמן שהיא נאמרת, והכתוביות באזור הבטוח',
  "The Pipeline's rules and the platforms' limits hold (words to avoid, quote memory, title length)":
    'הפוסט עומד בכללים של מסלול התוכן ובמגבלות של הרשתות (מילים שנמנעים מהן, ציטוטים שלא חוזרים, אורך הכותרת)',
  'The agent reviewed sample frames against the brief':
    'הסוכן הסתכל על תמונות מהסרטון והשווה אותן למה שביקשתם',
  'Pictures and sources': 'התמונות והמקורות',
  'Every picture is there, as it was made': 'כל התמונות נמצאות, כמו שנוצרו',
  'The pictures': 'התמונות',
  "Right shape and size, a JPEG under the platforms' limit":
    'הצורה והגודל נכונים, קובץ JPEG שעומד במגבלה של הרשתות',
  'Words on the pictures': 'המילים על התמונות',
  'Words inside the safe area and big enough to read': 'המילים באזור הבטוח, וגדולות מספיק כדי לקרוא',
  "The Pipeline's rules hold for the words on the pictures and the caption (words to avoid, quote memory)":
    'המילים על התמונות והכיתוב עומדים בכללים של מסלול התוכן (מילים שנמנעים מהן, ציטוטים שלא חוזרים)',
  'The agent looked at every picture against the brief, and at the order of a carousel':
    'הסוכן הסתכל על כל תמונה והשווה אותה למה שביקשתם, ובדק את הסדר כשיש כמה תמונות',
  "A Lyric motion Post's plan is its line plan, which is held to the song's lines and the clip's length when it is made.":
    'בפוסט של מילים בתנועה נבדקת תוכנית השורות. היא מושווית לשורות השיר ולאורך הקליפ כבר כשיוצרים אותה.',
  "The agent does not look at a Lyric motion Post's frames yet: its lines are drawn from Vellora's own closed list of motions.":
    'הסוכן עוד לא מסתכל על תמונות מפוסט של מילים בתנועה: התנועות של השורות באות מרשימה קבועה של Vellora.',
  "A promo's plan is its scene plan, which is held to the voice and to what fits the frame when it is made.":
    'בסרטון פרומו נבדקת תוכנית הסצנות. היא מושווית לקול ולמה שנכנס במסך כבר כשיוצרים אותה.',
  "The agent does not look at a promo's frames yet: its scenes are drawn from Vellora's own closed list of animations.":
    'הסוכן עוד לא מסתכל על תמונות מסרטון פרומו: האנימציות של הסצנות באות מרשימה קבועה של Vellora.',
  'Free steps': 'השלבים שבחינם',
  'This Check did not run.': 'הבדיקה הזאת לא בוצעה.',
  'Worth knowing: {problem}': 'כדאי לדעת: {problem}',
  '1 more problem.': 'ועוד בעיה אחת.',
  '{left} more problems.': { one: 'ועוד בעיה אחת.', other: 'ועוד {left} בעיות.' },
  'The agent saw something wrong here.': 'הסוכן ראה כאן משהו לא תקין.',
  'This Check found something wrong here.': 'הבדיקה הזאת מצאה כאן משהו לא תקין.',

  // Where something is
  '{sentence} in {place}.': '{sentence} ב{place}.',
  '{names} and {more} more': '{names} ועוד {more}',
  '{from}–{to} s': '{from}–{to} שנ׳',
  '{start}–{end} s': '{start}–{end} שנ׳',
  'shot {number}': 'שוט {number}',
  'picture {number}': 'תמונה {number}',
  'line {number}': 'שורה {number}',
  'slide {number}': 'שקופית {number}',
  'shots {first} and {second}': 'שוטים {first} ו{second}',
  'pictures {first} and {second}': 'תמונות {first} ו{second}',
  'lines {first} and {second}': 'שורות {first} ו{second}',
  'slides {first} and {second}': 'שקופיות {first} ו{second}',
  '"{word}" at {seconds}': '״{word}״ ב{seconds}',
  '"{word}" is heard as "{heardWord}" ({seconds})': '״{word}״ נשמע כמו ״{heardWord}״ ({seconds})',
  '"{word}" is said but not shown ({seconds})': '״{word}״ נאמר ולא מופיע ({seconds})',
  '"{word}" is shown but not heard ({seconds})': '״{word}״ מופיע ולא נשמע ({seconds})',
  '"{word}" is shown where the script has "{scriptWord}" ({seconds})':
    '״{word}״ מופיע במקום ״{scriptWord}״ שבתסריט ({seconds})',
  '"{word}" of the script is not shown': '״{word}״ מהתסריט לא מופיע',
  '"{word}" is shown but is not in the script ({seconds})': '״{word}״ מופיע ולא נמצא בתסריט ({seconds})',

  // The plan
  'The picture ends {seconds} before the last word is said; it should go on {min} to {max} s after it.':
    'התמונה נגמרת {seconds} לפני שנאמרת המילה האחרונה. היא צריכה להימשך {min} עד {max} שנ׳ אחריה.',
  'The picture ends {seconds} after the last word; it should end {min} to {max} s after it.':
    'התמונה נגמרת {seconds} אחרי המילה האחרונה. היא צריכה להיגמר {min} עד {max} שנ׳ אחריה.',
  'The shots average {average}; the average must be at least {least}.':
    'שוט נמשך בממוצע {average}. הממוצע צריך להיות {least} לפחות.',
  "Shot {shot}'s plate {name} is not in the plates folder.":
    'התמונה {name} של שוט {shot} לא נמצאת בתיקייה שלה.',
  "Shot {shot}'s depth map {name} is not in the plates folder.":
    'מפת העומק {name} של שוט {shot} לא נמצאת בתיקייה שלה.',
  "The shots are plain colours, because the Pipeline's Folders have no picture that Vellora can open. Add some as JPEG or PNG.":
    'השוטים הם צבע אחיד, כי בתיקיות של מסלול התוכן אין תמונה ש-Vellora יכולה לפתוח. הוסיפו תמונות כקובצי JPEG או PNG.',
  '{count} shots are shorter than {seconds}.': {
    one: 'שוט אחד קצר מ{seconds}.',
    two: 'שני שוטים קצרים מ{seconds}.',
    other: '{count} שוטים קצרים מ{seconds}.',
  },
  'The camera jumps back at {count} cuts: two shots in a row use the same painting after a camera move, so the move snaps back to where it began.':
    {
      one: 'המצלמה קופצת אחורה בחיתוך אחד: שני שוטים ברצף משתמשים באותה תמונה אחרי תנועת מצלמה, והתנועה חוזרת פתאום להתחלה.',
      two: 'המצלמה קופצת אחורה בשני חיתוכים: שני שוטים ברצף משתמשים באותה תמונה אחרי תנועת מצלמה, והתנועה חוזרת פתאום להתחלה.',
      other:
        'המצלמה קופצת אחורה ב-{count} חיתוכים: שני שוטים ברצף משתמשים באותה תמונה אחרי תנועת מצלמה, והתנועה חוזרת פתאום להתחלה.',
    },

  // The video
  'The video cannot be read.': 'אי אפשר לקרוא את הסרטון.',
  'The video cannot be read: {reason}': 'אי אפשר לקרוא את הסרטון: {reason}',
  "The video's length cannot be told.": 'אי אפשר לדעת מה אורך הסרטון.',
  'The video is {width}×{height}, not {rightWidth}×{rightHeight}.':
    'גודל הסרטון \u2066{width}×{height}\u2069 ולא \u2066{rightWidth}×{rightHeight}\u2069.',
  'The video is {width}×{height}, which is not upright 9:16.':
    'גודל הסרטון \u2066{width}×{height}\u2069, וזה לא סרטון לאורך (9:16).',
  'The video is {width}×{height}, narrower than the {minWidth} pixels a Post needs.':
    'גודל הסרטון \u2066{width}×{height}\u2069, והוא צר מ{minWidth} הפיקסלים שפוסט צריך.',
  'The video runs at {measured} frames a second, not {fps}.': 'בסרטון יש {measured} תמונות בשנייה ולא {fps}.',
  'The video runs at {fps} frames a second; a Post runs at {minFps} to {maxFps}.':
    'בסרטון יש {fps} תמונות בשנייה. בפוסט יש {minFps} עד {maxFps}.',
  'The video is {seconds} long; a Post runs from {min} to {max} s.':
    'אורך הסרטון {seconds}. פוסט נמשך {min} עד {max} שנ׳.',
  'The video is {seconds} long; a Story runs from {min} to {max} s.':
    'אורך הסרטון {seconds}. סטורי נמשך {min} עד {max} שנ׳.',
  'The picture goes black.': 'התמונה נעשית שחורה.',
  'The picture stands still for {seconds}; the most is {most}.':
    'התמונה עומדת במקום {seconds}. מותר עד {most}.',
  'The picture is blurred for {seconds} s.': 'התמונה מטושטשת במשך {seconds} שנ׳.',
  '{share}% of the video stands still; the most is {most}%.': '{share}% מהסרטון עומד במקום. מותר עד {most}%.',
  'The reel is {width} by {height} pixels; the Format is {formatWidth} by {formatHeight}.':
    'גודל הסרטון \u2066{width}×{height}\u2069 פיקסלים. הפורמט הוא \u2066{formatWidth}×{formatHeight}\u2069.',
  'The picture does not fill the 9:16 frame: it fills only from {from}% to {to}% of the way down, with bars or a blurred copy of it above and below.':
    'התמונה לא ממלאת את המסך (9:16). היא נמשכת רק מ-{from}% עד {to}% מהגובה, ומעליה ומתחתיה יש פסים או העתק מטושטש שלה.',
  'The picture does not fill the 9:16 frame: it fills only from {from}% to {to}% of the way across, with bars or a blurred copy of it at the sides.':
    'התמונה לא ממלאת את המסך (9:16). היא נמשכת רק מ-{from}% עד {to}% מהרוחב, ובצדדים יש פסים או העתק מטושטש שלה.',
  'The picture is plain (one colour, white or black, with nothing to see) for {total} s: {stretches}.':
    'התמונה ריקה (צבע אחד, לבן או שחור, ואין מה לראות) במשך {total} שנ׳: {stretches}.',
  '{share}% of the reel shows again shots it has already shown: {stretches}.':
    '{share}% מהסרטון הם שוטים שכבר הופיעו בו: {stretches}.',
  'The file is {size} MB; the most is {most} MB.':
    'גודל הקובץ \u2066{size} MB\u2069. מותר עד \u2066{most} MB\u2069.',
  'The video has no picture.': 'אין תמונה בסרטון.',
  "The video is not in the Story's folder.": 'הסרטון לא נמצא בתיקייה של הסטורי.',
  'The video is not the file that was made.': 'הסרטון אינו הקובץ שנוצר.',

  // The sound
  'The video has no sound.': 'אין קול בסרטון.',
  "The video's sound is silent.": 'הקול בסרטון שקט לגמרי.',
  'The loudness cannot be measured: the video cannot be read.':
    'אי אפשר למדוד את העוצמה, כי אי אפשר לקרוא את הסרטון.',
  'The video has no sound, so it has no loudness; it should be {loudness} LUFS, {tolerance} either way.':
    'אין קול בסרטון. העוצמה צריכה להיות \u2066{loudness} LUFS\u2069, עד {tolerance} לכל כיוון.',
  'The sound is silent; it should be {loudness} LUFS, {tolerance} either way.':
    'הקול שקט לגמרי. העוצמה צריכה להיות \u2066{loudness} LUFS\u2069, עד {tolerance} לכל כיוון.',
  'The sound is {measured} LUFS; it should be {loudness} LUFS, {tolerance} either way.':
    'עוצמת הקול \u2066{measured} LUFS\u2069. היא צריכה להיות \u2066{loudness} LUFS\u2069, עד {tolerance} לכל כיוון.',
  'The sound peaks at {peak} dB; it must stay under {most} dB.':
    'הקול מגיע עד \u2066{peak} dB\u2069. הוא צריך להישאר מתחת ל-\u2066{most} dB\u2069.',
  voice: 'קריינות',
  music: 'מוזיקה',
  'The {name} has no sound.': 'אין צליל ב{name}.',
  'Make the {name} again.': 'ליצור את ה{name} מחדש.',
  'The {what} cannot be opened (it may be damaged or cut short).':
    'אי אפשר לפתוח את ה{what} (אולי הקובץ פגום או נקטע).',
  'The {name} is silent all through.': 'ה{name} שקטה לכל אורכה.',
  'The {name} goes silent for {seconds} s.': 'ה{name} משתתקת ל-{seconds} שנ׳.',
  'The {name} is clipped: it hits full scale for {seconds} s.':
    'ה{name} חזקה מדי ונשמעת חתוכה במשך {seconds} שנ׳.',
  'Make the {name} again quieter, with its peaks under {peak} dB, so that nothing is cut off at the top.':
    'ליצור את ה{name} מחדש בעוצמה נמוכה יותר, עם שיאים מתחת ל-\u2066{peak} dB\u2069, כדי ששום דבר לא ייחתך.',
  'Make the voice again so that it reads every line, with no gap longer than {most} s.':
    'ליצור את הקריינות מחדש, כך שתקרא כל שורה בלי הפסקה של יותר מ-{most} שנ׳.',
  'Make the music again, or take another track, so that it plays all through.':
    'ליצור את המוזיקה מחדש או לבחור קטע אחר, כך שתתנגן לכל האורך.',

  // The cuts
  beat: 'פעימה',
  bar: 'תיבה',
  'The cut at {cut} s comes {off} s after its {mark} at {beat} s.':
    'החיתוך ב-{cut} שנ׳ בא {off} שנ׳ אחרי ה{mark} שלו, ב-{beat} שנ׳.',
  'The cut at {cut} s comes {off} s before its {mark} at {beat} s.':
    'החיתוך ב-{cut} שנ׳ בא {off} שנ׳ לפני ה{mark} שלו, ב-{beat} שנ׳.',
  'Move the cut onto the {mark} at {beat} s.': 'להזיז את החיתוך אל ה{mark} ב-{beat} שנ׳.',
  'Make the video again.': 'ליצור את הסרטון מחדש.',
  'Make the shot again where it is black, or cut straight from one shot to the next with no black between them.':
    'ליצור מחדש את השוט במקום שבו הוא שחור, או לחתוך ישר משוט לשוט בלי שחור ביניהם.',
  'Make the shot again with something moving in it, or cut sooner where nothing happens.':
    'ליצור את השוט מחדש עם משהו שזז בו, או לחתוך מוקדם יותר במקום שבו שום דבר לא קורה.',
  'Make the shot again in focus, or take sharper footage.':
    'ליצור את השוט מחדש בפוקוס, או לקחת צילום חד יותר.',

  // The words
  '{count} captions are outside the safe area.': {
    one: 'כתובית אחת מחוץ לאזור הבטוח.',
    two: 'שתי כתוביות מחוץ לאזור הבטוח.',
    other: '{count} כתוביות מחוץ לאזור הבטוח.',
  },
  '{count} spoken words are not on screen while they are said.': {
    one: 'מילה אחת לא על המסך בזמן שהיא נאמרת.',
    two: 'שתי מילים לא על המסך בזמן שהן נאמרות.',
    other: '{count} מילים לא על המסך בזמן שהן נאמרות.',
  },
  'No narration can be heard in the video, but its captions show {count} words.': {
    one: 'לא שומעים קריינות בסרטון, אבל בכתוביות יש מילה אחת.',
    two: 'לא שומעים קריינות בסרטון, אבל בכתוביות יש שתי מילים.',
    other: 'לא שומעים קריינות בסרטון, אבל בכתוביות יש {count} מילים.',
  },
  'The video shows no captions, but its narration says {count} words.': {
    one: 'אין כתוביות בסרטון, אבל בקריינות נאמרת מילה אחת.',
    two: 'אין כתוביות בסרטון, אבל בקריינות נאמרות שתי מילים.',
    other: 'אין כתוביות בסרטון, אבל בקריינות נאמרות {count} מילים.',
  },
  '{count} words are said while their captions are not on screen.': {
    one: 'מילה אחת נאמרת כשהכתובית שלה לא על המסך.',
    two: 'שתי מילים נאמרות כשהכתוביות שלהן לא על המסך.',
    other: '{count} מילים נאמרות כשהכתוביות שלהן לא על המסך.',
  },
  '{differ} of {of} words differ between the voice and the word cloud.':
    '{differ} מתוך {of} מילים שונות בין הקול לענן המילים.',
  '{differ} of {of} words differ between the script and the captions.':
    '{differ} מתוך {of} מילים שונות בין התסריט לכתוביות.',
  '{differ} of {of} words differ between the narration and the captions.':
    '{differ} מתוך {of} מילים שונות בין הקריינות לכתוביות.',
  'You sing "{words}" at {time} that your lyrics don\'t have':
    'ב{time} אתם שרים ״{words}״, וזה לא נמצא במילות השיר',

  // The pictures
  "{count} pictures are not in the pictures' folder.": {
    one: 'תמונה אחת לא נמצאת בתיקיית התמונות.',
    two: 'שתי תמונות לא נמצאות בתיקיית התמונות.',
    other: '{count} תמונות לא נמצאות בתיקיית התמונות.',
  },
  '{count} pictures are not the file that was made.': {
    one: 'תמונה אחת אינה הקובץ שנוצר.',
    two: 'שתי תמונות אינן הקבצים שנוצרו.',
    other: '{count} תמונות אינן הקבצים שנוצרו.',
  },
  '{count} pictures are not a JPEG.': {
    one: 'תמונה אחת אינה קובץ JPEG.',
    two: 'שתי תמונות אינן קובצי JPEG.',
    other: '{count} תמונות אינן קובצי JPEG.',
  },
  '{count} pictures are over {most} MB, the most the platforms take.': {
    one: 'תמונה אחת גדולה מ-\u2066{most} MB\u2069, הגודל המרבי ברשתות.',
    two: 'שתי תמונות גדולות מ-\u2066{most} MB\u2069, הגודל המרבי ברשתות.',
    other: '{count} תמונות גדולות מ-\u2066{most} MB\u2069, הגודל המרבי ברשתות.',
  },
  '{count} pictures are not {ratio}.': {
    one: 'היחס של תמונה אחת אינו {ratio}.',
    two: 'היחס של שתי תמונות אינו {ratio}.',
    other: 'היחס של {count} תמונות אינו {ratio}.',
  },
  '{count} pictures are not {size} pixels.': {
    one: 'הגודל של תמונה אחת אינו \u2066{size}\u2069 פיקסלים.',
    two: 'הגודל של שתי תמונות אינו \u2066{size}\u2069 פיקסלים.',
    other: 'הגודל של {count} תמונות אינו \u2066{size}\u2069 פיקסלים.',
  },
  '{count} lines of words are outside the safe area (x {left} to {right}, y {top} to {bottom}).': {
    one: 'שורת מילים אחת מחוץ לאזור הבטוח.',
    two: 'שתי שורות מילים מחוץ לאזור הבטוח.',
    other: '{count} שורות מילים מחוץ לאזור הבטוח.',
  },
  '{count} lines of words are set smaller than {most} pixels, too small to read on a phone.': {
    one: 'שורת מילים אחת קטנה מ{most} פיקסלים, וקשה לקרוא אותה בטלפון.',
    two: 'שתי שורות מילים קטנות מ{most} פיקסלים, וקשה לקרוא אותן בטלפון.',
    other: '{count} שורות מילים קטנות מ{most} פיקסלים, וקשה לקרוא אותן בטלפון.',
  },
  'The safe area (x {left} to {right}, y {top} to {bottom}) comes closer than {edge} pixels to an edge of the picture, where a platform crops or covers it.':
    'האזור הבטוח מגיע למרחק של פחות מ{edge} פיקסלים מקצה התמונה, ושם הרשתות חותכות או מכסות אותה.',

  // The rules
  'The title is {length} characters; a title must be under {most}.':
    'בכותרת יש {length} תווים. כותרת צריכה להיות קצרה מ{most}.',
  'The Post uses {words} the Pipeline avoids: {list}.': {
    by: 'words',
    when: { 'a word': 'יש בפוסט מילה שמסלול התוכן נמנע ממנה: {list}.' },
    other: 'יש בפוסט מילים שמסלול התוכן נמנע מהן: {list}.',
  },
  'The Post uses words the Pipeline avoids: {list}.': {
    one: 'יש בפוסט מילה שמסלול התוכן נמנע ממנה: {list}.',
    other: 'יש בפוסט מילים שמסלול התוכן נמנע מהן: {list}.',
  },
  'The quote "{quote}" was used in one of the Pipeline\'s last {quoteMemory} Posts.':
    'הציטוט ״{quote}״ כבר הופיע באחד מ{quoteMemory} הפוסטים האחרונים של מסלול התוכן.',
  'The Credit is missing: not every caption names {creator}.':
    'חסר קרדיט: השם {creator} לא מופיע בכל הכיתובים.',

  // The agent's look
  'A point of the look failed.': 'משהו במראה לא יצא כמו שצריך.',
  'The agent cannot review the video: it cannot be read.':
    'הסוכן לא יכול להסתכל על הסרטון, כי אי אפשר לקרוא אותו.',
  'The agent cannot review the pictures: one of them cannot be opened.':
    'הסוכן לא יכול להסתכל על התמונות, כי אחת מהן לא נפתחת.',

  // Held beside the video that the Member likes
  'The cuts are slower than in the video you like: a new shot about every {tried} s, against about {reading} s.':
    'החיתוכים איטיים יותר מבסרטון שאהבתם: שוט חדש כל {tried} שנ׳ בערך, לעומת {reading} שנ׳ בערך.',
  'The cuts are faster than in the video you like: a new shot about every {tried} s, against about {reading} s.':
    'החיתוכים מהירים יותר מבסרטון שאהבתם: שוט חדש כל {tried} שנ׳ בערך, לעומת {reading} שנ׳ בערך.',
  'Fewer cuts land on the beat than in the video you like: {tried}% of them, against {reading}%.':
    'פחות חיתוכים נופלים על הקצב מאשר בסרטון שאהבתם: {tried}% מהם, לעומת {reading}%.',
  'No steady beat could be heard in this video, as there is in the video you like.':
    'לא נשמע בסרטון הזה קצב קבוע, כמו בסרטון שאהבתם.',
  'This video is longer than the video you like.': 'הסרטון הזה ארוך יותר מהסרטון שאהבתם.',
  'This video is shorter than the video you like.': 'הסרטון הזה קצר יותר מהסרטון שאהבתם.',
  'The video you like plays part of it in slow motion; this video does not.':
    'חלק מהסרטון שאהבתם הוא בהילוך איטי, ובסרטון הזה אין הילוך איטי.',
  'The video you like zooms in or out; this video does not.': 'בסרטון שאהבתם יש זום, ובסרטון הזה אין.',

  // A Post that stopped before it paid
  'Some words are too long for their place on screen, so the Post was stopped before anything was paid for. Press Retry step to have them written again.':
    'יש מילים ארוכות מדי למקום שלהן על המסך, ולכן הפוסט נעצר לפני ששולם משהו. נסו את השלב שוב, והן ייכתבו מחדש.',
  'Some words would be cut off on screen, so the Post was stopped before anything was paid for. Press Retry step to have them written again.':
    'יש מילים שהיו נחתכות על המסך, ולכן הפוסט נעצר לפני ששולם משהו. נסו את השלב שוב, והן ייכתבו מחדש.',
  'Something in the Post runs past its end, so the Post was stopped before anything was paid for. Press Retry step to have it planned again.':
    'משהו בפוסט נמשך אחרי הסוף שלו, ולכן הפוסט נעצר לפני ששולם משהו. נסו את השלב שוב, והוא יתוכנן מחדש.',
  'One of your videos is too short for its shot, so the Post was stopped before anything was paid for. Link a longer video, then press Retry step.':
    'אחד הסרטונים שלכם קצר מדי לשוט שלו, ולכן הפוסט נעצר לפני ששולם משהו. קשרו סרטון ארוך יותר, ואז נסו את השלב שוב.',
  'The Post cannot be drawn as it was planned, so it was stopped before anything was paid for. Press Retry step to have it planned again.':
    'אי אפשר לצייר את הפוסט כמו שתוכנן, ולכן הוא נעצר לפני ששולם משהו. נסו את השלב שוב, והוא יתוכנן מחדש.',
  'The voice or music just made is silent where it should sound, so the Post was stopped before anything more was paid for. Press Retry step to make it again.':
    'הקול או המוזיקה שנוצרו עכשיו שקטים במקום שבו צריך לשמוע אותם, ולכן הפוסט נעצר לפני ששולם עוד משהו. נסו את השלב שוב, והם ייווצרו מחדש.',
  'The voice or music just made is too loud and distorted, so the Post was stopped before anything more was paid for. Press Retry step to make it again.':
    'הקול או המוזיקה שנוצרו עכשיו חזקים מדי ומעוותים, ולכן הפוסט נעצר לפני ששולם עוד משהו. נסו את השלב שוב, והם ייווצרו מחדש.',

  // Sending what was made
  'This Post already has {its}: {they} {was} sent while this computer was still making it.': {
    by: 'its',
    when: { 'its pictures': 'לפוסט הזה כבר יש תמונות: הן נשלחו בזמן שהמחשב הזה עוד יצר אותו.' },
    other: 'לפוסט הזה כבר יש סרטון: הוא נשלח בזמן שהמחשב הזה עוד יצר אותו.',
  },
  'This Post Expired before {its} {was} sent. A Post that is still being made at its Slot Expires.': {
    by: 'its',
    when: {
      'its pictures': 'הפוסט הזה פג לפני שהתמונות שלו נשלחו. פוסט שעדיין בהכנה כשמגיעה המשבצת שלו, פג.',
    },
    other: 'הפוסט הזה פג לפני שהסרטון שלו נשלח. פוסט שעדיין בהכנה כשמגיעה המשבצת שלו, פג.',
  },
  'This Post Failed, so {its} {was} not added to it.': {
    by: 'its',
    when: { 'its pictures': 'הפוסט הזה נכשל, ולכן התמונות שלו לא נוספו אליו.' },
    other: 'הפוסט הזה נכשל, ולכן הסרטון שלו לא נוסף אליו.',
  },
  'This Post was let go, so {its} {was} not added to it.': {
    by: 'its',
    when: { 'its pictures': 'הפוסט הזה שוחרר, ולכן התמונות שלו לא נוספו אליו.' },
    other: 'הפוסט הזה שוחרר, ולכן הסרטון שלו לא נוסף אליו.',
  },
  'This Post is not being made on this computer any more, so {its} {was} not added to it.': {
    by: 'its',
    when: { 'its pictures': 'הפוסט הזה כבר לא נוצר במחשב הזה, ולכן התמונות שלו לא נוספו אליו.' },
    other: 'הפוסט הזה כבר לא נוצר במחשב הזה, ולכן הסרטון שלו לא נוסף אליו.',
  },
  'Only the Maker of a Post can send {its}: the Post is being made by someone else.': {
    by: 'its',
    when: { 'its pictures': 'רק היוצר של פוסט יכול לשלוח את התמונות שלו, ואת הפוסט הזה יוצר מישהו אחר.' },
    other: 'רק היוצר של פוסט יכול לשלוח את הסרטון שלו, ואת הפוסט הזה יוצר מישהו אחר.',
  },
  "This Post's Slot came before {its} {was} sent, so it can no longer go out at it. A Post still being made at its Slot Expires.":
    {
      by: 'its',
      when: {
        'its pictures':
          'המשבצת של הפוסט הזה הגיעה לפני שהתמונות שלו נשלחו, ולכן הוא כבר לא יכול לצאת בה. פוסט שעדיין בהכנה כשמגיעה המשבצת שלו, פג.',
      },
      other:
        'המשבצת של הפוסט הזה הגיעה לפני שהסרטון שלו נשלח, ולכן הוא כבר לא יכול לצאת בה. פוסט שעדיין בהכנה כשמגיעה המשבצת שלו, פג.',
    },
  'The online service has a different Version of this Post than the one this computer made, so {these} {was} not added to it.':
    {
      by: 'these',
      when: {
        'these pictures':
          'בשירות המקוון יש גרסה אחרת של הפוסט מזו שהמחשב הזה יצר, ולכן התמונות האלה לא נוספו אליו.',
      },
      other: 'בשירות המקוון יש גרסה אחרת של הפוסט מזו שהמחשב הזה יצר, ולכן הסרטון הזה לא נוסף אליו.',
    },
  'This Post goes to no Channel, so scheduling it would publish nothing. Tick at least one Channel for it, then schedule it again.':
    'הפוסט הזה לא מתפרסם באף ערוץ, ולכן אין מה לתזמן. סמנו לו ערוץ אחד לפחות, ואז תזמנו אותו שוב.',
  'This Post goes to YouTube, and YouTube titles stop at {limit} characters. Untick YouTube for this Post, then schedule it again.':
    'הפוסט הזה מתפרסם ב-YouTube, וכותרת שם יכולה להגיע ל-{limit} תווים לכל היותר. הורידו את הסימון של YouTube בפוסט, ואז תזמנו אותו שוב.',

  // The cover
  "This Post's cover can't be changed now. Look at the Post again.":
    'אי אפשר לשנות עכשיו את תמונת השער של הפוסט. בדקו את הפוסט שוב.',
  "This Post was made again since you looked at it, so its cover can't be changed on this version. Look at the Post again.":
    'הפוסט נוצר מחדש מאז שהסתכלתם, ולכן אי אפשר לשנות את תמונת השער בגרסה הזאת. בדקו את הפוסט שוב.',
  'That frame is not there any more. Pick another, or upload a picture.':
    'התמונה הזאת מהסרטון כבר לא קיימת. בחרו אחרת, או העלו תמונה.',
  "This Post is published, so its cover can't be changed any more.":
    'הפוסט הזה פורסם, ולכן כבר אי אפשר לשנות את תמונת השער שלו.',
  "This Post is going out, so its cover can't be changed any more.":
    'הפוסט הזה מתפרסם עכשיו, ולכן כבר אי אפשר לשנות את תמונת השער שלו.',
  "This Post Failed, so its cover can't be changed.": 'הפוסט הזה נכשל, ולכן אי אפשר לשנות את תמונת השער שלו.',
  "This Post Expired, so its cover can't be changed.": 'הפוסט הזה פג, ולכן אי אפשר לשנות את תמונת השער שלו.',
  'That picture is empty. Pick another.': 'התמונה הזאת ריקה. בחרו אחרת.',
  'That is not a picture Vellora can use as a cover. Use a JPEG or a PNG.':
    'Vellora לא יכולה להשתמש בתמונה הזאת כתמונת שער. בחרו קובץ JPEG או PNG.',
  'That picture is larger than {megabytes} MB, which is the most YouTube takes of a cover. Pick a smaller one.':
    'התמונה הזאת גדולה מ-\u2066{megabytes} MB\u2069, הגודל המרבי של תמונת שער ב-YouTube. בחרו תמונה קטנה יותר.',
  'Instagram takes only a JPEG as a cover, and this Post goes to Instagram. Save that picture as a JPEG and pick it again.':
    'הפוסט הזה מתפרסם ב-Instagram, ושם תמונת שער היא רק קובץ JPEG. שמרו את התמונה כקובץ JPEG ובחרו אותה שוב.',

  // What can be wrong with what the Checks read
  'has caption_tolerance that is not an object such as { "different_words": 2, "missing_run": 3 }.':
    'caption_tolerance אינו אובייקט כמו \u2066{ "different_words": 2, "missing_run": 3 }\u2069.',
  'Caption {number}': 'כתובית {number}',
  'The captions file does not say whether the render drew captions: "drawn" is true or false.':
    'בקובץ הכתוביות לא כתוב אם צוירו כתוביות (״drawn״).',
  'The captions file has a "style" that is not "word_cloud".': 'הסגנון בקובץ הכתוביות אינו ״word_cloud״.',
  'The captions are not a list.': 'הכתוביות אינן רשימה.',
  '{caption} is not { "text": words, "start": seconds, "end": seconds, "x", "y", "w", "h": pixels }.':
    '{caption}: חסרים בה המילים, הזמנים או המקום.',
  '{caption} ({given}) has a time before the video starts, an end before its start or a box with a negative size.':
    '{caption} ({given}): הזמנים או המקום שלה לא אפשריים.',
  'The repairs are not a list.': 'התיקונים אינם רשימה.',
  'Repair {number} is not one Vellora reads.': 'Vellora לא יכולה לקרוא את תיקון {number}.',
  'needs {key} in its settings: the points the AI judges by, as { "id": "what the point holds the Post to" }.':
    'חסר {key} בהגדרות: הנקודות שה-AI בודק לפיהן.',
  'has contact_sheets that are not { TILE: [w, h], SHOTS_PER_SHEET, STRIP: [w, h], STRIP_COLS }, all whole numbers above 0.':
    'contact_sheets אינו \u2066{ TILE: [w, h], SHOTS_PER_SHEET, STRIP: [w, h], STRIP_COLS }\u2069, כולם מספרים שלמים גדולים מ-0.',
  'The look gave no answer for point {point}.': 'הסוכן לא ענה על הנקודה {point}.',
  'has {key} {given} in measured, which must be a whole number above 0.':
    '{key} ב-measured הוא {given}, וצריך מספר שלם גדול מ-0.',

  // What can be wrong with the style read from a video
  'The answer is not an object with the fields asked for.': 'בתשובה חסרים הפרטים שביקשו.',
  '{name} must be one of {known}.': '{name} צריך להיות אחד מאלה: {known}.',
  '{name} must be true or false.': '{name} צריך להיות true או false.',
  'colours must be a list of up to 3 colours as #rrggbb.':
    'colours צריך להיות רשימה של עד 3 צבעים בצורה #rrggbb.',
  'The colour {given} is not #rrggbb.': 'הצבע {given} אינו בצורה #rrggbb.',
  'colours has {count} colours; the most is {most}.': 'ב-colours יש {count} צבעים, ומותר עד {most}.',
  'sit must be a list of 1 to {most} of {known}.': 'sit צריך להיות רשימה של 1 עד {most} מתוך {known}.',
  'The place {given} is not one of {known}.': 'המקום {given} אינו אחד מאלה: {known}.',
  'The reading is not a reading of the version this Vellora knows.':
    'הסגנון של הסרטון נקרא בגרסה אחרת של Vellora.',
  'The reading has no measured numbers and look.': 'בסגנון של הסרטון חסרים המספרים והמראה.',
  "The reading's length is not a number of seconds from 0 to 180.": 'האורך של הסרטון אינו בין 0 ל-180 שניות.',
  'The reading has no cuts.': 'בסגנון של הסרטון חסרים החיתוכים.',
  "The reading's cuts are not a count, a number a second and shot lengths from the shortest to the longest.":
    'החיתוכים בסגנון של הסרטון פגומים.',
  'The reading says nothing of the beat.': 'בסגנון של הסרטון חסר הקצב.',
  "The reading's beat has no tempo, or a share of the cuts that is not from 0 to 1.":
    'הקצב בסגנון של הסרטון פגום.',
  "The reading's slow motion is not a share of the video and its stretches.":
    'ההילוך האיטי בסגנון של הסרטון פגום.',
  "The reading's zooms are not a count and their stretches.": 'הזומים בסגנון של הסרטון פגומים.',
  "The reading's zooms have a stretch that does not say whether it goes in or out.":
    'לאחד הזומים של הסרטון לא כתוב אם הוא פנימה או החוצה.',
  "The reading's zooms are not as many as it counts.": 'מספר הזומים של הסרטון לא נכון.',
  "The reading's slow motion": 'ההילוך האיטי של הסרטון',
  "The reading's zooms": 'הזומים של הסרטון',
  '{name} is not a list of at most {most} stretches.': '{name}: זו לא רשימה של עד {most} קטעים.',
  '{name} has a stretch that is not { from, to } in seconds inside the video.':
    '{name}: יש קטע שאינו \u2066{ from, to }\u2069 בשניות בתוך הסרטון.',
  "The reading's sound is not one of {known}.": 'הקול של הסרטון אינו אחד מאלה: {known}.',
  "The reading's colours are not up to 3 of #rrggbb.": 'הצבעים של הסרטון אינם עד 3 צבעים בצורה #rrggbb.',
  "The reading's words do not say where they sit.": 'לא כתוב איפה המילים עומדות בסרטון.',
  "The reading's words are not set in a size, look, font, arrival and kind of line it knows.":
    'המראה של המילים בסרטון לא מוכר.',
}
