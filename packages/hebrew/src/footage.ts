import type { WordTable } from '@vellora/records/core/words.ts'

/** Uploaded videos, Clips, lyrics, and the video of a Story. */
export const HEBREW_FOOTAGE: WordTable = {
  // A finished video that somebody uploads
  'Vellora takes a finished video as an MP4, MOV, M4V file. Export yours as an MP4 and choose it again.':
    'Vellora מקבלת סרטון מוכן כקובץ MP4,‏ MOV או M4V. ייצאו את הסרטון כקובץ MP4 ובחרו אותו שוב.',
  File: 'קובץ',
  Length: 'אורך',
  Picture: 'תמונה',
  '{picture}, upright': '\u2066{picture}\u2069, לאורך',
  Size: 'גודל',
  Sound: 'קול',
  'Vellora converted it so every platform plays it.': 'Vellora המירה אותו כדי שיתנגן בכל הרשתות.',
  'It was wide, so Vellora put it over a blurred copy of itself.':
    'הוא היה לרוחב, ולכן Vellora שמה מאחוריו עותק מטושטש שלו.',
  'It was square, so Vellora put it over a blurred copy of itself.':
    'הוא היה ריבועי, ולכן Vellora שמה מאחוריו עותק מטושטש שלו.',
  'It was tall but wider than 9:16, so Vellora put it over a blurred copy of itself.':
    'הוא היה לאורך אבל רחב מ-9:16, ולכן Vellora שמה מאחוריו עותק מטושטש שלו.',
  'It was taller than 9:16, so Vellora cropped a little from its top and bottom.':
    'הוא היה גבוה מ-9:16, ולכן Vellora חתכה קצת מלמעלה ומלמטה.',
  "This Pipeline's Recipe already has {steps} named {list}, which the steps for an uploaded video use for their own, so a video cannot be uploaded for this Post. Rename {which} in the Recipe, or make the Post from its steps.":
    {
      by: 'steps',
      when: {
        שלב: 'במתכון של מסלול התוכן הזה כבר יש שלב בשם {list}. השם הזה שמור להעלאת סרטון, ולכן אי אפשר להעלות סרטון לפוסט הזה. שנו לשלב את השם במתכון, או צרו את הפוסט מהשלבים שלו.',
      },
      other:
        'במתכון של מסלול התוכן הזה כבר יש שלבים בשם {list}. השמות האלה שמורים להעלאת סרטון, ולכן אי אפשר להעלות סרטון לפוסט הזה. שנו לשלבים את השמות במתכון, או צרו את הפוסט מהשלבים שלו.',
    },
  'a step': 'שלב',
  steps: 'שלבים',
  'that step': 'השלב הזה',
  'those steps': 'השלבים האלה',
  'A finished video has no plan or sources for Vellora to check.':
    'לסרטון מוכן אין תוכנית או מקורות ש-Vellora יכולה לבדוק.',
  'The captions in a finished video are yours: Vellora does not hold them to the words. Its loudness is checked with the video.':
    'הכתוביות בסרטון מוכן הן שלכם, ו-Vellora לא משווה אותן למילים. העוצמה נבדקת יחד עם הסרטון.',
  "The Pipeline's rules are held to the words the agent writes, as it writes them. Words you change yourself are yours.":
    'המילים שהסוכן כותב עומדות בכללים של מסלול התוכן כבר כשהוא כותב אותן. מילים שאתם משנים הן שלכם.',
  'A finished video has no brief for the agent to review its frames against.':
    'לסרטון מוכן אין בקשה שהסוכן יכול להשוות אליה.',
  'A plan that does not work stops the making before this, so nothing is left to check.':
    'תוכנית שלא עובדת עוצרת את היצירה עוד לפני כן, ולכן לא נשאר מה לבדוק.',
  'The words on the screen come from the plan itself, so Vellora does not compare them again. The loudness is checked with the video.':
    'המילים על המסך באות מהתוכנית עצמה, ולכן Vellora לא משווה אותן שוב. העוצמה נבדקת יחד עם הסרטון.',
  "The agent does not look at this video's frames.": 'הסוכן לא מסתכל על התמונות של הסרטון הזה.',

  // A note on a video that does not read
  'The note on the video is not an object.': 'הפרטים של הסרטון לא נשמרו כמו שצריך.',
  'The video has no name.': 'לסרטון אין שם.',
  "The video's length is not a number of seconds above 0.": 'אורך הסרטון אינו מספר שניות תקין.',
  "The video's size is not a number of bytes.": 'גודל הסרטון אינו מספר בייטים.',
  "The video's picture size is not a width and a height.": 'לא כתובים הרוחב והגובה של הסרטון.',
  'The note on the video does not say whether it has sound.': 'לא כתוב אם יש בסרטון קול.',
  'The moment of the first cover is not a number of seconds.': 'הרגע של תמונת השער הראשונה אינו מספר שניות.',
  'The note on the video says it was fitted from a shape that is not wide, square, tall or taller than 9:16.':
    'לא ברור מאיזו צורה הסרטון הותאם.',
  'The note on the video says its sound was converted, but not with a yes.':
    'לא ברור אם הקול של הסרטון הומר.',

  // Clips
  'Funny chaos': 'בלגן מצחיק',
  Reaction: 'תגובה',
  Fail: 'פאדיחה',
  Roleplay: 'משחק תפקידים',
  'Nobody approved this Clip within 24 hours, so it was let go.':
    'אף אחד לא אישר את הקליפ הזה תוך 24 שעות, ולכן הוא שוחרר.',
  'A Clip Post waits 24 hours for approval.': 'פוסט של קליפ מחכה לאישור 24 שעות.',
  "Stacked: the Creator's camera on top, from Snipwell's box":
    'זה מעל זה: המצלמה של היוצר למעלה, לפי הסימון של Snipwell',
  "Stacked: the Creator's camera on top, found by Vellora":
    'זה מעל זה: המצלמה של היוצר למעלה, כמו ש-Vellora מצאה אותה',
  'Fitted: no camera found, so the whole video sits over a blurred copy':
    'מותאם: לא נמצאה מצלמה, ולכן כל הסרטון מופיע על רקע עותק מטושטש',
  'A Clip is footage Snipwell cut out of a stream, so there is no plan or sources for Vellora to check.':
    'קליפ הוא קטע שנחתך משידור, ולכן אין תוכנית או מקורות ש-Vellora יכולה לבדוק.',
  'The subtitles are burned in from what was said, so Vellora does not hold them to a script. The loudness of the sound is checked with the video.':
    'הכתוביות נכתבו ממה שנאמר, ולכן Vellora לא משווה אותן לתסריט. עוצמת הקול נבדקת יחד עם הסרטון.',
  'A Clip has no brief for the agent to review its frames against.':
    'לקליפ אין בקשה שהסוכן יכול להשוות אליה.',
  'A link makes this X post cost $0.20 instead of $0.015.':
    'קישור מייקר את הפוסט הזה ב-X: ‏$0.20 במקום $0.015.',

  // Lyrics and performance footage
  'The lyrics have no words.': 'אין מילים בשיר.',
  'The sound {song} is only {seconds} s long, which is too short for the song of a Post.':
    'הקובץ \u2068{song}\u2069 נמשך רק {seconds} שניות, וזה קצר מדי לשיר של פוסט.',
  'The sound {song} is longer than {hours} hours, which is too long for the song of a Post.':
    'הקובץ \u2068{song}\u2069 נמשך יותר מ-{hours} שעות, וזה ארוך מדי לשיר של פוסט.',
  'The lyrics have no sung line in them.': 'במילות השיר אין אף שורה ששרים.',
  "The lyrics have {count} lines; a song's lyrics have at most 300.":
    'במילות השיר יש {count} שורות. אפשר עד 300.',
  'Line {number} is {length} characters; a lyric line has at most 200.':
    'בשורה {number} יש {length} תווים. אפשר עד 200 בשורה.',
  "The lyrics have {count} words; a song's lyrics have at most 3000.":
    'במילות השיר יש {count} מילים. אפשר עד 3000.',
  'The transcriber heard {matched} of the {countable} words of the lyrics ({percent}%), and the timings need at least {needed}%. Check that the lyrics belong to this song, or link a recording with clearer singing.':
    'נשמעו רק {matched} מתוך {countable} המילים של השיר ({percent}%), וצריך {needed}% לפחות. בדקו שאלה המילים של השיר הזה, או קשרו הקלטה שבה השירה ברורה יותר.',
  'The performance footage has no video file to use (mp4, mov, m4v, webm, mkv, avi, 3gp, mts, m2ts files count).':
    'בצילומי ההופעה אין קובץ סרטון שאפשר להשתמש בו (mp4,‏ mov,‏ m4v,‏ webm,‏ mkv,‏ avi,‏ 3gp,‏ mts או m2ts).',

  // Kinetic Reels and Stories
  "A Kinetic Reel's plan is its beat sheet, which is held to its line and to the music's beat when the Reel is drawn.":
    'בריל קינטי התוכנית היא סדר הפעימות. היא מושווית לשורה ולקצב של המוזיקה כבר כשמציירים את הריל.',
  "The agent does not look at a Kinetic Reel's frames: its words, colours and moves come from Vellora's own design.":
    'הסוכן לא מסתכל על תמונות מריל קינטי: המילים, הצבעים והתנועות באים מהעיצוב של Vellora.',
  'Frame and video': 'התמונה והסרטון',
  'The frame and the video are there, as they were made': 'התמונה והסרטון נמצאים, כמו שנוצרו',
  'The finished Story': 'הסטורי המוכן',
  "Right size, frame rate and length (3 to 60 s), no black frames, a JPEG frame under the platforms' limit":
    'הגודל, הקצב והאורך נכונים (3 עד 60 שנ׳), שום דבר לא שחור, ותמונת JPEG שעומדת במגבלה של הרשתות',
  'Words on the Story': 'המילים על הסטורי',
  "The Pipeline's rules hold for the words on the Story (words to avoid, quote memory)":
    'המילים על הסטורי עומדות בכללים של מסלול התוכן (מילים שנמנעים מהן, ציטוטים שלא חוזרים)',
  'The agent looked at frames of the Story against the brief':
    'הסוכן הסתכל על תמונות מהסטורי והשווה אותן למה שביקשתם',
  'This Recipe has no Checks for pictures.': 'במתכון הזה אין בדיקות לתמונות.',

  // The numbers that an uploaded video is held to
  'The measured numbers are not an object.': 'המספרים שהסרטון נבדק לפיהם אינם אובייקט.',
  'a loudness in LUFS below 0': 'עוצמה ב-LUFS, קטנה מ-0',
  'a number of LU above 0': 'מספר LU גדול מ-0',
  'a true peak in dB': 'שיא ב-dB',

  // Songs that take turns
  "The song's lyrics are too short to make a clip from. Delete this Post and make a new one, and Vellora makes it from another of the Pipeline's songs. To use this song again, put its whole lyrics in its lyrics file in the Library.":
    'מילות השיר קצרות מכדי ליצור מהן קליפ. מחקו את הפוסט הזה וצרו חדש, ו-Vellora תיצור אותו משיר אחר של מסלול התוכן. כדי להשתמש שוב בשיר הזה, שמרו את כל המילים שלו בקובץ המילים בספרייה.',
  "The song's lyrics are too short to make a clip from. Put the whole song's lyrics in its lyrics file in the Library, then delete this Post and make a new one.":
    'מילות השיר קצרות מכדי ליצור מהן קליפ. שמרו את כל מילות השיר בקובץ המילים בספרייה, ואז מחקו את הפוסט הזה וצרו חדש.',

  // What can be wrong with a Clip and how it was framed
  'The Clip is not an object.': 'הפרטים של הקליפ אינם אובייקט.',
  'The note on the framing is not an object.': 'הפרטים של המסגור אינם אובייקט.',
  'The Clip has no usable {key}.': 'ב-{key} של הקליפ יש בעיה.',
  'needs settings.action "{action}".': 'ב-settings.action צריך להיות ״{action}״.',
  'needs settings.loudness, a loudness in LUFS below 0.': 'חסר settings.loudness: עוצמה ב-LUFS, קטנה מ-0.',
  'needs settings.truePeak, a true peak in dB.': 'חסר settings.truePeak: השיא המותר של הקול ב-dB.',
  'needs settings.maxMegabytes, a number of megabytes above 0.':
    'חסר settings.maxMegabytes: מספר מגה-בייט גדול מ-0.',
  'The framing is not stacked or fitted.': 'לא כתוב אם המסגור הוא זה מעל זה או מותאם.',
  'The framing has no words.': 'למסגור אין מילים.',
  'The note on the framing does not say what picture it was made from.': 'לא כתוב מאיזו תמונה נעשה המסגור.',
  "The framing's camera is not a box.": 'המצלמה במסגור אינה תיבה.',
  "The framing's gameplay is not a box.": 'המשחק במסגור אינו תיבה.',
  "The framing's blurred part is not a box.": 'החלק המטושטש במסגור אינו תיבה.',
  'The note on the face finding is not a count of frames.': 'לא כתוב בכמה תמונות נמצאו פנים.',
  'The framing does not say how many lines of subtitles it has.': 'לא כתוב כמה שורות של כתוביות יש במסגור.',

  // What can be wrong with the plan of a lyric video
  'Line {number}': 'שורה {number}',
  'Line {number} {why}': 'שורה {number}: {why}',
  'Line {number} of the plan': 'שורה {number} בתוכנית',
  "The line plan's captions: {why}": 'הכיתובים בתוכנית השורות: {why}',
  'The part (lines {number} to {number2})': 'הקטע (שורות {number} עד {number2})',
  'The accent {given} is not one of {known}.': 'צבע ההדגשה הוא {given}, והוא צריך להיות אחד מאלה: {known}.',
  '{line} has the motion {given}, which is not one of {known}.':
    '{line}: התנועה היא {given}, והיא צריכה להיות אחת מאלה: {known}.',
  '{line} has the zone {given}, which is not one of {known}.':
    '{line}: המקום הוא {given}, והוא צריך להיות אחד מאלה: {known}.',
  'The youtube_description is {count} characters; at most {most}.':
    'בתיאור ל-YouTube יש {count} תווים, ומותר עד {most}.',
  'The youtube_description is not text of at most {most} characters.':
    'התיאור ל-YouTube אינו טקסט של עד {most} תווים.',
  'The part of the song, line {from} to line {to}, is not lines of the lyrics (1 to {last}).':
    'הקטע של השיר, שורה {from} עד שורה {to}, לא נמצא במילות השיר (1 עד {last}).',
  'The plan sets line {line}, which is not in the part (lines {from} to {to}).':
    'בתוכנית יש שורה {line}, והיא לא בקטע (שורות {from} עד {to}).',
  '{part} is sung until {sung} s, after the performance video ends at {end} s. Take lines sung before it ends.':
    '{part} מושר עד שנייה {sung}, וסרטון ההופעה נגמר בשנייה {end}. צריך שורות שמושרות לפני כן.',
  '{part} overlaps a part already made (lines {from} to {to}). Take another part of the song.':
    '{part} חופף לקטע שכבר נוצר (שורות {from} עד {to}). צריך קטע אחר של השיר.',
  '{part} is not one of the parts you may take. Take one of them as it is listed (for example lines {from} to {to}).':
    '{part} אינו אחד הקטעים שאפשר לבחור (למשל שורות {from} עד {to}).',
  'The clip would be {seconds} s; it must be at least {least} s. Take more lines.':
    'הקליפ יהיה {seconds} שניות, וצריך לפחות {least}. צריך עוד שורות.',
  'The clip would be {seconds} s; it must be at most {most} s. Take fewer lines.':
    'הקליפ יהיה {seconds} שניות, ומותר עד {most}. צריך פחות שורות.',
  '{line} is in the part but the plan sets no motion for it.': '{line}: היא בקטע, ובתוכנית אין לה תנועה.',
  '{line} is set more than once.': '{line}: היא מופיעה בתוכנית יותר מפעם אחת.',
  'has emphasis that is not a list of words.': 'emphasis אינו רשימה של מילים.',
  'stresses {count} words; at most {most}.': 'מודגשות בה {count} מילים, ומותר עד {most}.',
  'stresses "{word}", which is not a word of the line.': 'מודגשת בה ״{word}״, וזו לא מילה של השורה.',
  'The line plan has no title, caption and hashtags.': 'בתוכנית השורות חסרים כותרת, כיתוב והאשטאגים.',
  "The line plan's part of the song is not { from, to, start, end, seconds } with the clip starting before it ends.":
    'הקטע של השיר בתוכנית השורות אינו \u2066{ from, to, start, end, seconds }\u2069 שמתחיל לפני שהוא נגמר.',
  'The line plan has no lines.': 'בתוכנית השורות אין שורות.',
  '{line} is not { n, text, motion, zone, emphasis, start, end, words }.':
    '{line}: היא אינה \u2066{ n, text, motion, zone, emphasis, start, end, words }\u2069.',
  '{line} has a word that is not { word, start, end } inside the clip, in order.':
    '{line}: יש בה מילה שאינה \u2066{ word, start, end }\u2069 בתוך הקליפ, לפי הסדר.',
  'The {name} is missing.': 'חסר כאן: {name}.',
  'The {name} is {count} characters; at most {most}.':
    'טקסט ארוך מדי ({name}): {count} תווים, ומותר עד {most}.',
  'The hashtags are not a list of at most {most}.': 'ההאשטאגים אינם רשימה של עד {most}.',
  'The hashtag {given} is empty or has a space in it.': 'ההאשטאג {given} ריק, או שיש בו רווח.',
  'Write {least} to {most} lines (there are {count}).': 'צריך {least} עד {most} שורות (יש {count}).',
  '{who} has no text.': '{who}: אין בה טקסט.',
  '{line} is {count} characters; at most {most}, so it can be read while it is up.':
    '{line}: יש בה {count} תווים, ומותר עד {most} כדי שיספיקו לקרוא אותה.',
  '{line} stresses {word}, which it does not have.': '{line}: מודגשת בה המילה {word}, שאין בה.',

  // What can be wrong with the settings of a lyric video
  'needs settings.clip as { minSeconds, maxSeconds }, the shortest and longest clip in seconds, the longest not shorter than the shortest.':
    'חסר settings.clip:‏ \u2066{ minSeconds, maxSeconds }\u2069, האורך הקצר והארוך ביותר של הקליפ בשניות.',
  'needs settings.action "{action}" (it has {given}).':
    'ב-settings.action צריך להיות ״{action}״ (עכשיו: {given}).',
  'needs settings.loudness, in LUFS below 0, such as -14 (it has {given}).':
    'ב-settings.loudness צריכה להיות עוצמה ב-LUFS קטנה מ-0, כמו \u2066-14\u2069 (עכשיו: {given}).',
  'needs settings.maxTruePeak, in dB at or below 0, such as -1 (it has {given}).':
    'ב-settings.maxTruePeak צריך להיות שיא ב-dB,‏ 0 או פחות, כמו \u2066-1\u2069 (עכשיו: {given}).',
  'needs settings.look, how the type is set.': 'חסר settings.look: איך האותיות נראות.',
  'has lyricMotion {given}, which is not "line_plan" or "own_line".':
    'lyricMotion הוא {given}, והוא צריך להיות ״line_plan״ או ״own_line״.',
  'needs settings.inputs.{key}, the path of the {name} it reads.':
    'חסר settings.inputs.{key}: הנתיב של קובץ שהשלב קורא.',
  'has inputs.{key} "{path}", which it does not read (it reads {known}).':
    'inputs.{key} הוא ״{path}״, והשלב לא קורא אותו (הוא קורא {known}).',
  'has the input "{key}", which the render does not take.': 'יש כאן קובץ ״{key}״, שהשלב הזה לא מכיר.',
  'needs {key}.{known}, a whole number above 0 (it has {given}).':
    'ב-{key}.{known} צריך להיות מספר שלם גדול מ-0 (עכשיו: {given}).',
  'has look.minSize {given}, bigger than look.size {size}.':
    'look.minSize הוא {given}, גדול מ-look.size ({size}).',
  'needs look.lineHeight between 0.8 and 2 (it has {given}).':
    'look.lineHeight צריך להיות בין 0.8 ל-2 (עכשיו: {given}).',
  'needs look.safeX, the pixels kept clear at the sides (it has {given}).':
    'ב-look.safeX צריך להיות מספר הפיקסלים הפנויים בצדדים (עכשיו: {given}).',
  'has the look "{key}", which the lyric render does not take.': 'יש כאן look.{key}, שהשלב הזה לא מכיר.',
  'has look.safeX, which leaves no room for any type across the picture.':
    'look.safeX לא משאיר מקום לאותיות לרוחב התמונה.',
  'needs look.zones.{key}, its centre as a share of the height above 0 and below 1 (it has {given}).':
    'ב-look.zones.{key} צריך להיות המרכז שלו כחלק מהגובה, בין 0 ל-1 (עכשיו: {given}).',
  'needs settings.{key}, a whole number above 0 (it has {given}).':
    'ב-settings.{key} צריך להיות מספר שלם גדול מ-0 (עכשיו: {given}).',
  'has settings.words {given}; the only one there is is "own".':
    'settings.words הוא {given}, ואפשר רק ״own״.',
  "reads nothing: the song, the lyrics and the footage come from the Pipeline's Linked assets.":
    'השלב לא צריך לקרוא קבצים: השיר, המילים והצילומים באים מהקבצים שמקושרים למסלול התוכן.',
  'has settings.heardAtLeast {given}, which is not a share of the words above 0 and up to 1.':
    'settings.heardAtLeast הוא {given}, והוא צריך להיות חלק מהמילים, מעל 0 ועד 1.',
  'The lyric timings are not { seconds, lines } with at least one line.': 'בתזמון של מילות השיר אין אף שורה.',
  'Line {number} is not { n: {number2}, text, words } with at least one word.':
    'בשורה {number} של תזמון מילות השיר אין אף מילה.',
  'has a word that is not { word, start, end, heard }.':
    'יש בה מילה שאינה \u2066{ word, start, end, heard }\u2069.',
  "Line {number}'s word {word} is at {start} to {end} s, which goes back in time or past the song's end at {length} s.":
    'המילה {word} בשורה {number} היא בשניות {start} עד {end}, לפני המילה שלפניה או אחרי הסוף של השיר ({length}).',

  // What can be wrong with the edit plan of a talking clip. A person reads it when the agent failed at it twice
  'What Vellora kept {fault}.': 'הפרטים של העריכה לא נשמרו כמו שצריך.',
  'Nobody speaks in the clip.': 'אף אחד לא מדבר בקליפ.',
  'keep is not a list.': 'keep אינו רשימה.',
  'cut {number}': 'חיתוך {number}',
  'Topic {number}': 'נושא {number}',
  'Other part {number}': 'קטע נוסף {number}',
  'Spelling fix {number}': 'תיקון כתיב {number}',
  'The clip is {most} seconds or shorter, so keep must be all of it, from word 0 to word {last}.':
    'הקליפ הוא {most} שניות או פחות, ולכן צריך להשאיר את כולו, ממילה 0 עד מילה {last}.',
  '{cut} has no reason: why must be one of {known}.': '{cut}: חסרה סיבה, אחת מאלה: {known}.',
  '{cut} is not inside the kept part.': '{cut}: הוא לא בתוך הקטע שנשאר.',
  'Two cuts overlap.': 'שני חיתוכים חופפים.',
  'The cuts leave no words.': 'החיתוכים לא משאירים מילים.',
  'The kept part is {seconds} seconds once cut; it must be {least} to {most}.':
    'אחרי החיתוכים נשארות {seconds} שניות, וצריך {least} עד {most}.',
  'Your cuts take {seconds} s of it.': 'החיתוכים מורידים {seconds} שניות.',
  'Keep to word {word} (about {seconds} s once cut), or cut less.':
    'צריך להשאיר עד מילה {word} (בערך {seconds} שניות), או לחתוך פחות.',
  'Start the kept part earlier, or cut less.': 'צריך להתחיל מוקדם יותר, או לחתוך פחות.',
  'End the kept part at word {word} (about {seconds} s once cut), on a finished thought.':
    'צריך לסיים במילה {word} (בערך {seconds} שניות), בסוף של מחשבה.',
  'Key word {given} is not a kept word.': 'מילת המפתח {given} לא נמצאת בקטע שנשאר.',
  'Key word {given} is named twice.': 'מילת המפתח {given} מופיעה פעמיים.',
  'There are {count} key words; at most {most} (one for every {words} kept words).':
    'יש {count} מילות מפתח, ומותר עד {most} (אחת לכל {words} מילים).',
  '{topic} is not on a kept word.': '{topic}: הוא לא על מילה בקטע שנשאר.',
  "{topic}'s icon {given} is not one of the 3D icons.": '{topic}: ‏{given} אינו אחד מסמלי התלת-ממד.',
  '{topic} must say what it shows in 1 to {most} letters.':
    '{topic}: צריך לכתוב מה רואים בו, עד {most} אותיות.',
  'The hook must be 1 to {most} words.': 'בפתיחה צריכות להיות 1 עד {most} מילים.',
  '{part} is {seconds} seconds; it must be {least} to {most}.':
    '{part}: הוא {seconds} שניות, וצריך {least} עד {most}.',
  '{part} overlaps another part.': '{part}: הוא חופף לקטע אחר.',
  'There are {count} other parts; at most {most}.': 'יש {count} קטעים נוספים, ומותר עד {most}.',
  '{fix} is not on a word of the clip.': '{fix}: הוא לא על מילה של הקליפ.',
  "{fix} must be the word's right spelling, at most {most} words.":
    '{fix}: צריך את הכתיב הנכון, עד {most} מילים.',
  '{part} is not a from and to word of the clip.': '{part}: חסרות המילה הראשונה והאחרונה שלו בקליפ.',
  '{part} starts after it ends.': '{part}: הוא מתחיל אחרי שהוא נגמר.',
  '{key} is not a list.': '{key} אינו רשימה.',
  'Snap into reels {fault}.': 'הבקשה לפיצול לרילים לא הגיעה כמו שצריך.',
  'The answer to Snap into reels is not a list of Posts.': 'בתשובה לפיצול לרילים אין רשימה של פוסטים.',
  "The answer to Snap into reels has a Post that is not a part's.":
    'בתשובה לפיצול לרילים יש פוסט שלא שייך לאף קטע.',
  'The part a Post was snapped from is not a stretch of words of a Post.':
    'הקטע שממנו נוצר הפוסט אינו רצף של מילים.',
  'keep must be exactly the part this Post is made from, from word {from} to word {to}.':
    'צריך להשאיר בדיוק את הקטע של הפוסט הזה, ממילה {from} עד מילה {to}.',
  "more must be [], this Post is already one of the clip's other parts.":
    'הפוסט הזה הוא כבר אחד הקטעים הנוספים של הקליפ, ולכן אין לו קטעים נוספים.',
}
