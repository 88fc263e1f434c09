/*
 * Builds the messages for what can go wrong, in groups that `appTexts` adds to the text table
 * under the names of their functions. Nothing here looks at a failure itself: the caller picks the
 * group and the key. Keys are simplified Chinese phrases, often shorter than the message or worded
 * differently. A message that includes a user, a price or a reason is a function to be called with
 * it, while the others are finished strings. Some entries are questions or hints, not errors, so
 * read the text before choosing how to show it.
 */
import type { Say } from '../language.ts'

/** Length of a server maintenance; 0 or none means unknown. */
const maintenance = (t: Say) =>
  t(
    (minutes?: number | string) =>
      minutes
        ? `服务器维护中，预计需要${minutes}完成维护！维护期间，您仍然可以在离线畅玩模式中继续游戏。`
        : '服务器维护中！维护期间，您仍然可以在离线畅玩模式中继续游戏。',
    minutes =>
      minutes
        ? `Server is under maintenance, will be back in about ${minutes} minutes.`
        : 'Server is under maintenance.',
    minutes =>
      minutes
        ? `伺服器維護中，預計需要${minutes}完成維護！維護期間，您仍然可以在離線暢玩模式中繼續遊戲。`
        : '伺服器維護中！維護期間，您仍然可以在離線暢玩模式中繼續遊戲。',
  )

/**
 * Many failures that the Chinese texts tell apart are just "Network error." in English, so an
 * English report may not reveal which key was used. The keys ending in `-3` are for invitations
 * already accepted, rejected or canceled; their hyphen calls for quotes and access by brackets.
 * `删除情报错误(5, '')` gives "Failed to delete the post: (code: 5) System error.", because an empty
 * reason is replaced. `用户信息失败` and `获取用户信息失败` have the same texts, so change them together.
 * `花钻石加入邀请队列` and `游客不能送礼` ask a question and need a way to answer.
 */
export const error = (t: Say) => ({
  提示: t('提示', 'Information'),
  检查网络: t(
    '请检查您的网络是否通畅。',
    'Please check your network connection.',
    '請檢查您的網路是否通暢。',
  ),
  没有连接: t('没有可用的网络连接', 'No network connection available.', '沒有可用的網路連接'),
  网络错误: t('网络错误！', 'Network error.', '網路錯誤！'),
  没有用户: t('没有找到该用户！', 'User not existed!', '沒有找到該用戶！'),
  输入手机号: t('请您输入正确的手机号！', 'Please input valid phone number.', '請您輸入正確的手機號！'),
  输入绑定手机号: t('请您输入绑定的手机号！', 'Please input phone number.', '請您輸入綁定的手機號！'),
  不能频繁操作: t(
    '您的操作过于频繁，请稍后重试。',
    'You are doing this too often. Please try again later.',
    '您的操作過於頻繁，請稍後重試。',
  ),
  验证码不正确: t('验证码不正确！', 'Wrong verification code!', '驗證碼不正確！'),
  先登录: t('请您先登录！', 'Please log in first.', '請您先登錄！'),
  删除照片失败: t('当前网络信号差，删除图片失败！', 'Network error.', '當前網路信號差，刪除圖片失敗！'),
  游客不能送礼: t(
    '只有注册用户才能赠送钻石，是否现在注册？',
    'Only registered users can send gems. Would you like to register now?',
    '只有註冊用戶才能贈送鑽石，是否現在註冊？',
  ),
  钻石不足: t('您的钻石不足！', "You don't have enough gems!", '您的鑽石不足！'),
  发送游戏邀请失败: t('发送游戏邀请失败！', 'Network error.', '發送遊戲邀請失敗！'),
  /** Title for an invitation that the server has refused. */
  邀请未发出: t('发送游戏邀请失败！', 'Invitation not sent', '發送遊戲邀請失敗！'),
  网络或用户信息错误: t(
    (info: string) => `网络或用户信息错误，具体原因: ${info}`,
    info => `Network or account error, reason: ${info}`,
    info => `網路或使用者資訊錯誤，具體原因: ${info}`,
  ),
  发出邀请过多: t(
    '您发出的游戏邀请过多，请先取消一些邀请。',
    "You can't send more game invitations. Please try to cancel some invitations first.",
    '您發出的遊戲邀請過多，請先取消一些邀請。',
  ),
  花钻石加入邀请队列: t(
    (n: number) => `对方的邀请队列已满，您可以花费${n}个钻石加入邀请队列，是否加入？`,
    n => `Opponent's queue is full, would you like to spend ${n} gems to join?`,
    n => `對方的邀請佇列已滿，您可以花費${n}個鑽石加入邀請佇列，是否加入？`,
  ),
  筹码不足: t('您的筹码不足！', "You don't have enough chips!", '您的籌碼不足！'),
  对手用户Id不存在: t('对手的用户ID不存在！', 'User not existed!', '對手的用戶ID不存在！'),
  有未接受请求: t(
    '您和对方之间已经有未接受的游戏邀请！',
    'There is already a game invitation between you and this user.',
    '您和對方之間已經有未接受的遊戲邀請！',
  ),
  进行游戏超上限: t(
    '您正在进行的游戏数量已达上限！',
    'The number of your on-going games has reached the limit.',
    '您正在進行的遊戲數量已達上限！',
  ),
  进行同类型游戏: t(
    '您和对方正在进行同类型的游戏！',
    'There is already an on-going game between you and this user.',
    '您和對方正在進行同類型的遊戲！',
  ),
  对方同类游戏邀请: t(
    '对方已经向您发出了同类型的游戏邀请！',
    'There is already a game invitation between you and this user.',
    '對方已經向您發出了同類型的遊戲邀請！',
  ),
  删除情报失败: t('删除情报失败！', 'Failed to delete the post!', '刪除情報失敗！'),
  删除情报错误: t(
    (code: number, info: string) => `删除情报时发生错误: （代码: ${code}） ${info || '系统错误。'}`,
    (code, info) => `Failed to delete the post: (code: ${code}) ${info || 'System error.'}`,
    (code, info) => `刪除情報時發生錯誤: （代碼: ${code}） ${info || '系統錯誤。'}`,
  ),
  密码不能为空: t('密码不能为空！', 'Password can not be empty!', '密碼不能為空！'),
  密码不一致: t(
    '两次输入的密码不一致！',
    'The passwords you entered must be the same!',
    '兩次輸入的密碼不一致！',
  ),
  接受邀请失败: t('接受邀请失败！', 'Network error.', '接受邀請失敗！'),
  拒绝邀请失败: t('拒绝邀请失败！', 'Network error.', '拒絕邀請失敗！'),
  取消邀请失败: t('取消邀请失败！', 'Network error.', '取消邀請失敗！'),
  '接受邀请失败-3': t(
    '接受邀请失败: 该邀请已被接受、拒绝或取消。',
    'This game invitation has been accepted, rejected or canceled.',
    '接受邀請失敗: 該邀請已被接受、拒絕或取消。',
  ),
  '拒绝邀请失败-3': t(
    '拒绝邀请失败: 该邀请已被接受、拒绝或取消。',
    'This game invitation has been accepted, rejected or canceled.',
    '拒絕邀請失敗: 該邀請已被接受、拒絕或取消。',
  ),
  '取消邀请失败-3': t(
    '取消邀请失败: 该邀请已被接受、拒绝或取消。',
    'This game invitation has been accepted, rejected or canceled.',
    '取消邀請失敗: 該邀請已被接受、拒絕或取消。',
  ),
  网差设置头像失败: t('当前网络信号差，设置头像失败！', 'Network error.', '當前網路信號差，設置頭像失敗！'),
  网差更改年龄失败: t('当前网络信号差，更改年龄失败！', 'Network error.', '當前網路信號差，更改年齡失敗！'),
  网差更改姓名失败: t('当前网络信号差，更改姓名失败！', 'Network error.', '當前網路信號差，更改姓名失敗！'),
  网差更改个人签名失败: t(
    '当前网络信号差，更改个性签名失败！',
    'Network error.',
    '當前網路信號差，更改個性簽名失敗！',
  ),
  网差更改兴趣爱好失败: t(
    '当前网络信号差，更改兴趣爱好失败！',
    'Network error.',
    '當前網路信號差，更改興趣愛好失敗！',
  ),
  网差更改现居住地失败: t(
    '当前网络信号差，更改现居住地失败！',
    'Network error.',
    '當前網路信號差，更改現居住地失敗！',
  ),
  网差更改性别失败: t('当前网络信号差，更改性别失败！', 'Network error.', '當前網路信號差，更改性別失敗！'),
  操作失败请重试: t('操作失败，请重试！', 'Failed. Please try again.', '操作失敗，請重試！'),
  输入正确用户名: t('请您输入正确的用户名！', 'User ID is not correct!', '請您輸入正確的用戶名！'),
  输入正确密码: t('请您输入正确的密码！', 'Password is not correct!', '請您輸入正確的密碼！'),
  游戏未登陆成功: t('游戏未登录成功！', 'Log in failed.', '遊戲未登錄成功！'),
  定位失败: t(
    '定位失败！请在"设置"->"隐私"->"定位服务"中打开定位。',
    'Locating failed. Please enable location services in your device settings.',
    '定位失敗！請在"設置"->"隱私"->"定位服務"中打開定位。',
  ),
  附近没有人: t('附近没有找到其他玩家。', 'Can not find users nearby.', '附近沒有找到其他玩家。'),
  输入正确用户名长度: t(
    (n: number) => `请您输入正确的用户名，长度为1~${n}！`,
    n => `Please input correct nickname, 1~${n} characters.`,
    n => `請您輸入正確的用戶名，長度為1~${n}！`,
  ),
  旧密码为空: t('请您输入旧密码！', 'Please input current password!', '請您輸入舊密碼！'),
  新密码为空: t('请您输入新密码！', 'Please input new password!', '請您輸入新密碼！'),
  下载失败网络: t(
    '下载失败，请检查您的网络是否通畅。',
    'Downloading failed. Please check your network connection.',
    '下載失敗，請檢查您的網路是否通暢。',
  ),
  用户信息失败: t('获取用户信息失败！', 'Can not get user info!', '獲取用戶資訊失敗！'),
  添加关注失败: t('添加关注失败！', 'Network error.', '添加關注失敗！'),
  取消关注失败: t('取消关注失败！', 'Network error.', '取消關注失敗！'),
  移除粉丝失败: t('移除粉丝失败！', 'Network error.', '移除粉絲失敗！'),
  添加屏蔽失败: t('添加屏蔽失败！', 'Network error.', '添加阻止失敗！'),
  移除屏蔽失败: t('取消屏蔽失败！', 'Network error.', '取消阻止失敗！'),
  获取用户信息失败: t('获取用户信息失败！', 'Can not get user info!', '獲取用戶資訊失敗！'),
  头像上传失败: t('头像上传失败！', 'Network error.', '頭像上傳失敗！'),
  用户不存在: t('用户不存在！', 'User not existed!', '用戶不存在！'),
  登陆信息错误: t('登录信息错误，请重试！', 'Log in failed. Please try again.', '登錄資訊錯誤，請重試！'),
  Facebook登录失败: t('Facebook登录失败！', 'Facebook login failed.', 'Facebook登錄失敗！'),
  AR启动失败: t('AR启动失败', 'AR Start Failed', 'AR啟動失敗'),
  AR启动失败Info: t(
    'AR启动失败，请检查您的设置。',
    'AR start failed. Please check your device settings.',
    'AR啟動失敗，請檢查您的設置。',
  ),
})

/**
 * Covers passwords and Facebook accounts as well as phones. Mind the direction of similar keys:
 * `帐号已绑定Facebook号` means that the game account already belongs to another Facebook account,
 * `Facebook号已绑定` that the Facebook account is already taken by another game account. The same
 * holds for `帐号已绑定手机号` and `手机号已绑定`. `Facebook号没翠柠号` offers to register a new account, so it needs
 * an answer, and `登录Facebook提示` explains beforehand that two unbound accounts will be joined by
 * the login.
 */
export const bindphoneError = (t: Say) => ({
  帐号已绑定手机号: t(
    '您的账号已绑定手机号，不能重复绑定！',
    'Your account already has a phone number.',
    '您的帳號已綁定手機號，不能重複綁定！',
  ),
  验证码错误: t('验证码错误！', 'Wrong verification code!', '驗證碼錯誤！'),
  验证码过期: t(
    '验证码已过期，请重新获得。',
    'This code has expired. Please get a new one.',
    '驗證碼已過期，請重新獲得。',
  ),
  没有验证码信息: t(
    '没有找到对应的验证码信息。',
    'No verification code found.',
    '沒有找到對應的驗證碼資訊。',
  ),
  手机号已绑定: t(
    '手机号已被绑定或不能参与注册。',
    "This phone number is taken or can't be used.",
    '手機號已被綁定或不能參與註冊。',
  ),
  未绑定手机号: t(
    '您的账号未绑定手机号！',
    'Your account has no phone number yet.',
    '您的帳號未綁定手機號！',
  ),
  旧密码不正确: t('旧密码不正确！', 'Your current password is wrong!', '舊密碼不正確！'),
  频繁发送验证码: t(
    '为了避免您受到不必要的骚扰，不能过于频繁的向手机发送验证码。',
    "To protect you from unwanted messages, codes can't be sent to your phone too often.",
    '為了避免您受到不必要的騷擾，不能過於頻繁的向手機發送驗證碼。',
  ),
  帐号已绑定Facebook号: t(
    '您的账号已与另一个Facebook账号绑定，请使用该Facebook账号登录。',
    'Your account has been bound to another Facebook ID. Please log in with that Facebook ID.',
    '您的帳號已與另一個Facebook帳號綁定，請使用該Facebook帳號登錄。',
  ),
  Facebook号已绑定: t(
    'Facebook账号已被绑定，不能重复绑定！',
    'This Facebook ID has been bound to another account.',
    'Facebook帳號已被綁定，不能重複綁定！',
  ),
  Facebook号没翠柠号: t(
    '该Facebook账号尚未与游戏账号绑定，是否使用该账号注册一个新的游戏账号？',
    "This Facebook ID hasn't been bound to any accounts. Would you like to register a new account with this Facebook ID?",
    '該Facebook帳號尚未與遊戲帳號綁定，是否使用該帳號註冊一個新的遊戲帳號？',
  ),
  登录Facebook提示: t(
    '如果当前的游戏账号未绑定Facebook账号，且您即将登录的Facebook账号未绑定游戏账号，则该Facebook账号将与当前的游戏账号绑定。',
    'If your account and your Facebook ID are both unbound, they will be bound together after Facebook login.',
    '如果當前的遊戲帳號未綁定Facebook帳號，且您即將登錄的Facebook帳號未綁定遊戲帳號，則該Facebook帳號將與當前的遊戲帳號綁定。',
  ),
})

/**
 * `服务器维护` holds the function that `maintenance` returns, so it must be called even when the length
 * is unknown. In English, `服务器维护(30)` promises a return "in about 30 minutes", while `服务器维护()` and
 * `服务器维护(0)` say only that the server is under maintenance. `用户x不存在` puts the login ID into the
 * message as it is: `'a17'` gives "User a17 not existed!". `别的地方被登录` isn't about a failed attempt:
 * it tells a player that the account is now in use on another device.
 */
export const loginError = (t: Say) => ({
  登录失败: t('登录失败', 'Log in failed!', '登錄失敗'),
  时间戳过期: t('登录时间戳已过期！', 'Login timestamp has expired!', '登錄時間戳記已過期！'),
  没LoginId: t('没有LoginId！', 'Login ID missing!', '沒有LoginId！'),
  密码错误: t('密码错误！', 'Password error!', '密碼錯誤！'),
  用户x不存在: t(
    (loginId: string) => `用户${loginId}不存在！`,
    loginId => `User ${loginId} not existed!`,
    loginId => `用戶${loginId}不存在！`,
  ),
  没token: t('没有Token！', 'Token missing!', '沒有Token！'),
  注册失败: t('注册失败！', 'Registration failed!', '註冊失敗！'),
  验证失败: t('验证失败！', 'Authentication failed!', '驗證失敗！'),
  别的地方被登录: t(
    '您的账号已在别的设备上登录！',
    'Your account has been logged onto another device.',
    '您的帳號已在別的設備上登錄！',
  ),
  服务器维护: maintenance(t),
})

/**
 * `用户Token错误` accepts a token but leaves it out of the message. It is still a function, so it has
 * to be called like the two ID entries above it. Those two differ in Chinese, but in English both
 * read "User ID error: " and the ID. `已关注` answers a second attempt to follow the same user, and
 * `没关注` an attempt to drop someone who isn't followed.
 */
export const addLikeError = (t: Say) => ({
  目标ID错误x: t(
    (id: string) => `目标ID错误: ${id}`,
    id => `User ID error: ${id}`,
    id => `目標ID錯誤: ${id}`,
  ),
  用户ID错误x: t(
    (id: string) => `用户ID错误: ${id}`,
    id => `User ID error: ${id}`,
    id => `用戶ID錯誤: ${id}`,
  ),
  用户Token错误: t(
    (_token?: string) => '用户Token错误',
    () => 'Token error',
    () => '用戶Token錯誤',
  ),
  不能like自己: t('不能关注自己！', "You can't favorite yourself.", '不能關注自己！'),
  已关注: t('您已关注该用户！', 'You have already favorited this user.', '您已關注該用戶！'),
  没关注: t('您尚未关注该用户！', "You haven't favorited this user yet.", '您尚未關注該用戶！'),
  like队列满: t('关注队列已满！', 'Favorite list is full!', '關注佇列已滿！'),
  fans队列满: t('粉丝队列已满！', 'Fan list is full!', '粉絲佇列已滿！'),
})

/**
 * Some of these limits apply only between users who aren't friends: the length of a message and
 * its kind. The English texts call a message to such a user an accost. `招呼用完` is about a daily
 * allowance, so trying again on the same day doesn't help, whereas `缺少文本` is settled by typing
 * something.
 */
export const chatError = (t: Say) => ({
  认证错误: t('认证错误！', 'Authentication error!', '認證錯誤！'),
  自己消息: t('无法向自己发送消息！', 'Can not send message to yourself.', '無法向自己發送消息！'),
  被屏蔽: t('您已被该用户屏蔽！', 'You have been blocked by this user.', '您已被該用戶屏蔽！'),
  招呼用完: t('今日打招呼次数已用完！', "You can't send more accosts today!", '今日打招呼次數已用完！'),
  缺少文本: t('缺少文本，不能发送空消息！', 'Message is empty!', '缺少文本，不能發送空消息！'),
  非好友发过长信息: t(
    '非好友间不能发送过长的信息！',
    'Accost message is too long.',
    '非好友間不能發送過長的資訊！',
  ),
  非好友发此类信息: t(
    '非好友间不能发送此类信息！',
    'Can not send this kind of messages to non-friend users.',
    '非好友間不能發送此類資訊！',
  ),
  目标用户不存在: t('目标用户不存在，请重新发送！', 'User not existed!', '目標用戶不存在，請重新發送！'),
  只好友被加群聊: t('只有好友才能加入群聊！', 'Only friends can join a group chat.'),
  用户不在群聊: t(
    '当前用户不在群聊用户名单内！',
    "This user isn't in the group chat.",
    '當前用戶不在群聊用戶名單內！',
  ),
})

/**
 * For removing somebody who isn't a fan. The message for a removal that fails otherwise is
 * `移除粉丝失败` in `error`.
 */
export const delFansError = (t: Say) => ({
  不是fans: t('该用户不是您的粉丝！', 'This user is not your fan.', '該用戶不是您的粉絲！'),
})

/**
 * `赠送错误` is about the item and `礼包类型错误` about the type of the gift pack, but English has "Gift
 * error." for both. `余额不足` resembles `钻石不足` in `error` without being the same text, so a new
 * wording has to be entered in both places.
 */
export const postGiftError = (t: Say) => ({
  送自己物品: t('无法向自己赠送物品！', 'Can not send gift to yourself!', '無法向自己贈送物品！'),
  礼包上限: t(
    '今日可赠送的钻石礼包已达到上限！',
    "You can't send more gifts today!",
    '今日可贈送的鑽石禮包已達到上限！',
  ),
  赠送错误: t('赠送的物品无效！', 'Gift error.', '贈送的物品無效！'),
  礼包类型错误: t('礼包类型错误！', 'Gift error.', '禮包類型錯誤！'),
  余额不足: t('您的钻石余额不足！', "You don't have enough gems.", '您的鑽石餘額不足！'),
})
