/*
 * Checks the music's fading, its change of tracks and the stored options by moving the app on tick
 * by tick. The volume changes by 10 every ten ticks, and a switch fades the old track out before
 * the new one fades in. The tick counts in these tests follow from that pace.
 */
import { expect, test } from 'vitest'
import { startTestApp } from '../fixture.ts'

test('music moves in steps, changes tracks in silence and obeys its option', async () => {
  const { h, appEnv } = await startTestApp()
  const { sound } = appEnv
  const volumes: number[] = []
  const { Audio } = h.tqz
  const hand = Audio.setMusicVolume
  // Records each volume and still passes it on to the original function.
  Audio.setMusicVolume = volume => {
    volumes.push(volume)
    hand.call(Audio, volume)
  }
  appEnv.playMusic('music.mp3')
  expect(volumes).toEqual([10])
  // The first step came at once, so 89 ticks add eight more and the 90th brings the tenth.
  h.tick(89)
  expect(volumes).toHaveLength(9)
  h.tick(1)
  expect(volumes).toEqual([10, 20, 30, 40, 50, 60, 70, 80, 90, 100])

  appEnv.switchMusic('game.mp3')
  // Fading from 100 to 0 and back takes 180 ticks: after 89 the old track is still at 10, after 91
  // more the new one is at 100.
  h.tick(89)
  expect([sound.curMusic, sound.volume]).toEqual(['music.mp3', 10])
  h.tick(91)
  expect([sound.curMusic, appEnv.lastMusic, sound.volume]).toEqual(['game.mp3', 'music.mp3', 100])

  appEnv.setGameMusicOpts(0)
  h.tick(100)
  expect(sound.volume).toBe(0)
  // With the option off the track still changes, but stays silent.
  appEnv.switchMusic('music.mp3')
  h.tick(100)
  expect([sound.curMusic, sound.volume]).toEqual(['music.mp3', 0])
  appEnv.setGameMusicOpts(1)
  h.tick(100)
  expect(sound.volume).toBe(100)
  appEnv.pauseMusic(1)
  expect(sound.volume).toBe(0)
})

// The first three counts end before a fade-out of 90 ticks is over; 200 outlasts the whole switch.
test.each([0, 30, 60, 200])(
  'the menus have their own music again, however short the games are: %i ticks',
  async ticks => {
    const { h, appEnv } = await startTestApp()
    const { sound } = appEnv
    appEnv.playMusic('music.mp3')
    h.tick(100)
    for (let game = 0; game < 3; game++) {
      appEnv.switchMusic('game.mp3')
      // A volume set during the second game must not stick: the end still expects 100.
      if (game === 1) appEnv.setMusicVol(20)
      h.tick(ticks)
      appEnv.switchMusic(appEnv.lastMusic ?? '')
      h.tick(ticks)
    }
    h.tick(200)
    expect([sound.curMusic, sound.nextMusic, sound.volume]).toEqual(['music.mp3', null, 100])
  },
)

test('options survive a restart and hold from its first tick', async () => {
  const first = await startTestApp()
  first.appEnv.setGameSoundOpts(0)
  first.appEnv.setGameMusicOpts(0)
  // Grades end at 2, so 7 is read back as 2.
  first.appEnv.setGameAimOpts(7)
  const { h } = first
  h.restart()
  h.tick()
  const { appEnv } = h.page
  expect([appEnv.getGameSoundOpts(), appEnv.getGameMusicOpts(), appEnv.getGameAimOpts()]).toEqual([0, 0, 2])
  appEnv.playMusic('music.mp3')
  h.tick(100)
  expect(appEnv.sound.volume).toBe(0)
  appEnv.playAudio('MatchLoop')
  h.sleep(1000)
  appEnv.playAudio('MatchLoop')
  h.tick()
  expect(h.sounds.filter(sound => !sound.music).map(sound => sound.volume)).toEqual([0, 0])
})
