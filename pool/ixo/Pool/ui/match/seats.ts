import type { Ixo } from '../../game/ixo.ts'
import type { SeatUser, TopBox } from './box.ts'

/** Shows who sits there. */
export function showSeat(top: TopBox, seat: 0 | 1, user: SeatUser, offline: boolean) {
  const box = top.boxUsers[seat]
  const [pic, name] = seat ? [top.picP2, top.nameP2] : [top.picP1, top.nameP1]
  pic.setUser(user)
  name.setText(user.userName)
  box.userInfo = user
  box.imgOffline.setDisplay(offline ? 1 : 0)
}

/** The player, and the computer or a second player beside him. */
export function seatOffline(ixo: Ixo, top: TopBox, computer: boolean) {
  const { appEnv, page, txtLib } = ixo
  const profile = { gender: 'M', photo: page.genPageURL('ixo/Pool/images/ai.png'), tabDecal: 'Standard' }
  const { users } = appEnv.data
  const player = users.regUserInfo({ userId: 'NewPlayer', userName: txtLib.玩家, ...profile })
  const other = computer
    ? users.regUserInfo({ userId: 'AIPlayer', userName: txtLib.AI对手, ...profile })
    : player
  showSeat(top, 0, player, false)
  showSeat(top, 1, other, false)
  if (!computer) {
    // They take turns at one device, and want to know who is meant.
    top.nameP1.setText(`${player.userName} 1`)
    top.nameP2.setText(`${player.userName} 2`)
  }
  ixo.data.gameUsers = [player, other]
}
