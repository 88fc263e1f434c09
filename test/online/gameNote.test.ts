/*
 * Shares a round of an online match as a post and returns to it from the feed. The screens lie on
 * one stack, so each close is expected to uncover the one below.
 */
import { expect, onTestFinished, test } from 'vitest'
import { uiPadFrmStack } from '#pool/ui/frames/uiPadFrmStack.ts'
import { OnlineGames } from './fixture.ts'

test('a shared round is posted once, opens from the feed, and leads back to it', async () => {
  const games = await OnlineGames.start()
  onTestFinished(() => games.close())
  const [ada, bob] = [await games.addPlayer(), await games.addPlayer()]
  const gameId = await games.invite(ada, bob)
  await games.enter('8Ball_Online', gameId, ada, bob)
  await games.playShot()
  const { appEnv } = ada
  const top = () => appEnv.getTopAppUI()!
  const shows = (name: string) => games.until(() => top()?.constructor.name === name && !appEnv.curPmt)
  const click = (id: string) => top().uiBox.requireItem(id).OnClick!(1, 0)

  const users = [ada.id, bob.id]
  appEnv.showUI('ui', 'uiPostGameNote', uiPadFrmStack, {
    ixo: 'Pool',
    mode: '8Ball',
    users,
    round: 0,
    gameId,
  })
  await shows('uiPostGameNote')
  // Two clicks in a row, as from an impatient player, must make one post.
  click('BtnPost')
  click('BtnPost')
  await shows('uiPoolGame')
  await games.advance(1000)
  // An array in toMatchObject has to agree in length too, so a second post would fail here.
  expect(appEnv.data.note.wholeFeed).toMatchObject([{ type: 'game', text: 'What a great game!', round: 0 }])
  ada.screen.closeUI()
  await games.advance(2000)

  appEnv.showUI('ui', 'uiFeeds', uiPadFrmStack)
  await shows('uiFeeds')
  click('BtnView')
  await shows('uiPoolGame')
  await games.advance(2000)
  // Closing the watched game leads back to the feed.
  top().closeUI()
  await shows('uiFeeds')
})
