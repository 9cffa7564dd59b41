import type { WordTable } from '@vellora/records/core/words.ts'

/** What the catalogue's first entries say of themselves. Later ones show in English. */
export const HEBREW_ADDON_CATALOGUE: WordTable = {
  'Slow motion (RIFE)': 'הילוך איטי (RIFE)',
  'Sharpen (Real-ESRGAN)': 'חידוד (Real-ESRGAN)',
  'Cut-outs (BiRefNet)': 'הסרת רקע (BiRefNet)',
  'Cut-outs (ISNet)': 'הסרת רקע (ISNet)',
  'GSAP animation skills': 'הנחיות לאנימציה ב-GSAP',
  'Launch film skill': 'הנחיות לסרטי השקה',
  'Film styles': 'סגנונות לסרטים',
  'Builds the video': 'בונה את הסרטון',
  'Turns a web page with words, pictures and motion into a finished video. Best for text, charts and designed scenes. It does not film or paint anything by itself.':
    'הופך דף אינטרנט עם מילים, תמונות ותנועה לסרטון מוכן. מתאים לטקסט, לתרשימים ולסצנות מעוצבות. הוא לא מצלם ולא מצייר בעצמו.',
  'A Reel with moving captions': 'ריל עם כתוביות בתנועה',
  'A product promo from your brand colours': 'פרומו למוצר בצבעי המותג',
  'Cuts, joins and converts': 'חותך, מחבר וממיר',
  'Cuts clips, joins them and brings sound and picture into the right form. Best for exact, fast cuts. It does not choose what to cut.':
    'חותך קטעים, מחבר אותם ומביא את הצליל והתמונה לצורה הנכונה. מתאים לחיתוכים מדויקים ומהירים. הוא לא בוחר מה לחתוך.',
  'A clip cut to the second': 'קטע חתוך בדיוק של שנייה',
  'A video with its music under the voice': 'סרטון עם מוזיקה מתחת לקול',
  'Times every word': 'מתזמן כל מילה',
  'Listens to a voice and finds when each word is said. Best for captions that follow clear speech. It does not understand Hebrew or singing.':
    'מקשיב לקול ומוצא מתי כל מילה נאמרת. מתאים לכתוביות שעוקבות אחרי דיבור ברור. הוא לא מבין עברית או שירה.',
  'Captions that light up word by word': 'כתוביות שנדלקות מילה אחר מילה',
  'A transcript with times': 'תמליל עם זמנים',
  'Free English voice': 'קול חינמי באנגלית',
  'Reads a script aloud in English on this Computer. Best for short, clear narration that costs nothing. It does not speak Hebrew and shows little feeling.':
    'מקריא תסריט באנגלית במחשב הזה. מתאים לקריינות קצרה וברורה שלא עולה כסף. הוא לא מדבר עברית ומביע מעט רגש.',
  'A narration for a Reel': 'קריינות לריל',
  'A spoken hook': 'פתיח מדובר',
  'Cuts the silences': 'חותך את השתיקות',
  'Cuts silence and dead air out of talking clips in seconds. Best for long recordings. It will not pick the best moments for you.':
    'חותך שתיקות וזמן מת מקטעי דיבור בתוך שניות. מתאים להקלטות ארוכות. הוא לא יבחר בשבילכם את הרגעים הטובים.',
  'A talking clip without its pauses': 'קטע דיבור בלי ההפסקות',
  'A shorter take of a long recording': 'גרסה קצרה של הקלטה ארוכה',
  'Smooth slow motion': 'הילוך איטי חלק',
  'Draws the frames between the frames of a clip, so that it can run slower. Best for steady movement. Fast, crossing movement can smear.':
    'מצייר את הפריימים שבין הפריימים, כדי שהקטע יוכל לרוץ לאט יותר. מתאים לתנועה יציבה. תנועה מהירה ומצטלבת עלולה להימרח.',
  'A product shot in slow motion': 'צילום מוצר בהילוך איטי',
  'A smoother clip from a phone': 'קטע חלק יותר מהטלפון',
  'Sharper pictures and clips': 'תמונות וקטעים חדים יותר',
  'Makes small or soft pictures and clips larger and sharper. Best for product photos and old footage. It cannot bring back a face or text that is lost.':
    'מגדיל ומחדד תמונות וקטעים קטנים או רכים. מתאים לצילומי מוצר ולחומר ישן. הוא לא יכול להחזיר פנים או טקסט שאבדו.',
  'A sharp picture from a small one': 'תמונה חדה מתמונה קטנה',
  'An old clip that fits a Reel': 'קטע ישן שמתאים לריל',
  'Removes backgrounds': 'מסיר רקעים',
  'Cuts people and things out of their background. Best for hair, plants and other fine edges. It takes a few seconds for each picture.':
    'גוזר אנשים וחפצים מהרקע שלהם. מתאים לשיער, לצמחים ולקצוות עדינים אחרים. כל תמונה לוקחת כמה שניות.',
  'A product on a clean colour': 'מוצר על צבע נקי',
  'A person in front of your own scene': 'אדם על רקע סצנה משלכם',
  'Removes backgrounds, lighter': 'מסיר רקעים, קל יותר',
  'Cuts things out of their background with less work for the Computer. Best for shapes with clear edges. Hair and glass come out rougher.':
    'גוזר חפצים מהרקע שלהם בפחות מאמץ למחשב. מתאים לצורות עם קצוות ברורים. שיער וזכוכית יוצאים גסים יותר.',
  'Many cut-outs in a row': 'הרבה גזירות ברצף',
  'Easing and timelines for motion': 'קצב וצירי זמן לתנועה',
  'Teaches the agent to time and ease motion well. Best for words and shapes that move to a beat. It makes no pictures of its own.':
    'מלמד את הסוכן לתזמן ולרכך תנועה. מתאים למילים ולצורות שזזות לפי קצב. הוא לא יוצר תמונות משלו.',
  'Words that land on the beat': 'מילים שנוחתות על הקצב',
  'A smooth change of scene': 'מעבר חלק בין סצנות',
  'Rules for a product launch film': 'כללים לסרט השקה של מוצר',
  'Gives the agent the rules by which a product launch film is planned and cut. Best for showing an app or a site. It is not meant for everyday Posts.':
    'נותן לסוכן את הכללים לתכנון ולעריכה של סרט השקה. מתאים להצגת אפליקציה או אתר. הוא לא נועד לפוסטים של יום-יום.',
  'A launch film cut to its track': 'סרט השקה ערוך לפי המוזיקה',
  'A tour of a new feature': 'סיור בתכונה חדשה',
  "A director's standard for films": 'רף של במאי לסרטים',
  "Holds the agent to a director's standard for shots, pace and endings. Best for films that tell one story. It adds time to the making of short Posts.":
    'מחזיק את הסוכן ברף של במאי בשוטים, בקצב ובסיומים. מתאים לסרטים שמספרים סיפור אחד. הוא מאריך את ההכנה של פוסטים קצרים.',
  'A film with a beginning and an end': 'סרט עם התחלה וסוף',
  'A calmer, better paced cut': 'עריכה רגועה ובקצב טוב יותר',
  'The text of the skill is used under the MIT licence that comes with it.':
    'הטקסט של המיומנות בשימוש לפי רישיון MIT שמצורף אליו.',
  'Animated stickers and icons': 'מדבקות וסמלים מונפשים',
  'Plays small vector animations inside a video. Best for icons, stickers and loading marks. It is not made for photos or film.':
    'מנגן הנפשות וקטוריות קטנות בתוך סרטון. מתאים לסמלים, למדבקות ולסימני טעינה. הוא לא נועד לתצלומים או לווידאו.',
  'An animated sticker over a clip': 'מדבקה מונפשת מעל קטע',
  'A moving icon beside a tip': 'סמל בתנועה ליד טיפ',
  'Motion design the LottieFiles way': 'עיצוב תנועה בדרך של LottieFiles',
  'Teaches the agent to design small animations that read at a glance. Best for icons and short loops. It does not plan whole videos.':
    'מלמד את הסוכן לעצב הנפשות קטנות שמבינים במבט אחד. מתאים לסמלים וללולאות קצרות. הוא לא מתכנן סרטונים שלמים.',
  'A looping brand mark': 'סמל מותג בלולאה',
  'A playful answer to a tap': 'תגובה שובבה ללחיצה',
  'About ten looks for motion Posts': 'כעשרה סגנונות לפוסטים בתנועה',
  'Gives motion Posts a look of their own, from paper cut-outs to bold type. Best for a series that should be known at first sight. One Post wears one look.':
    'נותן לפוסטים בתנועה מראה משלהם, ממגזרות נייר ועד אותיות בולטות. מתאים לסדרה שצריך לזהות מיד. לכל פוסט יש מראה אחד.',
  'A series in one look': 'סדרה במראה אחד',
  'A promo in bold type': 'פרומו באותיות בולטות',
  'The style collections are used under the MIT licences that come with them.':
    'אוספי הסגנונות בשימוש לפי רישיונות MIT שמצורפים אליהם.',
  'AI video and pictures': 'וידאו ותמונות ב-AI',
  'Paints pictures and makes video clips from a description. Best for scenes that nobody can film. Words inside its pictures can come out wrong.':
    'מצייר תמונות ויוצר קטעי וידאו לפי תיאור. מתאים לסצנות שאי אפשר לצלם. מילים בתוך התמונות עלולות לצאת שגויות.',
  'The plates of a Raradevir': 'האיורים של Raradevir',
  'A short clip of an invented place': 'קטע קצר ממקום מומצא',
  'A 3D look for a product': 'מראה תלת-ממדי למוצר',
  'Credits from your own Higgsfield plan': 'קרדיטים מהתוכנית שלכם ב-Higgsfield',
  'Natural voices, Hebrew too': 'קולות טבעיים, גם בעברית',
  'Reads a script in a natural voice and composes music. Best for narration with feeling, in many languages. Every take uses credits of your plan.':
    'מקריא תסריט בקול טבעי ומלחין מוזיקה. מתאים לקריינות עם רגש, בהרבה שפות. כל הקלטה משתמשת בקרדיטים מהתוכנית שלכם.',
  'A warm narration': 'קריינות חמה',
  'A music bed for the mood of a Post': 'מוזיקת רקע לאווירה של פוסט',
  'Credits from your own ElevenLabs plan': 'קרדיטים מהתוכנית שלכם ב-ElevenLabs',
  'Free Hebrew voice': 'קול חינמי בעברית',
  'Reads a script aloud on this Computer in many languages, Hebrew among them. Best for narration that costs nothing. It is slow without a graphics card.':
    'מקריא תסריט במחשב הזה בהרבה שפות, ובהן עברית. מתאים לקריינות שלא עולה כסף. בלי כרטיס מסך הוא איטי.',
  'A Hebrew narration': 'קריינות בעברית',
  'A voice like the one in a short recording': 'קול כמו זה שבהקלטה קצרה',
  'Checks the sound': 'בודק את הצליל',
  'Listens to the sound of a Post and says what is off, and makes small sound effects. Best for clicks, swishes and hits. It does not write songs.':
    'מקשיב לצליל של פוסט, אומר מה לא בסדר ויוצר אפקטים קוליים קטנים. מתאים לנקישות, לשריקות ולמכות. הוא לא כותב שירים.',
  'A listening check before a Post goes out': 'בדיקת האזנה לפני שפוסט יוצא',
  'A swish for a change of scene': 'צליל למעבר בין סצנות',
  '3D product shots': 'צילומי מוצר בתלת-ממד',
  'Builds a 3D scene and films it. Best for a product that turns in good light. Complex scenes take long to render.':
    'בונה סצנה בתלת-ממד ומצלם אותה. מתאים למוצר שמסתובב באור טוב. סצנות מורכבות לוקחות הרבה זמן.',
  'A turning product': 'מוצר מסתובב',
  'A logo in 3D': 'לוגו בתלת-ממד',
  'Explainer animations': 'הנפשות הסבר',
  'Draws formulas, graphs and shapes that build up step by step. Best for explaining one idea. It does not set Hebrew text.':
    'מצייר נוסחאות, גרפים וצורות שנבנים צעד אחר צעד. מתאים להסבר של רעיון אחד. הוא לא מציג טקסט בעברית.',
  'A graph that draws itself': 'גרף שמצייר את עצמו',
  'A formula taken apart': 'נוסחה מפורקת לחלקים',
  'Fresh music beds': 'מוזיקת רקע חדשה',
  'Composes music on your graphics card. Best for instrumental beds in a given mood. Sung words are often unclear.':
    'מלחין מוזיקה בכרטיס המסך שלכם. מתאים לרקע כלי באווירה נתונה. מילים מושרות יוצאות לרוב לא ברורות.',
  'A music bed for a Reel': 'מוזיקת רקע לריל',
  'A short jingle': 'ג׳ינגל קצר',
  'Video clips, free': 'קטעי וידאו, בחינם',
  'Makes short video clips on your graphics card. Best for calm movement in one scene. Each clip takes minutes.':
    'יוצר קטעי וידאו קצרים בכרטיס המסך שלכם. מתאים לתנועה רגועה בסצנה אחת. כל קטע לוקח כמה דקות.',
  'A clip from a picture': 'קטע מתמונה',
  'A moving background': 'רקע בתנועה',
  'Pictures, free': 'תמונות, בחינם',
  'Paints pictures on your graphics card. Best for scenes and backgrounds in one style. Long texts inside a picture come out wrong.':
    'מצייר תמונות בכרטיס המסך שלכם. מתאים לסצנות ולרקעים בסגנון אחד. טקסט ארוך בתוך תמונה יוצא שגוי.',
  'A background for a quote': 'רקע לציטוט',
  'Video with sound': 'וידאו עם צליל',
  'Makes video clips with their own sound on a strong graphics card. Best for short scenes with atmosphere. It needs much space and time.':
    'יוצר קטעי וידאו עם צליל משלהם בכרטיס מסך חזק. מתאים לסצנות קצרות עם אווירה. הוא צריך הרבה מקום וזמן.',
  'A street scene with its sounds': 'סצנת רחוב עם הקולות שלה',
  'A short scene from a description': 'סצנה קצרה לפי תיאור',
  'Hundreds of models': 'מאות מודלים',
  'Opens hundreds of picture and video models with one account. Best for trying the newest ones. Prices differ from model to model.':
    'פותח מאות מודלים של תמונה ווידאו בחשבון אחד. מתאים להתנסות בחדשים ביותר. המחיר משתנה ממודל למודל.',
  'A clip from the newest video model': 'קטע ממודל הווידאו החדש ביותר',
  'A picture in a style of its own': 'תמונה בסגנון משלה',
  'Each model has its own price. Kling video is about $0.16 to $0.24 a second.':
    'לכל מודל מחיר משלו. וידאו של Kling עולה בערך $0.16 עד $0.24 לשנייה.',
  'Brand graphics': 'גרפיקה למותג',
  'Draws icons, illustrations and vector pictures in one style. Best for graphics that fit a brand. It does not write Hebrew in its pictures.':
    'מצייר סמלים, איורים ותמונות וקטוריות בסגנון אחד. מתאים לגרפיקה שתואמת מותג. הוא לא כותב עברית בתמונות.',
  'A set of icons': 'ערכת סמלים',
  'An illustration in your colours': 'איור בצבעים שלכם',
  'Your own Recraft credits. A vector picture is about $0.08.':
    'הקרדיטים שלכם ב-Recraft. תמונה וקטורית עולה בערך $0.08.',
  'Cinematic video': 'וידאו קולנועי',
  'Makes video clips that look filmed. Best for camera moves and light. Its video needs a paid plan.':
    'יוצר קטעי וידאו שנראים מצולמים. מתאים לתנועות מצלמה ולאור. לווידאו צריך תוכנית בתשלום.',
  'A clip with a slow camera move': 'קטע עם תנועת מצלמה איטית',
  'A moving shot from a photo': 'שוט בתנועה מתצלום',
  'Runway credits on your plan. Kling 4 video is about 15.7 credits a second at 720p.':
    'קרדיטים מהתוכנית שלכם ב-Runway. וידאו של Kling 4 עולה בערך 15.7 קרדיטים לשנייה ב-720p.',
  'Video needs a paid Runway plan.': 'לווידאו צריך תוכנית בתשלום ב-Runway.',
  'Covers and pictures from your templates': 'תמונות שער ותמונות מהתבניות שלכם',
  'Fills your own Canva templates with the words of a Post. Best for covers and pictures that match your design. It makes no design without a template.':
    'ממלא את התבניות שלכם ב-Canva במילים של פוסט. מתאים לתמונות שער ולתמונות שתואמות את העיצוב שלכם. בלי תבנית הוא לא מעצב.',
  'A cover from your template': 'תמונת שער מהתבנית שלכם',
  'The pictures of a carousel': 'התמונות של קרוסלה',
  'On your Canva plan': 'כלול בתוכנית שלכם ב-Canva',
  'A talking presenter': 'מגיש מדבר',
  'Makes a video in which a presenter says your script. Best for news and explanations without a camera. Long videos cost a lot.':
    'יוצר סרטון שבו מגיש אומר את התסריט שלכם. מתאים לחדשות ולהסברים בלי מצלמה. סרטונים ארוכים עולים הרבה.',
  'A presenter who reads your script': 'מגיש שקורא את התסריט שלכם',
  'A greeting in another language': 'ברכה בשפה אחרת',
  'Dollars for each second of video, from your HeyGen API balance. It is separate from plan credits, with a $5 minimum top-up.':
    'דולרים לכל שנייה של וידאו, מיתרת ה-API שלכם ב-HeyGen. היא נפרדת מהקרדיטים של התוכנית, והטעינה המזערית היא $5.',
  'Times sung lyrics': 'מתזמן מילים של שיר',
  'Takes the voice out of a song and puts every word of the lyrics on its second. Best for lyric videos, in Hebrew too. It takes a few minutes for a song.':
    'מפריד את הקול מהשיר ושם כל מילה בשנייה שלה. מתאים לסרטוני מילים, גם בעברית. שיר לוקח כמה דקות.',
  'Lyrics that follow the singer': 'מילים שעוקבות אחרי הזמר',
  'Captions for a performance video': 'כתוביות לסרטון הופעה',
  'Made with python-audio-separator, stable-ts, the UVR models and Whisper, under the MIT licences that come with them.':
    'נעשה עם python-audio-separator, stable-ts, המודלים של UVR ו-Whisper, לפי רישיונות MIT שמצורפים אליהם.',
}
