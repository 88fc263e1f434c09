/*
 * A form page with fields for title, picture address and link, above a preview drawn by the same
 * boxSysInfo as the real list. Edits redraw the preview from the fields, and saving sends their
 * text to the server.
 */
import { screen } from '../../app/screens.ts'
import { uiFormPage } from '../../forms/uiFormPage.ts'
import { boxSysInfo } from './entry.ts'

/** An administrator's form for a new bulletin, with a preview. No menu opens it. */
class uiAddBulletin extends uiFormPage {
  protected _createUI() {
    const { 取消, 保存 } = this.txt.uiChange
    const { chat } = this.txt
    return this.newPage({
      title: chat.发布公告,
      left: { id: 'BtnCancel', text: 取消, onTap: () => this.closeUI() },
      right: { id: 'BtnSave', text: 保存, onTap: () => this.trySubmit() },
      rows: [
        this.note(chat.标题),
        this.field('EdTitle', ''),
        this.note(chat.图片地址),
        this.field('EdPic', ''),
        this.note(chat.链接),
        this.field('EdURL', ''),
        { id: 'HudPreview', w: 'FW', h: 200, children: [this.#preview('Title', '')] },
      ],
    })
  }
  /**
   * The time of 0 makes the row show dashes, and its tap does nothing. `pos` comes after the
   * spread so that it wins over any position from the row.
   */
  #preview(title: string, pic: string) {
    return { ...boxSysInfo(this.appEnv, { title, pic, titleColor: '', time: 0 }, () => {}), pos: [0, 30] }
  }
  /**
   * The old preview has to go first, or each edit would add another one.
   */
  protected override edited() {
    const preview = this.uiBox.requireItem('HudPreview')
    preview.clearChildren()
    preview.appendNewChild(this.#preview(this.textOf('EdTitle'), this.textOf('EdPic')))
  }

  /**
   * The busy dialog ends on either outcome. The page closes only on code 0; after a failure it
   * stays open with what was typed.
   */
  protected submit() {
    const { appEnv } = this
    appEnv.busy(this.txt.正在加载)
    appEnv.data.chats.NT_AddNewBulletin(
      this.textOf('EdTitle'),
      this.textOf('EdPic'),
      this.textOf('EdURL'),
      (_, reply) => {
        appEnv.endBusy()
        if (reply.code === 0) this.closeUI()
        else appEnv.inform(reply.info || this.txt.error.网络错误)
      },
      this,
    )
  }
}

declare module '../../app/screens.ts' {
  interface Screens {
    uiAddBulletin: NoRecord
  }
}
export default screen('uiAddBulletin', uiAddBulletin)
