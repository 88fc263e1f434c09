import tcpFile from '../nt/nt_tcpfile.ts'
import tcpImage from '../nt/nt_tcpimage.ts'
import binding from './account/binding.ts'
import dataEditUserInfo from './account/dataEditUserInfo.ts'
import dataPushOpts from './account/dataPushOpts.ts'
import dataChats from './chats/dataChats.ts'
import dataBdys from './friends/dataBdys.ts'
import dataDailySignGifts from './gifts/dataDailySignGifts.ts'
import dataGifts from './gifts/dataGifts.ts'
import dataIXOGameSys from './lobby/dataIXOGameSys.ts'
import data_defMedals from './medals/data_defMedals.ts'
import dataGeoPos from './nearby/dataGeoPos.ts'
import dataNote from './notes/dataNote.ts'
import dataChannel from './session/dataChannel.ts'
import dataMain from './session/dataMain.ts'
import dataOfflineGames from './story/dataOfflineGames.ts'
import dataShowUsers from './users/dataShowUsers.ts'
import dataUsers from './users/dataUsers.ts'

/** Puts the classes of all data objects on the page. The start makes one of each. */
export const dataScripts = [
  tcpImage,
  tcpFile,
  dataChannel,
  dataMain,
  dataUsers,
  dataBdys,
  dataChats,
  dataNote,
  data_defMedals,
  dataGifts,
  dataDailySignGifts,
  dataGeoPos,
  dataPushOpts,
  dataOfflineGames,
  dataShowUsers,
  dataEditUserInfo,
  dataIXOGameSys,
  binding,
]
