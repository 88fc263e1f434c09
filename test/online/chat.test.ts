/*
 * Takes two players from a user card through a challenge to a finished match, moving between chat
 * and table by the messages in the chat. The last line of the chat is the signal at each step:
 * Invite, NewRound, then GameEnd. Whenever a match is entered from there, the player's `ixo` has
 * to be set by hand before its state can be read.
 */
import { expect, onTestFinished, test } from 'vitest'
import type { Item } from '#host/hud/types.ts'
import type { uiPoolGame } from '#pool/ixo/Pool/ui/match/uiPoolGame.ts'
import { scripts } from '#pool/scripts.ts'
import type { uiChat } from '#pool/ui/dlc/chat/uiChat.ts'
import { uiPadFrmStack } from '#pool/ui/frames/uiPadFrmStack.ts'
import { OnlineGames, type Player } from './fixture.ts'

test('a challenge from the user card is played to its end from the chat', async () => {
  const games = await OnlineGames.start()
  onTestFinished(() => games.close())
  const [ada, bob] = [await games.addPlayer({ more: scripts }), await games.addPlayer({ more: scripts })]
  const top = ({ appEnv }: Player) => appEnv.getTopAppUI()!
  const history = (player: Player) => (top(player) as uiChat).history
  const last = (player: Player) => history(player).lines.at(-1)
  // Waits for the named screen with no dialog over it, then a second more for it to settle.
  const shows = async (player: Player, name: string) => {
    await games.until(() => top(player)?.constructor.name === name && !player.appEnv.curPmt)
    await games.advance(1000)
  }
  // Calls the handler directly, so the item need not be within the visible part of the screen.
  const click = (box: Item, id: string) => box.requireItem(id).OnClick!(1, 0)
  const fromCard = async (player: Player, other: Player, button: string) => {
    const { appEnv } = player
    // The fixture logs players in as guests; the flag is cleared before the card with its buttons
    // is opened.
    appEnv.data.main.isGuest = 0
    appEnv.showUI('ui', 'uiUserInfo', uiPadFrmStack, { userInfo: appEnv.data.users.getUserInfo(other.id) })
    await shows(player, 'uiUserInfo')
    click(top(player).uiBox, button)
    await shows(player, 'uiChat')
  }
  const enterBy = async (player: Player, gameMsg: string, id = 'Bubble') => {
    await games.until(() => last(player)?.gameMsg === gameMsg)
    await games.advance(1000)
    click(history(player).itemOf(last(player)!)!, id)
    await shows(player, 'uiPoolGame')
    // Player.open was not used here, and state, match and shoot all read this field.
    player.ixo = (top(player) as uiPoolGame).ixo
  }

  await fromCard(ada, bob, 'BtnGame')
  click(top(ada).uiBox, 'Btn9Ball')
  await fromCard(bob, ada, 'BtnChat')
  await enterBy(bob, 'Invite', 'BtnAccept')
  // Ada stays in the chat until it tells her that it is her turn.
  while (last(ada)?.gameMsg !== 'NewRound') {
    // Bob may have several strokes in one visit, so the wait ends either with his next stroke or
    // with ada's turn.
    await games.until(() => bob.state === 'stAim' || last(ada)?.gameMsg === 'NewRound')
    if (bob.state === 'stAim') bob.shoot(60)
    await games.advance(1000)
  }
  await enterBy(ada, 'NewRound')
  // Ada first gets bob's round to watch and can aim only afterwards.
  ada.screen.OnStartRPClick()
  let shots = 0
  // playShot gives false once both see the result. The bound stops a match that would never end.
  while (await games.playShot()) expect(++shots).toBeLessThan(200)

  for (const player of [ada, bob]) {
    player.screen.closeUI()
    await shows(player, 'uiChat')
    // Back in the chat, the end of the game is its last line and nothing counts as unread.
    expect([last(player)?.gameMsg, player.appEnv.data.chats.newRedNum]).toEqual(['GameEnd', 0])
  }
  // The finished match can still be opened from its message, and watching it leads to the result
  // once more.
  await enterBy(ada, 'GameEnd')
  ada.screen.OnStartRPClick()
  await games.until(() => ada.state === 'stOverXSPvP')
  expect([ada.h.traps, bob.h.traps]).toEqual([[], []])
})
