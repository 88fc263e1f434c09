/*
 * Provides the labels of the player's own page, the profile editor and the settings pages for
 * notifications, privacy and general options. Each page has its own function that builds a table
 * from `t`, so the same word may occur in several tables and has to be changed in each. Most
 * entries are plain strings; a few take values, hold a list, or nest a further table. A label that
 * ends in a colon and a space expects its value right after it.
 */
import type { Say } from '../language.ts'

/**
 * The aim sensitivity levels are a list ordered from fast to fine, so position 0 is the fast one
 * in each language; reordering one list would mislabel the setting. The invite line takes two
 * numbers, but English shows just the first: 5 and 2 give "Invited: 5", while the Chinese texts
 * show both.
 */
export const uiMineTab = (t: Say) => ({
  姓名: t('姓名', 'Name'),
  游客账号: t('游客账号，请完善资料。', 'Guest account, please register.', '遊客帳號，請完善資料。'),
  账号: t('游戏账号: ', 'Game account: ', '遊戲帳號: '),
  相册: t('相册', 'Album', '相冊'),
  情报: t('情报', 'Intel.', '情報'),
  游戏: t('游戏', 'Games', '遊戲'),
  设置: t('设置', 'Settings', '設置'),
  财富: t('财富', 'Wealth', '財富'),
  勋章: t('勋章', 'Badges', '勳章'),
  个人动态: t('个人动态', 'News', '個人動態'),
  兴趣爱好: t('兴趣爱好', 'Hobbies', '興趣愛好'),
  个性签名: t('个性签名', 'Signature', '個性簽名'),
  来自: t('来自', 'From', '來自'),
  游戏中: t('当前游戏', 'Games', '當前遊戲'),
  等待中: t('等待队列', 'Invites', '等待佇列'),
  请稍后: t('请稍后……', 'Loading...', '請稍後……'),
  更多: t('更多', 'More'),
  对话: t('对话', 'Chat', '對話'),
  挑战: t('挑战', 'Challenge', '挑戰'),
  关注: t('关注', 'Favorite', '關注'),
  头像: t('头像', 'Avatar', '頭像'),
  年龄: t('年龄', 'Age', '年齡'),
  生日: t('生日', 'Birthday'),
  个人信息: t('个人信息', 'Profile', '個人資訊'),
  星座: t('星座', 'Zodiac'),
  FaceBook未关联: t('未登录Facebook', 'Facebook off', '未登錄Facebook'),
  FaceBook已关联: t('已登录Facebook', 'Facebook on', '已登錄Facebook'),
  瞄准灵敏度: t('瞄准灵敏度', 'Aim Sensitivity', '瞄準靈敏度'),
  瞄准灵敏度分级: t(['快 速', '标 准', '精 细'], ['Fast', 'Normal', 'Accurate'], ['快 速', '標 準', '精 細']),
  我的邀请码: t('我的邀请码', 'My invite code', '我的邀請碼'),
  我的已邀请: t(
    (invited: number, safe: number) => `已邀请: ${invited} / 已保护: ${safe}`,
    invited => `Invited: ${invited}`,
    (invited, safe) => `已邀請: ${invited} / 已保護: ${safe}`,
  ),
  桌面图案: t('桌面图案', 'Table Decals', '桌面圖案'),
  意见反馈: t('建议和吐槽', 'Advice and Feedback', '建議和吐槽'),
  开始直播: t('开始直播', 'Live Sharing', '開始直播'),
  停止直播: t('停止直播', 'Stop Sharing'),
  勋章类型1: t('球技成就', 'Performance'),
  勋章类型2: t('闯关成就', 'Challenges', '闖關成就'),
  勋章类型3: t('活跃成就', 'Activities', '活躍成就'),
  勋章类型4: t('光辉成就', 'Glory', '光輝成就'),
})

/**
 * 字段提示 is a table inside the table, so a hint is read one level deeper, as in `table.字段提示.intro`.
 * Its Latin keys are the names of profile fields and have to match them exactly.
 */
export const uiChange = (t: Say) => ({
  名字: t('名字', 'Name'),
  取消: t('取消', 'Cancel'),
  保存: t('保存', 'Save'),
  定位到的位置: t(
    (place: string) => `定位到的位置: ${place}`,
    place => `Location: ${place}`,
  ),
  无法定位当前位置: t('无法定位当前位置', 'Can not get your location.', '無法定位當前位置'),
  地区: t('地区', 'From', '地區'),
  完善个人信息: t('完善个人信息', 'Complete profile', '完善個人資訊'),
  /** Hints in the empty fields of the profile's editors. */
  字段提示: {
    userName: t('您的昵称', 'What others call you', '您的暱稱'),
    intro: t('用一句话介绍自己', 'Say something about yourself', '用一句話介紹自己'),
    hobby: t('您平时喜欢做什么', 'What you like to do', '您平時喜歡做什麼'),
    curResidence: t('您住在哪里', 'Where you live', '您住在哪裡'),
  },
  编辑个性签名: t('点击编辑个性签名', 'Click to edit the signature', '點擊編輯個性簽名'),
})

/**
 * 账号与安全 and 账号安全 carry identical texts under two keys, so a rewording has to be made in both. The
 * version line joins two strings without checking them: '2.1' and '40' give "V2.1 - 40" in
 * English. The text for a bound account brings its own brackets, so none should be added around
 * it.
 */
export const uiSet = (t: Say) => ({
  退出登录: t('退出登录', 'Log out', '退出登錄'),
  切换账号: t('切换账号', 'Switch account', '切換帳號'),
  账号与安全: t('账号安全', 'Security', '帳號安全'),
  账号安全: t('账号安全', 'Security', '帳號安全'),
  消息通知: t('消息通知', 'Notifications'),
  最新版本: t('检查新版本', 'Check update', '檢查新版本'),
  游戏设置: t('游戏设置', 'Game settings', '遊戲設置'),
  绑定手机: t('绑定手机', 'Bind phone', '綁定手機'),
  绑定Facebook: t('绑定Facebook账号', 'Bind to Facebook', '綁定Facebook帳號'),
  账号: t('账号', 'Game account', '帳號'),
  修改密码: t('修改密码', 'Change password', '修改密碼'),
  安全中心: t('安全中心', 'Security'),
  已绑定: t('（已绑定）', '(Bound)', '（已綁定）'),
  隐私: t('隐私', 'Privacy', '隱私'),
  通用: t('通用', 'General'),
  版本xx: t(
    (app: string, scripts: string) => `版本: v. ${app} - ${scripts}`,
    (app, scripts) => `V${app} - ${scripts}`,
  ),
  是否切换账号: t(
    '当前账号还没有完善信息，切换至其它账号后将无法找回！是否确定切换账号？',
    "You haven't completed your profile yet. You will lose your account after switching. Would you like to continue?",
    '當前帳號還沒有完善資訊，切換至其它帳號後將無法找回！是否確定切換帳號？',
  ),
  我的游戏: t('我的游戏', 'My Games', '我的遊戲'),
})

/**
 * 声音 and 音效 both read "Sound" in English but are separate entries with different Chinese texts, so
 * they should not be merged.
 */
export const uiMessageRmd = (t: Say) => ({
  聊天提醒: t('聊天提醒', 'Chat notification'),
  邀请提醒: t('邀请提醒', 'Invite notification', '邀請提醒'),
  情报提醒: t('情报提醒', 'Intel. notification', '情報提醒'),
  被关注提醒: t('被关注提醒', 'Friend notification', '被關注提醒'),
  声音: t('声音', 'Sound', '聲音'),
  振动: t('振动', 'Vibration', '振動'),
  勿扰时段: t('勿扰时段', 'Do not disturb', '勿擾時段'),
  勿扰时段tip: t(
    '勿扰时段设置后，手机在这个时间段收到的通知将不会有任何声音和振动。',
    'Notifications make no sound and no vibration during these hours.',
    '勿擾時段設置後，手機在這個時間段收到的通知將不會有任何聲音和振動。',
  ),
  音效: t('音效', 'Sound'),
  音乐: t('音乐', 'Music', '音樂'),
})

/**
 * The entries about nearby players and about hiding intel. are worded as a restriction: the
 * setting is on when something is hidden. Rewording one as a permission would turn its meaning
 * around.
 */
export const uiPrivacy = (t: Say) => ({
  附近不出现: t('不在附近的人的列表中出现', 'Hide me from nearby players', '不在附近的人的列表中出現'),
  不让看情报: t('不让他/她浏览我的情报', 'Hide my intel. from this player', '不讓他/她瀏覽我的情報'),
  不看他情报: t('情报提醒', 'Intel. notification', '情報提醒'),
  能评论我: t('我关注的人才能对我进行评论', 'Only my favorites can comment', '我關注的人才能對我進行評論'),
})

/**
 * The picture entry is also worded as hiding, so on means no pictures.
 */
export const uiCommon = (t: Say) => ({
  不看情报中的图: t('不看情报中的图片', 'Hide pictures in intel.', '不看情報中的圖片'),
  黑名单: t('黑名单', 'Blacklist', '黑名單'),
  清理缓存: t('清理缓存', 'Clear cache', '清理緩存'),
})
