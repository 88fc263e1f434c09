/**
 * Names the events that the usage log accepts, as unions joined into LogKey. Fixed alternatives
 * multiply out: the Gift template yields GetCashGift, GetTimeGift and GetVideoGift. A string
 * placeholder admits any suffix, so logFirstAct can append its category.
 */
type Session = 'AppLogin' | 'AppSwitchOut' | 'AppSwitchBack' | 'DailyLogin' | 'BindFBAccount'
type Menu = `MenuStart${string}` | 'StartStoryGame' | 'OnMiniVideoClk' | 'VSVideoChip'
type Game =
  | `Game${'Start' | 'Round' | 'End' | 'Speed'}`
  | 'AimAct'
  | 'SpeedUp'
  | 'UndoGame'
  | 'OverSkip'
  | 'AddBages'
  | 'DPAVideoLife'
type Lesson = `${'Start' | 'StartAR' | 'Next' | 'End'}Demo`
type Reward = `Get${'Cash' | 'Time' | 'Video'}Gift` | 'GetQuestReward' | 'ReceiveGiftDone' | 'StoryCash'
type Social =
  | `${'Add' | 'Del'}${'Like' | 'Fans' | 'Block'}`
  | `${'' | 'Accept' | 'Reject' | 'Cancel'}GameInvite`
  | 'ChannelInvite'
  | 'UploadPhoto'

/** The events of the session's topic "Log": what the player does. */
export type LogKey = Session | Menu | Game | Lesson | Reward | Social | `FirstAct_${string}`
