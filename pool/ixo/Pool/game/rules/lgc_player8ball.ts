import type { Placed } from '#host/scene/types.ts'
import type { AppEnv } from '#pool/ui/app/app_env.ts'
import type { aiAimCue } from '../ai/aiAimCue.ts'
import type { AimSeeker, AimVO, BotInfo } from '../ai/types.ts'
import type { Ixo } from '../ixo.ts'
import { sessionOf, tabDecalOf } from '../screen.ts'
import type { GameEnv } from '../table/gameEnv.ts'
import { decalMark, layDecal } from './decal.ts'
import type { HitType, Player, RuleLogic, UserVO } from './types.ts'

/** An aim that the computer proposes. */
export interface BotAim {
  op: 'cueAim'
  angZ: number
  angY: number
  dist: number
  /** The phase of the search that found the aim. */
  phase: string
}
/** The aiming state that asks for an aim. */
interface AimingState {
  setBotAim(aim: BotAim): void
}
/** A person at the table. */
export class lgcPlayer8Ball implements Player, AimSeeker {
  readonly ixo: Ixo
  readonly appEnv: AppEnv
  readonly gameEnv: GameEnv
  readonly userId: string
  hitBallType: HitType = -1
  isLocalPlayer: 0 | 1 = 0
  /** Searches aims when the player asks his adviser. Made for the first question. */
  aimAI: aiAimCue | null = null
  curGameUI: AimingState | null = null
  markDefIdx?: number
  markObj?: Placed

  /** Without `playerIdx` the player has no mark on the cloth. */
  constructor(
    readonly gameLogic: RuleLogic,
    readonly user: UserVO,
    readonly playerIdx = -1,
  ) {
    this.ixo = gameLogic.ixo
    this.appEnv = gameLogic.appEnv
    this.gameEnv = gameLogic.gameEnv
    this.userId = user.userId
    if (playerIdx >= 0) this.#layMark()
  }

  /** Read from the user's record each time, since a stranger's name arrives after the match has begun. */
  get userName() {
    return this.user.userName
  }

  #layMark() {
    const { appEnv, gameLogic, user, userId } = this
    const sheet = (code: string) => appEnv.page.genPageURL(`ixo/Pool/images/marks/spl_${code}.spl`)
    const own = userId === sessionOf(appEnv)?.userId
    const mark = layDecal(gameLogic, this.playerIdx, sheet(user.tabDecal || tabDecalOf(appEnv)), {
      OnInit() {
        if (own) sessionOf(appEnv)?.addHubView('UserMark', this, changed)
      },
      OnFree(this: Placed & { deadOut?: 1 }) {
        this.deadOut = 1
      },
    })
    function changed(this: object, event: 'Changed') {
      if (event === 'Changed') (this as Placed).setMark(decalMark('', sheet(tabDecalOf(appEnv))))
    }
    Object.assign(this, mark)
  }

  setBallType(type: HitType) {
    this.hitBallType = type
  }

  /** Asks the computer for an aim. Only the first call's `def` counts. */
  botAimCue(gameUI: AimingState, def?: BotInfo | null) {
    this.curGameUI = gameUI
    this.aimAI ??= new this.ixo.aiAimCue(this.gameLogic, this, def)
    this.aimAI.startAI()
  }

  /** Takes the aims that the search has found, the best one first. */
  setAIAim(aims: AimVO[], phase: string) {
    this.curGameUI?.setBotAim({ op: 'cueAim', angZ: aims[0].aimAng, angY: 0.85, dist: 27, phase })
  }
}

declare module '../ixo.ts' {
  interface Ixo {
    lgcPlayer8Ball: typeof lgcPlayer8Ball
  }
}
export default (ixo: Ixo) => {
  ixo.lgcPlayer8Ball ??= lgcPlayer8Ball
}
