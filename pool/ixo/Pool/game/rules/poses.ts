import { type Ball, type BallSlot, type BallVO, onTable, type RoundStateVO } from './types.ts'

/**
 * Reads all poses and resets each ball to exactly its pose, at rest and with a fresh simulation state. So every
 * client starts the next shot from the numbers that it compares with the others'.
 */
export function settleBalls(balls: readonly BallSlot[]): BallVO[] {
  const lying = balls.filter((ball): ball is Ball => onTable(ball) && !ball.floored)
  const poses = lying.map(ball => {
    const pose: BallVO = { idx: ball.ballIdx, pos: [], rot: [] }
    ball.getSimPoseState(pose.pos, pose.rot)
    ball.holdOffSim(0)
    ball.simVO = pose
    return pose
  })
  lying.forEach((ball, i) => {
    ball.holdOffSim(1)
    ball.setSimPoseState(poses[i].pos, poses[i].rot)
    ball.setSimStop(1)
  })
  return poses
}

const equal = (a: readonly unknown[], b: readonly unknown[]) => a.every((value, i) => value === b[i])

/** Names the first difference between two states of a table, exact to the last bit; "" when they are equal. */
export function differenceOf(own: RoundStateVO, other: RoundStateVO): string {
  if (!equal(own.hitBallType, other.hitBallType)) return 'types'
  for (const field of ['lgcState', 'userId', 'placeCue', 'pickUpCue'] as const)
    if (own[field] !== other[field]) return field
  if (own.balls.length !== other.balls.length) return 'number of balls'
  for (const [i, { idx, pos, rot }] of own.balls.entries()) {
    const twin = other.balls[i]
    if (idx !== twin.idx) return `ball ${idx}`
    if (!equal(pos, twin.pos) || !equal(rot, twin.rot)) return `place of ball ${idx}`
  }
  return ''
}
