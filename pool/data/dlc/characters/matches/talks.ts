/*
 * Supplies the lines an opponent speaks during a match, as one list per occasion, in the languages
 * that `t` chooses between. `matchTalks` is the way in: it builds the general set, then lays over
 * it the set that `OWN` holds for the match's code, if there is one. The sets are functions of
 * `t`, so nothing is translated until a match asks for its lines. No state is kept between calls.
 */
import type { StageRecord } from '#pool/ixo/Pool/game/story/stageRecord.ts'
import type { Say } from '#pool/txt/language.ts'

/**
 * `talks` may be missing from a stage record; here that case is stripped off, so each set is an
 * object that can be spread.
 */
type Talks = NonNullable<StageRecord['talks']>

/**
 * The fallback for every occasion, so it has to stay complete: a set in `OWN` may leave out any
 * key and rely on this one. The spread at the end of `userDrop` adds two lines in Chinese and,
 * from the empty list, none in English.
 */
const banter = (t: Say): Talks => ({
  start: [t('来吧，让我看看你的本事！', "Come on, show me what you've got!", '來吧，讓我看看你的本事！')],
  userTurn: [
    t('该你了。', 'Your turn.', '該你了。'),
    t('给你一个机会，可别浪费哦。', "Here's your chance. Don't waste it.", '給你一個機會，可別浪費哦。'),
  ],
  aiTurn: [
    t('轮到我了！', 'My turn!', '輪到我了！'),
    t('看好了，球是这样打的。', 'Watch and learn.'),
    t('可惜可惜，那我就不客气了。', "Too bad. I won't hold back.", '可惜可惜，那我就不客氣了。'),
  ],
  userDrop: [
    t('好球！', 'Nice shot!'),
    t('运气不错嘛。', 'Lucky you.', '運氣不錯嘛。'),
    t('有两下子，我得认真了。', "Not bad. I'd better get serious.", '有兩下子，我得認真了。'),
    t('给我留几个球吧！', 'Leave some for me!', '給我留幾個球吧！'),
    ...t(['这球我也能进。', '别得意，好戏还在后头。'], [], ['這球我也能進。', '別得意，好戲還在後頭。']),
  ],
  userFoul: [
    t('犯规啦，自由球归我了！', 'Foul! Ball in hand for me.', '犯規啦，自由球歸我了！'),
    t('谢谢你的礼物。', 'Thanks for the present.', '謝謝你的禮物。'),
    t('别紧张，手不要抖嘛。', 'Nervous? Keep that hand still.', '別緊張，手不要抖嘛。'),
  ],
  aiFoul: [
    t('哎呀，手滑了。', 'Oops, my hand slipped.'),
    t('这张球台一定不平。', "This table can't be level.", '這張球檯一定不平。'),
    t('我是故意让你的。', 'I did that on purpose.', '我是故意讓你的。'),
  ],
  aiDrop: [
    t('进了！', 'In it goes!', '進了！'),
    t('小菜一碟。', 'Piece of cake.'),
    t('一切都在计划之中。', 'Just as I planned.', '一切都在計劃之中。'),
    t('今天手感真好。', "I'm on form today."),
    t('你先坐下歇一会儿吧。', 'Take a seat, this may take a while.', '你先坐下歇一會兒吧。'),
  ],
  userWin: [
    t(
      '恭喜，你赢了！下次我可不会再输。',
      "Well played, you win! Next time it's mine.",
      '恭喜，你贏了！下次我可不會再輸。',
    ),
  ],
  aiWin: [
    t('我赢了！练一练再来找我吧。', 'I win! Come back after some practice.', '我贏了！練一練再來找我吧。'),
  ],
})

/**
 * Covers the same nine occasions as `banter`, so none of the general lines remain in a match that
 * uses it.
 */
const scholar = (t: Say): Talks => ({
  start: [t('残局已布，阁下先请。', 'The endgame is laid. After you.', '殘局已佈，閣下先請。')],
  userTurn: [
    t('阁下请。', 'If you please.', '閣下請。'),
    t('且看阁下如何应对。', 'Let us see your answer.', '且看閣下如何應對。'),
  ],
  aiTurn: [
    t('那在下便献丑了。', 'Allow me, then.', '那在下便獻醜了。'),
    t('失之毫厘，谬以千里。', 'Off by a hair, wide by a mile.', '失之毫釐，謬以千里。'),
  ],
  userDrop: [
    t('妙哉！', 'Splendid!'),
    t('好俊的身手。', 'A graceful hand.'),
    t('此杆颇有章法。', 'There is method in that stroke.', '此桿頗有章法。'),
    t('阁下果然名不虚传。', 'You live up to your name.', '閣下果然名不虛傳。'),
  ],
  userFoul: [
    t('欲速则不达。', 'More haste, less speed.', '欲速則不達。'),
    t('无规矩不成方圆。', 'Rules are rules, my friend.', '無規矩不成方圓。'),
  ],
  aiFoul: [
    t('惭愧，惭愧。', 'How embarrassing.', '慚愧，慚愧。'),
    t('智者千虑，必有一失。', 'Even the wise may slip.', '智者千慮，必有一失。'),
  ],
  aiDrop: [
    t('承让。', 'You are too kind.', '承讓。'),
    t('水到渠成。', 'As water finds its way.'),
    t('熟能生巧罢了。', 'Mere practice.', '熟能生巧罷了。'),
  ],
  userWin: [
    t('阁下技高一筹，在下心服口服。', 'Yours is the finer art. I bow to it.', '閣下技高一籌，在下心服口服。'),
  ],
  aiWin: [
    t(
      '胜败乃兵家常事，改日再战。',
      'Every general loses a battle. Until another day.',
      '勝敗乃兵家常事，改日再戰。',
    ),
  ],
})

/**
 * Replaces the line for a player's win only; the other eight occasions keep the general lines.
 */
const lady = (t: Say): Talks => ({
  userWin: [
    t(
      '打得真漂亮，我输得心服口服！',
      'Beautifully played! You earned that one.',
      '打得真漂亮，我輸得心服口服！',
    ),
  ],
})
/**
 * Serves two match codes in `OWN`, so a change here shows in both.
 */
const duke = (t: Say): Talks => ({
  userWin: [
    t('后生可畏，老夫甘拜下风。', 'Remarkable. It is years since I last lost.', '後生可畏，老夫甘拜下風。'),
  ],
  aiWin: [t('年轻人，火候还差了一点。', 'Not quite yet, my young friend.', '年輕人，火候還差了一點。')],
})

/** The matches with lines of their own, by code. */
const OWN: Partial<Record<string, (t: Say) => Talks>> = {
  CTAiMa: lady,
  CTDaiJueYe_0: duke,
  CTDaiJueYe: duke,
  Dostrel: scholar,
}

/**
 * The order of the spreads matters: the later set wins, and it replaces whole lists instead of
 * adding to them. For `CTAiMa`, `userWin` is her single line and `aiWin` is still the one from
 * `banter`. A code without an entry spreads undefined, which adds nothing.
 */
export const matchTalks = (t: Say, codeName: string): Talks => ({ ...banter(t), ...OWN[codeName]?.(t) })
