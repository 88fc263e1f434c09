/** Every table of the game. Columns that hold JSON are marked. */
const tables = `
CREATE TABLE IF NOT EXISTS mark (name TEXT PRIMARY KEY, value INTEGER NOT NULL) WITHOUT ROWID;
CREATE TABLE IF NOT EXISTS answered (
  request TEXT PRIMARY KEY, time INTEGER NOT NULL, reply TEXT NOT NULL /* JSON */
) WITHOUT ROWID;

CREATE TABLE IF NOT EXISTS user (
  id TEXT PRIMARY KEY, guest INTEGER NOT NULL, bot INTEGER NOT NULL,
  guestKey TEXT UNIQUE, tag TEXT NOT NULL, tagTime INTEGER NOT NULL, salt TEXT NOT NULL, hash TEXT NOT NULL,
  phone TEXT UNIQUE, invitedBy TEXT, token TEXT UNIQUE, tokenTime INTEGER NOT NULL,
  device TEXT NOT NULL, deviceType TEXT NOT NULL, deviceId TEXT NOT NULL, lang TEXT NOT NULL, region TEXT NOT NULL,
  regTime INTEGER NOT NULL, activeTime INTEGER NOT NULL,
  name TEXT NOT NULL, gender TEXT NOT NULL, birthday TEXT NOT NULL, photo TEXT NOT NULL, intro TEXT NOT NULL,
  hobby TEXT NOT NULL, residence TEXT NOT NULL, more TEXT NOT NULL /* JSON */, album TEXT NOT NULL /* JSON */,
  infoTime INTEGER NOT NULL, decal TEXT NOT NULL, quickHi INTEGER NOT NULL,
  lat REAL, lon REAL, posTime INTEGER NOT NULL,
  medals TEXT NOT NULL /* JSON */, marks TEXT NOT NULL /* JSON */, opts TEXT NOT NULL /* JSON */,
  touchs TEXT NOT NULL /* JSON */,
  chip INTEGER NOT NULL, gem INTEGER NOT NULL, quorl INTEGER NOT NULL,
  win INTEGER NOT NULL, lose INTEGER NOT NULL, draw INTEGER NOT NULL,
  streak INTEGER NOT NULL, maxStreak INTEGER NOT NULL,
  chatSeen INTEGER NOT NULL, gemTime INTEGER NOT NULL, quest TEXT NOT NULL /* JSON */, sign TEXT NOT NULL /* JSON */
);
CREATE INDEX IF NOT EXISTS userActive ON user (bot, activeTime);
CREATE INDEX IF NOT EXISTS userPlace ON user (lat, lon) WHERE lat IS NOT NULL;
CREATE INDEX IF NOT EXISTS userInvited ON user (invitedBy) WHERE invitedBy IS NOT NULL;

CREATE TABLE IF NOT EXISTS daily (
  user TEXT, day TEXT, kind TEXT, count INTEGER NOT NULL, PRIMARY KEY (user, day, kind)
) WITHOUT ROWID;

CREATE TABLE IF NOT EXISTS rel (
  user TEXT, other TEXT, "like" INTEGER NOT NULL, likeTime INTEGER NOT NULL,
  block INTEGER NOT NULL, blockTime INTEGER NOT NULL, PRIMARY KEY (user, other)
) WITHOUT ROWID;
CREATE INDEX IF NOT EXISTS relOther ON rel (other, "like", likeTime);
CREATE TABLE IF NOT EXISTS relop (
  user TEXT, time INTEGER, op TEXT NOT NULL, uid TEXT NOT NULL, PRIMARY KEY (user, time)
) WITHOUT ROWID;

CREATE TABLE IF NOT EXISTS wrote ("from" TEXT, "to" TEXT, PRIMARY KEY ("from", "to")) WITHOUT ROWID;
CREATE INDEX IF NOT EXISTS wroteTo ON wrote ("to");
CREATE TABLE IF NOT EXISTS line (
  owner TEXT, log INTEGER, time INTEGER, fm TEXT NOT NULL, seqId TEXT, entry TEXT NOT NULL /* JSON */,
  PRIMARY KEY (owner, log, time)
) WITHOUT ROWID;
CREATE INDEX IF NOT EXISTS lineTime ON line (owner, log, time);
CREATE INDEX IF NOT EXISTS lineSeq ON line (owner, seqId) WHERE seqId IS NOT NULL;
CREATE TABLE IF NOT EXISTS grp (ssnId TEXT PRIMARY KEY, topic TEXT NOT NULL, members TEXT NOT NULL /* JSON */);

CREATE TABLE IF NOT EXISTS invite (
  "from" TEXT, "to" TEXT, rule TEXT NOT NULL /* JSON */, text TEXT NOT NULL, bid INTEGER NOT NULL,
  time INTEGER NOT NULL, PRIMARY KEY ("from", "to")
);
CREATE INDEX IF NOT EXISTS inviteTo ON invite ("to");

CREATE TABLE IF NOT EXISTS match (
  id TEXT PRIMARY KEY, kind TEXT NOT NULL, seat0 TEXT NOT NULL, seat1 TEXT NOT NULL,
  bot INTEGER NOT NULL, dizzy INTEGER NOT NULL, ar INTEGER NOT NULL, rule TEXT NOT NULL /* JSON */,
  chip INTEGER NOT NULL, round INTEGER NOT NULL, curUser TEXT NOT NULL, lastAck INTEGER NOT NULL,
  master TEXT NOT NULL /* JSON */, time INTEGER NOT NULL, endTime INTEGER NOT NULL, winner TEXT NOT NULL,
  hidden0 INTEGER NOT NULL, hidden1 INTEGER NOT NULL, tag TEXT NOT NULL, struck INTEGER NOT NULL
);
CREATE INDEX IF NOT EXISTS matchSeat0 ON match (seat0, endTime);
CREATE INDEX IF NOT EXISTS matchSeat1 ON match (seat1, endTime);
CREATE INDEX IF NOT EXISTS matchOpen ON match (endTime, kind, time);
CREATE TABLE IF NOT EXISTS round (
  match TEXT, round INTEGER, user TEXT NOT NULL, init TEXT NOT NULL /* JSON */, moves BLOB, synced INTEGER NOT NULL,
  PRIMARY KEY (match, round)
);

CREATE TABLE IF NOT EXISTS contest (
  tag TEXT PRIMARY KEY, type TEXT NOT NULL, "begin" INTEGER NOT NULL, "end" INTEGER NOT NULL,
  rule TEXT NOT NULL /* JSON */, settled INTEGER NOT NULL
);
CREATE TABLE IF NOT EXISTS best (
  tag TEXT, user TEXT, score INTEGER NOT NULL, match TEXT NOT NULL, loc TEXT NOT NULL, time INTEGER NOT NULL,
  PRIMARY KEY (tag, user)
) WITHOUT ROWID;
CREATE INDEX IF NOT EXISTS bestRank ON best (tag, score DESC, time);

CREATE TABLE IF NOT EXISTS stage (
  user TEXT, code TEXT, score INTEGER NOT NULL, PRIMARY KEY (user, code)
) WITHOUT ROWID;
CREATE TABLE IF NOT EXISTS story (
  user TEXT, story TEXT, stars TEXT NOT NULL /* JSON */, exinfos TEXT NOT NULL /* JSON */,
  totalStars INTEGER NOT NULL, finished INTEGER NOT NULL, PRIMARY KEY (user, story)
) WITHOUT ROWID;

CREATE TABLE IF NOT EXISTS note (
  id TEXT PRIMARY KEY, user TEXT NOT NULL, time INTEGER NOT NULL, match TEXT, entry TEXT NOT NULL /* JSON */
);
CREATE INDEX IF NOT EXISTS noteUser ON note (user, time);
CREATE INDEX IF NOT EXISTS noteMatch ON note (match) WHERE match IS NOT NULL;
CREATE TABLE IF NOT EXISTS comment (
  id TEXT PRIMARY KEY, note TEXT NOT NULL, user TEXT NOT NULL, "to" TEXT, text TEXT NOT NULL, time INTEGER NOT NULL
);
CREATE INDEX IF NOT EXISTS commentNote ON comment (note, time);
CREATE TABLE IF NOT EXISTS laud (note TEXT, user TEXT, time INTEGER NOT NULL, PRIMARY KEY (note, user)) WITHOUT ROWID;

CREATE TABLE IF NOT EXISTS gift (
  id TEXT PRIMARY KEY, user TEXT NOT NULL, time INTEGER NOT NULL, endtime INTEGER NOT NULL, entry TEXT NOT NULL /* JSON */
);
CREATE INDEX IF NOT EXISTS giftUser ON gift (user, time);

CREATE TABLE IF NOT EXISTS bulletin (
  id TEXT PRIMARY KEY, title TEXT NOT NULL, pic TEXT NOT NULL, url TEXT NOT NULL, time INTEGER NOT NULL,
  published INTEGER NOT NULL
);
CREATE TABLE IF NOT EXISTS file (
  name TEXT PRIMARY KEY, owner TEXT NOT NULL, kind TEXT NOT NULL, time INTEGER NOT NULL, used INTEGER NOT NULL
);
CREATE INDEX IF NOT EXISTS fileUnused ON file (used, time);
`

/** Schema migrations. Never change one that has been released; add a new one instead. */
export const migrations: readonly string[] = [
  tables,
  'ALTER TABLE user ADD COLUMN acstSeen INTEGER NOT NULL DEFAULT 0',
  'ALTER TABLE match ADD COLUMN size INTEGER NOT NULL DEFAULT 0',
  `ALTER TABLE match ADD COLUMN beatableFrom INTEGER NOT NULL DEFAULT 0;
   ALTER TABLE user ADD COLUMN botWinTime INTEGER NOT NULL DEFAULT 0`,
  `ALTER TABLE user RENAME COLUMN botWinTime TO stakeWinTime;
   ALTER TABLE match RENAME COLUMN size TO size0;
   ALTER TABLE match ADD COLUMN size1 INTEGER NOT NULL DEFAULT 0;
   ALTER TABLE match ADD COLUMN golden INTEGER NOT NULL DEFAULT 0;
   ALTER TABLE match ADD COLUMN cheated INTEGER NOT NULL DEFAULT 0;
   CREATE INDEX answeredTime ON answered (time)`,
  `CREATE TABLE notePicture (note TEXT, name TEXT, PRIMARY KEY (note, name)) WITHOUT ROWID;
   CREATE INDEX notePictureName ON notePicture (name);
   INSERT OR IGNORE INTO notePicture SELECT note.id, value FROM note, json_each(entry, '$.pic');
   CREATE INDEX matchTry ON match (seat0, tag, time) WHERE tag <> '';
   CREATE INDEX matchShown0 ON match (seat0, endTime) WHERE hidden0 = 0 AND kind <> 'contest';
   CREATE INDEX matchShown1 ON match (seat1, endTime) WHERE hidden1 = 0 AND kind <> 'contest'`,
  // Indexes for the hourly clean-up.
  `CREATE INDEX commentUser ON comment (user);
   CREATE INDEX laudUser ON laud (user);
   CREATE INDEX bestUser ON best (user);
   CREATE INDEX fileOwner ON file (owner);
   CREATE INDEX giftEnd ON gift (endtime);
   CREATE INDEX dailyDay ON daily (day);
   DROP INDEX userPlace;
   -- With all that a search for near players compares.
   CREATE INDEX userNear ON user (lat, lon, bot, posTime, gender, id) WHERE lat IS NOT NULL;
   CREATE INDEX matchStale ON match (kind, struck, time) WHERE endTime = 0`,
  'CREATE INDEX bestRegion ON best (tag, loc, score DESC, time)',
  `DROP INDEX inviteTo;
   CREATE INDEX inviteTo ON invite ("to", time);
   CREATE INDEX inviteTime ON invite (time)`,
  "ALTER TABLE user ADD COLUMN places TEXT NOT NULL DEFAULT '[]'",
  // Some databases have got this index before, together with the column.
  'CREATE INDEX IF NOT EXISTS relBlocked ON rel (other, user) WHERE block = 1',
  `UPDATE user SET places = replace(places, '"field"', '"visits":1,"field"') WHERE places <> '[]'`,
  // Positions are rounded to fields of the map. Nothing more exact is kept.
  `UPDATE user SET lat = round(lat * 20) / 20, lon = coalesce(nullif(round(lon * 20) / 20, -180), 180) WHERE lat IS NOT NULL;
   UPDATE user SET places = '[]' WHERE places <> '[]'`,
]
