/*
 * Shows one row per table decal and works out whether each is current, usable or locked.
 * `_OnFrmShowed` gathers the order and the unseen codes, hands `boxMark` to the lazy list as its
 * row builder, and then clears the unseen codes. The medal counts that decide about locks come
 * from the value the page was opened with, while the current decal comes from the app's main data.
 */
import type { ItemDesc } from '#host/hud/types.ts'
import type { MarkDef } from '#pool/data/medals/data_defMedals.ts'
import { textIn } from '#pool/txt/language.ts'
import type { Medals } from '#protocol/records.ts'
import { screen } from '../../app/screens.ts'
import { MID } from '../../css/layers.ts'
import { GOLD, SAND, UI, WHITE } from '../../css/style.ts'
import { useDecal } from '../../dialogs/useDecal.ts'
import { uiPadUIPage } from '../../frames/uiPadUIPage.ts'
import { LazyList } from '../../lists/lazyList.ts'
import { NAME, sceneRow, TEXT_X, textBlock, textLine } from '../../lists/rowParts.ts'
import { claimButton } from '../gifts/rows.ts'

interface MarksVO {
  medalInfo: Medals
}
const LOCKED_TEXT = [0.9, 0.45, 0.4, 1]

/** The table decals: what unlocks each, and which one lies on the player's table. */
class uiMarks extends uiPadUIPage<MarksVO> {
  protected _createUI() {
    return this.newPage({ title: this.txt.uiMineTab.桌面图案 })
  }
  /** Lists the decals, the newly won ones first. These count as seen from now on. */
  override _OnFrmShowed() {
    // `fresh` keeps pointing at the old array when `newMarks` is replaced below, so a row built
    // later still gets its dot. Emptying that array in place would lose the dots.
    const { def_marks, data, mainHomeUI } = this.appEnv
    const { userDetail } = data.main
    const fresh = userDetail?.newMarks ?? []
    // A set keeps the first place of a repeated code, so with B fresh and a table of A, B, C the
    // order is B, A, C. Codes without a definition drop out.
    const marks = [...new Set([...fresh, ...Object.keys(def_marks)])].flatMap(code => def_marks[code] ?? [])
    const row = (mark: MarkDef) => this.boxMark(mark, fresh.includes(mark.codeName))
    new LazyList(this.listBox, { height: this.css.cntctBoxH, row }).setEntries(marks)
    if (!userDetail || !fresh.length) return
    data.main.NTClearNewMarks()
    userDetail.newMarks = []
    userDetail.saveToDB()
    mainHomeUI?.OnDetailInfoUpdate('Update')
  }

  boxMark({ codeName, unlock }: MarkDef, isNew: boolean): ItemDesc {
    const { css, appEnv } = this
    const { marks, 使用 } = this.txt
    // A medal the player lacks counts as 0.
    const held = unlock ? (this.initVO.medalInfo[unlock.medal]?.num ?? 0) : 0
    const isCurrent = codeName === (appEnv.data.main.tabDecal || 'Standard')
    // The current decal is exempt from the lock, whatever the count. For another one that needs
    // 10, holding 7 locks it and adds "(7/10)" to its name; holding 10 frees it.
    const isLocked = !isCurrent && !!unlock && held < unlock.num
    const texts: object = Reflect.get(marks, codeName) ?? {}
    const name = textIn(texts, 'name') + (isLocked ? ` (${held}/${unlock.num})` : '')
    const picture = { type: 'image', tex_url: `ixo/Pool/images/marks/icon_${codeName}.png` } as const
    const dot = { type: 'image', spl: UI, image: 'ui_unread_mark' } as const
    // Leaves 200 units at the right for the button or the label of the current decal.
    const textW = `FW-${TEXT_X + 200}`
    const use = () => useDecal(appEnv, codeName, () => this.closeUI())
    const row = sceneRow(css.cntctBoxH, [
      { type: 'icon', pos: [86, 80], w: 120, h: 120, ...MID, alpha: isLocked ? 0.5 : 1, obj: picture },
      { type: 'icon', id: 'NewMark', pos: [142, 26], w: 32, h: 32, ...MID, display: isNew, obj: dot },
      textLine('Name', [TEXT_X, 44], textW, name, {
        ...NAME,
        size: 36,
        shrink: true,
        color: isLocked ? SAND : WHITE,
      }),
      textBlock('Info', [TEXT_X, 80], textW, 66, textIn(texts, 'info'), {
        size: 24,
        shrink: true,
        color: isLocked ? LOCKED_TEXT : SAND,
      }),
      isCurrent
        ? textLine('Current', ['FW-190', 80], 170, marks.当前图案, {
            ...NAME,
            size: 32,
            color: GOLD,
            align: 1,
            shrink: true,
          })
        : claimButton(css, 80, 'BtnUse', 使用, use, !isLocked),
    ])
    return { ...row, id: codeName }
  }
}

declare module '../../app/screens.ts' {
  interface Screens {
    uiMarks: MarksVO
  }
}
export default screen('uiMarks', uiMarks)
