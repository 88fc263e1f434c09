import type { Ixo } from '../../game/ixo.ts'
import type { UserVO } from '../../game/rules/types.ts'
import type { SeatUser, TopBox } from './box.ts'

/** User id of the second person, when two people take turns at one device. */
export const SECOND_PLAYER = 'SecondPlayer'

/** Shows a player in the top bar. */
export function showSeat(top: TopBox, seat: 0 | 1, user: SeatUser, offline: boolean) {
  const box = top.boxUsers[seat]
  const [pic, name] = seat ? [top.picP2, top.nameP2] : [top.picP1, top.nameP1]
  pic.setUser(user)
  name.setText(user.userName)
  box.userInfo = user
  box.imgOffline.setDisplay(offline ? 1 : 0)
}

/** Sets up both seats of an offline match: the player, and the computer or a second person. */
export function seatOffline(ixo: Ixo, top: TopBox, computer: boolean, own: UserVO | null) {
  const { appEnv, page, txtLib } = ixo
  const profile = { gender: 'M', photo: page.genPageURL('ixo/Pool/images/ai.png'), tabDecal: 'Standard' }
  const { users } = appEnv.data
  const user = (userId: string, userName: string) => users.regUserInfo({ userId, userName, ...profile })
  const [nameless, other] = computer
    ? [user('NewPlayer', txtLib.玩家), user('AIPlayer', txtLib.AI对手)]
    : [user('FirstPlayer', `${txtLib.玩家} 1`), user(SECOND_PLAYER, `${txtLib.玩家} 2`)]
  const player = own ?? nameless
  showSeat(top, 0, player, false)
  showSeat(top, 1, other, false)
  ixo.data.gameUsers = [player, other]
}
