import type { Animation, Drawable, Item, ScrollBox, TextureBox } from '#host/hud/types.ts'
import type { ShownUser } from '#pool/ui/css/boxes.ts'

/** Who sits at the table, as the top of the page shows him. */
export interface SeatUser extends ShownUser {
  userId: string
}
/** A player's picture with its offline and voice icons. */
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
  /** Makes it transparent while a finger aims. */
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
  btnChat: Item
  btnMenu: Item & { setBtnImg(sheet: string, image: string): void }
  timeBox1: Item
  timeBox2: Item
  hudScore: Item
  txtScore1: Item
  txtScore2: Item
  txtSubScore1: Item
  txtSubScore2: Item
  /** What the chat button does, once it is known; 0 hides it. */
  hasChat?: 0 | 1
  hasUndo?: 0 | 1
}
interface Layer extends Item {
  adFade: Animation
}
export interface MenuBG extends Layer {
  btnRound: Item
  btnGG: Item
  btnExit: Item
  btnShare: Item
}
export interface RndListBG extends Layer {
  rndPanel: Item
  rndList: ScrollBox
  listInfo: Item
}
interface VcrBox extends TextureBox {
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

/** Looks the items up once, not during the game. */
export function findParts(root: Item): MatchBox {
  const topBox = findTop(root.requireItem<TopBox>('TopBox'))
  const layer = <T extends Layer>(id: string, parts: Partial<T>) => {
    const found = root.requireItem<T>(id)
    return Object.assign(found, { adFade: found.requireAni(0) }, parts)
  }
  const vcrBox = root.requireItem<VcrBox>('VcrBox')
  Object.assign(vcrBox, {
    userPic: vcrBox.requireItem('UserPic'),
    camBox: vcrBox.requireItem('VcrCamBox'),
    camImg: vcrBox.requireObj('VcrCamImg'),
  })
  return Object.assign(root, {
    bgBox: root.requireItem('BGBox'),
    topBox,
    boxAllBall: topBox.requireItem('BoxAllBall'),
    boxLBalls: topBox.requireItem('BoxLBalls'),
    boxRBalls: topBox.requireItem('BoxRBalls'),
    boxOfflineInfo: root.requireItem('OfflineInfoBox'),
    waitBox: root.requireItem('WaitBox'),
    camBox: root.requireItem('CamBox'),
    camImg: root.requireObj('CamImg'),
    boxMasterCam: root.requireItem('BoxMasterCam'),
    imgMasterCam: root.requireObj('ImgMasterCam'),
    infoFrm: root.requireItem('InfoFrm'),
    btnStartRP: root.requireItem('BtnStartRP'),
    chatBG: layer('ChatBG', {}),
    chatList: root.requireItem<ScrollBox>('ChatList'),
    menuBG: layer<MenuBG>('MenuBG', {
      btnRound: root.requireItem('BtnMenuRound'),
      btnGG: root.requireItem('BtnMenuGG'),
      btnExit: root.requireItem('BtnMenuExit'),
      btnShare: root.requireItem('BtnMenuShare'),
    }),
    rndListBG: layer<RndListBG>('RndListBG', {
      rndPanel: root.requireItem('RndPanel'),
      rndList: root.requireItem<ScrollBox>('RndList'),
      listInfo: root.requireItem('ListInfo'),
    }),
    VcrBG: layer('VcrBG', {}),
    VcrBox: vcrBox,
    hudTxtTime: topBox.requireItem('HudTxtTime'),
    objTxtTime: topBox.requireObj('ObjTxtTime'),
    btnSpeed: topBox.requireItem('BtnSpeed'),
    btnMenu: topBox.btnMenu,
  })
}

function findTop(top: TopBox): TopBox {
  const seat = (id: string) => {
    const box = top.requireItem<SeatBox>(id)
    return Object.assign(box, {
      imgOffline: box.requireItem('ImgOffline'),
      hudVoice: box.requireItem('HudVoice'),
    })
  }
  const [boxP1, boxP2] = [seat('BoxPicP1'), seat('BoxPicP2')]
  return Object.assign(top, {
    adFade: top.requireAni(0),
    adShow: top.requireAni(1),
    imgVS: top.requireItem('ImgVS'),
    boxP1,
    boxP2,
    boxUsers: [boxP1, boxP2] as const,
    picP1: top.requireItem<UserPic>('PicP1'),
    picP2: top.requireItem<UserPic>('PicP2'),
    nameP1: top.requireItem('P1Name'),
    nameP2: top.requireItem('P2Name'),
    btnChat: top.requireItem('BtnChat'),
    btnMenu: top.requireItem<TopBox['btnMenu']>('BtnMenu'),
    timeBox1: top.requireItem('TimeBox1'),
    timeBox2: top.requireItem('TimeBox2'),
    hudScore: top.requireItem('HudScore'),
    txtScore1: top.requireItem('TxtScore1'),
    txtScore2: top.requireItem('TxtScore2'),
    txtSubScore1: top.requireItem('TxtSubScore1'),
    txtSubScore2: top.requireItem('TxtSubScore2'),
  })
}
