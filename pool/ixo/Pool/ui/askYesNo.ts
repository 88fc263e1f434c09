import type { AppEnv } from '#pool/ui/app/app_env.ts'

/** Asks a question with the game's name as the title. `yes` is only called while `owner` is open. */
export function askYesNo(appEnv: AppEnv, info: string, yes: () => unknown, owner: object) {
  const { 翠柠台球: title, 是: btn1, 否: btn2 } = appEnv.cssLib.txt
  const func = (choice: number) => choice === 1 && yes()
  appEnv.showPmt(appEnv.dlgAsk, { title, info, btn1, btn2, func, funcObj: owner })
}
