import type { Migration } from '@/local/store/database';

/**
 * Every row that clients must hear of carries `rev`, the number of its last change. A client that comes
 * back asks for what is newer than the last number it knows.
 */
export const imMigrations: Migration[] = [
  {
    name: 'chat service',
    sql: `
      CREATE TABLE im_clock (value INTEGER NOT NULL);
      INSERT INTO im_clock VALUES (1);

      CREATE TABLE im_conversations (
        id INTEGER PRIMARY KEY,
        -- Both user ids in order, or "GROUP" and the group id.
        key TEXT NOT NULL UNIQUE,
        lastSeq INTEGER NOT NULL DEFAULT 0,
        -- How many messages ever counted as unread for somebody.
        counted INTEGER NOT NULL DEFAULT 0,
        rev INTEGER NOT NULL
      );

      CREATE TABLE im_messages (
        conversation INTEGER NOT NULL,
        seq INTEGER NOT NULL,
        id TEXT NOT NULL,
        sender TEXT NOT NULL,
        time INTEGER NOT NULL,
        type TEXT NOT NULL,
        payload TEXT NOT NULL,
        cloudCustomData TEXT NOT NULL,
        atUserList TEXT,
        revoker TEXT,
        bornRev INTEGER NOT NULL,
        rev INTEGER NOT NULL,
        PRIMARY KEY (conversation, seq)
      ) WITHOUT ROWID;
      CREATE UNIQUE INDEX im_messages_by_sender ON im_messages (sender, id);
      CREATE INDEX im_messages_by_rev ON im_messages (conversation, rev);

      CREATE TABLE im_mentions (
        conversation INTEGER NOT NULL,
        seq INTEGER NOT NULL,
        -- '*' stands for everybody.
        user TEXT NOT NULL,
        sender TEXT NOT NULL,
        PRIMARY KEY (conversation, seq, user)
      ) WITHOUT ROWID;

      -- One person's side of a conversation.
      CREATE TABLE im_views (
        user TEXT NOT NULL,
        conversation INTEGER NOT NULL,
        peer TEXT NOT NULL,
        isGroup INTEGER NOT NULL,
        readSeq INTEGER NOT NULL DEFAULT 0,
        readCounted INTEGER NOT NULL DEFAULT 0,
        clearedSeq INTEGER NOT NULL DEFAULT 0,
        -- In the list also without a message that is newer than the last deletion.
        isListed INTEGER NOT NULL DEFAULT 0,
        deletedSeq INTEGER NOT NULL DEFAULT 0,
        -- Where the view ends for somebody who left the group.
        untilSeq INTEGER,
        isPinned INTEGER NOT NULL DEFAULT 0,
        isMarked INTEGER NOT NULL DEFAULT 0,
        remindType TEXT NOT NULL DEFAULT 'AcceptAndNotify',
        rev INTEGER NOT NULL,
        PRIMARY KEY (user, conversation)
      ) WITHOUT ROWID;
      CREATE INDEX im_views_by_conversation ON im_views (conversation);

      CREATE TABLE im_hidden (
        user TEXT NOT NULL,
        conversation INTEGER NOT NULL,
        seq INTEGER NOT NULL,
        PRIMARY KEY (user, conversation, seq)
      ) WITHOUT ROWID;

      CREATE TABLE im_people (
        user TEXT PRIMARY KEY,
        allowType TEXT NOT NULL DEFAULT 'AllowType_Type_AllowAny',
        customFields TEXT NOT NULL DEFAULT '[]',
        receiveOption INTEGER NOT NULL DEFAULT 0,
        profileRev INTEGER NOT NULL DEFAULT 0,
        friendsRev INTEGER NOT NULL DEFAULT 0,
        applicationsRev INTEGER NOT NULL DEFAULT 0,
        blockedRev INTEGER NOT NULL DEFAULT 0
      ) WITHOUT ROWID;

      CREATE TABLE im_friends (
        user TEXT NOT NULL,
        friend TEXT NOT NULL,
        remark TEXT NOT NULL DEFAULT '',
        PRIMARY KEY (user, friend)
      ) WITHOUT ROWID;
      CREATE INDEX im_friends_by_friend ON im_friends (friend);

      CREATE TABLE im_friend_applications (
        applicant TEXT NOT NULL,
        target TEXT NOT NULL,
        wording TEXT NOT NULL,
        remark TEXT NOT NULL,
        time INTEGER NOT NULL,
        isRead INTEGER NOT NULL DEFAULT 0,
        isHiddenFromApplicant INTEGER NOT NULL DEFAULT 0,
        PRIMARY KEY (applicant, target)
      ) WITHOUT ROWID;
      CREATE INDEX im_friend_applications_by_target ON im_friend_applications (target);

      CREATE TABLE im_blocked (
        user TEXT NOT NULL,
        blocked TEXT NOT NULL,
        PRIMARY KEY (user, blocked)
      ) WITHOUT ROWID;

      CREATE TABLE im_groups (
        id TEXT PRIMARY KEY,
        conversation INTEGER NOT NULL,
        type TEXT NOT NULL,
        name TEXT NOT NULL,
        avatar TEXT NOT NULL,
        introduction TEXT NOT NULL,
        notification TEXT NOT NULL,
        owner TEXT NOT NULL,
        joinOption TEXT NOT NULL,
        inviteOption TEXT NOT NULL,
        createTime INTEGER NOT NULL,
        allowViewMemberProfile INTEGER NOT NULL DEFAULT 1,
        allowMemberContact INTEGER NOT NULL DEFAULT 1,
        announcement TEXT,
        rev INTEGER NOT NULL
      ) WITHOUT ROWID;
      CREATE INDEX im_groups_by_name ON im_groups (name);

      CREATE TABLE im_members (
        groupID TEXT NOT NULL,
        user TEXT NOT NULL,
        role TEXT NOT NULL,
        nameCard TEXT NOT NULL DEFAULT '',
        muteUntil INTEGER NOT NULL DEFAULT 0,
        joinTime INTEGER NOT NULL,
        place INTEGER NOT NULL,
        PRIMARY KEY (groupID, user)
      ) WITHOUT ROWID;
      CREATE INDEX im_members_in_order ON im_members (groupID, place);
      CREATE INDEX im_members_by_user ON im_members (user);

      CREATE TABLE im_group_applications (
        id INTEGER PRIMARY KEY AUTOINCREMENT,
        groupID TEXT NOT NULL,
        applicant TEXT NOT NULL,
        -- Whom a member wants to bring in; empty for a request of one's own.
        invitee TEXT NOT NULL,
        note TEXT NOT NULL,
        time INTEGER NOT NULL,
        UNIQUE (groupID, applicant, invitee)
      );
    `,
  },
  {
    name: 'chat service: devices, messages by id',
    sql: `
      CREATE TABLE im_devices (
        user TEXT PRIMARY KEY,
        device TEXT NOT NULL,
        -- Why its session has ended, until it signs in anew.
        endedBy TEXT
      ) WITHOUT ROWID;

      -- An id belongs to one message, so that nobody can pass a message off as somebody else's.
      DROP INDEX im_messages_by_sender;
      CREATE UNIQUE INDEX im_messages_by_id ON im_messages (id);
    `,
  },
  {
    name: 'chat service: large messages weigh on nobody else',
    sql: `
      -- Keys in an index of their own: a tree of whole rows reads every large one that it passes.
      DROP INDEX im_messages_by_rev;
      DROP INDEX im_messages_by_id;
      ALTER TABLE im_messages RENAME TO im_messages_in_tree;
      CREATE TABLE im_messages (
        conversation INTEGER NOT NULL,
        seq INTEGER NOT NULL,
        id TEXT NOT NULL,
        sender TEXT NOT NULL,
        time INTEGER NOT NULL,
        type TEXT NOT NULL,
        payload TEXT NOT NULL,
        cloudCustomData TEXT NOT NULL,
        atUserList TEXT,
        revoker TEXT,
        bornRev INTEGER NOT NULL,
        rev INTEGER NOT NULL
      );
      INSERT INTO im_messages
        SELECT conversation, seq, id, sender, time, type,
          CASE type WHEN 'TIMRelayElem' THEN json_remove(payload, '$.messageList') ELSE payload END,
          cloudCustomData, atUserList, revoker, bornRev, rev
        FROM im_messages_in_tree ORDER BY conversation, seq;
      CREATE UNIQUE INDEX im_messages_in_order ON im_messages (conversation, seq);
      CREATE UNIQUE INDEX im_messages_by_id ON im_messages (id);
      CREATE INDEX im_messages_by_rev ON im_messages (conversation, rev);

      -- The messages inside merged histories, which are read only when somebody opens one.
      CREATE TABLE im_merged (
        conversation INTEGER NOT NULL,
        seq INTEGER NOT NULL,
        messageList TEXT NOT NULL,
        PRIMARY KEY (conversation, seq)
      );
      INSERT INTO im_merged
        SELECT conversation, seq, coalesce(payload -> '$.messageList', '[]')
        FROM im_messages_in_tree WHERE type = 'TIMRelayElem';
      DROP TABLE im_messages_in_tree;

      ALTER TABLE im_conversations ADD COLUMN lastTime INTEGER NOT NULL DEFAULT 0;
      UPDATE im_conversations SET lastTime = coalesce(
        (SELECT m.time FROM im_messages m
          WHERE m.conversation = im_conversations.id AND m.seq = im_conversations.lastSeq), 0);
    `,
  },
  {
    name: 'chat service: no ways around',
    sql: `
      ALTER TABLE im_friends ADD COLUMN hasGreeted INTEGER NOT NULL DEFAULT 0;
      UPDATE im_friends SET hasGreeted = 1;
      -- Mutes of people who have left meanwhile, for the day they come back.
      CREATE TABLE im_mutes (
        groupID TEXT NOT NULL,
        user TEXT NOT NULL,
        muteUntil INTEGER NOT NULL,
        PRIMARY KEY (groupID, user)
      ) WITHOUT ROWID;
      UPDATE im_people SET customFields = '[]' WHERE length(customFields) > 4000;
    `,
  },
  {
    name: 'chat service: credentials end with the session',
    sql: 'CREATE TABLE im_endings (user TEXT PRIMARY KEY, count INTEGER NOT NULL) WITHOUT ROWID',
  },
  {
    name: 'chat service: greetings outlast friendships',
    sql: `
      CREATE TABLE im_greetings (
        user TEXT NOT NULL,
        friend TEXT NOT NULL,
        PRIMARY KEY (user, friend)
      ) WITHOUT ROWID;
      INSERT INTO im_greetings SELECT user, friend FROM im_friends WHERE hasGreeted = 1;
      ALTER TABLE im_friends DROP COLUMN hasGreeted;
    `,
  },
  {
    name: 'chat service: messages reach closed phones',
    sql: "ALTER TABLE im_devices ADD COLUMN pushToken TEXT NOT NULL DEFAULT ''",
  },
  {
    name: 'chat service: groups that have ended stay in the list',
    sql: `
      -- 'dissolved' or 'removed', until this person deletes the chat.
      ALTER TABLE im_views ADD COLUMN ending TEXT;
      -- What the group was called, and how it looked, when this person was last in it.
      ALTER TABLE im_views ADD COLUMN lastProfile TEXT;
    `,
  },
  {
    name: 'chat service: changes are made once',
    sql: `
      -- By the key under which a phone asks again until it has the answer.
      CREATE TABLE im_made (
        id INTEGER PRIMARY KEY,
        user TEXT NOT NULL,
        key TEXT NOT NULL,
        answer TEXT NOT NULL,
        UNIQUE (user, key)
      );
    `,
  },
  {
    name: 'chat service: who has wished for a friendship',
    sql: `
      -- Whether this person has asked for it or agreed; others may have added them unasked.
      ALTER TABLE im_friends ADD COLUMN isOwnWish INTEGER NOT NULL DEFAULT 1;
    `,
  },
];
