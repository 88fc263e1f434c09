import type { Animation, Drawable, Item, ScrollBox, TextureBox } from '#host/hud/types.ts'
import type { ShownUser } from '#pool/ui/css/boxes.ts'

/** Who sits at the table, as the top of the page shows him. */
export interface SeatUser extends ShownUser {
  userId: string
}
/** A player's picture with all that hangs on it. */
interface SeatBox extends Item {
  imgOffline: Item
  hudVoice: Item
  /** From the start of the game on. */
  userInfo?: SeatUser
}
interface UserPic extends Item {
  setUser(user: SeatUser): void
}

export interface TopBox extends Item {
  /** Slides it up and back. */
  adFade: Animation
  /** Makes it clear while a finger aims. */
  adShow: Animation
  imgVS: Item
  boxP1: SeatBox
  boxP2: SeatBox
  /** By seat. */
  boxUsers: readonly [SeatBox, SeatBox]
  picP1: UserPic
  picP2: UserPic
  nameP1: Item
  nameP2: Item
  hotBoxP1: Item
  hotBoxP2: Item
  btnChat: Item
  btnMenu: Item & { setBtnImg(sheet: string, image: string): void }
  /** Only on the screens of stages. */
  btnReset?: Item
  timeBox1: Item
  timeBox2: Item
  hudScore: Item
  txtScore1: Item
  txtScore2: Item
  txtSubScore1: Item
  txtSubScore2: Item
  /** What the chat key does, once it is known; 0 hides it. */
  hasChat?: 0 | 1
  hasUndo?: 0 | 1
}
export interface Layer extends Item {
  adFade: Animation
}
export interface MenuBG extends Layer {
  btnRound: Item
  btnGG: Item
  btnExit: Item
  btnShare: Item
}
export interface RndListBG extends Layer {
  rndList: ScrollBox
  listInfo: Item
}
export interface VcrBox extends TextureBox {
  userPic: UserPic
  camBox: Item
  camImg: Drawable
}

/** Everything that the match shows over the table. */
export interface MatchBox extends Item {
  /** Covers the table while the screen comes and goes. */
  bgBox: Item
  topBox: TopBox
  boxAllBall: Item
  boxLBalls: Item
  boxRBalls: Item
  boxOfflineInfo: Item
  waitBox: Item
  camBox: Item
  camImg: Drawable
  boxMasterCam: Item
  imgMasterCam: Drawable
  infoFrm: Item
  btnStartRP: Item
  chatBG: Layer
  chatList: ScrollBox
  menuBG: MenuBG
  rndListBG: RndListBG
  VcrBG: Layer
  VcrBox: VcrBox
  hudTxtTime: Item
  objTxtTime: Drawable
  btnSpeed: Item
  btnMenu: TopBox['btnMenu']
}

const item = <T extends Item = Item>(box: Item, id: string): T => {
  const found = box.findItemById<T>(id)
  if (!found) throw new Error(`the match has no item "${id}"`)
  return found
}
const drawable = (box: Item, id: string) => box.requireObj(id)
const fadeOf = (box: Item) => box.requireAni(0)

/** Finds the parts once, so that nobody has to look for them during the game. */
export function findParts(root: Item): MatchBox {
  const box = root as MatchBox
  const topBox = findTop(item<TopBox>(root, 'TopBox'))
  const layer = <T extends Layer>(id: string, parts: Partial<T>) => {
    const found = item<T>(root, id)
    return Object.assign(found, { adFade: fadeOf(found) }, parts)
  }
  const vcrBox = item<VcrBox>(root, 'VcrBox')
  Object.assign(vcrBox, {
    userPic: item(vcrBox, 'UserPic'),
    camBox: item(vcrBox, 'VcrCamBox'),
    camImg: drawable(vcrBox, 'VcrCamImg'),
  })
  return Object.assign(box, {
    bgBox: item(root, 'BGBox'),
    topBox,
    boxAllBall: item(topBox, 'BoxAllBall'),
    boxLBalls: item(topBox, 'BoxLBalls'),
    boxRBalls: item(topBox, 'BoxRBalls'),
    boxOfflineInfo: item(root, 'OfflineInfoBox'),
    waitBox: item(root, 'WaitBox'),
    camBox: item(root, 'CamBox'),
    camImg: drawable(root, 'CamImg'),
    boxMasterCam: item(root, 'BoxMasterCam'),
    imgMasterCam: drawable(root, 'ImgMasterCam'),
    infoFrm: item(root, 'InfoFrm'),
    btnStartRP: item(root, 'BtnStartRP'),
    chatBG: layer('ChatBG', {}),
    chatList: item<ScrollBox>(root, 'ChatList'),
    menuBG: layer<MenuBG>('MenuBG', {
      btnRound: item(root, 'BtnMenuRound'),
      btnGG: item(root, 'BtnMenuGG'),
      btnExit: item(root, 'BtnMenuExit'),
      btnShare: item(root, 'BtnMenuShare'),
    }),
    rndListBG: layer<RndListBG>('RndListBG', {
      rndList: item<ScrollBox>(root, 'RndList'),
      listInfo: item(root, 'ListInfo'),
    }),
    VcrBG: layer('VcrBG', {}),
    VcrBox: vcrBox,
    hudTxtTime: item(topBox, 'HudTxtTime'),
    objTxtTime: drawable(topBox, 'ObjTxtTime'),
    btnSpeed: item(topBox, 'BtnSpeed'),
    btnMenu: topBox.btnMenu,
  })
}

function findTop(top: TopBox): TopBox {
  const seat = (id: string) => {
    const box = item<SeatBox>(top, id)
    return Object.assign(box, { imgOffline: item(box, 'ImgOffline'), hudVoice: item(box, 'HudVoice') })
  }
  const [boxP1, boxP2] = [seat('BoxPicP1'), seat('BoxPicP2')]
  return Object.assign(top, {
    adFade: top.requireAni(0),
    adShow: top.requireAni(1),
    imgVS: item(top, 'ImgVS'),
    boxP1,
    boxP2,
    boxUsers: [boxP1, boxP2] as const,
    picP1: item<UserPic>(top, 'PicP1'),
    picP2: item<UserPic>(top, 'PicP2'),
    nameP1: item(top, 'P1Name'),
    nameP2: item(top, 'P2Name'),
    hotBoxP1: item(top, 'HotBoxP1'),
    hotBoxP2: item(top, 'HotBoxP2'),
    btnChat: item(top, 'BtnChat'),
    btnMenu: item<TopBox['btnMenu']>(top, 'BtnMenu'),
    timeBox1: item(top, 'TimeBox1'),
    timeBox2: item(top, 'TimeBox2'),
    hudScore: item(top, 'HudScore'),
    txtScore1: item(top, 'TxtScore1'),
    txtScore2: item(top, 'TxtScore2'),
    txtSubScore1: item(top, 'TxtSubScore1'),
    txtSubScore2: item(top, 'TxtSubScore2'),
  })
}
