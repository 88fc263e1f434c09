import type { dataBdys } from '#pool/data/friends/dataBdys.ts'
import type { AppTexts } from '#pool/txt/app.ts'

export type RelationRequest = 'AddLike' | 'DelLike' | 'DelFans' | 'AddBlock' | 'DelBlock'
interface RequestTexts {
  wait: string
  /** Message after a success. It is missing where the change can be seen anyway. */
  done?: string
  failed: string
  /** Messages for a refusal by the reply's code, besides those that all requests share. */
  refusals: Partial<Record<number, string>>
}

function textsOf(
  { tips, error, addLikeError: why, delFansError }: AppTexts,
  msg: RelationRequest,
): RequestTexts {
  const adding = {
    [-4]: why.不能like自己,
    [-5]: error.用户不存在,
    [-6]: why.已关注,
    [-7]: why.like队列满,
    [-8]: why.fans队列满,
  }
  const noFan = { [-4]: delFansError.不是fans }
  return {
    AddLike: { wait: tips.正在添加关注, done: tips.关注成功, failed: error.添加关注失败, refusals: adding },
    DelLike: {
      wait: tips.正在删除关注,
      done: tips.已取消关注,
      failed: error.取消关注失败,
      refusals: { [-4]: why.没关注 },
    },
    DelFans: { wait: tips.正在移除粉丝, failed: error.移除粉丝失败, refusals: noFan },
    AddBlock: { wait: tips.正在添加屏蔽, done: tips.屏蔽成功, failed: error.添加屏蔽失败, refusals: adding },
    DelBlock: {
      wait: tips.正在取消屏蔽,
      done: tips.取消屏蔽成功,
      failed: error.移除屏蔽失败,
      refusals: noFan,
    },
  }[msg]
}

/** Sends a request behind the busy dialog and tells the player how it has ended. The lists update themselves. */
export function changeRelation(bdys: dataBdys, msg: RelationRequest, userId: string, onDone?: () => void) {
  const { appEnv } = bdys
  const { txt } = appEnv.cssLib
  const { wait, done, failed, refusals } = textsOf(txt, msg)
  const shared: RequestTexts['refusals'] = {
    [-1]: txt.addLikeError.目标ID错误x(userId),
    [-2]: txt.addLikeError.用户ID错误x(bdys.dataMain.userId ?? ''),
    [-3]: txt.addLikeError.用户Token错误(),
  }
  appEnv.busy(wait)
  const request = {
    AddLike: bdys.NT_AddLike,
    DelLike: bdys.NT_DelLike,
    DelFans: bdys.NT_DelFans,
    AddBlock: bdys.NT_AddBlock,
    DelBlock: bdys.NT_DelBlock,
  }[msg]
  request.call(
    bdys,
    userId,
    (result, reply) => {
      appEnv.endBusy()
      if (!reply) appEnv.tell(failed, txt.error.检查网络)
      else if (result !== 'Done')
        appEnv.inform(shared[reply.code] ?? refusals[reply.code] ?? (reply.info || failed))
      else {
        if (done) appEnv.dlgNotify.showNotify(done)
        onDone?.()
      }
    },
    appEnv,
  )
}
