/*
 * Maps English interface text to its Hebrew wording: the names of recipes and their steps, two
 * button labels and the sentences that say what a step does. The English text is itself the key,
 * so an entry is found only by the same characters, down to the final full stop; the sentence
 * about listening to a video is therefore entered both with and without one. Keys starting with
 * "Recipe step · " give a short word its own entry, apart from the plain word. Most values are
 * plain strings, while the one for captions is an object that picks between two Hebrew words. Text
 * in braces, such as {name}, stands unchanged on both sides. The last entries are generated, one
 * per picture count, and spread in while the table is built; this works although the function
 * stands below the table, because function declarations are hoisted and this one reads no constant
 * of the module.
 */
import type { WordTable } from '@vellora/records/core/words.ts'

/** Example Recipes, and the names and descriptions of steps. */
export const HEBREW_RECIPE_STEPS: WordTable = {
  // Examples
  Raradevir: 'Raradevir',
  'Lyric motion over performance video': 'מילות שיר בתנועה על צילומי הופעה',
  'Motion design product promo': 'פרסומת למוצר בעיצוב תנועה',
  'Quote picture': 'תמונה עם ציטוט',
  'Swipe pictures': 'תמונות להחלקה',
  'Kinetic text': 'טקסט קינטי',
  'Talking to camera': 'מדברים למצלמה',
  'Own line over footage and a song': 'שורה משלכם על סרטונים ושיר',

  // Names of steps
  'Word timings': 'תזמון המילים',
  'Visual script': 'תסריט חזותי',
  'Lyric timings': 'תזמון מילות השיר',
  'Line plan': 'תוכנית השורות',
  'Scene plan': 'תוכנית הסצנות',
  'Beat sheet': 'סדר הפעימות',
  'Music and beat': 'מוזיקה וקצב',
  'Hear the track': 'האזנה למוזיקה',
  'Sound and render': 'קול והפקה',
  'Your line': 'השורה שלכם',
  'Your video': 'הסרטון שלכם',
  'What was said': 'מה נאמר',
  'AI step': 'שלב AI',
  'Clip words': 'המילים של הקליפ',
  'Edit plan': 'תוכנית העריכה',
  'Words for a video': 'מילים לסרטון',
  'Raradevir writing': 'כתיבה ל-Raradevir',
  'Own line': 'שורה משלכם',
  'Film plan': 'תוכנית הסרט',
  'ElevenLabs voice': 'קול של ElevenLabs',
  'ElevenLabs music': 'מוזיקה של ElevenLabs',
  'Higgsfield pictures': 'תמונות של Higgsfield',
  'Canva pictures': 'תמונות של Canva',
  'HeyGen presenter': 'מגיש של HeyGen',
  'Grok plates': 'תמונות של Grok',
  'Write a text': 'כתיבת טקסט',
  'Raradevir render': 'הפקת Raradevir',
  'Promo render': 'הפקת הפרסומת',
  'Kinetic music': 'מוזיקה לטקסט קינטי',
  'Kinetic render': 'הפקת הטקסט הקינטי',
  'Story video': 'סרטון לסטורי',
  'Chatterbox voice': 'קול של Chatterbox',
  'Remove background': 'הסרת הרקע',
  'Library scenes': 'סצנות מהספרייה',
  'Library music': 'מוזיקה מהספרייה',
  'Picture Reel': 'ריל מתמונות',
  'Upload pictures': 'העלאת התמונות',
  'Lyric render': 'הפקת מילות השיר',
  'Shop page': 'דף החנות',
  'Web page': 'דף אינטרנט',
  'Talking render': 'הפקת סרטון הדיבור',
  'Sound measures': 'מדידת הקול',
  'Picture measures': 'מדידת התמונה',
  'Your files': 'הקבצים שלכם',
  'Cut footage': 'צילומים חתוכים',
  'Checks for pictures': 'בדיקות לתמונות',
  'Clip Checks': 'בדיקות לקליפ',
  'Video Checks': 'בדיקות לסרטון',
  'Kinetic Checks': 'בדיקות לטקסט קינטי',
  'Film Checks': 'בדיקות לסרט',
  'Lyric Checks': 'בדיקות למילות השיר',
  'Promo Checks': 'בדיקות לפרסומת',

  // Names of steps whose word says something else elsewhere
  'Recipe step · Idea': 'רעיון',
  'Recipe step · Script': 'תסריט',
  'Recipe step · Voice': 'קול',
  'Recipe step · Plates': 'תמונות',
  'Recipe step · Layout': 'סידור התמונה',
  'Recipe step · Music': 'מוזיקה',
  'Recipe step · Render': 'הפקת הסרטון',
  'Recipe step · Checks': 'בדיקות',
  'Recipe step · Upload': 'העלאה',
  'Recipe step · Sources': 'חומרי גלם',
  'Recipe step · Brief': 'תקציר',
  'Recipe step · Quote': 'ציטוט',
  'Recipe step · Carousel': 'קרוסלה',
  'Recipe step · Pictures': 'תמונות',
  'Recipe step · Video': 'סרטון',
  'Recipe step · Screens': 'מסכים',
  'Recipe step · Plan': 'תכנון',
  'Recipe step · Build': 'בנייה',
  'Recipe step · Cut': 'חיתוך',
  'Recipe step · Words': 'מילים',
  'Recipe step · Captions': { by: 'sense', when: { tool: 'כתוביות' }, other: 'כיתובים' },
  'Recipe step · Copy': 'העתקה',
  'Recipe step · Track': 'קטע מוזיקה',
  'Recipe step · Clip': 'קליפ',
  'Recipe step · Framing': 'מסגור',
  'Recipe step · Drawing': 'ציור',

  // Their buttons, for screen readers
  'Edit {name}': 'עריכה של {name}',
  'Done with {name}': 'סיום העריכה של {name}',

  // What the steps of the Examples do
  'Chooses the lane, theme and mood of the Post, from the Idea list first':
    'בוחר את הסגנון, הנושא והאווירה של הפוסט, קודם מרשימת הרעיונות',
  'Writes the narration around one quote, with its title, caption and hashtags and the caption of every platform':
    'כותב את הקריינות סביב ציטוט אחד, עם כותרת, כיתוב והאשטאגים, וכיתוב לכל רשת',
  'Reads the narration aloud': 'מקריא את הטקסט',
  'Listens to the voice and writes each word with the seconds it starts and ends':
    'מקשיב לקול וכותב מתי מתחילה ונגמרת כל מילה',
  'Writes the film that plays behind the voice, shot by shot': 'כותב את הסרט שרץ מאחורי הקול, שוט אחרי שוט',
  "Paints one plate for each shot, from the visual script's list": 'מצייר תמונה לכל שוט, לפי התסריט החזותי',
  'Looks at the paintings and decides where each figure stands, how tall it is, where the living details go and where the caption sits':
    'מסתכל על הציורים ומחליט איפה עומדת כל דמות ומה הגובה שלה, איפה הפרטים שזזים ואיפה הכתוביות',
  'Composes the bed under the voice, or takes a track from the Music Folder when ElevenLabs cannot':
    'מלחין את המוזיקה שמתחת לקול, או לוקח קטע מתיקיית המוזיקה כש-ElevenLabs לא יכול',
  "Draws the picture with Hollowfern's Remotion code, puts the voice and music under it and takes the cover from it":
    'מצייר את הסרטון עם הקוד של Hollowfern ב-Remotion, מוסיף את הקול והמוזיקה ולוקח ממנו את תמונת השער',
  "Checks the finished video against Hollowfern's publisher checks, 1 to 5; a Check that fails sends the Post back to the step that caused it, twice at most":
    'בודק את הסרטון המוכן לפי בדיקות 1 עד 5 של Hollowfern. אם בדיקה נכשלת, הפוסט חוזר לשלב שגרם לזה, פעמיים לכל היותר',
  'Sends the video and its cover to the online service, and the plates to the Plates Folder; the Post waits for approval once the service has confirmed the files':
    'שולח את הסרטון ואת תמונת השער לשירות המקוון, ואת התמונות לתיקייה שלהן. הפוסט מחכה לאישור אחרי שהשירות קיבל את הקבצים',
  "Brings the song, its lyrics and a clip of performance footage from the Pipeline's Linked assets into the Post":
    'מביא לפוסט את השיר, את המילים שלו וקטע מצילומי ההופעה, מהקבצים שמקושרים למסלול התוכן',
  'Listens to the song and puts each supplied lyric word on the second it is sung':
    'מקשיב לשיר ומצמיד כל מילה לשנייה שבה היא מושרת',
  'Chooses the part of the song this Post is made of and how each of its lines moves':
    'בוחר מאיזה חלק של השיר נוצר הפוסט, ואיך זזה כל שורה',
  'Sets the lines as moving type over the footage with Remotion, puts the song under it and takes the cover from it':
    'מניע את השורות מעל הצילומים ב-Remotion, מוסיף את השיר ולוקח מהסרטון את תמונת השער',
  'Checks the finished video: its size, length and sound, that every lyric is on screen while it is sung, and its frames against the plan':
    'בודק את הסרטון המוכן: גודל, אורך וקול, שכל מילה על המסך בזמן שהיא מושרת, ושהתמונות מתאימות לתוכנית',
  'Sends the video and its cover to the online service; the Post waits for approval once the service has confirmed them':
    'שולח את הסרטון ואת תמונת השער לשירות המקוון. הפוסט מחכה לאישור אחרי שהשירות קיבל אותם',
  'Writes the brief: who the promo is for, what to say, and the mood, kind of product and colours it is made in':
    'כותב את התקציר: למי הפרסומת, מה לומר, ובאיזו אווירה, לאיזה סוג מוצר ובאילו צבעים',
  'Writes the narration, and the title, caption, hashtags and the caption of every platform of the Post':
    'כותב את הקריינות, ואת הכותרת, הכיתוב וההאשטאגים של הפוסט, עם כיתוב לכל רשת',
  'Plans the scenes of moving type and starts each where the voice says its word':
    'מתכנן את הסצנות של הטקסט הנע, וכל אחת מתחילה כשהקול אומר את המילה שלה',
  'Draws the scenes and captions with Remotion, puts the voice and music under them and takes the cover from the hook':
    'מצייר את הסצנות והכתוביות ב-Remotion, מוסיף את הקול והמוזיקה ולוקח את תמונת השער מהפתיחה',
  "Checks the finished video: its size, length and sound, and the script's words against the Pipeline's rules":
    'בודק את הסרטון המוכן: גודל, אורך וקול, ושמילות התסריט עומדות בכללים של מסלול התוכן',
  'Chooses the quote, who said it and how the picture is coloured, and writes the title, caption and hashtags of every platform':
    'בוחר את הציטוט, מי אמר אותו ואת צבעי התמונה, וכותב את הכותרת, הכיתוב וההאשטאגים לכל רשת',
  'Sets the quote large on a coloured 4:5 picture, in the serif Vellora ships, with a rule and the author under it, and keeps the words inside the safe area':
    'כותב את הציטוט בגדול על תמונה צבעונית ביחס 4:5, בגופן הסריפי של Vellora, עם קו ושם הכותב מתחתיו, ושומר את המילים באזור הבטוח',
  "Holds the picture to its shape, size and file limit, its words to the safe area and a size that reads, the words to the Pipeline's rules, and has the agent look at the picture and its words":
    'בודק את הצורה, הגודל והמשקל של התמונה, שהמילים באזור הבטוח, קריאות ועומדות בכללים של מסלול התוכן, והסוכן מסתכל על התמונה ועל המילים שלה',
  "When the Pipeline's music is on, makes the picture a Reel with a track of the Pipeline's Music Folder under it, which Instagram and Facebook publish in the picture's place; with the music off it does nothing":
    'כשהמוזיקה של מסלול התוכן פועלת, הופך את התמונה לריל עם קטע מתיקיית המוזיקה, ו-Instagram ו-Facebook מפרסמים אותו במקום התמונה. כשהמוזיקה כבויה, השלב לא עושה כלום',
  "Sends the picture, its Reel when it has one and the Checks' report to the online service, which checks it is a JPEG and keeps it with the Post's words; the Post waits for approval once the service has confirmed it":
    'שולח לשירות המקוון את התמונה, את הריל שלה אם יש, ואת דוח הבדיקות. השירות מוודא שזה קובץ JPEG ושומר אותו עם המילים של הפוסט. הפוסט מחכה לאישור אחרי שהשירות קיבל אותו',
  "Sets the words of every picture large on a coloured 4:5 picture, in the serif Vellora ships, with a rule under them, a point's number above it and the smaller words under the rule, and keeps the words inside the safe area":
    'כותב את המילים של כל תמונה בגדול על רקע צבעוני ביחס 4:5, בגופן הסריפי של Vellora, עם קו מתחתיהן, מספר הנקודה מעליהן והמילים הקטנות מתחת לקו, ושומר את המילים באזור הבטוח',
  "Holds the pictures to their shape, size and file limit, their words to the safe area and a size that reads, the words to the Pipeline's rules, and has the agent look at the pictures, their words and their order":
    'בודק את הצורה, הגודל והמשקל של התמונות, שהמילים באזור הבטוח, קריאות ועומדות בכללים של מסלול התוכן, והסוכן מסתכל על התמונות, על המילים ועל הסדר שלהן',
  "When the Pipeline's music is on, makes the pictures a Reel, a slideshow with a track of the Pipeline's Music Folder under it, which Instagram and Facebook publish in the carousel's place; with the music off it does nothing":
    'כשהמוזיקה של מסלול התוכן פועלת, הופך את התמונות לריל, מצגת עם קטע מתיקיית המוזיקה, ו-Instagram ו-Facebook מפרסמים אותו במקום הקרוסלה. כשהמוזיקה כבויה, השלב לא עושה כלום',
  "Sends the pictures, in order, their Reel when they have one and the Checks' report to the online service, which checks they are JPEGs and keeps them with the Post's words; the Post waits for approval once the service has confirmed them":
    'שולח לשירות המקוון את התמונות לפי הסדר, את הריל שלהן אם יש, ואת דוח הבדיקות. השירות מוודא שאלה קובצי JPEG ושומר אותם עם המילים של הפוסט. הפוסט מחכה לאישור אחרי שהשירות קיבל אותם',
  "Chooses the words of the Story, who said them and how it is coloured, and writes the Post's title (a Story has no caption or hashtags)":
    'בוחר את המילים של הסטורי, מי אמר אותן ואת הצבעים, וכותב את הכותרת של הפוסט (לסטורי אין כיתוב או האשטאגים)',
  'Sets the words large on a coloured 9:16 picture, in the serif Vellora ships, with a rule and the author under it, and keeps the words inside the safe area':
    'כותב את המילים בגדול על תמונה צבעונית ביחס 9:16, בגופן הסריפי של Vellora, עם קו ושם הכותב מתחתיהן, ושומר את המילים באזור הבטוח',
  "Sends the picture and the Checks' report to the online service, which checks it is a JPEG and keeps it with the Post's words; the Post waits for approval once the service has confirmed it":
    'שולח את התמונה ואת דוח הבדיקות לשירות המקוון. השירות מוודא שזה קובץ JPEG ושומר אותו עם המילים של הפוסט. הפוסט מחכה לאישור אחרי שהשירות קיבל אותו',
  "Sets the words large on a coloured 9:16 video, in the serif Vellora ships, fading in line by line and held at the end, 8 s long, and keeps them inside the safe area; the frame it ends on is the Story's cover":
    'כותב את המילים בגדול על סרטון צבעוני ביחס 9:16, בגופן הסריפי של Vellora. הן מופיעות שורה אחרי שורה ונשארות עד הסוף, 8 שניות בסך הכול, באזור הבטוח. התמונה האחרונה היא תמונת השער של הסטורי',
  "Holds the video and the frame it ends on to their shape, size, length (3 to 60 s) and file limits, the words to the safe area and a size that reads, the words to the Pipeline's rules, and has the agent look at frames of the Story and its words":
    'בודק את הצורה, הגודל, האורך (3 עד 60 שניות) והמשקל של הסרטון ושל התמונה האחרונה שלו, שהמילים באזור הבטוח, קריאות ועומדות בכללים של מסלול התוכן, והסוכן מסתכל על תמונות מהסטורי ועל המילים שלו',
  "Sends the video and the frame it ends on (its cover) and the Checks' report to the online service; the Post waits for approval once the service has confirmed the files":
    'שולח לשירות המקוון את הסרטון, את התמונה האחרונה שלו (תמונת השער) ואת דוח הבדיקות. הפוסט מחכה לאישור אחרי שהשירות קיבל את הקבצים',
  'Writes one short line, cuts it into the beats its words land on and how each arrives, chooses the colours, and writes the title, caption and hashtags of every platform':
    'כותב שורה קצרה אחת, מחלק אותה לפעימות, קובע איך מופיעה כל מילה ובאילו צבעים, וכותב את הכותרת, הכיתוב וההאשטאגים לכל רשת',
  "Takes a track of the Pipeline's Music Folder that suits the mood and hears its beat; with no track, or none with a beat to hear, makes Vellora's own beat. Free, on this computer":
    'לוקח מתיקיית המוזיקה של מסלול התוכן קטע שמתאים לאווירה ומוצא את הקצב שלו. אם אין קטע כזה, או שאין בו קצב ברור, משתמש במקצב של Vellora. בחינם, במחשב הזה',
  'Draws the words on the beat with Remotion (slams, whip pans, colour flips and 3D letters), puts the music under them and takes the cover from the longest words':
    'מצייר את המילים על הקצב ב-Remotion (נחיתות, תנועות מהירות, היפוכי צבע ואותיות בתלת-ממד), מוסיף את המוזיקה ולוקח את תמונת השער מהמילים הארוכות ביותר',
  "Checks the finished video (its size, frame rate, 8 to 60 seconds, no black, a file under the limit), its sound at the platforms' loudness, and the line, title and captions against the Pipeline's rules":
    'בודק את הסרטון המוכן (גודל, קצב תמונות, 8 עד 60 שניות, בלי שחור, משקל הקובץ), שהקול בעוצמה של הרשתות, ושהשורה, הכותרת והכיתובים עומדים בכללים של מסלול התוכן',
  'Sends the video and its cover to the online service; the Post is Scheduled once the service has confirmed them':
    'שולח את הסרטון ואת תמונת השער לשירות המקוון. הפוסט מתוזמן אחרי שהשירות קיבל אותם',
  'Writes the words of the film: the product, its features in film order (each a heading of 2 to 4 words), the problem line, the swapping line, the slogan and the address, and the title and captions of the Post':
    'כותב את המילים של הסרט: המוצר, היכולות שלו לפי הסדר (כל אחת בכותרת של 2 עד 4 מילים), שורת הבעיה, השורה המתחלפת, הסיסמה והכתובת, ואת הכותרת והכיתובים של הפוסט',
  "Gets the product's own screens: with the product's web address and a demo sign-in, Vellora's browser goes through the product's features in the film's order and captures every screen, every press with the box of what was pressed, and a close-up of it; with no web address, the screenshots uploaded to the Pipeline's Library are used":
    'מביא את המסכים של המוצר עצמו: עם כתובת אתר ופרטי התחברות לדמו, הדפדפן של Vellora עובר על היכולות לפי סדר הסרט ומצלם כל מסך, כל לחיצה ומה שנלחץ מקרוב. בלי כתובת, משתמש בצילומי המסך שהועלו לספרייה',
  "Listens to the tracks of the Pipeline's Music Folder and picks the first one with a steady beat a launch film can be cut to, so that the Plan is laid on its real tempo and the music is not stretched to meet a guess. With no track the Post stops here, before anything is paid for":
    'מקשיב לקטעים בתיקיית המוזיקה של מסלול התוכן ובוחר את הראשון עם קצב יציב שאפשר לערוך לפיו סרט השקה, כדי שהתוכנית תתאים לקצב האמיתי שלו. אם אין קטע, הפוסט נעצר כאן, לפני שמשלמים על משהו',
  "Lays the film on the music's beat grid: the story script (story.js: when each feature starts and how long it runs, and the typed lines), the shots script (shots.js: the scene bars, the slogan bar and the end bar) and the numbers the sound is laid from (bar 1, the scenes on their bars, the typed lines)":
    'מסדר את הסרט על הפעימות של המוזיקה: מתי מתחילה כל יכולת וכמה היא נמשכת, השורות המוקלדות, הסצנות, הסיסמה והסיום, והמספרים שלפיהם מסדרים את הקול',
  "Builds the film as one HyperFrames page with one paused GSAP timeline, following the launch-film skill with dudarod's engine notes and GreenSock's skills":
    'בונה את הסרט כדף אחד של HyperFrames עם ציר זמן אחד של GSAP, לפי ההנחיות לסרטי השקה',
  'Goes through the page in a browser before anything is drawn: takes a frame at every key moment of every shot, measures what code can (a hand-off within 1 px, text inside the frame, headings that hold, no black frame, the length), and has the AI look at the frames for the rest. A page that fails is fixed and looked at again, twice at most; one that still fails stops the Post with the reasons. The page that passed is the one drawn':
    'עובר על הדף בדפדפן לפני שמציירים: מצלם כל רגע חשוב בכל שוט, מודד מה שאפשר (מעברים מדויקים, טקסט בתוך התמונה, כותרות שנשארות, בלי תמונה שחורה, האורך), וה-AI מסתכל על השאר. דף שנכשל מתוקן ונבדק שוב, פעמיים לכל היותר. אם הוא עדיין נכשל, הפוסט נעצר עם הסיבות',
  "Renders the page with HyperFrames at 1920×1080, then puts the Music Folder's track under it on the plan's bars (sped up or slowed by 4 % at most), a soft key tap on every typed letter, at the platforms' loudness with the music fading out under the lockup; the track's licence is kept with the Post":
    'מצייר את הדף עם HyperFrames בגודל 1920×1080, מוסיף את הקטע מתיקיית המוזיקה לפי התוכנית (מהיר או איטי ב-4% לכל היותר) ונקישה רכה על כל אות מוקלדת, בעוצמה של הרשתות, והמוזיקה נחלשת בסוף. הרישיון של המוזיקה נשמר עם הפוסט',
  "Checks the film (1920×1080, wide, 60 to 100 seconds, no black, a file under the limit), its sound at the platforms' loudness and that it fades out, and its words against the Pipeline's rules; makes the frames sheet and the short list of what is in the film":
    'בודק את הסרט (1920×1080, לרוחב, 60 עד 100 שניות, בלי שחור, משקל הקובץ), שהקול בעוצמה של הרשתות ונחלש בסוף, ושהמילים עומדות בכללים של מסלול התוכן. מכין דף תמונות ורשימה קצרה של מה שיש בסרט',
  'Sends the film and its cover to the online service; the Post waits in Needs you with the film, its frames sheet and what is in it, once the service has confirmed them':
    'שולח את הסרט ואת תמונת השער לשירות המקוון. אחרי שהשירות קיבל אותם, הפוסט מחכה לכם עם הסרט, דף התמונות ומה שיש בו',
  "Brings a song and your videos from the Pipeline's Linked assets into the Post, finds the song's loudest parts and lays frames of the videos out for the agent to look at":
    'מביא לפוסט שיר ואת הסרטונים שלכם מהקבצים שמקושרים למסלול התוכן, מוצא את הקטעים החזקים בשיר ומכין תמונות מהסרטונים שהסוכן יסתכל עליהן',
  "Looks at the footage and writes an original line to set over it, with the Post's title and captions":
    'מסתכל על הצילומים וכותב שורה מקורית שתופיע מעליהם, עם הכותרת והכיתובים של הפוסט',
  "Cuts your videos on the song's beat, sets the line over them as moving type with Remotion, puts the song under it and takes the cover from it":
    'חותך את הסרטונים שלכם לפי הקצב של השיר, מניע את השורה מעליהם ב-Remotion, מוסיף את השיר ולוקח מהסרטון את תמונת השער',
  "Checks the finished video: its size, length and sound, and the line, title and captions against the Pipeline's rules":
    'בודק את הסרטון המוכן: גודל, אורך וקול, ושהשורה, הכותרת והכיתובים עומדים בכללים של מסלול התוכן',
  'Takes your finished video into the Post (one that is not 9:16 is fitted upright first: a taller one is trimmed a little, any other is put over a blurred copy of itself), reads its length, size and sound, and takes the frames the agent looks at':
    'מכניס לפוסט את הסרטון המוכן שלכם (סרטון שאינו 9:16 מותאם קודם לאורך: גבוה יותר נחתך מעט, וכל אחר מונח על עותק מטושטש של עצמו), קורא את האורך, הגודל והקול שלו ולוקח תמונות שהסוכן יסתכל עליהן',
  'Listens to the video and writes what is said in it': 'מקשיב לסרטון וכותב מה נאמר בו',
  'Reads what is said in the video and looks at its frames, and writes the title, the description and the caption and hashtags of every platform':
    'קורא מה נאמר בסרטון ומסתכל על תמונות ממנו, וכותב את הכותרת, התיאור, והכיתוב וההאשטאגים לכל רשת',
  "Checks that the video is upright 9:16 at 24 to 60 frames a second, and its length, file size and sound against the Pipeline's publisher numbers; the Checks that need steps nobody made here do not apply":
    'בודק שהסרטון לאורך, ביחס 9:16 וב-24 עד 60 תמונות בשנייה, ושהאורך, משקל הקובץ והקול מתאימים למספרים של מסלול התוכן. בדיקות של שלבים שלא היו כאן לא חלות',
  'Sends the video and its cover to the online service; the agent picks the cover from frames of the video, and the Post is Scheduled once the service has confirmed the files':
    'שולח את הסרטון ואת תמונת השער לשירות המקוון. הסוכן בוחר את תמונת השער מתוך הסרטון, והפוסט מתוזמן אחרי שהשירות קיבל את הקבצים',
  "Writes the title and each platform's caption and hashtags from what the video shows. Your AI Account does it.":
    'כותב את הכותרת, ואת הכיתוב וההאשטאגים לכל רשת, ממה שרואים בסרטון. חשבון ה-AI שלכם עושה את זה.',
  'Reads the narration aloud on this Computer, free': 'מקריא את הקריינות במחשב הזה, בחינם',
  'Reads the narration aloud on this Computer with Chatterbox, free, in Hebrew or English':
    'מקריא את הקריינות במחשב הזה עם Chatterbox, בחינם, בעברית או באנגלית',
  "Makes one picture for each shot from the Library's pictures, free":
    'מכין תמונה לכל שוט מהתמונות שבספרייה, בחינם',
  "Makes a scene for each shot from the Library's pictures with a slow pan and zoom, free":
    'מכין סצנה לכל שוט מהתמונות שבספרייה, עם תנועה וזום איטיים, בחינם',
  "Makes the bed under the voice from a track of the Library's Music Folder, free":
    'מכין את המוזיקה שמתחת לקול מרצועה בתיקיית המוזיקה של הספרייה, בחינם',
  'Listens to the video and writes what is said in it.': 'מקשיב לסרטון וכותב מה נאמר בו.',
  'Frames the Clip upright and writes what is said over it.': 'ממסגר את הקליפ לאורך וכותב עליו את מה שנאמר.',
  "Writes a Clip Post's words, told what Snipwell knew of the Clip, and puts the Creator's Credit under every caption.":
    'כותב את המילים של פוסט מקליפ לפי מה ש-Snipwell יודע על הקליפ, ומוסיף את הקרדיט ליוצר מתחת לכל כיתוב.',
  'Holds a Clip Post to the rules, the Credit among them.':
    'בודק שפוסט מקליפ עומד בכללים, ושהקרדיט ליוצר מופיע בו.',
  ...carouselPlans(),
}

/** The description of this step says how many pictures there are. */
function carouselPlans(): WordTable {
  // Yields the whole numbers 3 to 20: index 0 gives 3, index 1 gives 4, and the last index, 17,
  // gives 20. The 18 is how many counts there are, not the highest one, so the two numbers have to
  // move together: ending at 25 with the same start needs a length of 23, and starting at 2 while
  // still ending at 20 needs a length of 19 with index + 2. A count outside this range gets no
  // entry from here, so a description for 2 or 21 pictures would find no Hebrew in this table.
  const counts = Array.from({ length: 18 }, (_, index) => index + 3)
  // Turns each count into a pair of English key and Hebrew value, then joins the pairs into one
  // object that the table above spreads in. The number is written into the key itself, unlike the
  // button labels, which keep {name} as a placeholder: for 5 the key begins "Plans the carousel of
  // 5 pictures" and the Hebrew carries the same 5. A description therefore matches only if it has
  // the same wording and the count in plain digits, so a change to the English sentence has to be
  // made in this template too, which renews all 18 keys at once. The counts differ, so no pair
  // overwrites another. Because the spread comes last in the table, a generated key would silently
  // replace an identical one written out by hand above it.
  return Object.fromEntries(
    counts.map(count => [
      `Plans the carousel of ${count} pictures: the hook, the points and the ending, how the pictures are coloured, and the title, caption and hashtags of every platform`,
      `מתכנן קרוסלה של ${count} תמונות: הפתיחה, הנקודות והסיום, צבעי התמונות, והכותרת, הכיתוב וההאשטאגים לכל רשת`,
    ]),
  )
}
