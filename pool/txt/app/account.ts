/*
 * Builds the texts for logging in, registering, binding a phone and changing a password. Each
 * exported function asks `t` to choose among the simplified, English and traditional versions and
 * files the result under a simplified Chinese key. The key is only a name for lookup and may
 * differ from the text shown, so wording can change while the key stays. Phrases written alike in
 * both Chinese scripts are given just two versions. Entries with a changing part are functions,
 * and their first version sets the parameter types for the others.
 */
import type { Say } from '../language.ts'

/** `female` is the value that means female in the record. */
const gender = (t: Say, female: string) =>
  t(
    (value: string) => `性别: ${value === female ? '女' : '男'}`,
    value => `Gender: ${value === female ? 'Female' : 'Male'}`,
    value => `性別: ${value === female ? '女' : '男'}`,
  )

/**
 * The keys use both 帐 and 账, so copy them exactly. Only the simplified prompt for the account
 * mentions a phone number; the other two ask for the account alone.
 */
export const uiLogin = (t: Say) => ({
  请输入帐号或手机号: t('请输入账号或手机号', 'Please input user ID', '請輸入帳號'),
  请输入密码: t('请输入密码', 'Please input password', '請輸入密碼'),
  登录: t('登录', 'Log in', '登錄'),
  忘记密码: t('忘记密码', 'Forgot password', '忘記密碼'),
  注册: t('注册', 'Register', '註冊'),
  登录帐号: t('登录账号', 'Game account', '登錄帳號'),
  FB登录: t('Facebook登录', 'Facebook login', 'Facebook登錄'),
  暂不支持: t('暂不支持，敬请关注！', 'Not supported yet.', '暫不支持，敬請關注！'),
  登录翠柠账号: t('游戏账号登录', 'Game account login', '遊戲帳號登錄'),
  选择头像: t('选择头像', 'Avatar', '選擇頭像'),
})

/**
 * Records code the gender in two ways, and the comparison is exact: `性别x('F')` gives "Gender:
 * Female", while `性别f` needs `'female'` for that. Any other value, even an empty one, reads as
 * male, so choose the entry that fits the record. The step titles print their numbers as given:
 * `注册帐号title(1, 3)` gives "Register (1/3)". `注册tip2` and `保护Info` share their English text but
 * differ in Chinese, so an edit to one may concern the other.
 */
export const uiReg = (t: Say) => ({
  请输入您的称呼: t('请输入您的称呼', 'Please input your nickname', '請輸入您的稱呼'),
  下一步: t('下一步', 'Next'),
  确认密码: t('请确认密码', 'Confirm password', '請確認密碼'),
  注册tip: t(
    '使用真实姓名可以让好友更快找到您，有趣的昵称则能帮您结识更多新朋友。被举报的不雅昵称将会被系统重置，请您谨慎填写。',
    'Note: Offensive nickname will be reset by system.',
    '使用真實姓名可以讓好友更快找到您，有趣的暱稱則能幫您結識更多新朋友。被舉報的不雅暱稱將會被系統重置，請您謹慎填寫。',
  ),
  注册帐号title: t(
    (i: number, all: number) => `注册账号(${i}/${all})`,
    (i, all) => `Register (${i}/${all})`,
    (i, all) => `註冊帳號(${i}/${all})`,
  ),
  性别女: t('性别: 女', 'Gender: Female', '性別: 女'),
  性别x: gender(t, 'F'),
  性别f: gender(t, 'female'),
  生日: t('生日', 'Birthday'),
  生日x: t(
    (date: string) => `生日: ${date}`,
    date => `Birthday: ${date}`,
  ),
  创建帐号: t('创建账号', 'Create account', '創建帳號'),
  注册tip2: t(
    '建议您使用六位以上的字母和数字作为密码。设置密码可以防止账号被他人盗用，避免因手机损坏而丢失账号，您还可以用它在其它设备上登录自己的游戏账号，继续您的游戏。',
    'Password is important to protect your account. You can also log in your account on other devices with your user ID and password.',
    '建議您使用六位以上的字母和數字作為密碼。設置密碼可以防止帳號被他人盜用，避免因手機損壞而丟失帳號，您還可以用它在其它設備上登錄自己的遊戲帳號，繼續您的遊戲。',
  ),
  账号: t(
    (id: string) => `您的游戏账号: ${id}`,
    id => `Your game account: ${id}`,
    id => `您的遊戲帳號: ${id}`,
  ),
  进入游戏: t('进入游戏', 'OK', '進入遊戲'),
  牢记账号: t(
    '请您牢记自己的游戏账号。配合您设置的密码，您可以用它登录其它设备。',
    'Please keep in mind your user ID and password.',
    '請您牢記自己的遊戲帳號。配合您設置的密碼，您可以用它登錄其它設備。',
  ),
  帐号安全: t(
    '您的账号目前没有任何保护，一旦忘记密码或者账号被盗将很难找回。建议您现在就绑定手机，也可以稍后在“账号安全”设置中进行绑定。',
    "Your account isn't protected yet. If you forget your password or your account gets stolen, it is hard to recover. Bind a phone now, or later in the security settings.",
    '您的帳號目前沒有任何保護，一旦忘記密碼或者帳號被盜將很難找回。建議您現在就綁定手機，也可以稍後在“帳號安全”設置中進行綁定。',
  ),
  绑定手机: t('绑定手机', 'Bind phone', '綁定手機'),
  帐号注册完成: t('账号注册完成！', 'Registration success.', '帳號註冊完成！'),
  网络错误: t('网络错误: 连接服务器异常。', 'Network error.', '網路錯誤: 連接伺服器異常。'),
  重试: t('重试', 'Retry', '重試'),
  确认网络环境: t(
    '请确认您的网络环境良好！',
    'Please check your network connection.',
    '請確認您的網路環境良好！',
  ),
  帐号注册失败: t('账号注册失败！', 'Registration failed.', '帳號註冊失敗！'),
  完善帐号title: t(
    (i: number, all: number) => `完善账号信息(${i}/${all})`,
    (i, all) => `Complete profile (${i}/${all})`,
    (i, all) => `完善帳號資訊(${i}/${all})`,
  ),
  保护Title: t('保护您的账号', 'Protect your account', '保護您的帳號'),
  保护Way1: t('为账号设置密码: ', 'Set password: ', '為帳號設置密碼: '),
  保护Way2: t('方式二，将账号与Facebook关联: ', 'Or bind it to Facebook: ', '方式二，將帳號與Facebook關聯: '),
  使用密码: t('设置密码', 'Set password', '設置密碼'),
  使用FB: t('绑定Facebook账号', 'Bind to Facebook', '綁定Facebook帳號'),
  保护Info: t(
    '保护账号可以防止账号被他人盗用，避免因手机损坏而丢失账号，您还可以在其它设备上登录自己的游戏账号，继续您的游戏。',
    'Password is important to protect your account. You can also log in your account on other devices with your user ID and password.',
    '保護帳號可以防止帳號被他人盜用，避免因手機損壞而丟失帳號，您還可以在其它設備上登錄自己的遊戲帳號，繼續您的遊戲。',
  ),
})

/**
 * `已绑定手机号` ends with a colon and a space in each language, ready for the number to follow. `绑定tip`
 * warns that players can't undo the binding themselves, and `已绑定` sends them to support for it;
 * keep the two in agreement.
 */
export const uiBindingPhone = (t: Say) => ({
  输入手机号: t('请输入您的手机号', 'Phone number', '請輸入您的手機號'),
  输入验证码: t('请输入您的验证码', 'Verification code', '請輸入您的驗證碼'),
  绑定: t('绑定', 'Bind', '綁定'),
  绑定tip: t(
    '手机号与账号绑定后无法自行解除绑定。请您填写正确的手机号码，以保证账号安全。',
    "You can't unbind your phone number yourself. Please enter the right one to keep your account safe.",
    '手機號與帳號綁定後無法自行解除綁定。請您填寫正確的手機號碼，以保證帳號安全。',
  ),
  获取验证码: t('获取验证码', 'Get code', '獲取驗證碼'),
  已绑定手机号: t('已绑定手机号: ', 'Phone number: ', '已綁定手機號: '),
  已绑定: t(
    '恭喜您绑定成功！如果想更换手机号或解除绑定，请联系客服。',
    'Your phone is bound! To change or remove the number, please contact support.',
    '恭喜您綁定成功！如果想更換手機號或解除綁定，請聯繫客服。',
  ),
  通讯录: t('通讯录', 'Contacts', '通訊錄'),
  客服: t('客服', 'Support'),
  下一步: t('下一步', 'Next'),
})

/**
 * Holds only the labels. The complaints about empty or unequal passwords are in `error`, and the
 * one about a wrong current password is in `bindphoneError`.
 */
export const uiResetPswd = (t: Say) => ({
  输入旧密码: t('输入旧密码', 'Current password', '輸入舊密碼'),
  输入新密码: t('输入新密码', 'New password', '輸入新密碼'),
  重复新密码: t('重复输入一次新密码', 'Confirm new password', '重複輸入一次新密碼'),
  忘记密码: t('忘记密码', 'Forgot password', '忘記密碼'),
  修改: t('修改', 'Save'),
})
