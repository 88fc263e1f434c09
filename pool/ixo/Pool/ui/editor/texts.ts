/*
 * Holds the editors' labels in three languages and picks one by the page's language setting. The
 * table is built anew on each call, so it follows the current setting.
 */
import type { Page } from '#host/types.ts'
import { chs, en, type Say, tw } from '#pool/txt/language.ts'

/**
 * The order is simplified Chinese, English, traditional Chinese; the last can be left out, as for
 * 塞子.
 */
const texts = (t: Say) => ({
  删除: t('删除', 'Delete', '刪除'),
  读取: t('读取', 'Load', '讀取'),
  保存: t('保存', 'Save', '儲存'),
  AI摆球: t('AI摆球', 'AI place', 'AI擺球'),
  AI瞄准: t('AI瞄准', 'AI aim', 'AI瞄準'),
  鼠标: t('鼠标', 'Mouse ', '滑鼠'),
  类型: t('类型', 'Type', '類型'),
  金币: t('金币', 'Coin', '金幣'),
  炸弹: t('炸弹', 'Bomb', '炸彈'),
  塞子: t('塞子', 'Block'),
  旋转: t('旋转', 'Rotate', '旋轉'),
  旋转圆心: t('旋转圆心', 'Pivot', '旋轉圓心'),
  旋转角度: t('旋转角度', 'Angle', '旋轉角度'),
  全选: t('全选', 'All', '全選'),
  复制: t('复制', 'Copy', '複製'),
  目标点: t('目标点', 'Point ', '目標點'),
  输入属性名字: t('输入属性名字：', 'Name of the attribute:', '輸入屬性名字：'),
  是否删除此属性: t('是否删除此属性？', 'Delete this attribute?', '是否刪除此屬性？'),
})
export type EditorTexts = ReturnType<typeof texts>

/** Texts that only the table editors use. */
export function editorTexts({ cssLib: { lan } }: Page) {
  // Any setting other than EN or TW gets simplified Chinese.
  return texts(lan === 'EN' ? en : lan === 'TW' ? tw : chs)
}
