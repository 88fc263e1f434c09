import type { Callback, Page } from '#host/types.ts'
import { dataViewHub } from '../hub/data_viewhub.ts'

/** A player of the social channel. */
export interface ChannelProfile {
  id: string
  name?: string
  /** "female"; anything else counts as male. */
  gender?: string
  picurl?: string
}

interface FriendsInvite {
  /** User ids, joined by ",". */
  id: string
  message: string
}
type SharedLink = Record<'title' | 'desc' | 'contenturl' | 'imageurl', string>

/** The bridge to a social platform. It reports lists and profiles as JSON, or nothing on a failure. */
export interface SocialPlatform {
  isLogined?(): boolean
  /** `how`: the permissions to ask for, or a function that gets the result. */
  login(how: readonly string[] | ((result: unknown) => void), obj?: object): void
  logout?(): void
  getToken?(): string
  requestProfile(func: (json?: string) => void): void
  getFriends?(func: (json?: string) => void): void
  getInvitableFriends(func: (json?: string) => void): void
  showToolBar?(on: 1): void
  invite?(vo: { applinkurl: string; previewimageurl: string }): void
  inviteFriends?(vo: FriendsInvite): void
  share?(vo: SharedLink): void
  enterGame?(serverId: string): void
  enterBBS?(): void
  enterUserCenter?(): void
  switchAccount?(): void
  exitGame?(): void
  onLoginStatusChanged?: ((status: unknown) => void) | null
}

interface ChannelTopics {
  Users: { InvitableUers: ChannelProfile[]; NoInvitableUers: Channel }
}

/** The social platform, where the host has one. */
class Channel extends dataViewHub<ChannelTopics> {
  ChannelType = ''
  platform: SocialPlatform | null = null
  profile: ChannelProfile | null = null
  /** Friends on the platform who may be invited; null until they have loaded. */
  invitableUsers: ChannelProfile[] | null = null
  #loadingInvite = false

  constructor(page: Page) {
    super(page)
  }

  /** Returns 1 when the type is known and new. Even then there may be no platform. */
  init(type: string): 0 | 1 | undefined {
    if (this.ChannelType && this.ChannelType === type) return undefined
    this.ChannelType = type
    this.viewHub = {}
    const isKnown = type === 'Facebook'
    this.platform = (isKnown && this.page.tqz.Facebook) || null
    return isKnown ? 1 : 0
  }

  /** `missing` runs when there is no platform. `status` is called once with the result. */
  login<T extends object>(missing: Callback<T, [1]>, obj: T, status: Callback<T, [status: unknown]>) {
    const { platform } = this
    if (!platform) {
      missing.call(obj, 1)
      return
    }
    let told = false
    const tell = (state: unknown) => {
      if (!told) status.call(obj, state)
      told = true
      this.#loadInviteList()
    }
    platform.onLoginStatusChanged = tell
    if (platform.isLogined?.()) tell(1)
    else platform.login(['public_profile', 'user_friends'])
    platform.showToolBar?.(1)
  }

  /** Login for a platform that reports the result to a function. No known platform does. Uncalled. */
  login_haveCallBack<T extends object>(
    _missing: Callback<T, [1]>,
    obj: T,
    status: Callback<T, [status: unknown]>,
  ) {
    const { platform } = this
    if (platform?.isLogined?.()) {
      status.call(obj, 1)
      this.#loadInviteList()
    } else
      platform?.login(result => {
        platform.showToolBar?.(1)
        status.call(obj, result)
      }, this)
  }
  /** Loads only once per page. */
  #loadInviteList() {
    if (this.#loadingInvite || this.invitableUsers) return
    this.#loadingInvite = true
    this.platform?.getInvitableFriends(json => {
      this.#loadingInvite = false
      this.invitableUsers = this.#read<ChannelProfile[]>(json) ?? []
      if (this.invitableUsers.length) this.notifyHubedView('Users', 'InvitableUers', this.invitableUsers)
      else this.notifyHubedView('Users', 'NoInvitableUers', this)
    })
  }
  #read<T>(json?: string) {
    return (json && this.page.tqz.fromJSON<T>(json)) || null
  }

  /** `func` is called in any case. Returns 1 when there was a platform to log out of. */
  logout<T extends object>(func?: Callback<T>, obj?: T): 1 | undefined {
    const { platform } = this
    platform?.logout?.()
    if (platform?.logout) this.profile = null
    if (func && obj) func.call(obj)
    return platform?.logout ? 1 : undefined
  }
  getToken() {
    return this.platform?.getToken?.() ?? null
  }
  getType() {
    return this.ChannelType
  }
  getProfile() {
    return this.profile
  }
  /** Fetches the profile. Without a platform, `func` is not called. */
  requestProfile<T extends object>(func?: Callback<T>, obj?: T) {
    this.platform?.requestProfile(json => {
      this.profile = this.#read<ChannelProfile>(json)
      if (func && obj) func.call(obj)
    })
  }
  /** Does nothing when the profile is loaded already. */
  requestProfileCallBack<T extends object>(func: Callback<T, [ChannelProfile | null]>, obj: T) {
    if (!this.profile) this.requestProfile(() => func.call(obj, this.profile), this)
  }
  invite(vo: { applinkurl: string; previewimageurl: string }) {
    this.platform?.invite?.(vo)
  }

  // ---------------------------------------------------------------------------------- what no screen uses so far

  /** Uncalled. */
  inviteFriends(vo: FriendsInvite) {
    if (this.platform?.invite) this.platform.inviteFriends?.(vo)
  }
  /** Uncalled. */
  share(vo: SharedLink) {
    this.platform?.share?.(vo)
  }
  /** Uncalled. */
  enterGame(serverId: string) {
    this.platform?.enterGame?.(serverId)
  }
  /** Uncalled. */
  enterBBS() {
    this.platform?.enterBBS?.()
  }
  /** Uncalled. */
  switchAccount() {
    this.platform?.switchAccount?.()
  }
  /** `func` is called with or without a platform; 1 when that has a user centre. Uncalled. */
  enterUserCenter<T extends object>(func?: Callback<T>, obj?: T): 1 | undefined {
    this.platform?.enterUserCenter?.()
    if (func && obj) func.call(obj)
    return this.platform?.enterUserCenter ? 1 : undefined
  }
  /** `func` is called first; 1 when the platform ends the game. Uncalled. */
  exitGame<T extends object>(func?: Callback<T>, obj?: T): 1 | undefined {
    if (func && obj) func.call(obj)
    this.platform?.exitGame?.()
    return this.platform?.exitGame ? 1 : undefined
  }
  /** Uncalled. */
  haveLogout(): 0 | 1 {
    return this.platform?.logout ? 1 : 0
  }
  /** Uncalled. */
  isChannelPackage(): 0 | 1 {
    return this.platform ? 1 : 0
  }
  /** Uncalled. */
  displayBBS(): 0 | 1 {
    return this.platform && !this.platform.enterBBS ? 0 : 1
  }
  /** A platform's tool bar leads to the user centre by itself. Uncalled. */
  displayUserCenter(): 0 | 1 {
    const { platform } = this
    return platform && (!platform.enterUserCenter || platform.showToolBar) ? 0 : 1
  }
}

declare module '#host/services/types.ts' {
  interface Tqz {
    /** Only there when the app runs inside the social platform. */
    Facebook?: SocialPlatform
  }
}
declare module '#host/types.ts' {
  interface Page {
    CHANNEL: Channel
  }
}
export const atStart = (page: Page) => {
  page.CHANNEL = new Channel(page)
}
