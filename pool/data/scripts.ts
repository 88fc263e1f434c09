import tcpFile from '../nt/nt_tcpfile.ts'
import tcpImage from '../nt/nt_tcpimage.ts'
import binding from './binding.ts'
import data_defMedals from './data_defMedals.ts'
import dataBdys from './dataBdys.ts'
import dataChannel from './dataChannel.ts'
import dataChats from './dataChats.ts'
import dataDailySignGifts from './dataDailySignGifts.ts'
import dataEditUserInfo from './dataEditUserInfo.ts'
import dataGeoPos from './dataGeoPos.ts'
import dataGifts from './dataGifts.ts'
import dataIXOGameSys from './dataIXOGameSys.ts'
import dataMain from './dataMain.ts'
import dataNote from './dataNote.ts'
import dataOfflineGames from './dataOfflineGames.ts'
import dataPushOpts from './dataPushOpts.ts'
import dataShowUsers from './dataShowUsers.ts'
import dataUsers from './dataUsers.ts'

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
