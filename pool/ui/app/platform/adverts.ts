import type { Callback } from '#host/types.ts'
import type { AppEnv } from '../app_env.ts'

/** Full-screen adverts and rewarded videos; missing on platforms without them. */
export interface AdSystem {
  /** Callback for the next rewarded video: runs once, after the video has closed. */
  UIOnVideoClose?: Callback<AdSystem> | null
  onInterstitial?(shows: boolean): void
  onVideo?(shows: boolean): void
  hasRewardedVideo?(): unknown
  showRewardedVideo?(): void
  /** Runs before `UIOnVideoClose` when the video was watched to its end. */
  onRewarded?: () => void
  /** Asks for a full-screen advert. */
  popup?(): void
}
declare module '#host/services/types.ts' {
  interface Tqz {
    readonly AdSystem?: AdSystem
  }
}

/** Pauses the music during adverts. */
export function hookAdverts(appEnv: AppEnv) {
  const { AdSystem } = appEnv.page.tqz
  if (!AdSystem) return
  const music = (shows: boolean) => (shows ? appEnv.pauseMusic(1) : appEnv.resumeMusic())
  AdSystem.onInterstitial = music
  AdSystem.onVideo = shows => {
    music(shows)
    if (shows) return
    if (AdSystem.UIOnVideoClose) appEnv.form.setTimeout(0, AdSystem.UIOnVideoClose, AdSystem)
    AdSystem.UIOnVideoClose = null
  }
}
