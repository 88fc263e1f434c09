import type { CoinTables } from './coinTableStage.ts'

/** Without aid lines, and with few looks through the master view. */
export const daiJueYe: CoinTables = {
  CTDaiJueYe_1: {
    balls: '42,50 61,54.5 61,51.5 61,48.5 61,45.5 59,53 59,50 59,47 57,51.5 57,48.5 55,50',
    coins: '50,56.5 50,43.5 42,55 42,45 39.5,55 39.5,45 37,55 37,45',
    goal: ['run', 10],
    masterViews: 5,
  },
  CTDaiJueYe_1_1: {
    balls: '42,50 60,55 55,45 50,50 45,55',
    coins: '64.5,56.5 64.5,43.5 35.5,56.5 35.5,43.5',
    goal: ['allCoins'],
    masterViews: 3,
  },
  CTDaiJueYe_1_2: {
    balls: '42,50 58.5,53.5 55,50 55,44.5 51.5,53.5',
    coins: '58.5,46.5 55,55.5 51.5,46.5',
    goal: ['seconds', 45],
    masterViews: 3,
  },
  CTDaiJueYe_1_3: {
    balls: '50,50 53,52 47,48 56,46 44,54',
    coins: '64.5,56.5 53,48 47,52 35.5,43.5',
    goal: ['score', 130],
    masterViews: 3,
  },
  CTDaiJueYe_2: {
    balls: `42,50 63,51.5 63,48.5 58.5,56 58.5,44 55.5,56 55.5,44
      51,51.5 51,48.5 57,54 57,50 57,46 61,50 53,50`,
    coins: '63,56 63,44 51,56 51,44 60,53 60,47 54,53 54,47 45,54 45,46 39,54 39,46',
    goal: ['allCoins'],
    masterViews: 3,
  },
  CTDaiJueYe_2_1: {
    balls: '42,50 58,50 52,50 55,53 55,47',
    coins: '60,50 55,50 50,50 55,55 55,45',
    goal: ['run', 4],
    masterViews: 3,
  },
  CTDaiJueYe_2_2: {
    balls: '42,50 54.5,50 40,53 40,47',
    coins: '45.5,50 35.5,56.5 35.5,43.5',
    goal: ['allCoins'],
    masterViews: 2,
  },
  CTDaiJueYe_2_3: {
    balls: '50,56.5 59,43.5 54,48.5 46,48.5 41,43.5',
    coins: '54,43.5 50,43.5 46,43.5',
    goal: ['seconds', 45],
    masterViews: 2,
  },
  CTDaiJueYe_3: {
    balls: `42,50 64,56 64,50 64,44 61,53 61,50 61,47 58,56
      58,50 58,44 55,53 55,50 55,47 52,56 52,50 52,44`,
    coins: '64,53 64,47 61,56 61,44 58,53 58,47 55,56 55,44 52,53 52,47',
    goal: ['score', 800],
    masterViews: 0,
  },
  CTDaiJueYe_3_1: {
    balls: '42,50 50,54 50,46 46,50 38,50',
    coins: '64.5,56.5 64.5,43.5 35.5,56.5 35.5,43.5',
    goal: ['score', 130],
    masterViews: 3,
  },
  CTDaiJueYe_3_2: {
    balls: '50,50 60,50 57.5,54 57.5,46 47.5,50 45,50',
    coins: '55,50 52.5,50 42.5,54 42.5,46 40,50',
    goal: ['run', 5],
    masterViews: 4,
  },
  CTDaiJueYe_3_3: {
    balls: '42,50 65,52 60,43 50,50 40,57 35,48',
    coins: '53,50 47,50 50,53 50,47',
    goal: ['seconds', 45],
    masterViews: 4,
  },
}
