import type { Animation, Item, ScrollBox, TextureBox } from '#host/hud/types.ts'
import type { ShownUser } from '#pool/ui/css/boxes.ts'

/** A player at the table, as the top bar shows him. */
export interface SeatUser extends ShownUser {
  userId: string
}
interface Seated {
  /** Set when the game starts. */
  userInfo?: SeatUser
}
interface UserPic extends Item {
  setUser(user: SeatUser): void
}

/** What the chat button is for: chat or undo. It stays hidden when it has no use. */
interface ChatButton {
  hasChat?: 0 | 1
  hasUndo?: 0 | 1
}
interface MenuButton extends Item {
  setBtnImg(sheet: string, image: string): void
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

/** The items of a match's HUD. */
export type MatchBox = ReturnType<typeof findParts>
export type TopBox = ReturnType<typeof findTop>

/** Finds the items once, so that this takes no time during the game. */
export function findParts(root: Item) {
  const topBox = findTop(root.requireItem('TopBox'))
  const layer = <T extends Layer>(id: string, parts: Partial<T>) => {
    const found = root.requireItem<T>(id)
    return Object.assign(found, { adFade: found.requireAni(0) }, parts)
  }
  const vcrBox = root.requireItem<TextureBox>('VcrBox')
  return Object.assign(root, {
    /** Covers the table while the screen opens or closes. */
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
    VcrBox: Object.assign(vcrBox, {
      userPic: vcrBox.requireItem<UserPic>('UserPic'),
      camBox: vcrBox.requireItem('VcrCamBox'),
      camImg: vcrBox.requireObj('VcrCamImg'),
    }),
    hudTxtTime: topBox.requireItem('HudTxtTime'),
    objTxtTime: topBox.requireObj('ObjTxtTime'),
    btnSpeed: topBox.requireItem('BtnSpeed'),
    btnMenu: topBox.btnMenu,
  })
}

function findTop(top: Item & ChatButton) {
  /** A player's picture with its offline and voice icons. */
  const seat = (id: string) => {
    const box = top.requireItem<Item & Seated>(id)
    return Object.assign(box, {
      imgOffline: box.requireItem('ImgOffline'),
      hudVoice: box.requireItem('HudVoice'),
    })
  }
  const [boxP1, boxP2] = [seat('BoxPicP1'), seat('BoxPicP2')]
  return Object.assign(top, {
    /** Slides the top bar out and back. */
    adFade: top.requireAni(0),
    /** Makes the top bar transparent while the player aims. */
    adShow: top.requireAni(1),
    imgVS: top.requireItem('ImgVS'),
    boxP1,
    boxP2,
    /** Both players' boxes, by seat. */
    boxUsers: [boxP1, boxP2] as const,
    picP1: top.requireItem<UserPic>('PicP1'),
    picP2: top.requireItem<UserPic>('PicP2'),
    nameP1: top.requireItem('P1Name'),
    nameP2: top.requireItem('P2Name'),
    btnChat: top.requireItem('BtnChat'),
    btnMenu: top.requireItem<MenuButton>('BtnMenu'),
    timeBox1: top.requireItem('TimeBox1'),
    timeBox2: top.requireItem('TimeBox2'),
    hudScore: top.requireItem('HudScore'),
    txtScore1: top.requireItem('TxtScore1'),
    txtScore2: top.requireItem('TxtScore2'),
    txtSubScore1: top.requireItem('TxtSubScore1'),
    txtSubScore2: top.requireItem('TxtSubScore2'),
  })
}
