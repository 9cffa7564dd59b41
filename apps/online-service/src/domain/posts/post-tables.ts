/** The scripts that make the tables of `posts.ts`, and those that changed them since, in their order. */
import { SOME_TOOL } from '@vellora/records/costs/spent-by-tool.ts'

/**
 * Columns such as `making`, `wait` and `clip` hold JSON, and NOT NULL fits them because a missing
 * value is stored as the JSON text 'null'. Plain values such as `publishAt` and `makerId` use SQL
 * NULL instead. With foreign keys enforced, deleting a Page or Pipeline takes its Posts along, and
 * these take their Channels, Versions, files and step results. `channelId` refers to no table, so
 * its rows don't go with a Channel. `story` is part of the key of `postChannels`, so one Channel
 * can have both a story row and another for the same Post. Later scripts build on exactly these
 * columns.
 */
export const POST_TABLES = `
  CREATE TABLE posts (
    id TEXT PRIMARY KEY,
    pageId TEXT NOT NULL REFERENCES pages (id) ON DELETE CASCADE,
    pipelineId TEXT NOT NULL REFERENCES pipelines (id) ON DELETE CASCADE,
    state TEXT NOT NULL,
    since TEXT NOT NULL,
    autonomy TEXT NOT NULL,
    slotAt TEXT NOT NULL,
    publishAt TEXT,
    trial INTEGER NOT NULL,
    makerId TEXT,
    computerId TEXT,
    pickedUpAt TEXT,
    making TEXT NOT NULL,
    wait TEXT NOT NULL,
    failure TEXT NOT NULL,
    plates TEXT NOT NULL,
    approved TEXT NOT NULL,
    deleted TEXT NOT NULL,
    heldBack TEXT NOT NULL,
    clip TEXT NOT NULL,
    snap TEXT NOT NULL
  ) STRICT;
  CREATE INDEX postsOfPipeline ON posts (pipelineId, slotAt);
  CREATE INDEX postsOfPage ON posts (pageId, slotAt);
  CREATE INDEX postsInState ON posts (state);
  CREATE TABLE postChannels (
    postId TEXT NOT NULL REFERENCES posts (id) ON DELETE CASCADE,
    channelId TEXT NOT NULL,
    story INTEGER NOT NULL,
    included INTEGER NOT NULL,
    state TEXT NOT NULL,
    publishAt TEXT,
    publishedAt TEXT,
    lastError TEXT,
    facts TEXT NOT NULL,
    PRIMARY KEY (postId, channelId, story)
  ) STRICT;
  CREATE TABLE postVersions (
    postId TEXT NOT NULL REFERENCES posts (id) ON DELETE CASCADE,
    number INTEGER NOT NULL,
    makerId TEXT,
    createdAt TEXT NOT NULL,
    lengthSeconds REAL,
    creditsUsed INTEGER NOT NULL,
    redoId TEXT,
    redoNote TEXT,
    words TEXT NOT NULL,
    captions TEXT NOT NULL,
    editedCaptions TEXT NOT NULL,
    checks TEXT NOT NULL,
    fix TEXT NOT NULL,
    redo TEXT NOT NULL,
    recipeChange TEXT NOT NULL,
    cover TEXT NOT NULL,
    madeFiles TEXT NOT NULL,
    reel TEXT NOT NULL,
    extras TEXT NOT NULL,
    PRIMARY KEY (postId, number)
  ) STRICT;
  CREATE TABLE versionFiles (
    postId TEXT NOT NULL REFERENCES posts (id) ON DELETE CASCADE,
    version INTEGER NOT NULL,
    kind TEXT NOT NULL,
    number INTEGER NOT NULL,
    fileId TEXT NOT NULL,
    PRIMARY KEY (postId, version, kind, number)
  ) STRICT;
  CREATE TABLE stepResults (
    postId TEXT NOT NULL REFERENCES posts (id) ON DELETE CASCADE,
    version INTEGER NOT NULL,
    stepId TEXT NOT NULL,
    position INTEGER NOT NULL,
    result TEXT NOT NULL,
    savedAt TEXT NOT NULL,
    PRIMARY KEY (postId, version, stepId)
  ) STRICT;
  CREATE TABLE stepFiles (
    postId TEXT NOT NULL REFERENCES posts (id) ON DELETE CASCADE,
    version INTEGER NOT NULL,
    stepId TEXT NOT NULL,
    path TEXT NOT NULL,
    fileId TEXT NOT NULL,
    asVersionVideo INTEGER NOT NULL,
    PRIMARY KEY (postId, version, stepId, path)
  ) STRICT;
`

/** Runs where the next script has not run yet: what older Versions cost stays known. */
export const CREDITS_USED_KEPT = `
  UPDATE postVersions SET extras = json_set(extras, '$.spent', json_object('${SOME_TOOL}', creditsUsed))
  WHERE creditsUsed > 0;
`

/** The credits and dollars of all tools in one sum, which said nothing. */
export const NO_CREDITS_USED = 'ALTER TABLE postVersions DROP COLUMN creditsUsed;'

/**
 * SQLite adds a NOT NULL column to an existing table only with a default that isn't NULL. The
 * default here is the four-letter JSON text 'null', so rows from before read as having no value,
 * and JSON functions can work on the column.
 */
export const SENT_POSTS = `ALTER TABLE postChannels ADD COLUMN sent TEXT NOT NULL DEFAULT 'null';`

/**
 * Moves each ordered result out of `stepResults` into a row of its own per person. The INSERT has
 * to run first, because the UPDATE removes the `orderedBy` that it selects by. `madeFrom` lists
 * the `startedAt` of the steps at lower positions in the same Version, with `stepId` settling
 * ties. An order at position 2, after steps started at 10:00 and 10:05, gets those two times in
 * that order; one at the first position gets an empty array, and an earlier step without a
 * `startedAt` leaves a null in the list. Results without `orderedBy` are not copied.
 */
export const STEP_ORDERS = `
  CREATE TABLE stepOrders (
    postId TEXT NOT NULL REFERENCES posts (id) ON DELETE CASCADE,
    version INTEGER NOT NULL,
    stepId TEXT NOT NULL,
    personId TEXT NOT NULL,
    result TEXT NOT NULL,
    madeFrom TEXT NOT NULL,
    savedAt TEXT NOT NULL,
    PRIMARY KEY (postId, version, stepId, personId)
  ) STRICT;
  INSERT INTO stepOrders
    SELECT postId, version, stepId, result ->> 'orderedBy', json_remove(result, '$.orderedBy'),
      (SELECT json_group_array(startedAt) FROM (
        SELECT result ->> 'startedAt' AS startedAt FROM stepResults AS earlier
        WHERE postId = ordered.postId AND version = ordered.version AND position < ordered.position
        ORDER BY position, stepId
      )),
      savedAt
    FROM stepResults AS ordered WHERE result ->> 'orderedBy' IS NOT NULL;
  UPDATE stepResults SET result = json_remove(result, '$.orders', '$.orderedBy');
`

/**
 * Results saved before this keep NULL here, so a reader has to allow for a step whose computer
 * isn't known. The value is a plain id, not JSON, and so needs no 'null' text as default.
 */
export const STEP_COMPUTERS = 'ALTER TABLE stepResults ADD COLUMN computerId TEXT;'

/**
 * Posts from before this script keep NULL, as nothing is filled in for them. `addPost` gives a new
 * Post the same moment for `since` and `plannedAt`; `since` can move on later along with the
 * state, as `TRIED_IN_THEIR_WAIT` does, so it can't stand in for a missing `plannedAt`.
 */
export const PLANNED_AT = 'ALTER TABLE posts ADD COLUMN plannedAt TEXT;'

/**
 * The column is there for all kinds of files in the table, videos and covers too, and is NULL
 * where nothing was stored. `thumbnailOf` leaves `says` out altogether when its front picture has
 * null.
 */
export const PICTURES_SAY = 'ALTER TABLE versionFiles ADD COLUMN says TEXT;'

/**
 * Holds JSON like `wait` and `failure`, so existing Posts get the JSON text 'null', the same empty
 * value that `addPost` starts a new Post with.
 */
export const PAID_BEFORE = `ALTER TABLE posts ADD COLUMN paidBefore TEXT NOT NULL DEFAULT 'null';`

/**
 * Existing Posts get JSON null, which says that no rules are stored with them, not that an empty
 * set of rules is.
 */
export const PLATFORM_RULES = `ALTER TABLE posts ADD COLUMN platformRules TEXT NOT NULL DEFAULT 'null';`

/** Most of a Page's Posts are published, and few questions are about those. */
export const POSTS_BY_STATE = `
  CREATE INDEX postsOfPageInState ON posts (pageId, state);
  CREATE INDEX postsOfPipelineInState ON posts (pipelineId, state);
`

/** Whether a file is used elsewhere is asked before it goes. */
export const POSTS_BY_FILE = `
  CREATE INDEX versionFilesByFile ON versionFiles (fileId);
  CREATE INDEX stepFilesByFile ON stepFiles (fileId);
`

/** The Calendar and the next Slots ask for times, and must not read all that a Pipeline ever published for them. */
export const POSTS_BY_TIME = `
  CREATE INDEX postsOfPipelineByTime ON posts (pipelineId, coalesce(publishAt, slotAt));
  CREATE INDEX movedPostsOfPipeline ON posts (pipelineId, publishAt);
  CREATE INDEX ownTimesOnChannels ON postChannels (publishAt) WHERE publishAt IS NOT NULL;
`

/** Texts came in at any length once, and all of them are read whenever somebody opens Home. */
export const SHORT_TEXTS = `
  UPDATE posts SET clip = json_replace(clip,
    '$.id', substr(clip ->> '$.id', 1, 255),
    '$.createdAt', substr(clip ->> '$.createdAt', 1, 100),
    '$.credit.creator', substr(clip ->> '$.credit.creator', 1, 1000),
    '$.credit.channelUrl', substr(clip ->> '$.credit.channelUrl', 1, 1000),
    '$.source.url', substr(clip ->> '$.source.url', 1, 1000),
    '$.game', substr(clip ->> '$.game', 1, 1000),
    '$.reason', substr(clip ->> '$.reason', 1, 1000),
    '$.hook', substr(clip ->> '$.hook', 1, 1000)
  ) WHERE length(clip) > 1000;
  UPDATE posts SET making = json_replace(making,
    '$.progress.step.id', substr(making ->> '$.progress.step.id', 1, 100),
    '$.progress.step.name', substr(making ->> '$.progress.step.name', 1, 100),
    '$.progress.at', substr(making ->> '$.progress.at', 1, 100)
  ) WHERE length(making ->> '$.progress') > 300;
  UPDATE posts SET making = json_remove(making, '$.progress.ring')
    WHERE length(making ->> '$.progress.ring') > 10000;
`

/** A Post that waited for money counted as being made while that was tried again. */
export const TRIED_IN_THEIR_WAIT = `
  UPDATE posts
    SET state = wait ->> '$.look.state', since = wait ->> '$.look.since', wait = json_remove(wait, '$.look')
    WHERE wait ->> '$.look.state' IS NOT NULL;
`
